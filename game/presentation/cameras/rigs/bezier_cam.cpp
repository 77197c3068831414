/*
 * MoveToWaypoint lays two curves of five points, one for the place and one for the point looked
 * at, and notes the time; Frame then runs along both with the same eased part until the flight is
 * over.
 */
#include "game/presentation/cameras/rigs/bezier_cam.h"

#include "engine/core/clock.h"

namespace game {

using engine::Clock;
using engine::Vec3;

void BezierCam::MoveToWaypoint(const engine::Object& waypoint) {
    const Vec3 start = object().Position(), end = waypoint.Position();
    const Vec3 ahead = object().Forward(), endAhead = waypoint.Forward();
    const Vec3 middle = (start + end) / 2, along = ((ahead + endAhead) / 2).Normalized();
    const Vec3 look = start + ahead, endLook = end + endAhead;

    Vec3 lookMiddle = middle + along * Distance(look, endLook), moveMiddle = middle - along * Distance(start, end);
    if (overview) {
        moveMiddle.y = overview->Position().y;
        // Mirrored at height 0: an overview at 20 draws the look towards -20 in the middle.
        lookMiddle.y = -moveMiddle.y;
    }
    LookControlPolygon = {look, look + ahead * PullAwaySpeed, lookMiddle, endLook + endAhead * PullAwaySpeed, endLook};
    MoveControlPolygon = {start, start - ahead * PullAwaySpeed, moveMiddle, end - endAhead * PullAwaySpeed, end};
    moveOnCurve_ = lookAtTarget_ = true;
    bezierStartTime_ = Clock::Instance().GameTime();
}

void BezierCam::Frame() {
    if (moveOnCurve_) {
        const float part = float((Clock::Instance().GameTime() - bezierStartTime_) * double(MoveSpeed));
        // Starts and lands softly: 0.25 gives about 0.15. From 1 on it is held, so that a late
        // frame still ends on the waypoint.
        const float eased = part < 1 ? (1 - std::cos(part * std::numbers::pi_v<float>)) / 2 : 1;
        object().SetPosition(PointOn(MoveControlPolygon, eased));
        lookTarget = PointOn(LookControlPolygon, eased);
        moveOnCurve_ = part < 1;
    }
    // Goes on after the landing, until AbortLookOnly.
    if (lookAtTarget_) object().LookAt(lookTarget);
}

Vec3 BezierCam::PointOn(const Curve& curve, float part) {
    // Blends neighbours in rounds, from five points down to one, on a copy that leaves the curve
    // as it is.
    Curve points = curve;
    for (size_t count = points.size() - 1; count > 0; --count)
        for (size_t i = 0; i < count; ++i) points[i] = points[i] * (1 - part) + points[i + 1] * part;
    return points[0];
}

}  // namespace game
