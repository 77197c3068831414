#pragma once

#include <map>

#include "engine/animation/clip.h"
#include "engine/scene/object.h"

namespace game {

/// Gives a place's spots for movements the clips that actors play there. It stands behind `PlaceSpots`.
class SpotMovements : public engine::Component {
public:
    std::shared_ptr<const engine::ClipSet> clips;
    /// By the spots' ids, where the clip has another name.
    std::map<std::string, std::string> names;

    static constexpr auto Fields() {
        return ListFields(engine::Field("clips", &SpotMovements::clips), engine::Field("names", &SpotMovements::names));
    }

protected:
    void Created() override;
};

}  // namespace game
