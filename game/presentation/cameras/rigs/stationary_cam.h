/*
 * Holds the settings of a rig that takes place and rotation from the camera spot and looks at
 * nobody.
 */
#pragma once

#include "game/presentation/cameras/rigs/spring_rig.h"

namespace game {

/// From a camera spot, as it looks.
class StationaryCam : public SpringRig {
public:
    float FOV = 60;
    // The part of the remaining turn that goes in a second.
    float rotationSpring = 1;
    /// Of the way.
    float lookSpring = 1;
    // Along the world's axes: the spot's rotation doesn't turn it.
    engine::Vec3 offset;

    static constexpr auto Fields() {
        using engine::Field;
        using Cam = StationaryCam;
        return ListFields(Field("FOV", &Cam::FOV), Field("rotationSpring", &Cam::rotationSpring),
                          Field("lookSpring", &Cam::lookSpring), Field("offset", &Cam::offset),
                          Field("easeIn", &Cam::easeIn));
    }

protected:
    void Enabled() override;
    void Frame() override;
};

}  // namespace game
