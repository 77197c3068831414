/*
 * Moves and turns its object straight from the input of the frame, and takes over from a
 * `BezierCam` on the same object as soon as the player steers. The pointer's last place is the one
 * thing kept between frames.
 */
#include "game/devtools/places/fly_camera.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/device/input.h"
#include "game/presentation/cameras/rigs/bezier_cam.h"

namespace game {

using engine::Input;
using engine::Key;
using engine::Vec3;

namespace {
constexpr float kMetresASecond = 4, kFaster = 4, kDegreesAPixel = 0.2f, kSteepest = 89;
}

void FlyCamera::Frame() {
    const Input& input = Input::Instance();
    if (input.IsPointerDown() && last_) {
        const engine::Vec2 way = input.Pointer() - *last_;
        Vec3 turn = object().Rotation().Euler();
        // Brings the pitch to both sides of zero before it is clamped: 350 becomes -10. Without
        // this, looking slightly up would jump to the limit of 89.
        if (turn.x > 180) turn.x -= 360;
        object().SetRotation(engine::Quat::FromEuler(
            {std::clamp(turn.x - way.y * kDegreesAPixel, -kSteepest, kSteepest), turn.y + way.x * kDegreesAPixel, 0}));
    }
    // Forgotten on release, so the next drag starts from its own first point and the view doesn't
    // leap.
    last_ = input.IsPointerDown() ? std::optional(input.Pointer()) : std::nullopt;

    const float up = float(input.IsHeldAt(Key::E)) - float(input.IsHeldAt(Key::Q));
    // Sideways and forwards follow the view, while E and Q go along the world's vertical.
    const Vec3 way = object().Rotation() * Vec3{input.Axis("Horizontal"), 0, input.Axis("Vertical")} + Vec3::Up() * up;
    auto* flight = Get<BezierCam>();
    // Otherwise the flight and the hand would both move the object.
    if (flight && (input.IsPointerDown() || way != Vec3())) {
        flight->Abort();
        flight->AbortLookOnly();
    }
    const float speed = kMetresASecond * (input.IsHeld(Key::Shift) ? kFaster : 1);
    object().SetPosition(object().Position() + way * speed * engine::Clock::Instance().UnscaledFrame());
}

}  // namespace game
