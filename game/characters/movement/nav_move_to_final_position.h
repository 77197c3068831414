#pragma once

#include "game/characters/movement/nav_controller.h"

namespace game {

/// Brings a body from where its walk ended to the exact place and facing, in the time that the turn takes. What is
/// drawn of it comes after it no faster than people walk.
class NavMoveToFinalPosition : public NavController {
public:
    /// Begins anew from where the body is.
    void Engage();
    /// Its time is over, whether it drove the body or not.
    bool complete() const { return complete_; }
    float timeToTarget() const { return timeToTarget_; }
    /// In seconds, no more than `kMaxTimeToTarget`.
    void SetTimeToTarget(float seconds) { timeToTarget_ = std::min(seconds, kMaxTimeToTarget); }
    /// Puts the body there and gives up what it was doing.
    void Warp(const engine::Object& destination);

    std::shared_ptr<MovementContext> GetMovementContext() const override { return movementContext_; }

    static constexpr float kMaxTimeToTarget = 1;

protected:
    void Start() override;
    void Frame() override;
    void LateFrame() override;
    void Disabled() override { Shift({}); }

private:
    /// Which way the figure steps while it turns.
    float AnimSpin() const;

    float timeToTarget_ = kMaxTimeToTarget;
    bool engage_ = false;
    float timer_ = 0;
    engine::Quat initialRotation_;
    engine::Vec3 initialPosition_;
    bool complete_ = false;

    /// Moves what is below the body's object away from it.
    void Shift(engine::Vec3 offset);
    /// Where the figure is drawn while it comes after its body, and how far that is from its own place.
    std::optional<engine::Vec3> figure_;
    engine::Vec3 shift_;
};

}  // namespace game
