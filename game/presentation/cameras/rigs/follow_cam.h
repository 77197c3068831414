#pragma once

#include "game/presentation/cameras/rigs/spring_rig.h"

namespace game {

/// From behind somebody, at their face.
class FollowCam : public SpringRig {
public:
    float rotationSpring = 1;
    /// Of the way.
    float lookSpring = 1;
    /// To the right, up and ahead of where their face is seen from.
    engine::Vec3 offset{0, 0.2f, -1.5f};

    static constexpr auto Fields() {
        using engine::Field;
        using Cam = FollowCam;
        return ListFields(Field("rotationSpring", &Cam::rotationSpring), Field("lookSpring", &Cam::lookSpring),
                          Field("offset", &Cam::offset), Field("easeIn", &Cam::easeIn));
    }

protected:
    void Frame() override;
};

}  // namespace game
