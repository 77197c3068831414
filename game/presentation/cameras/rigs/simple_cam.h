#pragma once

#include "game/presentation/cameras/rigs/spring_rig.h"

namespace game {

/// From a camera spot. It turns a part of the way towards whom it shows, once for each.
class SimpleCam : public SpringRig {
public:
    float FOV = 60;
    /// Seconds that the turn takes.
    float rotationSpring = 1;
    float moveSpring = 4;
    engine::Vec3 offset;
    /// The part of the turn from the spot's own view to the face.
    float lookAtClamp = 0.25f;

    static constexpr auto Fields() {
        using engine::Field;
        using Cam = SimpleCam;
        return ListFields(Field("FOV", &Cam::FOV), Field("rotationSpring", &Cam::rotationSpring),
                          Field("moveSpring", &Cam::moveSpring), Field("offset", &Cam::offset),
                          Field("lookAtClamp", &Cam::lookAtClamp), Field("easeIn", &Cam::easeIn));
    }

protected:
    void Enabled() override;
    void Frame() override;
    void Disabled() override;

private:
    engine::Routine Turn(engine::Quat goal);

    engine::Ref<engine::Object> lookAt_;
    engine::RoutineHandle turn_;
};

}  // namespace game
