#pragma once

#include <string>

#include "engine/audio/audio_source.h"

namespace game {

/// The interface's short sounds, which go on when the page that made them closes.
class EffectSounds {
public:
    static EffectSounds& Instance();
    /// One of `assets/sound/effects`. Silent when the player wants no effects.
    void Play(const std::string& name);

private:
    engine::Ref<engine::AudioSource> source_;
};

}  // namespace game
