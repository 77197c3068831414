#pragma once

#include "engine/scene/object.h"

namespace game {

/// On somebody's body: where their face is seen from, and how near.
class FaceCamTarget : public engine::Component {
public:
    // In the body's own space.
    engine::Vec3 cameraPosition;
    engine::Vec3 cameraLookTarget;
    float FOV = 60;

    engine::Vec3 GetPosition() const { return object().ToWorld(cameraPosition); }
    engine::Vec3 GetTarget() const { return object().ToWorld(cameraLookTarget); }
    engine::Quat GetRotation() const { return engine::Quat::Look(GetTarget() - GetPosition()); }

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("cameraPosition", &FaceCamTarget::cameraPosition),
                          Field("cameraLookTarget", &FaceCamTarget::cameraLookTarget),
                          Field("FOV", &FaceCamTarget::FOV));
    }
};

}  // namespace game
