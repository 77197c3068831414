/*
 * Groundwork for controllers that follow a way: `Start` registers with the crossbar and keeps the
 * contexts that the other methods write to, so a derived `Start` calls it before touching them.
 */
#include "game/characters/movement/nav_controller.h"

#include "engine/physics/physics.h"

namespace game {

using engine::Vec3;

float NavController::GroundSpeeds::For(float animationSpeed) const {
    if (animationSpeed <= 1) return slow * animationSpeed;
    // With slow 2 and medium 4, a speed of 1.5 gives 2 + 4 * 0.5 = 4.
    if (animationSpeed <= 2) return slow + medium * (animationSpeed - 1);
    return slow + medium + fast * (animationSpeed - 2);
}

void NavController::Start() {
    crossbar_ = Get<ActorControllerCrossbar>();
    const auto contexts = crossbar_->RegisterController(this);
    animatorContext_ = contexts.animatorContext;
    movementContext_ = contexts.movementContext;
    navInfo_.closeEnoughToMidPoint = closeEnoughToMidPoint;
}

void NavController::Animate(float forward, float spin) {
    animatorContext_->moveX = 0;
    animatorContext_->moveY = forward;
    animatorContext_->spin = spin;
}

void NavController::StandStill() {
    Animate(0, 0);
    crossbar_->MoveAlongGround(this, {});
    crossbar_->RotateRight(this, 0);
}

void NavController::Face(Vec3 direction) {
    const Vec3 up = -engine::Physics::Instance().gravity.Normalized();
    // Without its vertical part, a direction that leads up a slope doesn't tilt the body.
    crossbar_->SetRotation(this, engine::Quat::Look(direction - up * Dot(direction, up), up));
}

}  // namespace game
