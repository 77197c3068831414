/*
 * Reads the target that a marker keeps and turns it into world space from the body itself, even if
 * the marker sits on a child.
 */
#include "game/presentation/cameras/look_point.h"

#include "game/presentation/cameras/rigs/face_cam_target.h"
#include "game/presentation/cameras/rigs/third_cam_target.h"

namespace game {

engine::Vec3 LookPoint(const engine::Object& body) {
    if (const auto* face = body.GetBelow<FaceCamTarget>()) return body.ToWorld(face->cameraLookTarget);
    if (const auto* third = body.GetBelow<ThirdCamTarget>()) return body.ToWorld(third->cameraLookTarget);
    return body.Position();
}

}  // namespace game
