#include "game/presentation/cameras/clear_view.h"

#include <map>

#include "engine/device/screen.h"
#include "engine/physics/physics.h"
#include "engine/scene/world.h"
#include "game/adventure/adv_model.h"
#include "game/adventure/quest/caller.h"
#include "game/core/common_layers.h"
#include "game/core/common_tags.h"
#include "game/presentation/cameras/camera_way.h"
#include "game/presentation/cameras/rigs/orbital_cam.h"
#include "game/presentation/cameras/see_through.h"
#include "game/presentation/cameras/sight.h"

namespace game {

using engine::Object;
using engine::Ref;
using engine::Vec3;

namespace {

constexpr Vec3 kHead{0, 1.5f, 0}, kMiddle{0, 1.2f, 0};
/// Who isn't drawn comes back when they are so much farther away, and a thing when it covers so much less.
constexpr float kAgain = 1.2f, kFewer = 0.5f;
/// The picture is looked at once in so many frames: things vanish softly.
constexpr int kEvery = 3;
/// The same while the camera stands still: it moves less than this in a frame, in metres.
constexpr int kEveryStill = 15;
constexpr float kStill = 0.001f;
/// Who is shown is looked at there too: so high, and so far to both sides. A thin post hides nobody.
constexpr float kBody[] = {0.6f, 1.1f, 1.4f, 1.6f}, kBodySides[] = {-0.17f, 0, 0.17f};
constexpr float kRoomBeforeBody = 0.2f;

/// Whose mark would hang over nobody.
bool IsCalled(const Object& body) {
    const auto caller = Caller();
    return caller && caller->sceneObject == &body;
}

}  // namespace

bool ClearView::LeavesOut(const Object& body) {
    return std::ranges::any_of(engine::World::Instance().FindAll<ClearView>(),
                               [&](const ClearView* view) { return view->IsLeftOut(body); });
}

bool ClearView::IsLeftOut(const Object& body) const {
    return std::ranges::count(people_, &body, &Ref<Object>::Get) > 0;
}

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
        const float height = low * (IsLeftOut(body) ? kAgain : 1);
        return distance < besideWalk ||
               (distance < cutWalk && head.z > 0 && head.y < height * float(engine::Screen::Instance().Height()) &&
                !IsCalled(body));
    }
    const bool isFace = control_->ViewType() == CamType::FACE;
    if (distance < (isFace ? besideFace : besideTalk)) return true;
    // At the edge of a wide picture somebody may stand, but not reach into it with the hands alone.
    const float place = head.x / float(engine::Screen::Instance().Width()), margin = isFace ? edge : 0;
    return distance < cutTalk && head.z > 0 && (place < margin || place > 1 - margin);
}

bool ClearView::IsInFace(const Object& shown) const {
    if (control_->ViewType() != CamType::DEFAULT) return false;
    const Vec3 way = shown.Position() - object().Position();
    return engine::Vec2(way.x, way.z).Length() < inFace * (IsLeftOut(shown) ? kAgain : 1);
}

void ClearView::HidePeople() {
    const auto* orbit = Get<OrbitalCam>();
    // On its way back to the player the camera comes from right beside them.
    const bool isLeaving = control_->ViewType() == CamType::DEFAULT && orbit && orbit->IsArriving();
    std::vector<Ref<Object>> near;
    for (const auto& actor : AdvModel::Instance().actors) {
        Object* body = actor->sceneObject.Get();
        if (!body) continue;
        const bool isShown = body == control_->target() && !isLeaving;
        if (isShown ? IsInFace(*body) : IsBeside(*body)) near.emplace_back(body);
    }
    if (near == people_) return;
    ShowPeople();
    people_ = std::move(near);
    for (const auto& body : people_) {
        // Who isn't drawn isn't tapped either.
        body->SetLayer(engine::Layers::kIgnoreRaycast);
        for (engine::MeshRenderer* renderer : body->GetAllBelow<engine::MeshRenderer>()) {
            if (!renderer->IsEnabled()) continue;
            renderer->SetEnabled(false);
            notDrawn_.emplace_back(renderer);
        }
    }
}

