/*
 * Gives its own camera the main camera's projection settings and viewport in each late frame,
 * while position and rotation stay its own. If either camera is missing, nothing is copied.
 */
#include "game/presentation/cameras/backdrop/background_camera.h"

namespace game {

void BackgroundCamera::CopyView(const engine::Camera& main, engine::Camera& camera) {
    camera.orthographic = main.orthographic;
    camera.fieldOfView = main.fieldOfView;
    camera.leastAspect = main.leastAspect;
    camera.viewport = main.viewport;
}

void BackgroundCamera::Start() {
    cam_ = Get<engine::Camera>();
    if (!cam_) engine::Log::Error("Must be attached to a Camera object");
}

void BackgroundCamera::LateFrame() {
    const engine::Camera* main = engine::Camera::Main();
    if (main && cam_) CopyView(*main, *cam_);
}

}  // namespace game
