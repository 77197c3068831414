/*
 * Each late frame it copies the main camera's rotation and view, and places itself at
 * `SkyboxCenter` plus a reduced form of that camera's way from `WorldCenter`.
 */
#include "game/presentation/cameras/backdrop/dynamic_skybox_camera.h"

#include "game/presentation/cameras/backdrop/background_camera.h"

namespace game {

using engine::Vec3;

void DynamicSkyboxCamera::Start() {
    cam_ = Get<engine::Camera>();
    if (!cam_) engine::Log::Error("Must be attached to a Camera object");
}

void DynamicSkyboxCamera::LateFrame() {
    const engine::Camera* main = engine::Camera::Main();
    if (!main || !cam_) return;
    object().SetRotation(main->object().Rotation());
    object().SetPosition(SkyboxCenter + Offset(main->object().Position() - WorldCenter));
    BackgroundCamera::CopyView(*main, *cam_);
}

Vec3 DynamicSkyboxCamera::Offset(Vec3 delta) const {
    if (trackingAlgorithm == TrackingAlgorithm::SCALED_LINEAR) return delta * Scale;
    const auto along = [this](float way) {
        // The square loses the sign, so `copysign` puts it back. With a `Scale` of 5, a way of 100
        // gives 2.5 and one of -300 gives -4.5.
        const float square = way * way / 10'000;
        return std::copysign(Scale * square / (1 + square), way);
    };
    return {along(delta.x), along(delta.y), along(delta.z)};
}

}  // namespace game
