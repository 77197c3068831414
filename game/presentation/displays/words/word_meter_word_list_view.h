#pragma once

#include "engine/audio/audio_source.h"
#include "engine/widgets/layout/layout.h"
#include "game/core/store/collections.h"
#include "game/menus/word_meter.h"

namespace game {

/// Shows the words that the player has met for the first time: they stand in a grid for a moment, float up to the
/// counter, and each is counted as it gets there.
class WordMeterWordListView : public engine::Component {
public:
    engine::Ref<engine::Object> wordTemplate;
    engine::Ref<engine::Layout> wordGrid;
    engine::Ref<engine::Object> wordFloatPanel;
    /// Comes where a word gets to the counter, and goes by itself.
    engine::Ref<engine::Object> wordFX;
    /// A word has arrived once it is higher than this.
    engine::Ref<engine::Object> tweenTarget;
    /// Of the world's, a second.
    float tweenSpeed = 1;
    /// In seconds, until they begin to float.
    float pauseTime = 0;
    /// Its clip is heard once for each word.
    engine::Ref<engine::AudioSource> audioSource;

    void PublishList(WordMeter::State state);
    void SpawnWords(const List<std::string>& words);
    /// Takes all words away, also those that weren't shown yet.
    void Clear();
    void SetChime(std::shared_ptr<engine::AudioClip> chime);
    void DestroyChime();

    static constexpr auto Fields() {
        using engine::Field;
        using V = WordMeterWordListView;
        return ListFields(Field("wordTemplate", &V::wordTemplate), Field("wordGrid", &V::wordGrid),
                          Field("wordFloatPanel", &V::wordFloatPanel), Field("wordFX", &V::wordFX),
                          Field("tweenTarget", &V::tweenTarget), Field("tweenSpeed", &V::tweenSpeed),
                          Field("pauseTime", &V::pauseTime), Field("audioSource", &V::audioSource));
    }

protected:
    void Start() override;
    void Frame() override;

private:
    engine::Routine PauseBeforeTween();
    static void FinishPlaying();
    void StopTween();
    /// At the counter, with an effect and a sound.
    void Absorb(engine::Object& word);
    static void Count(engine::Object& word);

    engine::Vec3 gridOrigPos_;
    std::vector<engine::Ref<engine::Object>> spawnedWords_;
    engine::RoutineHandle pause_;
    bool isTweening_ = false;
};

}  // namespace game
