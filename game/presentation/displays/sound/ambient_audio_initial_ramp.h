#pragma once

#include "engine/audio/audio_source.h"

namespace game {

/// Brings an ambient sound from silence to its loading volume, and goes; or earlier, when an `AmbientAudioView` takes
/// over. Its object needs `SoundProperties`.
class AmbientAudioInitialRamp : public engine::Component {
public:
    float fadeTime = 1;

    static constexpr auto Fields() {
        return ListFields(engine::Field("fadeTime", &AmbientAudioInitialRamp::fadeTime));
    }

protected:
    void Start() override;
    void Frame() override;

private:
    /// Below 0 when it can't do its work.
    float targetVolume_ = -1;
    engine::Ref<engine::AudioSource> source_;
};

}  // namespace game
