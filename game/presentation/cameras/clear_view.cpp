#include "game/presentation/cameras/clear_view.h"

#include <map>

#include "engine/device/screen.h"
#include "engine/physics/physics.h"
#include "game/adventure/adv_model.h"
#include "game/presentation/cameras/rigs/orbital_cam.h"
#include "game/presentation/cameras/see_through.h"

namespace game {

using engine::Object;
using engine::Ref;
using engine::Vec3;

namespace {

/// From the camera to the middle of who isn't drawn: in a talk they would only be a shape at the picture's edge.
constexpr float kBeside = 1.4f, kBesideFace = 2, kBesideWalk = 0.8f;
/// So far may they be whom the picture's edge would cut, in a part of its width.
constexpr float kCut = 3, kEdge = 0.14f;
/// On a walk, who is so near and whose head is lower in the picture, in a part of its height, would only pass as hair
/// and a backpack. They come back a little higher.
constexpr float kCutWalk = 4, kLow = 0.25f, kLowStill = 0.3f;
constexpr Vec3 kHead{0, 1.5f, 0};
/// The picture is looked at in so many points, across and up.
constexpr int kAcross = 8, kUp = 4;
/// Of these points, a thing that covers so many is in the way; it comes back when it covers fewer than the second.
constexpr int kMany = 4, kFew = 2;
constexpr Vec3 kMiddle{0, 1.2f, 0};
/// What is right beside who is shown stays.
constexpr float kRoomBefore = 0.8f;

}  // namespace

void ClearView::Start() {
    control_ = Get<CamControl>();
    cam_ = object().GetBelow<engine::Camera>();
}

void ClearView::LateFrame() {
    if (!control_ || !cam_ || control_->IsWaiting()) return;
    HidePeople();
    HideThings();
}

void ClearView::Disabled() {
    ShowPeople();
    for (const auto& thing : things_)
        if (thing) thing->Hide(false);
    things_.clear();
}

bool ClearView::IsBeside(const Object& body) const {
    const Vec3 way = body.Position() - object().Position();
    const float distance = engine::Vec2(way.x, way.z).Length();
    const auto* orbit = Get<OrbitalCam>();
    const Vec3 head = cam_->WorldToScreen(body.Position() + kHead);
    if (control_->ViewType() == CamType::DEFAULT && !(orbit && orbit->IsArriving())) {
        const float low = std::ranges::count(people_, &body, &Ref<Object>::Get) > 0 ? kLowStill : kLow;
        return distance < kBesideWalk ||
               (distance < kCutWalk && head.z > 0 && head.y < low * float(engine::Screen::Instance().Height()));
    }
    if (control_->ViewType() != CamType::FACE) return distance < kBeside;
    if (distance < kBesideFace) return true;
    const float place = head.x / float(engine::Screen::Instance().Width());
    return distance < kCut && head.z > 0 && (place < kEdge || place > 1 - kEdge);
}

void ClearView::HidePeople() {
    const auto* orbit = Get<OrbitalCam>();
    // On its way back to the player the camera comes from right beside them.
    const bool isLeaving = control_->ViewType() == CamType::DEFAULT && orbit && orbit->IsArriving();
    std::vector<Ref<Object>> near;
    for (const auto& actor : AdvModel::Instance().actors) {
        Object* body = actor->sceneObject.Get();
        if (body && (body != control_->target() || isLeaving) && IsBeside(*body)) near.emplace_back(body);
    }
    if (near == people_) return;
    ShowPeople();
    people_ = std::move(near);
    for (const auto& body : people_)
        for (engine::MeshRenderer* renderer : body->GetAllBelow<engine::MeshRenderer>()) {
            if (!renderer->IsEnabled()) continue;
            renderer->SetEnabled(false);
            notDrawn_.emplace_back(renderer);
        }
}

void ClearView::ShowPeople() {
    for (const auto& renderer : notDrawn_)
        if (renderer) renderer->SetEnabled(true);
    notDrawn_.clear();
    people_.clear();
}

void ClearView::HideThings() {
    const Object* shown = control_->target();
    if (!shown) return;
    const Vec3 eye = cam_->object().Position();
    const float reach = Distance(eye, shown->Position() + kMiddle) - kRoomBefore;
    std::map<SeeThrough*, int> covered;
    for (int x = 0; x < kAcross; ++x)
        for (int y = 0; y < kUp; ++y) {
            const Vec3 point{(float(x) + 0.5f) / kAcross, (float(y) + 0.5f) / kUp, 1};
            const engine::Ray ray{eye, (cam_->ViewportToWorld(point) - eye).Normalized()};
            for (const engine::RayHit& hit : engine::Physics::Instance().RaycastAll(
                     ray, std::max(reach, 0.0f), 1u << engine::Layers::kIgnoreRaycast))
                if (auto* thing = hit.collider->object().Get<SeeThrough>()) ++covered[thing];
        }
    std::vector<Ref<SeeThrough>> hidden;
    for (const auto& [thing, points] : covered)
        if (points >= (std::ranges::count(things_, Ref(*thing)) > 0 ? kFew : kMany)) hidden.emplace_back(thing);
    for (const auto& thing : things_)
        if (thing) thing->Hide(false);
    for (const auto& thing : hidden) thing->Hide(true);
    things_ = std::move(hidden);
}

}  // namespace game
