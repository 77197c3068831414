#include "game/presentation/cameras/rigs/face_cam.h"

#include "engine/core/clock.h"
#include "game/adventure/adv_model.h"
#include "game/presentation/cameras/backdrop/camera_way.h"

namespace game {

using engine::Object;
using engine::Quat;
using engine::Vec3;

namespace {

/// How near to the camera's view somebody may stand, from their middle.
constexpr float kRoomForPerson = 0.42f;
/// Nothing stands right behind the camera.
constexpr float kRoomBehind = 1.15f;
/// From the camera to the middle of who isn't drawn.
constexpr float kBeside = 1.4f;
/// Who only walks past doesn't make the camera move.
constexpr float kPatience = 0.4f;

}  // namespace

void FaceCam::LookAt(Object& body, Vec3 lookPoint) {
    const bool isNew = std::exchange(lookAt, body) != engine::Ref(body);
    lookAtTarget = body.GetBelow<FaceCamTarget>();
    lookOffset = lookPoint;
    if (!lookAtTarget || !isNew) return;
    side_ = {};
    ChooseSide();
}

void FaceCam::Frame() {
    if (lookAtTarget)
        ShowMarked();
    else
        ShowUnmarked();
    HideBystanders();
}

void FaceCam::Disabled() { ShowBystanders(); }

void FaceCam::ShowMarked() {
    hidden_ = Sees(side_) ? 0 : hidden_ + engine::Clock::Instance().Frame();
    if (hidden_ > kPatience) {
        hidden_ = 0;
        ChooseSide();
    }
    const auto towardsFace = [&] { return Quat::Look(lookAtTarget->GetTarget() - object().Position()); };
    const Quat shown = towardsFace().Inverse() * object().Rotation();
    MoveTo(Place(side_), lookSpring);
    ZoomTo(lookAtTarget->FOV, FOVSpring);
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
                if (std::abs(side.turn - side_.turn) > 1 || side.distance != side_.distance) BeginView();
                side_ = side;
                return;
            }
        }
    }
}

void FaceCam::HideBystanders() {
    const Vec3 camera = object().Position();
    std::vector<engine::Ref<Object>> beside;
    for (const auto& actor : AdvModel::Instance().actors) {
        Object* body = actor->sceneObject.Get();
        if (!body || lookAt == engine::Ref(body)) continue;
        const Vec3 way = body->Position() - camera;
        if (engine::Vec2(way.x, way.z).Length() < kBeside) beside.emplace_back(body);
    }
    if (beside == bystanders_) return;
    ShowBystanders();
    bystanders_ = std::move(beside);
    for (const auto& body : bystanders_)
        for (engine::MeshRenderer* renderer : body->GetAllBelow<engine::MeshRenderer>()) {
            if (!renderer->IsEnabled()) continue;
            renderer->SetEnabled(false);
            notDrawn_.emplace_back(renderer);
        }
}

void FaceCam::ShowBystanders() {
    for (const auto& renderer : notDrawn_)
        if (renderer) renderer->SetEnabled(true);
    notDrawn_.clear();
    bystanders_.clear();
}

}  // namespace game
