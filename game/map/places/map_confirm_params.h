#pragma once

#include "game/learning/activities/activity_vo.h"

namespace game {

/// What the page before an activity is about.
struct MapConfirmParams {
    std::shared_ptr<ActivityVO> activity;
    /// The activity before it is complete, or it is the first one.
    bool previous_played = false;
};

}  // namespace game
