/*
 * Places the object on a sphere around a point 1.6 above the target's origin and turns it to that
 * point. Mouse movement gathers in two angles that outlive the frame, so with the button up the
 * view keeps its last angle to the target.
 */
#include "game/presentation/cameras/rigs/third_person_cam.h"

#include "engine/device/input.h"
#include "game/presentation/cameras/rigs/sphere_place.h"

namespace game {

using engine::Vec3;

namespace {
constexpr float kDistance = 4, kSteepest = 90;
constexpr Vec3 kLookPoint{0, 1.6f, 0};
}  // namespace

void ThirdPersonCam::Start() {
    cam_ = object().GetBelow<engine::Camera>();
    camControl_ = Get<CamControl>();
}

void ThirdPersonCam::Enabled() {
    if (cam_) cam_->fieldOfView = FOV;
}

void ThirdPersonCam::Frame() {
    ReadMouse();
    const engine::Object* target = camControl_ ? camControl_->target() : nullptr;
    // By now the mouse has been read, so the angles change even while nobody is followed.
    if (!target) return;
    object().SetPosition(target->ToWorld(kLookPoint + OnSphere(kDistance, xPos, -yPos)));
    object().LookAt(target->ToWorld(kLookPoint));
}

void ThirdPersonCam::ReadMouse() {
    const engine::Input& input = engine::Input::Instance();
    buttons_.Read();
    userInputActive = buttons_.Has(HeldButtons::kRight);
    if (!userInputActive) return;
    // Up and down tilts, left and right circles. At 89 degrees a movement of 1 with sensitivity 2
    // gives 91, held at 90.
    xPos = std::clamp(xPos + input.Axis("Mouse Y") * sensitivity, -kSteepest, kSteepest);
    yPos = WrappedAngle(yPos + input.Axis("Mouse X") * sensitivity);
}

}  // namespace game
