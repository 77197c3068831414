#pragma once

#include "engine/animation/animator.h"

namespace game {

/// On the state that plays an actor's one-off animation: paces its end, and tells the actor's controller of it.
class CustomTriggeredAnimHandler : public engine::StateHandler {
public:
    void Updated(engine::Animator& animator, const engine::AnimatorStateInfo& stateInfo) override;
    void Left(engine::Animator& animator, const engine::AnimatorStateInfo& stateInfo) override;
};

/// On the state that repeats an actor's animation.
class CustomAmbientAnimHandler : public engine::StateHandler {};

/// On the state in which an actor stands and walks.
class LocomotionStateHandler : public engine::StateHandler {};

}  // namespace game
