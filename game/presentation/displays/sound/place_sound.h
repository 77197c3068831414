#pragma once

#include "engine/audio/audio_source.h"

namespace game {

/// What a place sounds like, in a loop. It is heard from the place's first spot for ambient sounds; the other spots
/// that have none of their own go. It stands behind the component that finds the spots.
class PlaceSound : public engine::Component {
public:
    std::shared_ptr<engine::AudioClip> clip;
    float volume = 1;

    static constexpr auto Fields() {
        return ListFields(engine::Field("clip", &PlaceSound::clip), engine::Field("volume", &PlaceSound::volume));
    }

protected:
    void Created() override;
};

}  // namespace game
