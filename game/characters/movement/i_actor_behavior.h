#pragma once

#include "game/characters/animation/actor_animation.h"
#include "game/characters/movement/actor_movement.h"

namespace game {

/// What every movement controller implements, so that its state can be carried over to the same controller of another
/// body.
class IActorBehavior {
public:
    using AnimatorContext = ActorAnimation::AnimatorContext;
    using MovementContext = ActorMovement::Context;

    virtual ~IActorBehavior() = default;

    /// What the controller keeps and changes itself; none where it leaves the defaults.
    virtual std::shared_ptr<AnimatorContext> GetAnimatorContext() const { return nullptr; }
    virtual std::shared_ptr<MovementContext> GetMovementContext() const { return nullptr; }
    /// Takes over another one's values, if both keep any.
    virtual void MergeAnimatorContext(const std::shared_ptr<AnimatorContext>& context) {
        if (const auto own = GetAnimatorContext(); own && context) own->Merge(*context);
    }
    virtual void MergeMovementContext(const std::shared_ptr<MovementContext>& context) {
        if (const auto own = GetMovementContext(); own && context) own->Merge(*context);
    }
};

}  // namespace game
