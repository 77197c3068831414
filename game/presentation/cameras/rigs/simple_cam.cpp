/*
 * Frame pulls the camera and its zoom to the camera spot, and a new target can start a routine
 * that turns the view partly towards it, beside the moves.
 */
#include "game/presentation/cameras/rigs/simple_cam.h"

#include "engine/core/clock.h"
#include "engine/core/routine.h"
#include "game/presentation/cameras/look_point.h"

namespace game {

using engine::Clock;
using engine::Quat;

namespace {
/// Two views less than this apart are the same, in degrees.
constexpr float kSame = 0.16f;
}  // namespace

void SimpleCam::Enabled() {
    SpringRig::Enabled();
    if (cam_ && easeIn == 0) cam_->fieldOfView = FOV;
}

void SimpleCam::Disabled() {
    turn_.Stop();
    // Forgotten, so that the same target counts as new when the rig is switched on again.
    lookAt_ = nullptr;
}

void SimpleCam::Frame() {
    engine::Object* target = Followed();
    if (!target || IsWaiting()) return;
    const bool isNewTarget = lookAt_ != engine::Ref(target);
    lookAt_ = target;
    const engine::Vec3 place = camControl_->camPosition + offset;
    MoveTo(place, moveSpring, place + camControl_->camRotation * engine::Vec3::Forward());
    ZoomTo(FOV, moveSpring);
    if (IsCut()) object().SetRotation(camControl_->camRotation);
    if (!isNewTarget || !turn_.IsDone()) return;
    // While it flies to the spot, the view is the one from there, wherever it comes from.
    const engine::Vec3 eye = easeIn > 0 ? camControl_->camPosition + offset : object().Position();
    const Quat towards = Quat::Look(LookPoint(*target) - eye);
    // From the spot's own view: with 0.25, a face 40 degrees aside is turned to by 10.
    turn_ = Run(Turn(Slerp(camControl_->camRotation, towards, lookAtClamp)));
}

engine::Routine SimpleCam::Turn(Quat goal) {
    const double begin = Clock::Instance().GameTime();
    do {
        const float since = float(Clock::Instance().GameTime() - begin);
        // Each step starts from the rotation already reached and takes a growing part of the rest.
        // Once `rotationSpring` is over the part is 1, which also ends a turn of 0 seconds without
        // dividing by it.
        object().SetRotation(Slerp(object().Rotation(), goal, since < rotationSpring ? since / rotationSpring : 1));
        co_await engine::NextFrame();
    } while (AngleBetween(object().Rotation(), goal) > kSame);
}

}  // namespace game
