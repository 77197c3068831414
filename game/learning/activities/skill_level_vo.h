#pragma once

#include "engine/core/math.h"
#include "game/core/store/collections.h"

namespace game {

/// What the player knows already, which decides what the map shows.
struct SkillLevelVO {
    std::string id;
    std::string name;
    std::string iconURL;
    engine::Color backgroundColor{0, 0, 0, 1};
    /// Their ids.
    List<std::string> objectives;
    bool enabled = false;
    /// The id of the activity that comes before the first of all.
    std::string rootAdventure;
};

}  // namespace game
