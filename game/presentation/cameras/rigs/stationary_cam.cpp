#include "game/presentation/cameras/rigs/stationary_cam.h"

namespace game {

void StationaryCam::Enabled() {
    SpringRig::Enabled();
    if (cam_ && easeIn == 0) cam_->fieldOfView = FOV;
}

void StationaryCam::Frame() {
    if (!camControl_) return;
    MoveTo(camControl_->camPosition + offset, lookSpring);
    TurnTo(camControl_->camRotation, rotationSpring);
    ZoomTo(FOV, lookSpring);
}

}  // namespace game
