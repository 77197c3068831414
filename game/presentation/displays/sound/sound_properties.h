#pragma once

#include "engine/audio/audio_source.h"

namespace game {

/// How loud an ambient sound is: as its place was built, and while the loading screen is up.
class SoundProperties : public engine::Component {
public:
    float loadingVolume = 0;
    float originalVolume = 0;

    static constexpr auto Fields() {
        return ListFields(engine::Field("loadingVolume", &SoundProperties::loadingVolume),
                          engine::Field("originalVolume", &SoundProperties::originalVolume));
    }

    /// Moves a source's volume towards a target by what one frame of `fadeTime` seconds from silence to `fullVolume`
    /// makes; at once when that is no step.
    static void Fade(engine::AudioSource& source, float target, float fullVolume, float fadeTime);
};

}  // namespace game
