#include "game/presentation/cameras/rigs/face_cam.h"

#include "engine/core/clock.h"
#include "game/presentation/cameras/camera_way.h"

namespace game {

using engine::Object;
using engine::Quat;
using engine::Vec3;

namespace {

/// How near to the camera's view somebody may stand, from their middle.
constexpr float kRoomForPerson = 0.42f;
/// Nothing stands right behind the camera.
constexpr float kRoomBehind = 1.15f;
/// Who only walks past doesn't make the camera move.
constexpr float kPatience = 0.4f;

}  // namespace

void FaceCam::LookAt(Object& body, Vec3 lookPoint) {
    const bool isNew = std::exchange(lookAt, body) != engine::Ref(body);
    lookAtTarget = body.GetBelow<FaceCamTarget>();
    lookOffset = lookPoint;
    if (isNew) side_.reset();
}

void FaceCam::Frame() {
    if (lookAtTarget)
        ShowMarked();
    else
        ShowUnmarked();
}

void FaceCam::ShowMarked() {
    if (IsWaiting()) return;
    hidden_ = !side_ || Sees(*side_) ? 0 : hidden_ + engine::Clock::Instance().Frame();
    if (!side_ || hidden_ > kPatience) {
        hidden_ = 0;
        ChooseSide();
    }
    const auto towardsFace = [&] { return Quat::Look(lookAtTarget->GetTarget() - object().Position()); };
    const Quat shown = towardsFace().Inverse() * object().Rotation();
    MoveTo(Place(*side_), lookSpring, lookAtTarget->GetTarget());
    // Room for a face is made by its size, whatever the screen's shape.
    const float wanted = lookAtTarget->FOV / faceSize;
    ZoomTo(cam_ ? cam_->FieldOfViewFor(wanted) : wanted, FOVSpring);
    // The face keeps its place in the picture while the camera goes round it, and only the spring moves it there.
    if (easeIn > 0) object().SetRotation(towardsFace() * shown);
    TurnTo(towardsFace() * Aside(), rotationSpring);
}

void FaceCam::ShowUnmarked() {
    if (cam_) cam_->fieldOfView = FOV;
    if (!lookAt) return;
    const Vec3 aside = lookAt->Rotation() * offset;
    MoveTo(lookAt->Position() + aside, lookSpring);
    TurnTo(Quat::Look(lookOffset - aside), rotationSpring);
}

Quat FaceCam::Aside() const {
    if (!cam_) return {};
    const auto [bottomLeft, topLeft, topRight, bottomRight] = cam_->Corners(cam_->near);
    const Vec3 ahead{Distance(bottomLeft, bottomRight) * faceScreenPosition.x,
                     Distance(bottomLeft, topLeft) * faceScreenPosition.y, cam_->near};
    return Quat::FromTo(ahead.Normalized(), Vec3::Forward());
}

Vec3 FaceCam::Place(Side side) const {
    const Vec3 face = lookAtTarget->GetTarget(), way = lookAtTarget->GetPosition() - face;
    return face + Quat::FromEuler({0, side.turn, 0}) * way * side.distance;
}

bool FaceCam::Sees(Side side) const {
    const Vec3 face = lookAtTarget->GetTarget(), place = Place(side);
    return !CameraWay::CrossesWall(face, face + (place - face) * kRoomBehind) &&
           !CameraWay::PassesSomebody(face, place, kRoomForPerson, lookAt.Get());
}

void FaceCam::ChooseSide() {
    const Side before = side_.value_or(Side());
    side_ = before;
    // The same view from the face's other side.
    const Vec3 ahead = lookAt->Forward(), way = lookAtTarget->GetPosition() - lookAtTarget->GetTarget();
    const float aside = std::remainder(std::atan2(ahead.x, ahead.z) - std::atan2(way.x, way.z),
                                       2 * std::numbers::pi_v<float>) *
                        engine::kRadiansToDegrees;
    for (const float distance : {1.0f, 0.8f, 0.6f}) {
        for (const float more : {0.0f, 12.0f, 24.0f, 36.0f, -12.0f}) {
            const float further = aside > 0 ? -more : more;
            for (const Side side : {Side{further, distance}, Side{2 * aside - further, distance}}) {
                if (!Sees(side)) continue;
                if (std::abs(side.turn - before.turn) > 1 || side.distance != before.distance) BeginView();
                side_ = side;
                return;
            }
        }
    }
}

}  // namespace game
