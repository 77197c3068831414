#pragma once

#include "game/presentation/cameras/rigs/spring_rig.h"

namespace game {

/// From a fixed place beside something, at where it stands; people are looked at in their middle.
class FirstPersonCam : public SpringRig {
public:
    float rotationSpring = 1;
    /// Of the way.
    float lookSpring = 1;
    /// To the right, up and ahead.
    engine::Vec3 offset{0, 1.6f, 0};

    static constexpr auto Fields() {
        using engine::Field;
        using Cam = FirstPersonCam;
        return ListFields(Field("rotationSpring", &Cam::rotationSpring), Field("lookSpring", &Cam::lookSpring),
                          Field("offset", &Cam::offset), Field("easeIn", &Cam::easeIn));
    }

protected:
    void Frame() override;
};

}  // namespace game
