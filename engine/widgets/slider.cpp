/*
 * Turns touches and arrow keys into values of the bar. A press or drag is measured along the
 * widget's rectangle and passed to `Follow`, which by default sets the value.
 */
#include "engine/widgets/slider.h"

#include "engine/widgets/touch/touch_events.h"
#include "engine/widgets/touch/touch_plane.h"

namespace engine {

void Slider::Follow(float along, bool) { SetValue(along); }

void Slider::FollowTouch(bool justPressed) {
    const Widget* widget = Get<Widget>();
    if (!widget) return;
    const Rect rect = widget->LocalRect();
    const Vec2 at = OnPlaneOf(object(), TouchEvents::Instance().LastPosition());
    const float way = IsHorizontal() ? at.x - rect.x : at.y - rect.y;
    const float length = (IsHorizontal() ? rect.width : rect.height) - 2 * inset;
    if (length <= 0) return;
    // On a bar 120 long with an inset of 10, a finger 35 from its start gives 25 / 100 = 0.25, or
    // 0.75 when reversed.
    const float along = Clamp01((way - inset) / length);
    Follow(IsReversed() ? 1 - along : along, justPressed);
}

void Slider::OnPress(bool pressed) {
    if (pressed) FollowTouch(true);
}
void Slider::OnDrag(Vec2) { FollowTouch(false); }

void Slider::OnKey(Key key) {
    const bool more = key == (IsHorizontal() ? Key::Right : Key::Up);
    if (!more && key != (IsHorizontal() ? Key::Left : Key::Down)) return;
    const float step = steps > 0 ? 1 / float(steps) : 0.1f;
    // Keys follow the screen: on a bar that grows to the left, Right lowers the value.
    SetValue(Value() + (more != IsReversed() ? step : -step));
}

}  // namespace engine
