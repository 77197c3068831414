#pragma once

#include "engine/scene/object.h"

namespace game {

/// Turns its object on by steps, as a clock's hand.
class RotateSetDegrees : public engine::Component {
public:
    /// Degrees a step round each axis.
    engine::Vec3 rotateDegStep{0, 0, 30};
    /// Seconds of game time between steps.
    float rotSpeed = 0.1f;

    static constexpr auto Fields() {
        return ListFields(engine::Field("rotateDegStep", &RotateSetDegrees::rotateDegStep),
                          engine::Field("rotSpeed", &RotateSetDegrees::rotSpeed));
    }

protected:
    void Enabled() override;
    void Frame() override;

private:
    double timeToRotate_ = 0;
    engine::Vec3 angles_;
    engine::Quat turned_;
};

/// The same, under the name that widgets use.
class UIRotateSetDegrees : public RotateSetDegrees {};

}  // namespace game
