/*
 * Moves its object to where a scene point appears on the screen and fades its widgets.
 * MoveToWorldPostition, called from LateFrame or from outside, places the object and sets
 * visible_; Frame then moves alpha_ up or down by one step. Visibility therefore takes effect in a
 * later Frame. The widgets and direct children are gathered once in Start, so those added
 * afterwards neither fade nor switch.
 */
#include "game/ui/pictures/ui_track_3d_position.h"

#include "engine/device/screen.h"
#include "engine/physics/physics.h"

namespace game {

void UITrack3DPosition::Start() {
    for (engine::Widget* widget : object().GetAllBelow<engine::Widget>()) widgets_.emplace_back(widget);
    children_.assign(object().Children().begin(), object().Children().end());
    // With alpha_ at 1 the call of SetAlpha(0) below isn't taken for a repetition, so the widgets
    // do become clear and the children go off.
    alpha_ = 1;
    visible_ = true;
    SetAlpha(0);
}

void UITrack3DPosition::SetAlpha(float value) {
    if (value == alpha_) return;
    // Children come on before the widgets get their new alpha, and only if an earlier 0 switched
    // them off.
    if (value != 0 && std::exchange(childrenDisabled_, false)) SetChildrenActive(true);
    for (const auto& widget : widgets_)
        if (widget) widget->SetAlpha(value);
    if (value == 0) {
        SetChildrenActive(false);
        childrenDisabled_ = true;
    }
    alpha_ = value;
}

void UITrack3DPosition::SetChildrenActive(bool active) {
    for (const auto& child : children_)
        if (child) child->SetActive(active);
}

void UITrack3DPosition::Frame() {
    const float step = fadeSpeed * engine::Clock::Instance().Frame();
    const bool shows = visible_ && showable_ && !destroying_;
    // At a fadeSpeed of 4, a frame of 0.05 seconds changes alpha by 0.2, so a full fade takes five
    // such frames. The clamp makes it end at exactly 0 or 1, which the comparisons with 0 rely on.
    SetAlpha(engine::Clamp01(alpha_ + (shows ? step : -step)));
    if (destroying_ && alpha_ == 0) engine::Destroy(&object());
}

void UITrack3DPosition::LateFrame() {
    if (autoTrack_) MoveToWorldPostition(autoTrackPosition_);
}

void UITrack3DPosition::TrackPosition(engine::Vec3 position) {
    autoTrack_ = true;
    autoTrackPosition_ = position;
}
void UITrack3DPosition::TrackPosition(engine::Vec3 position, engine::Vec3 offset) {
    TrackPosition(position);
    worldOffset = offset;
}

void UITrack3DPosition::MoveToWorldPostition(engine::Vec3 position) {
    // Each early return below thus counts as out of sight.
    visible_ = false;
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera || (alpha_ == 0 && !showable_)) return;
    const engine::Vec3 point = position + worldOffset;
    const engine::Vec3 onScreen = camera->WorldToScreen(point) + screenOffset;
    const bool isOnScreen = IsOnScreen(onScreen);
    // Widgets that are still fading go on following a point that has left the screen; those
    // already at 0 aren't moved.
    if (!isOnScreen && alpha_ == 0) return;
    object().SetLocalPosition(PlaceOf(onScreen));
    // This measures to the point itself, while the z that IsOnScreen tests includes screenOffset.
    const bool isNear = engine::Distance(camera->object().Position(), point) <= fadeFar;
    visible_ = isNear && isOnScreen && !(occlusion && IsHidden(*camera, position));
}

bool UITrack3DPosition::IsOnScreen(engine::Vec3 screenPoint) const {
    const engine::Screen& screen = engine::Screen::Instance();
    return screenPoint.z > fadeNear && screenPoint.z < fadeFar && screenPoint.x > 0 &&
           screenPoint.x < float(screen.Width()) && screenPoint.y > 0 && screenPoint.y < float(screen.Height());
}

engine::Vec3 UITrack3DPosition::PlaceOf(engine::Vec3 screenPoint) const {
    const int width = engine::Screen::Instance().Width(), height = engine::Screen::Instance().Height();
    // An odd size loses its half pixel, so that widgets stay on whole ones.
    if (!parentPanel) return screenPoint - engine::Vec3(float(width / 2), float(height / 2), 0);
    // The share of the screen is counted from its middle: x 1440 of 1920 on a panel 1280 wide
    // gives (0.75 - 0.5) * 1280 = 320.
    return {(screenPoint.x / float(width) - 0.5f) * float(parentPanel->Width()),
            (screenPoint.y / float(height) - 0.5f) * float(parentPanel->Height()), screenPoint.z};
}

bool UITrack3DPosition::IsHidden(const engine::Camera& camera, engine::Vec3 position) const {
    const engine::Ray ray = camera.ScreenRay(camera.WorldToScreen(position).XY());
    // The ray ends at the tracked position, without worldOffset, so meshes behind it don't count.
    const float length = std::min(engine::Distance(ray.origin, position), fadeFar);
    return std::ranges::any_of(engine::Physics::Instance().RaycastAll(ray, length), [&](const engine::RayHit& hit) {
        return !hit.collider->isTrigger && hit.collider != anchor && dynamic_cast<engine::MeshCollider*>(hit.collider.Get());
    });
}

}  // namespace game
