#pragma once

#include "game/characters/movement/standing_controller.h"

namespace game {

/// Holds an actor where it stands: nothing moves or turns it, not even a warp, and only its ambient animation plays.
class MovementDisabled : public StandingController {
protected:
    void SetUp(MovementContext& context) override { context.isKinematic = context.disableMovement = true; }
};

}  // namespace game
