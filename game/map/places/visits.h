#pragma once

#include "game/learning/activities/activity_state.h"
#include "game/learning/activities/objectives_model.h"

namespace game {

/// Has the player been to the place of an activity? Nobody has been to one that the content doesn't know.
inline bool IsVisited(const std::string& activity) {
    const auto* known = ObjectivesModel::Instance().activities.Find(activity);
    return known && ActivityState(*known).IsComplete();
}

/// May the map call there? A place without an activity is hidden.
inline bool IsToVisit(const std::string& activity) {
    return ObjectivesModel::Instance().activities.Has(activity) && !IsVisited(activity);
}

}  // namespace game
