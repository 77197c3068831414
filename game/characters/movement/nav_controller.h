#pragma once

#include "game/characters/movement/actor_controller_crossbar.h"
#include "game/characters/movement/i_actor_behavior.h"
#include "game/characters/movement/nav_common.h"

namespace game {

/// What the controllers that follow a way share. They move the body through the switchboard only, so that they may run
/// on while another one drives.
///
/// The speed of an animation is 1 for a walk and 2 for a run. Turns are positive to the right.
class NavController : public engine::Component, public INav, public IActorBehavior {
public:
    /// See `NavCommon`. Less than there lets a body keep away from the corners of things.
    float closeEnoughToMidPoint = 0.5f;

    NavCommon& navInfo() override { return navInfo_; }
    std::shared_ptr<AnimatorContext> GetAnimatorContext() const override { return animatorContext_; }

    static constexpr auto Fields() {
        return ListFields(engine::Field("closeEnoughToMidPoint", &NavController::closeEnoughToMidPoint));
    }

protected:
    using SpeedStep = NavCommon::SpeedStep;
    /// Units a second that the body moves for each unit of the animation's speed: up to a walk, from there to a run,
    /// and beyond.
    struct GroundSpeeds {
        float slow = 0, medium = 0, fast = 0;
        float For(float animationSpeed) const;
    };

    /// How fast a figure turns, by the angle that is left.
    static constexpr SpeedStep kTurns[] = {{5, 0.5f}, {10, 1}, {15, 1}, {20, 2}};
    /// In degrees; it walks while it has less to turn.
    static constexpr float kMoveForwardAngle = 30;

    void Start() override;
    bool IsCurrent() const { return crossbar_->IsController(this); }
    /// Of the drawn figure only.
    void Animate(float forward, float spin);
    void StandStill();
    /// The body looks along this at once, upright.
    void Face(engine::Vec3 direction);

    engine::Ref<ActorControllerCrossbar> crossbar_;
    std::shared_ptr<AnimatorContext> animatorContext_;
    std::shared_ptr<MovementContext> movementContext_;
    NavCommon navInfo_{*this};
};

}  // namespace game
