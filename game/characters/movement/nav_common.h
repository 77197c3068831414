#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/scene/object.h"

namespace game {

/// The way of one body to a place: whether it is there, how far it still is, and where to steer. Each navigation
/// controller has one.
///
/// A request takes effect at the first question of a later frame, or of this one if none was asked yet: what is asked
/// within a frame stays the same throughout it.
class NavCommon {
public:
    /// A speed for a distance, or for an angle in degrees. A table of them rises by distance; in between the speed goes
    /// from one to the next, before the first and behind the last it stays.
    struct SpeedStep {
        float distance = 0;
        float speed = 0;
    };

    /// `body` moves the object that it belongs to.
    explicit NavCommon(const engine::Component& body) : body_(body) {}

    /// Distances, seen from above, at which the place is reached and at which a corner is passed.
    float closeEnoughToEnd = 0.2f;
    float closeEnoughToMidPoint = 0.5f;

    /// With a rotation for whoever takes the body to its exact place.
    void NavigateTo(engine::Vec3 position, std::optional<engine::Quat> rotation = {});
    /// Carries out a request and finds the way from where the body is now, once a frame.
    void RecalculatePath();

    /// The body gets no nearer: it is there until the next request.
    void StopHere() { isAsNearAsItGets_ = true; }

    /// A request waits to be carried out: the questions are still about the one before.
    bool isPending() const { return pending_.has_value(); }
    /// It is there, or as near as any way leads.
    bool complete();
    /// The place on the ground where people can walk that is nearest to what was asked for.
    engine::Vec3 dest();
    engine::Vec3 steeringPoint();
    /// Of the way that is left.
    float distance();
    /// To the steering point, of length 1.
    engine::Vec3 direction();
    /// In degrees, from where the body looks to the steering point; below 0 to the left.
    float angle();
    float GetSpeed(std::span<const SpeedStep> steps) { return GetSpeed(steps, distance()); }
    float GetTurnSpeed(std::span<const SpeedStep> steps) { return GetSpeed(steps, std::abs(angle())); }
    static float GetSpeed(std::span<const SpeedStep> steps, float value);
    /// 0 where the way began, 1 at its end.
    engine::Vec3 GetPositionOnPath(float part);

    // Of the last request that was carried out.
    engine::Vec3 RawDest() const { return rawDest_; }
    /// On the ground below it.
    engine::Vec3 GroundedRawDest() const { return groundedRawDest_; }
    bool useRotation() const { return useRotation_; }
    engine::Quat rotation() const { return rotation_; }

    /// Takes over what another one was asked for last, as it is after that one's questions of this frame.
    void Merge(NavCommon& other);

private:
    void UpdateInfo();
    void UpdateDestination();
    /// Does it steer quite another way than to this point?
    bool IsAbout(engine::Vec3 before) const;
    /// Passes the corners that are near and steers at the next.
    void FindIndex();
    bool IsPassed(size_t corner);
    /// Where the way ends: `dest_`, or as near to it as one gets.
    engine::Vec3 End() const { return path_.empty() ? dest_ : path_.back(); }
    engine::Vec3 Position() const { return body_.object().Position(); }
    /// Seen from above.
    float DistanceAcross(engine::Vec3 point) const;

    struct Request {
        engine::Vec3 position;
        std::optional<engine::Quat> rotation;
    };

    const engine::Component& body_;
    std::vector<engine::Vec3> path_;
    /// The corner that is steered at.
    size_t index_ = 0;
    std::optional<engine::Vec3> lastPassed_;
    bool isAsNearAsItGets_ = false;
    /// In the game's time.
    double decidedUntil_ = 0;
    engine::Vec3 steeringPoint_;
    std::optional<Request> pending_;
    engine::Vec3 rawDest_, groundedRawDest_, dest_;
    bool useRotation_ = false;
    engine::Quat rotation_;
    std::optional<uint64_t> pathFrame_, indexFrame_;
};

/// A component that follows a way.
class INav {
public:
    virtual ~INav() = default;

    virtual NavCommon& navInfo() = 0;
    virtual void MergeNavCommon(NavCommon& other) { navInfo().Merge(other); }
};

}  // namespace game
