#pragma once

#include "engine/audio/audio_source.h"

namespace game {

/// Leads the volume of the audio source beside it towards the player's music volume. The scene says what it plays, and
/// the volume that counts as the full one.
class MusicView : public engine::Component {
public:
    /// How much of the full volume changes in a second.
    float fadeSpeed = 1;

    void OnMusicVolumeChange();
    void OnMenuMusicEnable(bool enable) { musicDisabled_ = !enable; }
    /// 0 to 1, of the full volume; until the player's setting changes.
    void SetVolume(float volume);
    /// From the beginning, if it plays at all.
    void Play();
    float currentVolume() const;
    void SetCurrentVolume(float volume);

    static constexpr auto Fields() { return ListFields(engine::Field("fadeSpeed", &MusicView::fadeSpeed)); }

protected:
    void Created() override;
    void Start() override;
    void Frame() override;

private:
    engine::Ref<engine::AudioSource> src_;
    bool musicDisabled_ = false;
    float initialVolume_ = 1;
    float targetVolume_ = 1;
};

}  // namespace game
