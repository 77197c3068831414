#pragma once

#include "game/characters/movement/nav_controller.h"

namespace game {

/// Walks or runs a body along the way to its place: turns on the spot first, then goes where it looks, slower towards
/// the end.
class NavHybrid : public NavController {
public:
    /// The fastest that it goes, as the animation's speed; 0 for no limit.
    float speedLimit = 0;
    /// Degrees a second squared.
    float turnAcceleration = 100;
    /// In degrees: one who walks stops to turn by more.
    float stopMovingForwardAngle = 40;

    /// It runs when the way is longer than this.
    void SetRunDistance(float minDistance);

    static constexpr auto Fields() {
        using engine::Field;
        return CombinedFields(NavController::Fields(),
                              ListFields(Field("turnAcceleration", &NavHybrid::turnAcceleration),
                                         Field("stopMovingForwardAngle", &NavHybrid::stopMovingForwardAngle)));
    }

protected:
    void Start() override;
    void Frame() override;

private:
    void Drive();
    /// Ends a walk on the spot.
    void WatchHeadway(float seconds);
    float NextSpeed(float seconds);
    float NextTurn(float seconds);

    std::array<SpeedStep, 4> acceleratorSpeedSteps_{{{0.5f, 0.5f}, {1, 1}, {10, 1}, {11, 2}}};
    bool movingForward_ = false;
    /// Degrees a second.
    float currentRotationVelocity_ = 0;
    float prevSpeed_ = 0;
    /// Seconds at a brisk pace.
    float runTimer_ = 0;
    /// Where it was when it last got on, and the seconds since then.
    engine::Vec3 headway_;
    float sinceHeadway_ = 0;
    /// It rests in its first frame.
    bool delaySwitch_ = false;
};

}  // namespace game
