#include "game/presentation/cameras/clear_view.h"

#include <map>

#include "engine/device/screen.h"
#include "engine/physics/physics.h"
#include "engine/scene/world.h"
#include "game/adventure/adv_model.h"
#include "game/presentation/cameras/backdrop/camera_way.h"
#include "game/presentation/cameras/rigs/orbital_cam.h"
#include "game/presentation/cameras/see_through.h"
#include "game/presentation/displays/place/goal_indicator_view.h"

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
/// Between a wall and the player there is so little room that their head would fill the picture.
constexpr float kInFace = 0.9f, kInFaceStill = 1.1f;
constexpr Vec3 kHead{0, 1.5f, 0};
/// The picture is looked at in so many points, across and up, and once in so many frames: things vanish softly.
constexpr int kAcross = 16, kUp = 4, kEvery = 3;
/// The same while the camera stands still: it moves less than this in a frame, in metres.
constexpr int kEveryStill = 15;
constexpr float kStill = 0.001f;
/// Of these points, a thing that covers so many is in the way; it comes back when it covers fewer than the second.
constexpr int kMany = 8, kFew = 4;
/// Even while it vanishes softly, what covers so many would be a veil over the picture: it goes at once.
constexpr int kVeil = 40;
/// What is so near to the camera counts twice.
constexpr float kRightBefore = 1.2f;
/// A house vanishes for what it covers of the picture only on a walk, and so near: others are looked at, unless they
/// cover a third of it.
constexpr float kHouseBefore = 2.5f, kOfHouse = 0.38f;
/// So near, a lantern's post or a trunk would be a strip across the picture.
constexpr float kStrip = 5;
constexpr Vec3 kMiddle{0, 1.2f, 0};
/// Who is shown is looked at there too: so high, and so far to both sides. A thin post hides nobody.
constexpr float kBody[] = {0.6f, 1.1f, 1.4f, 1.6f}, kBodySides[] = {-0.17f, 0, 0.17f};
/// What is right beside who is shown stays, unless it hides them.
constexpr float kRoomBefore = 0.8f, kRoomBeforeBody = 0.2f;

/// The mark that calls the player would hang over nobody without them.
bool IsCalled(const Object& body) {
    const auto calls = [&](const GoalIndicatorView* mark) {
        return mark->IsPresent() && mark->Seen() && mark->StandsOver(body.Position());
    };
    return std::ranges::any_of(engine::World::Instance().FindAll<GoalIndicatorView>(), calls);
}

}  // namespace

bool ClearView::LeavesOut(const Object& body) {
    return std::ranges::any_of(engine::World::Instance().FindAll<ClearView>(), [&](const ClearView* view) {
        return std::ranges::count(view->people_, &body, &Ref<Object>::Get) > 0;
    });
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
        const float low = std::ranges::count(people_, &body, &Ref<Object>::Get) > 0 ? kLowStill : kLow;
        return distance < kBesideWalk || (distance < kCutWalk && head.z > 0 &&
                                          head.y < low * float(engine::Screen::Instance().Height()) && !IsCalled(body));
    }
    const bool isFace = control_->ViewType() == CamType::FACE;
    if (distance < (isFace ? kBesideFace : kBeside)) return true;
    // At the edge of a wide picture somebody may stand, but not reach into it with the hands alone.
    const float place = head.x / float(engine::Screen::Instance().Width()), edge = isFace ? kEdge : 0;
    return distance < kCut && head.z > 0 && (place < edge || place > 1 - edge);
}

bool ClearView::IsInFace(const Object& shown) const {
    if (control_->ViewType() != CamType::DEFAULT) return false;
    const Vec3 way = shown.Position() - object().Position();
    const bool isHidden = std::ranges::count(people_, &shown, &Ref<Object>::Get) > 0;
    return engine::Vec2(way.x, way.z).Length() < (isHidden ? kInFaceStill : kInFace);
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
    const float reach = std::max(Distance(eye, shown->Position() + kMiddle) - kRoomBefore, 0.0f);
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
                     isBody ? ~0u : 1u << engine::Layers::kIgnoreRaycast)) {
                // Bars before somebody are as much in the way as a wall.
                const Object& solid = hit.collider->object();
                auto* thing = isBody ? SeeThrough::Of(solid) : solid.Get<SeeThrough>();
                if (thing && (!only || thing == only))
                    met.emplace(thing, isBack ? length - hit.distance : hit.distance);
            }
        for (const auto& [thing, distance] : met) {
            const bool isLookedAt = !isBody && thing->isHouse && distance > kHouseBefore;
            if (isBody || !thing->isHouse || isWalk)
                covered[thing] += points * (distance < kRightBefore ? 2 : isLookedAt ? kOfHouse : 1);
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
        if (Distance(eye, post) > (thing->isHouse ? kHouseBefore : kStrip) || !IsInPicture(post)) continue;
        // The camera looks over a sign.
        for (const Vec3 point : {post, foot + kMiddle}) look(point, kMany, false, thing);
    }
    std::vector<Ref<SeeThrough>> hidden;
    for (const auto& [thing, points] : covered)
        if (points >= float(std::ranges::count(things_, Ref(*thing)) > 0 ? kFew : kMany)) hidden.emplace_back(thing);
    // An awning doesn't hang in the air without its kiosk.
    for (SeeThrough* part : SeeThrough::All()) {
        const auto isOf = [&](const Ref<SeeThrough>& house) {
            return house->isHouse && house->object().Position() == part->object().Position();
        };
        if (std::ranges::count(hidden, Ref(*part)) == 0 && std::ranges::any_of(hidden, isOf)) hidden.emplace_back(part);
    }
    for (const auto& thing : things_)
        if (thing && std::ranges::count(hidden, thing) == 0) thing->Hide(false, isCut);
    for (const auto& thing : hidden) thing->Hide(true, isCut || covered[thing.Get()] >= kVeil);
    things_ = std::move(hidden);
}

}  // namespace game
