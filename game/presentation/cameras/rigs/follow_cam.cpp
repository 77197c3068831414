/*
 * Each frame the camera is pulled to an offset that turns with the followed body, then turned
 * towards that body's look point.
 */
#include "game/presentation/cameras/rigs/follow_cam.h"

#include "game/presentation/cameras/look_point.h"
#include "game/presentation/cameras/rigs/face_cam_target.h"

namespace game {

void FollowCam::Frame() {
    const engine::Object* target = Followed();
    if (!target) return;
    const auto* face = target->GetBelow<FaceCamTarget>();
    const engine::Vec3 base = face ? target->ToWorld(face->cameraPosition) : LookPoint(*target);
    MoveTo(base + target->Rotation() * offset, lookSpring);
    // Aimed from where MoveTo has just put the camera.
    TurnTo(engine::Quat::Look(LookPoint(*target) - object().Position()), rotationSpring);
    KeepZoom(lookSpring);
}

}  // namespace game
