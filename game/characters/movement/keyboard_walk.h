#pragma once

#include "engine/scene/object.h"

namespace game {

class ActorControllerCrossbar;
class ActorView;
class GoalIndicatorView;
class KeyboardHybrid;

/// Lets the player lead their body with the keys while they go about freely. To the adventure it is a walk like the one
/// after a tap, whose target goes along. Whatever else wants the body has it at once, and until the keys are pressed
/// anew. It belongs behind the `KeyboardHybrid`.
class KeyboardWalk : public engine::Component {
protected:
    void Start() override;
    void Frame() override;

private:
    void Begin();
    void GoOn();
    /// The player's own place, or what they walk into: doors, for example, are meant.
    engine::Vec3 Target() const;
    /// Keys lead only where a tap would: not into a pond, nor off a roof.
    void StayOnWays();
    /// The player goes where they look, also while they turn the view, not where the body happens to face.
    void FaceAhead();
    /// Whoever walks up to who calls them there talks to them, as after a tap.
    void MeetCaller();

    engine::Ref<ActorView> view_;
    engine::Ref<ActorControllerCrossbar> crossbar_;
    engine::Ref<KeyboardHybrid> keys_;
    bool wasLed_ = false;
    /// Something else took the body while keys were held.
    bool isLost_ = false;
    /// In degrees, until the body faces there.
    std::optional<float> heading_;
};

}  // namespace game
