#include "game/characters/movement/nav_follow.h"

#include "engine/core/clock.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/physics.h"

namespace game {

using engine::Vec3;

namespace {

constexpr NavCommon::SpeedStep kSpeeds[] = {{0.5f, 0.5f}, {1, 1}, {2, 1}, {6, 2}};
/// In degrees; a smaller turn is done at once.
constexpr float kMinAngle = 3;
/// Of the animation's speed, a second: nobody starts or stops from one moment to the next.
constexpr float kAcceleration = 3;
/// To the leader's right.
constexpr float kAside = 1;
/// Ahead of a leader who walks, and of one who runs, which is to be faster than `kRun`.
constexpr float kAheadOfWalk = 2.1f, kAheadOfRun = 5.5f, kRun = 5;

}  // namespace

void NavFollow::Follow(std::shared_ptr<ActorVO> target) {
    targetActor_ = target;
    TakeBody();
}

void NavFollow::TakeBody() {
    const auto target = targetActor_.lock();
    targetBody_ = target ? target->sceneObject : nullptr;
    targetPhysicsBody_ = targetBody_ ? targetBody_->Get<engine::RigidBody>() : nullptr;
}

void NavFollow::Start() {
    NavController::Start();
    navInfo_.closeEnoughToEnd = 0.8f;
    movementContext_->animationMovementEnabled = false;
}

Vec3 NavFollow::GetTargetLocation() const {
    const Vec3 velocity = targetPhysicsBody_->Velocity(), place = targetPhysicsBody_->Position();
    const engine::Object& leader = *targetBody_;
    if (velocity.SquaredLength() <= 0.01f) return place + leader.Right() * kAside;
    Vec3 target = place;
    if (Dot(velocity, leader.Forward()) > 0) {
        const Vec3 up = -engine::Physics::Instance().gravity.Normalized();
        const float ahead = velocity.Length() > kRun ? kAheadOfRun : kAheadOfWalk;
        target += leader.Right() * kAside + (velocity - up * Dot(velocity, up)).Normalized() * ahead;
    }
    return engine::Navigation::Instance().Nearest(target, 1.5f).value_or(place);
}

void NavFollow::Frame() {
    // The leader may have another body by now.
    if (const auto target = targetActor_.lock(); target && !(target->sceneObject == targetBody_)) TakeBody();
    if (!targetPhysicsBody_ || !IsCurrent()) {
        pace_ = 0;
        return StandStill();
    }
    navInfo_.NavigateTo(GetTargetLocation());
    float speed = 0, spin = 0;
    if (!navInfo_.complete()) {
        speed = navInfo_.GetSpeed(kSpeeds);
        if (speedLimit > 0) speed = std::min(speed, speedLimit);
        speed *= Dot(object().Forward(), navInfo_.direction());
        const float angle = navInfo_.angle();
        spin = std::copysign(navInfo_.GetTurnSpeed(kTurns), angle);
        // Its feet would slide if it went where it doesn't look yet.
        if (std::abs(angle) >= kMoveForwardAngle) speed = 0;
    }
    const float change = kAcceleration * engine::Clock::Instance().Frame();
    pace_ += std::clamp(speed - pace_, -change, change);
    crossbar_->MoveAlongGround(this,
                               object().Forward() * GroundSpeeds{.slow = 2, .medium = 5, .fast = 4}.For(pace_));
    crossbar_->RotateRight(this, spin);
    if (spin != 0 && std::abs(navInfo_.angle()) < kMinAngle) {
        Face(navInfo_.direction());
        spin = 0;
    }
    Animate(pace_, spin);
}

}  // namespace game
