#pragma once

#include "game/characters/movement/nav_controller.h"

namespace game {

/// Lets a figure walk along its way: its own steps move the body.
class NavAnimation : public NavController {
public:
    /// The fastest that it goes, as the animation's speed; 0 for no limit.
    float speedLimit = 0;

    std::shared_ptr<MovementContext> GetMovementContext() const override { return movementContext_; }

    static constexpr auto Fields() {
        return CombinedFields(NavController::Fields(),
                              ListFields(engine::Field("speedLimit", &NavAnimation::speedLimit)));
    }

protected:
    void Start() override;
    void Frame() override;
};

}  // namespace game
