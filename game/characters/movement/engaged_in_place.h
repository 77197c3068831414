#pragma once

#include "game/characters/animation/animation_properties.h"
#include "game/characters/movement/standing_controller.h"

namespace game {

/// Drives an actor who takes part where it stands: turned towards whom it talks to, playing the animations that the
/// adventure gives it.
class EngagedInPlace : public StandingController {
public:
    /// False from the moment an animation is handed over until the animator has played it.
    bool TriggeredAnimationDone = true;

    /// Turns the actor towards a point, upright. Only while this is the current controller.
    void LookAt(engine::Vec3 position);
    /// Plays an animation once. `props` are those of its spot, or none.
    void SetTriggeredAnim(std::shared_ptr<const engine::AnimationClip> clip, const AnimationProperties* props);

protected:
    void SetUp(MovementContext&) override {}
};

}  // namespace game
