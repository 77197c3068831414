/*
 * Turns the way that is left into a forward speed and a spin for the animator each frame, and
 * leaves moving the body to the animation.
 */
#include "game/characters/movement/nav_animation.h"

namespace game {

namespace {

constexpr NavCommon::SpeedStep kSpeeds[] = {{0.5f, 0.5f}, {1, 1}, {5, 1}, {6, 2}};

}  // namespace

void NavAnimation::Start() {
    NavController::Start();
    movementContext_->animationMovementEnabled = true;
}

void NavAnimation::Frame() {
    if (navInfo_.complete()) return Animate(0, 0);
    float speed = navInfo_.GetSpeed(kSpeeds);
    if (speedLimit > 0) speed = std::min(speed, speedLimit);
    const float angle = navInfo_.angle();
    // From 30 degrees on it only turns; on level ground at 20 degrees the dot product leaves about
    // 0.94 of the speed.
    animatorContext_->moveY =
        std::abs(angle) < kMoveForwardAngle ? speed * Dot(navInfo_.direction(), object().Forward()) : 0;
    animatorContext_->spin = std::copysign(navInfo_.GetTurnSpeed(kTurns), angle);
}

}  // namespace game
