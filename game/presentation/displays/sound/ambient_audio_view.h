#pragma once

#include "engine/audio/audio_source.h"

namespace game {

/// Fades an ambient sound: in when its place opens, down while people talk and while something loads, away when the
/// player wants no sound effects.
class AmbientAudioView : public engine::Component {
public:
    /// Seconds from silence to full volume.
    float fadeTime = 0;
    /// While something loads.
    float loadingVolume = 0;
    /// While people talk, as a part of the full volume.
    float duckedVolume() const { return duckedVolume_; }
    void SetDuckedVolume(float part);

    void init();
    void setLoading();
    void OnSoundSettingsChanged();
    void FadeOut();
    void FadeIn();
    // Whatever the player's settings say.
    void FadeOut(bool toZero);
    void FadeIn(bool toDucked);

protected:
    void Start() override;
    void Frame() override;

private:
    float duckedVolume_ = 0;
    bool ducked_ = false;
    float originalVolume_ = 0;
    /// Below 0 before the first fade.
    float targetVolume_ = -1;
    engine::Ref<engine::AudioSource> source_;
};

}  // namespace game
