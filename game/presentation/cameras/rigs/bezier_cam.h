#pragma once

#include <array>

#include "engine/scene/object.h"

namespace game {

/// Flies its object to a waypoint: back from where it is, out in the middle, and in from behind the waypoint's view. It
/// looks along the way.
class BezierCam : public engine::Component {
public:
    using Curve = std::array<engine::Vec3, 5>;

    /// The middle of the flight rises to its height and looks down; may be none.
    engine::Ref<engine::Object> overview;
    /// Flights a second.
    float MoveSpeed = 1;
    /// How far it goes back at the start, in metres.
    float PullAwaySpeed = 9;

    Curve MoveControlPolygon{};
    Curve LookControlPolygon{};
    engine::Vec3 lookTarget;

    void MoveToWaypoint(const engine::Object& waypoint);
    bool MovingOnCurve() const { return moveOnCurve_; }
    /// Stays where it is.
    void Abort() { moveOnCurve_ = false; }
    /// Flies on without turning.
    void AbortLookOnly() { lookAtTarget_ = false; }

    static engine::Vec3 PointOn(const Curve& curve, float part);

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("overview", &BezierCam::overview), Field("MoveSpeed", &BezierCam::MoveSpeed),
                          Field("PullAwaySpeed", &BezierCam::PullAwaySpeed));
    }

protected:
    void Frame() override;

private:
    double bezierStartTime_ = 0;
    bool moveOnCurve_ = false;
    bool lookAtTarget_ = false;
};

}  // namespace game
