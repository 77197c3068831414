/*
 * Eases a body to the grounded place and the rotation of the last request, in a time set by how
 * far it has to turn. `Engage` records the starting pose and sets the timer, then `Frame` warps
 * the body along a curve and ends with a teleport if this controller is the current one. Meanwhile
 * `LateFrame` shifts the object's children so that what is drawn trails behind the body.
 */
#include "game/characters/movement/nav_move_to_final_position.h"

#include "engine/core/clock.h"
#include "engine/physics/physics.h"

namespace game {

using engine::Vec3;

void NavMoveToFinalPosition::Start() {
    NavController::Start();
    movementContext_->animationMovementEnabled = false;
    // What carries the body would undo where it was put.
    movementContext_->useGravity = false;
    animatorContext_->angularSpeedDampTime = 0.1f;
}

void NavMoveToFinalPosition::Engage() {
    complete_ = false;
    engage_ = true;
    initialRotation_ = object().Rotation();
    initialPosition_ = object().Position();
    navInfo_.RecalculatePath();
    // A half turn takes 1 second, a quarter turn 0.5. With no turn the timer starts at 0, so
    // `Frame` finishes at once and never divides by it.
    SetTimeToTarget(AngleBetween(initialRotation_, navInfo_.rotation()) / 180);
    timer_ = timeToTarget_;
}

void NavMoveToFinalPosition::Warp(const engine::Object& destination) {
    engage_ = false;
    crossbar_->Warp(this, destination.Position(), destination.Rotation());
}

void NavMoveToFinalPosition::Frame() {
    Animate(0, engage_ && timer_ > 0 ? AnimSpin() : 0);
    if (!engage_) {
        crossbar_->MoveAlongGround(this, {});
        return;
    }
    // Taken before the first warp, so the figure sets out from where the body stood.
    if (IsCurrent() && !figure_) figure_ = object().Position();
    const Vec3 place = navInfo_.GroundedRawDest();
    const engine::Quat rotation = navInfo_.rotation();
    if (timer_ > 0) {
        const float progress = 1 - timer_ / timeToTarget_;
        // Slow at both ends: progress 0 gives about 0.002, 0.5 gives 0.5 and 1 gives about 0.998.
        // The teleport covers the rest.
        const float eased = 1 / (1 + std::exp(-12 * (progress - 0.5f)));
        crossbar_->Warp(this, Lerp(initialPosition_, place, eased), Slerp(initialRotation_, rotation, eased));
    } else {
        complete_ = true;
        engage_ = false;
        crossbar_->MoveAlongGround(this, {});
        // Not as a request: who waited for this makes another controller the current one, which drops it.
        if (IsCurrent()) Get<ActorMovement>()->Teleport(place, rotation);
    }
    timer_ -= engine::Clock::Instance().Frame();
}

void NavMoveToFinalPosition::LateFrame() {
    if (!figure_) return;
    constexpr float kPace = 1, kSlowing = 5, kThere = 0.005f, kElsewhere = 1;
    const Vec3 place = object().Position();
    const float left = Distance(*figure_, place);
    if ((left < kThere && !engage_) || left > kElsewhere) {
        figure_.reset();
        return Shift({});
    }
    // One unit a second until 0.2 is left, then slower: at 0.1 it is 0.5.
    figure_ = MoveTowards(*figure_, place, std::min(kPace, left * kSlowing) * engine::Clock::Instance().Frame());
    Shift(object().ToLocal(*figure_));
}

void NavMoveToFinalPosition::Shift(Vec3 offset) {
    // Taking off the previous shift keeps the offsets from adding up over the frames.
    for (engine::Object* below : object().Children())
        below->SetLocalPosition(below->LocalPosition() + offset - shift_);
    shift_ = offset;
}

float NavMoveToFinalPosition::AnimSpin() const {
    const Vec3 up = -engine::Physics::Instance().gravity.Normalized();
    const auto across = [&](Vec3 v) { return v - up * Dot(v, up); };
    const Vec3 now = across(object().Forward()), then = across(navInfo_.rotation() * Vec3::Forward());
    const float spin = AngleBetween(now, then) > 10 ? 1 : 0;
    return Dot(Cross(now, then), up) < 0 ? -spin : spin;
}

}  // namespace game
