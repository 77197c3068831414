/*
 * Builds the root object of the widgets and fits its units to the screen. `Height` derives the
 * units from `height_` and the screen's aspect, and width, rectangle and the way from pixels
 * follow from it at each call. Only the scale is stored, so `Fit` must run again after either
 * changes.
 */
#include "engine/widgets/ui_root.h"

#include "engine/device/screen.h"
#include "engine/widgets/panel_list.h"
#include "engine/widgets/touch/event_camera.h"

namespace engine {

namespace {

/// What a screen shows at least, in units, and an upright one.
constexpr float kWidth = 960, kHeight = 720, kUprightWidth = 640, kUprightHeight = 1100;

}  // namespace

UiRoot::UiRoot() { PanelList::CountNew(); }

Object& UiRoot::New(std::string_view name) {
    // Inactive until all components are set up, so that none becomes active on a half-built
    // object.
    Object& object = Object::NewInactive(name);
    object.SetLayer(Layers::kUI);
    object.Add<UiRoot>();
    object.Add<Panel>();
    Camera& camera = object.Add<Camera>();
    camera.orthographic = true;
    camera.orthographicSize = 1;
    camera.near = -10;
    camera.far = 10;
    camera.depth = 10;
    camera.clear = Camera::Clear::Depth;
    camera.cullingMask = 1u << Layers::kUI;
    object.Add<EventCamera>().main = true;
    object.SetActive(true);
    return object;
}

void UiRoot::SetHeight(int height) {
    height_ = std::max(height, 2);
    Fit();
}

void UiRoot::Fit() {
    // The view is 2 high in the world, so at 720 units each is 1/360.
    const Vec3 scale = Vec3::One() * (2.0f / float(Height()));
    if (!(object().LocalScale() == scale)) object().SetLocalScale(scale);
}

int UiRoot::Height() const {
    const float aspect = Screen::Instance().Aspect();
    // An aspect of 16:9 needs 720, 1:1 needs 960, and 1:2 needs 1280, as the 640 across outweigh
    // the cap of 1100.
    const float needed = std::max({kHeight, std::min(kWidth / aspect, kUprightHeight), kUprightWidth / aspect});
    return int(std::lround(float(height_) * needed / kHeight));
}
float UiRoot::Width() const { return float(Height()) * Screen::Instance().Aspect(); }

bool UiRoot::IsUpright() const { return Screen::Instance().Aspect() < kWidth / kUprightHeight; }

Rect UiRoot::LocalRect() const {
    const float width = Width(), height = float(Height());
    return {-width * 0.5f, -height * 0.5f, width, height};
}

Vec3 UiRoot::FromScreen(Vec2 point) const {
    const Screen& screen = Screen::Instance();
    // The middle of the screen becomes 0, its left edge minus half the width.
    return object().ToWorld({(point.x / float(screen.Width()) - 0.5f) * Width(),
                             (point.y / float(screen.Height()) - 0.5f) * float(Height()), 0});
}

}  // namespace engine
