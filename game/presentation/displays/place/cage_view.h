#pragma once

#include "engine/scene/object.h"
#include "game/adventure/records/goal_vo.h"

namespace game {

/// Bars the player's way until a goal that names it is complete.
class CageView : public engine::Component {
public:
    /// The goals' `boundary`.
    std::string id;

    void DisableColliders() { object().SetActive(false); }

protected:
    void Start() override;

private:
    void OnGoalCompleted(const std::shared_ptr<GoalVO>& goal);
};

}  // namespace game
