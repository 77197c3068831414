#include "game/characters/movement/nav_hybrid.h"

#include "engine/app/application.h"
#include "engine/core/clock.h"

namespace game {

using engine::Vec3;

namespace {

constexpr NavCommon::SpeedStep kDecelerator[] = {{0.5f, 0.5f}, {1, 1}, {1, 1}, {2, 2}};
/// Degrees a second for each unit of the figure's turns.
constexpr float kTurnSpeed = 1000;
/// How fast it takes up speed.
constexpr float kMaxAccel = 3;
/// Seconds that it walks before it runs, and the speed that counts as walking.
constexpr float kRunThreshTime = 1, kBrisk = 0.75f;
/// Degrees a second at which the figure turns as fast as it can.
constexpr float kFullSpin = 40;
/// Whoever hasn't got so far in so many seconds won't get any farther.
constexpr float kHeadway = 0.3f, kPatience = 3;

}  // namespace

void NavHybrid::SetRunDistance(float minDistance) {
    const float distance = std::max(minDistance, acceleratorSpeedSteps_[1].distance + 1);
    acceleratorSpeedSteps_[2].distance = distance;
    acceleratorSpeedSteps_[3].distance = distance + 1;
}

void NavHybrid::Start() {
    NavController::Start();
    animatorContext_->angularSpeedDampTime = 0.3f;
    movementContext_->animationMovementEnabled = false;
}

void NavHybrid::Frame() {
    const bool isOnItsWay = !navInfo_.complete() && IsCurrent();
    if (isOnItsWay && !delaySwitch_) {
        Drive();
    } else {
        movingForward_ = false;
        prevSpeed_ = 0;
        currentRotationVelocity_ = 0;
        sinceHeadway_ = 0;
        headway_ = object().Position();
        StandStill();
    }
    delaySwitch_ = !isOnItsWay;
}

void NavHybrid::WatchHeadway(float seconds) {
    sinceHeadway_ += seconds;
    if (Distance(headway_, object().Position()) > kHeadway) {
        headway_ = object().Position();
        sinceHeadway_ = 0;
    }
    if (sinceHeadway_ > kPatience) navInfo_.StopHere();
}

void NavHybrid::Drive() {
    const float seconds = engine::Clock::Instance().Frame();
    WatchHeadway(seconds);
    navInfo_.RecalculatePath();
    // Who turns on the spot walks off from there.
    if (!movingForward_) prevSpeed_ = 0;
    const float speed = NextSpeed(seconds) * Dot(object().Forward(), navInfo_.direction());
    const float angle = std::abs(navInfo_.angle());
    movingForward_ = angle < (movingForward_ ? stopMovingForwardAngle : kMoveForwardAngle);
    const float groundSpeed = movingForward_ ? GroundSpeeds{.slow = 2, .medium = 4, .fast = 3}.For(speed) : 0;
    crossbar_->MoveAlongGround(this, object().Forward() * groundSpeed);

    currentRotationVelocity_ = NextTurn(seconds);
    const float longestStep = std::max(seconds, float(engine::Application::kPhysicsStep));
    if (std::abs(currentRotationVelocity_) * longestStep > angle) {
        currentRotationVelocity_ = 0;
        Face(navInfo_.direction());
    } else {
        crossbar_->RotateRight(this, currentRotationVelocity_ * engine::kDegreesToRadians);
    }
    Animate(movingForward_ ? speed : 0, std::clamp(currentRotationVelocity_ / kFullSpin, -1.0f, 1.0f));
}

float NavHybrid::NextSpeed(float seconds) {
    runTimer_ = prevSpeed_ < kBrisk ? 0 : runTimer_ + seconds;
    float speed = navInfo_.GetSpeed(acceleratorSpeedSteps_);
    // Only the way's end slows it down.
    speed = speed > 1 && runTimer_ < kRunThreshTime ? 1 : std::max(speed, prevSpeed_);
    speed = std::min(speed, navInfo_.GetSpeed(kDecelerator));
    if (speedLimit > 0) speed = std::min(speed, speedLimit);
    if (speed > prevSpeed_) speed = engine::Lerp(prevSpeed_, speed, seconds * kMaxAccel);
    return prevSpeed_ = speed;
}

/// As fast as it can still stop within the angle that is left.
float NavHybrid::NextTurn(float seconds) {
    const float angle = navInfo_.angle(), size = std::abs(angle);
    const float wanted = navInfo_.GetTurnSpeed(kTurns) * kTurnSpeed, now = std::abs(currentRotationVelocity_);
    const float step = turnAcceleration * seconds;
    const float next = std::abs(now - wanted) < step ? wanted : now + (now <= wanted ? step : -step);
    return std::copysign(std::min(next, std::sqrt(2 * size * turnAcceleration)), angle);
}

}  // namespace game
