/*
 * Holds the volumes of an ambient sound and the fade step that its players share.
 */
#include "game/presentation/displays/sound/sound_properties.h"

#include <algorithm>

#include "engine/core/clock.h"

namespace game {

void SoundProperties::Fade(engine::AudioSource& source, float target, float fullVolume, float fadeTime) {
    float step = fullVolume / fadeTime * engine::Clock::Instance().Frame();
    // Written as a negation to catch NaN too: a fadeTime of 0 gives infinity or NaN, and then the
    // step is 1.
    if (!(step > 0 && step <= 1)) step = 1;
    source.volume += std::clamp(target - source.volume, -step, step);
}

}  // namespace game
