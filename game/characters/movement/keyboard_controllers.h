#pragma once

#include "game/characters/movement/actor_controller_crossbar.h"
#include "game/characters/movement/i_actor_behavior.h"

namespace game {

/// What the controllers share that steer a body with the keys: W, S, A and D go, the arrows turn, Shift runs, Space
/// jumps. A body's crossbar must be told to take one of them.
class KeyboardController : public engine::Component, public IActorBehavior {
public:
    float walkSpeed = 2;
    float runSpeed = 5;
    /// In radians a second.
    float turnSpeed = 2;
    float jump = 5;

    /// Is one of the keys held that go?
    static bool IsGoing();
    /// Where they lead the body, in the world, a second. Of several, the last one of W, S, A, D counts.
    engine::Vec3 Velocity() const;

    static constexpr auto Fields() {
        using engine::Field;
        using Controller = KeyboardController;
        return ListFields(Field("walkSpeed", &Controller::walkSpeed), Field("runSpeed", &Controller::runSpeed),
                          Field("turnSpeed", &Controller::turnSpeed), Field("jump", &Controller::jump));
    }

protected:
    void Start() override;
    static bool IsRunning();
    void MoveBody();
    /// Keys that go against each other show none.
    void Animate(float speed, float turn);
    void Jump();

    engine::Ref<ActorControllerCrossbar> crossbar_;
    engine::Ref<ActorMovement> mover_;
    std::shared_ptr<AnimatorContext> animatorContext_;
    std::shared_ptr<MovementContext> moverContext_;
};

/// Plays the steps only, which then move the body. A walk is 1 and a run 2.
class KeyboardAnimator : public KeyboardController {
public:
    KeyboardAnimator();
    std::shared_ptr<AnimatorContext> GetAnimatorContext() const override { return animatorContext_; }

protected:
    void Frame() override;
};

/// Moves the body only.
class KeyboardRaw : public KeyboardController {
protected:
    void Frame() override;
};

/// Moves the body and plays steps to it.
class KeyboardHybrid : public KeyboardController {
public:
    float animationWalkSpeed = 1;
    float animationRunSpeed = 2;
    float animationTurnSpeed = 2;

    std::shared_ptr<AnimatorContext> GetAnimatorContext() const override { return animatorContext_; }
    std::shared_ptr<MovementContext> GetMovementContext() const override { return moverContext_; }

    static constexpr auto Fields() {
        using engine::Field;
        return CombinedFields(KeyboardController::Fields(),
                              ListFields(Field("animationWalkSpeed", &KeyboardHybrid::animationWalkSpeed),
                                         Field("animationRunSpeed", &KeyboardHybrid::animationRunSpeed),
                                         Field("animationTurnSpeed", &KeyboardHybrid::animationTurnSpeed)));
    }

protected:
    void Start() override;
    void Frame() override;
};

}  // namespace game
