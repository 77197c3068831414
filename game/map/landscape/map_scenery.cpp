/*
 * Independent components for the scenery of the map in three dimensions, each changing its own
 * object, or those around it, from its frame methods. Some follow a position, such as the limits
 * that mapcameralimitdolly keeps and MapBackgroundVertScroll reads to place the background; others
 * follow the game time or the distance to the map's camera. Small helpers at the top do the
 * clamping, the ramps and the walk through the children that several of them need.
 */
#include "game/map/landscape/map_scenery.h"

#include <algorithm>
#include <cmath>
#include <random>

#include "engine/animation/animator.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/device/screen.h"
#include "engine/render/mesh.h"
#include "engine/scene/world.h"
#include "engine/widgets/label.h"
#include "engine/widgets/texture_view.h"
#include "engine/widgets/touch/touch_events.h"

namespace game {

using engine::Clamp01;
using engine::Clock;
using engine::Log;
using engine::Object;
using engine::Vec2;
using engine::Vec3;

namespace {

Object* MapCamera() { return engine::World::Instance().FindByName("3DMapCamera"); }

/// Where the upper bound is the lower one too, that one counts.
float Limited(float value, Vec2 limits) { return value > limits.y ? limits.y : std::max(value, limits.x); }

// Lists an object before its children and finishes one child's branch before the next;
// SetTextureDepth builds on this order.
void CollectDown(Object& object, std::vector<Object*>& all) {
    all.push_back(&object);
    for (Object* child : object.Children()) CollectDown(*child, all);
}

/// How far something is, 0..1, on a ramp that is as long as its end's distance.
float Ramp(float distance, float start, float end) { return end > 0 ? Clamp01((distance - start) / end) : 1; }

/// Buttons stand at the edges; in the middle, a touch that another camera takes belongs to a page.
bool IsUnderPage(const Object& object) {
    const engine::Screen& screen = engine::Screen::Instance();
    const auto hit = engine::TouchEvents::Instance().At(Vec2{float(screen.Width()), float(screen.Height())} * 0.5f);
    // Nothing hit in the middle of the screen, or a camera that sees the object's own layer too,
    // means that no page covers it.
    return hit && hit->camera && !hit->camera->Sees(object.Layer());
}

}  // namespace

void mapcameralimitdolly::LateFrame() {
    if (!limitX && !limitY && !limitZ) return;
    Vec3 place = object().Position();
    if (limitX) place.x = Limited(place.x, xLimits);
    if (limitY) place.y = Limited(place.y, yLimits);
    if (limitZ) place.z = Limited(place.z, zLimits);
    object().SetPosition(place);
}

void MapBackgroundVertScroll::Start() {
    startPos_ = object().LocalPosition();
    if (mapParent) mapCamLimitDolly_ = mapParent->Get<mapcameralimitdolly>();
}

void MapBackgroundVertScroll::Frame() {
    if (!mapParent || !mapCamLimitDolly_) return;
    const auto [least, most] = mapCamLimitDolly_->zLimits;
    // The signed way that the map travels until the background is at its end. With limits of -10
    // and 0 and an endPosAt of 0.5 it is -5, so a map at -2.5 puts the background halfway.
    const float whole = (least - most) * endPosAt - most;
    // Without a way to go, the division below would be by zero.
    if (whole == 0) return;
    const float way = Clamp01((mapParent->LocalPosition().z - most) / whole);
    object().SetLocalPosition(engine::Lerp(startPos_, endPos, way));
}

void MapCullObjectsByDepth::Start() {
    if (cullObjects.empty()) cullOn = false;
}

void MapCullObjectsByDepth::Frame() {
    if (!cullOn) return;
    const Vec3 place = object().Position();
    if (debugPos) Log::Info("{}: {} {} {}", Name(), place.x, place.y, place.z);
    // The boundaries themselves still count as inside.
    const bool isOutside = place.z < zCullBoundaries.x || place.z > zCullBoundaries.y;
    // Stores the new state and compares it with the former one, so the objects are switched only
    // when the boundary is crossed.
    if (std::exchange(isCulling_, isOutside) == isOutside) return;
    for (const auto& culled : cullObjects)
        if (culled) culled->SetActive(!isOutside);
}

void MapDecorPopup::Start() {
    for (engine::Animator* animator : object().GetAllBelow<engine::Animator>(true)) animators_.push_back(animator);
    if (animators_.empty())
        return Log::Error("NEED POPUP ANIMATORS UNDER THIS DECOR PARENT FOR POPUP TO FUNCTION!");
    std::minstd_rand random{std::random_device()()};
    // The range must not end below its start, so a negative duration counts as 0.
    std::uniform_real_distribution<float> delay(0, std::max(duration, 0.0f));
    for (size_t i = 0; i < animators_.size(); ++i) delays_.push_back(delay(random));
}

void MapDecorPopup::Frame() {
    // popupDecor stays true while the routine runs; isWorking_ keeps each further frame from
    // starting another one.
    if (popupDecor && !isWorking_ && !animators_.empty()) Run(PopUp());
}

engine::Routine MapDecorPopup::PopUp() {
    isWorking_ = true;
    const double start = Clock::Instance().GameTime();
    // A copy that is used up, so animators_ is still complete when popupDecor is set again.
    auto waiting = animators_;
    for (;;) {
        const double elapsed = Clock::Instance().GameTime() - start;
        // Goes backwards, so that erasing an entry doesn't move those still to be looked at.
        for (size_t i = waiting.size(); i-- > 0;) {
            if (elapsed <= delays_[i]) continue;
            if (const auto& animator = waiting[i]) {
                animator->object().SetActive(true);
                animator->SetTrigger(engine::NameHash("popup"));
            }
            waiting.erase(waiting.begin() + ptrdiff_t(i));
        }
        if (waiting.empty()) break;
        co_await engine::NextFrame{};
    }
    // Both are cleared together at the end; only setting popupDecor anew starts another round.
    isWorking_ = popupDecor = false;
}

void MapWidgetSetChildDepth::SetTextureDepth() {
    std::vector<Object*> all;
    CollectDown(object(), all);
    // Among three objects the root gets depth 4 and the others 3 and 2, in the order of the list.
    // All widgets on one object share its depth.
    int depth = int(all.size()) + 1;
    for (const Object* each : all) {
        for (engine::Widget* widget : each->GetAll<engine::Widget>()) widget->SetDepth(depth);
        --depth;
    }
}

void mapcloudscroll::Start() { ChangeAllCloudSpeeds(); }

void mapcloudscroll::ChangeAllCloudSpeeds() {
    const Object* parent = object().Parent();
    if (scrollMultiplier == 1 || !parent) return;
    // Changes every cloud under the same parent, this one included. Two clouds with a multiplier
    // of 2 would make all of them four times as fast.
    for (const Object* cloud : parent->Children())
        if (auto* scroll = cloud->Get<mapcloudscroll>()) scroll->scrollSpeed *= scrollMultiplier;
}

void mapcloudscroll::Frame() {
    if (IsUnderPage(object())) return;
    // The rotation turns the step into the parent's space, so a cloud drifts along its own x axis,
    // backwards for a positive speed.
    Vec3 place = object().LocalPosition() +
                 object().LocalRotation() * Vec3(-scrollSpeed * Clock::Instance().Frame(), 0, 0);
    // A cloud that leaves on one side comes in again on the other.
    if (place.x < resetBounds.x)
        place.x = resetBounds.y;
    else if (place.x > resetBounds.y)
        place.x = resetBounds.x;
    object().SetLocalPosition(place);
}

void mapcomingsoonlight::Frame() {
    auto* renderer = Get<engine::MeshRenderer>();
    if (!isCycling || !renderer || cycleTime <= 0) return;
    // The remainder is taken in double, before the growing game time is narrowed to a float.
    const float time = float(std::fmod(Clock::Instance().GameTime(), 2.0 * cycleTime));
    // Rises and falls evenly: with a cycleTime of 1, the times 0.5, 1 and 1.5 give 0.5, 1 and 0.5.
    const float light = cycleTime - std::abs(time - cycleTime);
    engine::Material& material = renderer->OwnMaterial();
    material.Set(material.GetSurface().color, engine::Lerp(fullDark, fullBright, light));
}

void mapiconlookatcam::Start() {
    if (!cam) cam = MapCamera();
}

void mapiconlookatcam::Frame() {
    if (!cam) return;
    const Vec3 place = object().Position(), eye = cam->Position();
    // Turns only while the object lies further along z than the camera.
    if (place.z <= eye.z) return;
    // An axis that is left out keeps the object's own coordinate, so the camera's offset along it
    // has no effect.
    const Vec3 target{lookXAxis ? eye.x : place.x, lookYAxis ? eye.y : place.y, lookZAxis ? eye.z : place.z};
    if ((eye - place).Length() > minDistance) object().LookAt(target);
}

// Remembers the state at the start. The three effects are worked out from it each frame and not
// from the current values, so they don't add up and can be undone by coming closer.
void mapwidgetdistanceoffset::Init() {
    firstPosition_ = object().LocalPosition();
    targetPosition_ = firstPosition_ + transAmount;
    firstScale_ = object().LocalScale();
    widget_ = Get<engine::Sprite>();
    if (!widget_) widget_ = Get<engine::Label>();
    if (!widget_) widget_ = Get<engine::TextureView>();
    if (widget_) firstColor_ = widget_->GetColor();
    camera_ = MapCamera();
}

void mapwidgetdistanceoffset::LateFrame() {
    if (!camera_) return;
    const Vec3 eye = camera_->Position();
    // The camera counts as if it stood at height 0, so raising it changes nothing here.
    const float distance = (object().Position() - Vec3(eye.x, 0, eye.z)).Length();
    if (transformOut) TransformMe(distance);
    if (scaleOut) ScaleMe(distance);
    if (fadeOut) FadeMe(distance);
}

void mapwidgetdistanceoffset::TransformMe(float distance) {
    object().SetLocalPosition(
        engine::Lerp(firstPosition_, targetPosition_, Ramp(distance, startTransAt, endTransAt)));
}

void mapwidgetdistanceoffset::ScaleMe(float distance) {
    // The ramp is as long as its end value: with a start of 2 and an end of 4, the object has half
    // its size at distance 4 and none at 6. An end of 0 makes it vanish at any distance.
    object().SetLocalScale(firstScale_ * (1 - Ramp(distance, startScaleAt, endScaleAt)));
}

void mapwidgetdistanceoffset::FadeMe(float distance) {
    // Scales the first alpha, so a widget that was half transparent fades from there.
    SetColor(firstColor_.WithAlpha(firstColor_.a * (1 - Ramp(distance, startFadeAt, endFadeAt))));
}

void mapwidgetdistanceoffset::SetColor(const engine::Color& color) {
    if (widget_) widget_->SetColor(color);
}

}  // namespace game
