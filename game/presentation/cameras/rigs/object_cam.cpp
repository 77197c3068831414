/*
 * While a mouse button is held its axes add to two angles, the wheel scales the radius, and Frame
 * puts the camera on that ball round the target.
 */
#include "game/presentation/cameras/rigs/object_cam.h"

#include "engine/device/input.h"
#include "engine/widgets/touch/touch_events.h"
#include "game/presentation/cameras/rigs/sphere_place.h"

namespace game {

using engine::Input;
using engine::Key;

void ObjectCam::Start() {
    if (!target) target = engine::Object::New("Look Target", object().Parent());
    auto& nobody = engine::TouchEvents::Instance().fallback;
    if (!nobody) nobody = object();
}

void ObjectCam::Frame() {
    Read();
    if (!target) return;
    object().SetPosition(target->ToWorld(OnSphere(radius, centerVerticalAngle + xPos, centerHorizontalAngle - yPos)));
    object().LookAt(target->Position());
}

void ObjectCam::Read() {
    const Input& input = Input::Instance();
    buttons_.Read();
    if (buttons_.Has(HeldButtons::kLeft) || buttons_.Has(HeldButtons::kRight)) {
        // With the default range of 90 this stays within 45 either way, so 40 to 130 degrees from
        // straight above.
        xPos = LimitedAngle(xPos + input.Axis("Mouse Y") * sensitivity, rangeOfMotion / 2);
        yPos = WrappedAngle(yPos + input.Axis("Mouse X") * sensitivity);
    }
    float pace = input.IsHeld(Key::Shift) ? 2 : 1;
    if (input.IsHeld(Key::Control)) pace /= 2;
    // Taking the wheel's steps leaves 0 behind, so one scroll counts in one frame.
    const float zoom = input.Axis("Camera Zoom") + std::exchange(wheel_, 0.0f);
    // A step is a part of the radius: at 15, one unit goes 15 * 0.16 = 2.4 nearer, to 12.6.
    radius = std::clamp(radius - pace * zoom * radius * zoomSensitivity, minRadius, maxRadius);
}

}  // namespace game
