/*
 * Moves a keyboard focus over the pressable things of a screen and presses them with Enter or
 * Space. Frame reads the keys: Move picks its target from what Things lists, Press and Release
 * stand for a finger that goes down and up, and LateFrame lays the frame around the focus. The
 * selection itself lives in TouchEvents; isShown_ says whether the keyboard is in use, and a touch
 * clears it.
 */
#include "game/presentation/conversation/key_focus.h"

#include "engine/widgets/button.h"
#include "engine/widgets/drag.h"
#include "engine/widgets/event_camera.h"
#include "engine/widgets/input_field.h"
#include "engine/widgets/scroll_bar.h"
#include "engine/widgets/toggle.h"
#include "engine/widgets/touch_area.h"
#include "engine/widgets/touch_events.h"
#include "engine/widgets/ui_root.h"
#include "game/presentation/conversation/press_trigger.h"

namespace game {

using engine::Input;
using engine::Key;
using engine::Object;
using engine::TouchEvents;
using engine::Vec2;

namespace {

/// Things whose middles are no further apart than this stand in one row, in pixels of a screen of 720 lines.
constexpr float kRow = 24;

// Press and Release send no simulated touch to these.
bool TakesKeys(const Object& thing) {
    return thing.Get<engine::Slider>() || thing.Get<engine::Toggle>() || thing.Get<engine::DragItem>();
}

// A scroll bar is out, whatever else it carries. Where there is a button, its state alone decides,
// so a disabled one can't be reached through a PressTrigger beside it.
bool CanBePressed(const Object& thing) {
    if (thing.Get<engine::ScrollBar>()) return false;
    const engine::Button* button = thing.Get<engine::Button>();
    return button ? button->IsEnabled() : TakesKeys(thing) || thing.Get<PressTrigger>();
}

Vec2 MiddleOf(const Object& thing) {
    const engine::Widget* widget = thing.Get<engine::Widget>();
    const engine::EventCamera* camera = engine::EventCamera::Main();
    if (!camera || !camera->GetCamera()) return {};
    return camera->GetCamera()->WorldToScreen(widget ? widget->WorldCenter() : thing.Position()).XY();
}

}  // namespace

const Object& KeyFocus::Screen() const {
    const engine::UiRoot* screen = object().GetAbove<engine::UiRoot>();
    return screen ? screen->object() : object();
}

std::vector<Object*> KeyFocus::Things() const {
    struct Place {
        Object* thing;
        Vec2 middle;
    };
    std::vector<Place> places;
    for (const engine::TouchArea* area : Screen().GetAllBelow<engine::TouchArea>()) {
        Object& thing = area->object();
        if (!area->IsEnabled() || !CanBePressed(thing)) continue;
        // A finger would have to reach it too.
        const Vec2 middle = MiddleOf(thing);
        // The thing itself must be what is hit at its middle; one that lies under something else
        // there is left out.
        const auto hit = TouchEvents::Instance().At(middle);
        if (hit && hit->object.Get() == &thing) places.push_back({&thing, middle});
    }
    std::ranges::stable_sort(places, [](const Place& a, const Place& b) {
        // Higher on the screen comes first. Middles at 300 and 290 are one row and go from left to
        // right; 300 and 260 are two rows, and 300 leads.
        return std::abs(a.middle.y - b.middle.y) > kRow ? a.middle.y > b.middle.y : a.middle.x < b.middle.x;
    });
    std::vector<Object*> things;
    for (const Place& place : places) things.push_back(place.thing);
    return things;
}

Object* KeyFocus::InFocus() const {
    Object* selected = TouchEvents::Instance().Selected();
    return selected && selected->IsBelow(Screen()) ? selected : nullptr;
}

// Takes the first thing in reading order that lies below one of the beginnings, whose own order
// doesn't matter. The list must not be empty, which Move checks.
Object* KeyFocus::First(const std::vector<Object*>& things) const {
    for (Object* thing : things)
        if (std::ranges::any_of(beginnings, [&](const auto& place) { return place && thing->IsBelow(*place); }))
            return thing;
    return things.front();
}

void KeyFocus::Frame() {
    const Input& input = Input::Instance();
    if (!input.Touches().empty()) isShown_ = false;
    const Object* selected = TouchEvents::Instance().Selected();
    // While a text field is selected, the keys belong to the typing.
    if (selected && selected->Get<engine::InputField>()) return;
    for (const Key key : input.KeysDown()) {
        if (key == Key::Tab || (key >= Key::Left && key <= Key::Down))
            Move(key);
        else if (Object* thing = InFocus(); thing && isShown_ && (key == Key::Enter || key == Key::Space))
            Press(*thing);
    }
    if (pressed_.IsSet() && !input.IsHeld(Key::Enter) && !input.IsHeld(Key::Space)) Release();
}

void KeyFocus::Move(Key key) {
    const std::vector<Object*> things = Things();
    if (things.empty()) return;
    Object* focused = InFocus();
    const auto at = std::ranges::find(things, focused);
    // The first key only brings the focus to light where the selection already is; a selection
    // that isn't in the list gives way to First.
    if (!isShown_ || at == things.end()) {
        isShown_ = true;
        if (at == things.end()) TouchEvents::Instance().Select(First(things));
        return;
    }
    const int count = int(things.size()), place = int(at - things.begin());
    if (key == Key::Tab) {
        // A step back is written as count - 1 to stay positive: with 5 things, from place 0, (0 +
        // 4) % 5 gives the last.
        const int step = Input::Instance().IsHeld(Key::Shift) ? count - 1 : 1;
        return TouchEvents::Instance().Select(things[size_t((place + step) % count)]);
    }
    const bool isSideways = key == Key::Left || key == Key::Right;
    // Left and Right are left to the slider, so Up, Down or Tab lead away from it.
    if (isSideways && focused->Get<engine::Slider>()) return;
    const float sign = key == Key::Right || key == Key::Up ? 1.0f : -1.0f;
    const Vec2 from = MiddleOf(*focused);
    Object* nearest = nullptr;
    float least = INFINITY;
    for (Object* thing : things) {
        const Vec2 way = MiddleOf(*thing) - from;
        const float along = (isSideways ? way.x : way.y) * sign, across = std::abs(isSideways ? way.y : way.x);
        // Being off the line costs double: a thing 100 ahead scores 100, one 40 ahead and 50 aside
        // scores 140 and loses. Whatever is not more than 1 ahead is skipped, the focused thing
        // included.
        const float distance = along + 2 * across;
        if (along <= 1 || distance >= least) continue;
        least = distance;
        nearest = thing;
    }
    if (nearest) TouchEvents::Instance().Select(nearest);
}

void KeyFocus::Press(Object& thing) {
    pressed_ = thing;
    // Noted before the press, because the press may move the thing to another parent.
    holder_ = thing.Parent();
    index_ = thing.SiblingIndex();
    if (!TakesKeys(thing)) TouchEvents::Instance().PressByKey(thing, true);
}

void KeyFocus::Release() {
    const engine::Ref<Object> thing = std::exchange(pressed_, nullptr);
    if (thing && !TakesKeys(*thing)) TouchEvents::Instance().PressByKey(*thing, false);
    // A word that has gone elsewhere leaves the focus to the next one.
    if (!thing || !holder_ || thing->Parent() == holder_.Get() || holder_->ChildCount() == 0) return;
    // The next sibling has moved up into the old index. If the last one left, the index is cut:
    // index 3 with 3 children remaining selects child 2.
    TouchEvents::Instance().Select(holder_->Children()[size_t(std::min(index_, int(holder_->ChildCount()) - 1))]);
}

void KeyFocus::LateFrame() {
    if (!frame) return;
    Object* focused = isShown_ ? InFocus() : nullptr;
    frame->object().SetActive(focused != nullptr);
    if (!focused) return;
    constexpr float kOutside = 4;
    frame->leftAnchor = {focused, 0, -kOutside};
    frame->rightAnchor = {focused, 1, kOutside};
    frame->bottomAnchor = {focused, 0, -kOutside};
    frame->topAnchor = {focused, 1, kOutside};
}

void KeyFocus::Disabled() { pressed_ = nullptr; }

}  // namespace game