void ClearView::ShowPeople() {
    for (const auto& body : people_)
        if (body && body->Tag() != CommonTags::Player) body->SetLayer(Layers::Instance().Actor_int);
    for (const auto& renderer : notDrawn_)
        if (renderer) renderer->SetEnabled(true);
    notDrawn_.clear();
    people_.clear();
}

bool ClearView::IsInPicture(Vec3 point) const {
    const Vec3 place = cam_->WorldToScreen(point);
    return place.z > 0 && place.x > 0 && place.x < float(engine::Screen::Instance().Width());
}

void ClearView::HideThings() {
    const Object* shown = control_->target();
    if (!shown) return;
    const Vec3 eye = cam_->object().Position();
    const Vec3 before = std::exchange(eye_, eye);
    const bool isCut = CameraWay::IsJump(before, eye);
    if (++frame_ % (Distance(before, eye) < kStill ? kEveryStill : kEvery) != 0 && !isCut) return;
    const float reach = std::max(Distance(eye, shown->Position() + kMiddle) - roomBefore, 0.0f);
    const bool isWalk = control_->ViewType() == CamType::DEFAULT;
    std::map<SeeThrough*, float> covered;
    const auto look = [&](Vec3 point, float points, bool isBody, const SeeThrough* only = nullptr) {
        const Vec3 way = (point - eye).Normalized();
        const float length = isBody ? std::max(Distance(eye, point) - kRoomBeforeBody, 0.0f) : reach;
        // There and back: of a crown that the camera stands in, only the far side is met.
        std::map<SeeThrough*, float> met;
        for (const bool isBack : {false, true})
            for (const engine::RayHit& hit : engine::Physics::Instance().RaycastAll(
                     {isBack ? eye + way * length : eye, isBack ? -way : way}, length,
                     isBody ? ~0u : 1u << Sight::CameraStopLayer() | 1u << engine::Layers::kIgnoreRaycast)) {
                // Bars before somebody are as much in the way as a wall.
                const Object& solid = hit.collider->object();
                auto* thing = isBody ? SeeThrough::Of(solid) : solid.Get<SeeThrough>();
                if (thing && (!only || thing == only))
                    met.emplace(thing, isBack ? length - hit.distance : hit.distance);
            }
        for (const auto& [thing, distance] : met) {
            const bool isLookedAt = !isBody && thing->isHouse && distance > houseBefore;
            if (isBody || !thing->isHouse || isWalk)
                covered[thing] += points * (distance < rightBefore ? 2 : isLookedAt ? ofHouse : 1);
        }
    };
    for (int x = 0; x < kAcross; ++x)
        for (int y = 0; y < kUp; ++y)
            look(cam_->ViewportToWorld({(float(x) + 0.5f) / kAcross, (float(y) + 0.5f) / kUp, 1}), 1, false);
    for (const float height : kBody)
        for (const float side : kBodySides)
            look(shown->Position() + Vec3{0, height, 0} + cam_->object().Right() * side, 1, true);
    for (const SeeThrough* thing : SeeThrough::All()) {
        const Vec3 foot = thing->object().Position(), post{foot.x, eye.y, foot.z};
        if (Distance(eye, post) > (thing->isHouse ? houseBefore : strip) || !IsInPicture(post)) continue;
        // The camera looks over a sign.
        for (const Vec3 point : {post, foot + kMiddle}) look(point, many, false, thing);
    }
    std::vector<Ref<SeeThrough>> hidden;
    for (const auto& [thing, points] : covered)
        if (points >= many * (std::ranges::count(things_, Ref(*thing)) > 0 ? kFewer : 1)) hidden.emplace_back(thing);
    for (SeeThrough* part : SeeThrough::All())
        if (part->house && std::ranges::count(hidden, part->house) > 0 && std::ranges::count(hidden, Ref(*part)) == 0)
            hidden.emplace_back(part);
    for (const auto& thing : things_)
        if (thing && std::ranges::count(hidden, thing) == 0) thing->Hide(false, isCut);
    for (const auto& thing : hidden) thing->Hide(true, isCut || covered[thing.Get()] >= veil);
    things_ = std::move(hidden);
}

}  // namespace game
