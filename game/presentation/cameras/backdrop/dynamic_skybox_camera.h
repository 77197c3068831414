#pragma once

#include "engine/render/camera.h"

namespace game {

/// Looks at a small scene behind the world: it turns and sees as the main camera does, and moves a little as that one
/// does, so that what is near in there passes what is far.
class DynamicSkyboxCamera : public engine::Component {
public:
    enum class TrackingAlgorithm {
        /// Never further from the centre than `Scale` on each axis.
        SCALED_ASYMPTOTIC,
        /// `Scale` times the main camera's way.
        SCALED_LINEAR
    };

    /// After all that moves the main camera.
    static constexpr int kLateOrder = 100;

    engine::Vec3 WorldCenter;
    engine::Vec3 SkyboxCenter;
    float Scale = 5;
    TrackingAlgorithm trackingAlgorithm = TrackingAlgorithm::SCALED_ASYMPTOTIC;

protected:
    void Start() override;
    void LateFrame() override;

private:
    engine::Vec3 Offset(engine::Vec3 delta) const;

    engine::Ref<engine::Camera> cam_;
};

}  // namespace game
