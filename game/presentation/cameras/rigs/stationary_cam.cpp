/*
 * The camera and its zoom are pulled to the spot of CamControl, with the spot's own rotation.
 */
#include "game/presentation/cameras/rigs/stationary_cam.h"

namespace game {

void StationaryCam::Enabled() {
    SpringRig::Enabled();
    // With an `easeIn`, ZoomTo brings it there bit by bit.
    if (cam_ && easeIn == 0) cam_->fieldOfView = FOV;
}

void StationaryCam::Frame() {
    if (!camControl_) return;
    const engine::Vec3 place = camControl_->camPosition + offset;
    MoveTo(place, lookSpring, place + camControl_->camRotation * engine::Vec3::Forward());
    TurnTo(camControl_->camRotation, rotationSpring);
    ZoomTo(FOV, lookSpring);
}

}  // namespace game
