#include "game/characters/movement/nav_common.h"

#include "engine/core/clock.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/physics.h"

namespace game {

using engine::Vec3;

namespace {

/// Who cuts a corner is no farther from it than this.
constexpr float kBesideCorner = 0.6f;
/// Another way altogether begins with a place that is so far from the one before.
constexpr float kElsewhere = 0.3f;

/// Degrees between two ways that are not the same, and the seconds for which one is kept.
constexpr float kAbout = 45;
constexpr double kDecided = 1;

uint64_t ThisFrame() { return engine::Clock::Instance().FrameNumber(); }

/// What one stands on right above or below a point; the point itself where there is nothing.
Vec3 Grounded(Vec3 point) {
    using engine::Physics;
    const Vec3 down = Physics::Instance().gravity.Normalized();
    const auto hit =
        Physics::Instance().Raycast({point - down, down}, 2, Physics::kDefaultMask, Physics::Triggers::Ignore);
    return hit ? hit->point : point;
}

}  // namespace

void NavCommon::NavigateTo(Vec3 position, std::optional<engine::Quat> rotation) {
    pending_ = Request{position, rotation};
}

void NavCommon::UpdateInfo() {
    if (indexFrame_ == ThisFrame()) return;
    indexFrame_ = ThisFrame();
    if (pending_)
        RecalculatePath();
    else
        FindIndex();
}

void NavCommon::RecalculatePath() {
    if (pathFrame_ == ThisFrame()) return;
    pathFrame_ = ThisFrame();
    const Vec3 lastDest = dest_;
    UpdateDestination();
    const Vec3 before = steeringPoint_;
    const auto last = std::tuple(path_, index_, lastPassed_);
    path_ = engine::Navigation::Instance().Path(Position(), dest_, &body_.object());
    index_ = 0;
    FindIndex();
    if (!IsAbout(before)) return;
    const double now = engine::Clock::Instance().GameTime();
    if (now >= decidedUntil_ || Distance(lastDest, dest_) > kElsewhere) {
        decidedUntil_ = now + kDecided;
        return;
    }
    // Of two ways that are as good, each step and each turn may make another one the better. It goes on with the one that
    // it has turned to.
    std::tie(path_, index_, lastPassed_) = last;
    FindIndex();
}

bool NavCommon::IsAbout(Vec3 before) const {
    const Vec3 up = body_.object().Up(), then = before - Position(), now = steeringPoint_ - Position();
    return AngleBetween(then - up * Dot(then, up), now - up * Dot(now, up)) > kAbout;
}

void NavCommon::UpdateDestination() {
    if (!pending_) return;
    if (Distance(rawDest_, pending_->position) > kElsewhere) lastPassed_.reset();
    isAsNearAsItGets_ = false;
    rawDest_ = pending_->position;
    groundedRawDest_ = Grounded(rawDest_);
    dest_ = engine::Navigation::Instance().Nearest(rawDest_, 2).value_or(rawDest_);
    useRotation_ = pending_->rotation.has_value();
    rotation_ = pending_->rotation.value_or(rotation_);
    pending_.reset();
}

void NavCommon::FindIndex() {
    while (index_ < path_.size() && IsPassed(index_)) ++index_;
    steeringPoint_ = index_ < path_.size() ? path_[index_] : End();
}

bool NavCommon::IsPassed(size_t corner) {
    const Vec3 place = path_[corner];
    const float distance = DistanceAcross(place);
    // Where the way begins, which is a little aside from a body that has left the ground for ways.
    if (corner == 0) return distance < kBesideCorner;
    // Found anew from a body that has cut a corner, the way would lead it back there, and so for ever.
    if (distance > closeEnoughToMidPoint)
        return lastPassed_ && distance < kBesideCorner && Distance(*lastPassed_, place) < 0.05f;
    lastPassed_ = place;
    return true;
}

float NavCommon::DistanceAcross(Vec3 point) const {
    const Vec3 way = point - Position(), up = body_.object().Up();
    return (way - up * Dot(way, up)).Length();
}

bool NavCommon::complete() {
    UpdateInfo();
    return !pending_ && (isAsNearAsItGets_ || DistanceAcross(End()) <= closeEnoughToEnd);
}

Vec3 NavCommon::dest() {
    UpdateInfo();
    return dest_;
}

Vec3 NavCommon::steeringPoint() {
    UpdateInfo();
    return steeringPoint_;
}

float NavCommon::distance() {
    UpdateInfo();
    float length = Distance(Position(), steeringPoint_);
    for (size_t i = index_ + 1; i < path_.size(); ++i) length += Distance(path_[i - 1], path_[i]);
    return length;
}

Vec3 NavCommon::direction() {
    UpdateInfo();
    return (steeringPoint_ - Position()).Normalized();
}

float NavCommon::angle() {
    const Vec3 way = direction(), forward = body_.object().Forward(), up = body_.object().Up();
    const Vec3 across = way - up * Dot(way, up);
    const float size = AngleBetween(forward, across);
    return Dot(Cross(forward, across), up) < 0 ? -size : size;
}

float NavCommon::GetSpeed(std::span<const SpeedStep> steps, float value) {
    const auto next = std::ranges::find_if(steps, [&](const SpeedStep& step) { return step.distance >= value; });
    if (next == steps.begin()) return next->speed;
    const SpeedStep& before = *std::prev(next);
    if (next == steps.end()) return before.speed;
    return engine::Lerp(before.speed, next->speed, (value - before.distance) / (next->distance - before.distance));
}

Vec3 NavCommon::GetPositionOnPath(float part) {
    if (path_.empty()) {
        if (part > 1) return dest();
        return part < 0 ? Position() : Position() + (dest_ - Position()) * part;
    }
    if (part <= 0) return path_.front();
    float length = 0;
    for (size_t i = 1; i < path_.size(); ++i) length += Distance(path_[i - 1], path_[i]);
    float left = part * length;
    for (size_t i = 1; i < path_.size(); ++i) {
        const float segment = Distance(path_[i - 1], path_[i]);
        if (left < segment) return Lerp(path_[i - 1], path_[i], left / segment);
        left -= segment;
    }
    return path_.back();
}

void NavCommon::Merge(NavCommon& other) {
    other.UpdateInfo();
    rawDest_ = other.rawDest_;
    groundedRawDest_ = other.groundedRawDest_;
    useRotation_ = other.useRotation_;
    rotation_ = other.rotation_;
    closeEnoughToEnd = other.closeEnoughToEnd;
    closeEnoughToMidPoint = other.closeEnoughToMidPoint;
}

}  // namespace game
