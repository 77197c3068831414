/*
 * Turns the input of a frame into calls on the `TouchTarget` components of objects. `Deliver`
 * takes touches through `Follow` to `Press`, `Move` and `Release`, gives keys and text to the
 * selected object, and then works out hover and wheel. `At` finds what lies under a point; `Send`
 * and `SendUp` tell it. Handlers may switch off or destroy what is being told, so objects are held
 * as `Ref` and looked at again after calls. Whatever goes off passes through `LeaveWhere`, which
 * ends its drag, press, hover and selection.
 */
#include "engine/widgets/touch/touch_events.h"

#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/device/screen.h"
#include "engine/widgets/panel_list.h"
#include "engine/widgets/touch/event_camera.h"
#include "engine/widgets/touch/touch_area.h"
#include "engine/widgets/touch/touch_plane.h"
#include "engine/widgets/ui_root.h"

namespace engine {

TouchEvents& TouchEvents::Instance() { return Single<TouchEvents>(); }

// `pointer_` starts where the pointer is now, else `Hover` would take its place in the first frame
// for a movement of the mouse.
void TouchEvents::Begin() {
    // The input is taken over first.
    pointer_ = Input::Instance().Pointer();
    FrameSteps::Add(FramePhase::Input, Bind<&TouchEvents::Deliver>(this));
    Object::beforeOff = &BeforeOff;
}
// `BeforeOff` reaches for `Instance()`, so the hook must not outlive this object.
TouchEvents::~TouchEvents() { Object::beforeOff = nullptr; }

// In pixels: 18 on a screen 1080 high. `UnderFinger` looks as far to the sides.
float TouchEvents::DragThreshold() { return float(Screen::Instance().Height()) / 60; }

// Finding

namespace {
// One closed gate on the object or anywhere above it is enough to shut it.
bool IsOpen(const Object& object) {
    if (object.IsDoomed()) return false;
    for (const Object* at = &object; at; at = at->Parent())
        for (const Component* component : at->Components())
            if (const auto* gate = dynamic_cast<const TouchGate*>(component); gate && !gate->LetsTouchesIn()) return false;
    return true;
}
}  // namespace

// No hit means that nothing stands there, and callers turn to `fallback`. A hit without an object
// means that something stands there but is shut: it swallows the touch, and nothing behind gets
// it. `except` is left out with everything below it.
std::optional<TouchEvents::Hit> TouchEvents::At(Vec2 point, const Object* except) {
    struct Found {
        const TouchArea* area = nullptr;
        const Panel* panel = nullptr;
        Vec3 point;
        float distance = 0;
        int depth = 0;
    };
    const auto isInFront = [](const Found& a, const Found& b) {
        // Within a panel the higher depth is in front, and of equal ones the object that comes
        // later in the order of `IsBefore`.
        if (a.panel == b.panel)
            return a.depth != b.depth ? a.depth > b.depth : IsBefore(b.area->object(), a.area->object());
        if (a.panel->GetLevel() != b.panel->GetLevel()) return a.panel->GetLevel() > b.panel->GetLevel();
        // Panels that stand in the 3D scene hide each other by their distance.
        if (std::abs(a.distance - b.distance) > 1e-3f) return a.distance < b.distance;
        // Same level and as good as the same distance: the panel later in the list is in front.
        const std::vector<Panel*>& panels = PanelList::Instance().Panels();
        return std::ranges::find(panels, a.panel) > std::ranges::find(panels, b.panel);
    };
    // The first camera that finds an area decides; later ones aren't asked, whatever they would
    // show there.
    for (Camera* camera : EventCamera::Cameras()) {
        if (!camera->PixelRect().Contains(point)) continue;
        const Ray ray = camera->ScreenRay(point);
        Found best;
        for (const TouchArea* area : areas_) {
            const Object& object = area->object();
            if (!camera->Sees(object.Layer())) continue;
            if (except && (&object == except || object.IsBelow(*except))) continue;
            const Rect rect = area->LocalRect();
            if (rect.width <= 0 || rect.height <= 0) continue;
            // In the object's own space the area lies at z = 0, so the ray meets it at -from.z /
            // way.z: from -10 with 2 per step that is 5. The same number then gives the point
            // along the ray in the world. Below zero it lies behind the ray's origin, and a ray
            // along the plane never meets it.
            const Matrix toLocal = object.World().Inverse();
            const Vec3 from = toLocal.Point(ray.origin), way = toLocal.Direction(ray.direction);
            if (std::abs(way.z) < 1e-9f) continue;
            Found found;
            found.area = area;
            found.distance = -from.z / way.z;
            const Vec2 local = (from + way * found.distance).XY();
            if (found.distance < 0 || !rect.Contains(local)) continue;
            if (area->onlyDrawn && !area->IsDrawnAt(local)) continue;
            found.point = ray.At(found.distance);

            const Widget* widget = area->Get<Widget>();
            found.panel = widget ? widget->GetPanel() : object.GetAbove<Panel>();
            if (!found.panel || !found.panel->IsOn()) continue;
            const Widget* holder = widget ? widget : object.GetAbove<Widget>();
            // A widget that is on but not shown takes the area out, also one further up where the
            // object has none itself. A widget that is off doesn't.
            if (holder && holder->IsOn() && !holder->IsShown()) continue;
            if (widget) {
                found.depth = widget->Depth();
            } else {
                // As deep as what it shows at the back.
                const std::vector<Widget*> below = object.GetAllBelow<Widget>();
                if (!below.empty()) found.depth = (*std::ranges::min_element(below, {}, &Widget::Depth))->Depth();
            }
            // The panel is asked last, and only for what would win. Where it doesn't show the
            // point, the best so far stays.
            if (best.area && !isInFront(found, best)) continue;
            if (found.panel->Shows(found.point)) best = found;
        }
        if (best.area) {
            Object& object = best.area->object();
            return Hit{IsOpen(object) ? &object : nullptr, best.point, camera};
        }
    }
    return std::nullopt;
}

// Looks aside only where nothing at all was hit, so a shut object still blocks. With a threshold
// of 18 it tries 6, 12 and 18 pixels in four directions, nearest first, and takes only areas with
// `onlyDrawn`.
std::optional<TouchEvents::Hit> TouchEvents::UnderFinger(Vec2 point, const Object* except) {
    if (auto hit = At(point, except)) return hit;
    constexpr int kSteps = 3;
    for (int step = 1; step <= kSteps; ++step) {
        const float way = DragThreshold() * float(step) / kSteps;
        for (const Vec2 aside : {Vec2{-way, 0}, Vec2{way, 0}, Vec2{0, -way}, Vec2{0, way}}) {
            auto hit = At(point + aside, except);
            if (hit && hit->object && hit->object->Get<TouchArea>()->onlyDrawn) return hit;
        }
    }
    return std::nullopt;
}

// Who gets drags and the wheel. An area with `onlyTaps` is passed over for what lies behind it, or
// for `fallback` where nothing does.
Object* TouchEvents::MovedAt(Vec2 point, Object* touched) {
    const TouchArea* area = touched ? touched->Get<TouchArea>() : nullptr;
    if (!area || !area->onlyTaps) return touched;
    const auto behind = At(point, touched);
    return behind ? behind->object.Get() : fallback.Get();
}

bool TouchEvents::WouldClick(const Object& object) {
    for (const auto& [id, finger] : fingers_) {
        if (finger.pressed.Get() != &object) continue;
        // Looks where `Release` would: at the start until the finger drags, then where it is now.
        // So a finger that trembles over an edge keeps its click.
        const auto hit =
            finger.canClick ? UnderFinger(finger.isDrag ? finger.touch.position : finger.start) : std::nullopt;
        return hit && hit->object.Get() == &object;
    }
    // A key holds it.
    return true;
}

Vec2 TouchEvents::PointOn(const Object& object) const { return OnPlaneOf(object, current_.position); }

void TouchEvents::Remember(const std::optional<Hit>& hit) {
    // The camera stays: beside everything, the finger still points somewhere.
    if (hit)
        lastHit_ = *hit;
    else
        lastHit_.object = nullptr;
}

// Telling

template <class Call>
bool TouchEvents::Send(Object* object, Call call) {
    if (!object) return false;
    // A handler may add or remove components, so the loop runs over a copy, and each one is looked
    // at again before its call.
    std::vector<Ref<Component>> components;
    for (Component* component : object->Components()) components.emplace_back(component);
    bool taken = false;
    for (const Ref<Component>& component : components) {
        TouchTarget* target = dynamic_cast<TouchTarget*>(component.Get());
        if (!target || !component->IsOn()) continue;
        TouchTarget::passedOn_ = false;
        Guarded(component->Type().name, [&] { call(*target); });
        // A call counts as taken unless `passedOn_` was set during it. One taker is enough, but
        // the other components are still told.
        taken = taken || !TouchTarget::passedOn_;
    }
    return taken;
}

template <class Call>
Object* TouchEvents::SendUp(Object* object, Call call) {
    for (Ref<Object> at = object; at;) {
        // Read before the call, as a handler may move the object elsewhere or destroy it.
        const Ref<Object> above = at->Parent();
        if (Send(at.Get(), call)) return at.Get();
        at = above;
    }
    return nullptr;
}

void TouchEvents::Deliver() {
    const Input& input = Input::Instance();
    // A handler may step into code that feeds more: that comes in the next frame.
    const std::vector<Input::Event> events = input.Events();
    for (const Input::Event& event : events) {
        if (const auto* touch = std::get_if<Touch>(&event))
            Follow(*touch);
        else if (const auto* key = std::get_if<Key>(&event))
            Send(selected_.Get(), [&](TouchTarget& target) { target.OnKey(*key); });
        else
            Send(selected_.Get(), [&](TouchTarget& target) { target.OnText(std::get<std::string>(event)); });
    }
    // After the events, so that hover and wheel meet what the handlers have left.
    Hover();
    if (const float wheel = input.Wheel(); wheel != 0) Scroll(wheel);
}

void TouchEvents::Follow(const Touch& touch) {
    current_ = touch;
    if (touch.phase == Touch::Phase::Began) return Press(touch);
    const auto found = fingers_.find(touch.id);
    // A touch whose beginning never came here is ignored.
    if (found == fingers_.end()) return;
    Finger& finger = found->second;
    // The last event carries a position too. A quick flick that first passes the threshold there
    // still becomes a drag before it ends.
    Move(finger, touch.position);
    if (touch.phase == Touch::Phase::Moved) return;
    Release(finger, touch.phase == Touch::Phase::Cancelled);
    fingers_.erase(touch.id);
}

void TouchEvents::Press(const Touch& touch) {
    // A finger that comes down twice has lost its end on the way.
    if (const auto lost = fingers_.find(touch.id); lost != fingers_.end()) Release(lost->second, true);
    const std::optional<Hit> hit = UnderFinger(touch.position);
    Finger& finger = fingers_[touch.id] = Finger();
    finger.touch = touch;
    finger.start = touch.position;
    // Beside everything the press goes to `fallback`. On something shut it stays empty, and nobody
    // is told.
    finger.pressed = hit ? hit->object : fallback;
    Remember(hit);
    Object* object = hit ? hit->object.Get() : nullptr;
    Guarded("a press observer", [&] { onPress(object, true); });
    // Read from the finger again, since the observer may have switched the object off, and
    // `LeaveWhere` has then emptied this.
    Send(finger.pressed.Get(), [](TouchTarget& target) { target.OnPress(true); });
}

void TouchEvents::Move(Finger& finger, Vec2 position) {
    // Until it is a drag, the way counts from the start, so slow steps add up. With a threshold of
    // 18, two steps of 10 begin a drag, and the first `OnDrag` gets the whole 20.
    const Vec2 way = position - (finger.isDrag ? finger.touch.position : finger.start);
    if (!finger.isDrag && way.Length() < DragThreshold()) return;
    if (way == Vec2{}) return;
    finger.touch.position = position;
    const Camera* camera = lastHit_.camera.Get();
    // Another finger may have hit something else since; then the point is left to that one.
    if (const Object* pressed = finger.pressed.Get(); camera && pressed && lastHit_.object.Get() == pressed) {
        // On the object's plane, also beside it.
        const Ray ray = camera->ScreenRay(position);
        const Matrix toLocal = pressed->World().Inverse();
        const float from = toLocal.Point(ray.origin).z, along = toLocal.Direction(ray.direction).z;
        if (std::abs(along) > 1e-9f) lastHit_.point = ray.At(-from / along);
    }
    if (finger.isDrag) {
        Send(finger.dragged.Get(), [&](TouchTarget& target) { target.OnDrag(way); });
        return;
    }
    finger.isDrag = true;
    // Somebody may have picked it up before it moved.
    if (finger.dragged) {
        Send(finger.dragged.Get(), [&](TouchTarget& target) { target.OnDrag(way); });
        return;
    }
    // Offered from where the finger came down, not from where it is now, and then upwards until
    // somebody takes it.
    Object* taker = SendUp(MovedAt(finger.start, finger.pressed.Get()), [&](TouchTarget& target) {
        target.OnDragStart();
        target.OnDrag(way);
    });
    // Without a taker the click stays possible, and depends on where the finger is lifted.
    if (!taker) return;
    finger.canClick = false;
    // The start may have handed the drag to another object.
    if (!finger.dragged.IsSet()) finger.dragged = taker;
}

void TouchEvents::Release(Finger& finger, bool cancelled) {
    // Both are emptied before anybody is told. A handler that switches one of them off would
    // otherwise have `LeaveWhere` tell it the end a second time.
    const Ref<Object> pressed = std::exchange(finger.pressed, nullptr);
    const Ref<Object> dragged = std::exchange(finger.dragged, nullptr);
    // What is dragged lies under the finger and would hide what it is dropped on, so it is left
    // out. A tap goes by its start.
    const std::optional<Hit> hit =
        cancelled ? std::nullopt : UnderFinger(finger.isDrag ? current_.position : finger.start, dragged.Get());
    Remember(hit);
    Guarded("a press observer", [&] { onPress(pressed == fallback ? nullptr : pressed.Get(), false); });
    Send(pressed.Get(), [](TouchTarget& target) { target.OnPress(false); });
    // A drag ends here without a click, even if the object has gone meanwhile. The drop comes
    // before the drag's end, and is left out if an earlier handler of this release has destroyed
    // the object.
    if (dragged.IsSet()) {
        if (hit)
            Send(hit->object.Get(), [&](TouchTarget& target) {
                if (Object* what = dragged.Get()) target.OnDrop(*what);
            });
        Send(dragged.Get(), [](TouchTarget& target) { target.OnDragEnd(); });
        return;
    }
    const Ref<Object> under = hit ? hit->object : fallback;
    // Down and up must meet the same object. `fallback` counts as one, so the scene can be clicked
    // as well.
    if (cancelled || !finger.canClick || !(pressed == under)) return;
    // A tap beside everything, or on something shut, takes the selection away. Its handlers may
    // remove the pressed object, hence the next check.
    Select(hit ? pressed.Get() : nullptr);
    if (!pressed) return;
    const double now = Clock::Instance().SinceStart();
    const bool isDouble = lastClicked_ == pressed && now - lastClick_ <= kDoubleClick;
    // Emptied after a double click: of three quick clicks the second is the double one, and the
    // third begins anew.
    lastClicked_ = isDouble ? Ref<Object>() : pressed;
    lastClick_ = now;
    Guarded("a click observer", [&] { onClick(pressed.Get()); });
    Send(pressed.Get(), [](TouchTarget& target) { target.OnClick(); });
    if (isDouble) Send(pressed.Get(), [](TouchTarget& target) { target.OnDoubleClick(); });
}

void TouchEvents::Select(Object* object) {
    if (selected_.Get() == object) return;
    // Changed before anybody is told. If the old object's handler selects something else, that
    // inner call has already told its own object, and this one must not tell `object` any more.
    const Ref<Object> before = std::exchange(selected_, object);
    Send(before.Get(), [](TouchTarget& target) { target.OnSelect(false); });
    if (selected_.Get() == object) Send(object, [](TouchTarget& target) { target.OnSelect(true); });
}

// Neither selects the object nor counts towards a double click, unlike a click by finger.
void TouchEvents::PressByKey(Object& object, bool down, bool clicks) {
    const Ref<Object> pressed = object;
    current_.id = 0;
    Send(pressed.Get(), [&](TouchTarget& target) { target.OnPress(down); });
    // The handlers of the release may have destroyed it.
    if (down || !clicks || !pressed) return;
    Guarded("a click observer", [&] { onClick(pressed.Get()); });
    Send(pressed.Get(), [](TouchTarget& target) { target.OnClick(); });
}

void TouchEvents::Hover() {
    // Only a mouse points without pressing: a finger that has gone must leave nothing behind. One that rests while keys
    // lead points to nothing.
    const Input& input = Input::Instance();
    // A negative id is the mouse, which goes on hovering while it presses. Any other touch ends
    // the hovering until the pointer moves again with no touch down.
    if (!input.Touches().empty())
        hovers_ = hovers_ && current_.id < 0;
    else if (!(input.Pointer() == pointer_))
        hovers_ = true;
    else if (!input.KeysDown().empty())
        hovers_ = false;
    pointer_ = input.Pointer();
    const std::optional<Hit> hit = hovers_ ? At(pointer_) : std::nullopt;
    const Ref<Object> now = hit ? hit->object : Ref<Object>();
    if (now == hovered_) return;
    // The old object hears that it is left before the new one hears anything. Without hovering
    // `now` is empty, and only the old one is told.
    const Ref<Object> before = std::exchange(hovered_, now);
    Send(before.Get(), [](TouchTarget& target) { target.OnHover(false); });
    Send(now.Get(), [](TouchTarget& target) { target.OnHover(true); });
}

// The wheel needs an exact hit, without the look aside that a finger gets.
void TouchEvents::Scroll(float steps) {
    const std::optional<Hit> hit = At(Input::Instance().Pointer());
    Object* touched = hit ? hit->object.Get() : fallback.Get();
    SendUp(MovedAt(Input::Instance().Pointer(), touched), [&](TouchTarget& target) { target.OnScroll(steps); });
}

// For handlers, while `current_` is the touch they are told of. After a call from `OnPress` the
// object gets `OnDrag` without `OnDragStart`; after one from `OnDragStart` it gets the later moves
// in place of the taker.
void TouchEvents::HandDragTo(Object& object) {
    if (const auto finger = fingers_.find(current_.id); finger != fingers_.end()) finger->second.dragged = object;
}
// Holds until this finger is lifted, as the next press begins with a new `Finger`.
void TouchEvents::CancelClick() {
    if (const auto finger = fingers_.find(current_.id); finger != fingers_.end()) finger->second.canClick = false;
}

// Things that go

template <class Gone>
void TouchEvents::LeaveWhere(Gone gone) {
    // The fingers stay in the list, as they are still down. Their later moves and end are
    // followed, but no longer reach what has left.
    for (auto& [id, finger] : fingers_) {
        if (finger.dragged && gone(*finger.dragged)) {
            const Ref<Object> dragged = std::exchange(finger.dragged, nullptr);
            Remember(std::nullopt);
            Send(dragged.Get(), [](TouchTarget& target) { target.OnDragEnd(); });
        }
        // The press observers aren't called here. They hear of it once the finger is lifted, then
        // without an object.
        if (finger.pressed && gone(*finger.pressed)) {
            const Ref<Object> pressed = std::exchange(finger.pressed, nullptr);
            Send(pressed.Get(), [](TouchTarget& target) { target.OnPress(false); });
        }
    }
    if (hovered_ && gone(*hovered_)) {
        const Ref<Object> hovered = std::exchange(hovered_, nullptr);
        Send(hovered.Get(), [](TouchTarget& target) { target.OnHover(false); });
    }
    if (selected_ && gone(*selected_)) Select(nullptr);
}

// What goes off takes everything below it along.
void TouchEvents::LeaveBelow(const Object& object) {
    LeaveWhere([&](const Object& held) { return &held == &object || held.IsBelow(object); });
}
// Only the area's own object: those below may have areas of their own that stay on.
void TouchEvents::Leave(const Object& object) {
    LeaveWhere([&](const Object& held) { return &held == &object; });
}
void TouchEvents::BeforeOff(Object& object) { Instance().LeaveBelow(object); }

}  // namespace engine
