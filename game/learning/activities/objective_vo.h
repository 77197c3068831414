#pragma once

#include "game/learning/activities/activity_vo.h"

namespace game {

/// A chapter of the map, with its activities in their order. `name` and `description` are the texts themselves.
class ObjectiveVO : public BramItemBaseVO {
public:
    using BramItemBaseVO::BramItemBaseVO;

    std::string map;
    /// Expressions.
    std::string unlockReward;
    std::string statsReward;
    std::string otherReward;
    List<std::shared_ptr<ActivityVO>> activities;
    std::string info;

    int Count() const { return int(activities.size()); }
    auto begin() const { return activities.begin(); }
    auto end() const { return activities.end(); }
};

}  // namespace game
