#pragma once

#include "engine/scene/object.h"

namespace game {

/// On somebody's body: where cameras that follow them look.
class ThirdCamTarget : public engine::Component {
public:
    /// In the body's own space.
    engine::Vec3 cameraLookTarget;

    engine::Vec3 GetTarget() const { return object().ToWorld(cameraLookTarget); }

    static constexpr auto Fields() {
        return ListFields(engine::Field("cameraLookTarget", &ThirdCamTarget::cameraLookTarget));
    }
};

}  // namespace game
