/*
 * Scrolls by moving its object one way and the panel's clip window the other, so the window stays
 * put while the content runs through it. Drags, the wheel, bars and `BringInSight` end in `MoveBy`
 * or in a motion that `Frame` carries on: a drag, a slide that dies down, or a glide to a target.
 * `WayBack` knows the bounds for all of them. `Frame` first calls `KeepPlace`, which makes up for
 * a window that was moved or resized, then moves, then updates the bars.
 */
#include "engine/widgets/layout/scroll_view.h"

#include "engine/core/clock.h"
#include "engine/widgets/touch/touch_events.h"
#include "engine/widgets/touch/touch_plane.h"

namespace engine {

namespace {

/// How fast a slide dies down, within the bounds and beyond them, a second.
constexpr float kFriction = 4, kFrictionBeyond = 25;
/// How fast it comes back from beyond them.
constexpr float kSpring = 13;
constexpr float kWheelStep = 80;
/// Units that nobody sees.
constexpr float kStill = 0.5f;
/// Around a thing that is brought in sight.
constexpr float kMargin = 12;

Vec2 PointOf(const Rect& rect, Pivot pivot) {
    const Vec2 at = PivotOffset(pivot);
    return {rect.x + rect.width * at.x, rect.y + rect.height * at.y};
}

}  // namespace

Rect ScrollView::View() const {
    const Panel* panel = Get<Panel>();
    return panel ? panel->LocalRect() : Rect{};
}

// Measured anew at each call, in the object's own space. Scrolling moves the children along with
// the object, so this rectangle stays the same and the view's is the one that changes.
Rect ScrollView::Content() const {
    Bounds bounds;
    for (const Object* child : object().Children()) {
        const auto rect = child->IsDoomed() ? std::nullopt : WidgetBounds(*child, object());
        if (!rect) continue;
        bounds.Add({rect->x, rect->y, 0});
        bounds.Add({rect->Right(), rect->Top(), 0});
    }
    if (!bounds.IsEmpty()) return {bounds.min.x, bounds.min.y, bounds.Size().x, bounds.Size().y};
    // Without content an empty rectangle at the view's start, so that `Offset` is zero and nothing
    // seems out of bounds.
    const Vec2 beginning = PointOf(View(), start);
    return {beginning.x, beginning.y, 0, 0};
}

Vec2 ScrollView::Allowed(Vec2 way) const {
    if (movement == Scrolling::Horizontal) way.y = 0;
    if (movement == Scrolling::Vertical) way.x = 0;
    return way;
}

// How far the content's start point lies from the view's; zero is the beginning. Moving by a way
// adds that way to it.
Vec2 ScrollView::Offset() const { return Allowed(PointOf(Content(), start) - PointOf(View(), start)); }

// What is still missing to lie within the bounds after moving by `way`; zero if nothing is.
Vec2 ScrollView::WayBack(Vec2 way) const {
    const Rect content = Content(), view = View();
    const Vec2 side = PivotOffset(start);
    const auto back = [](float low, float size, float from, float room, float at) {
        // Content that fits has one right place, at the start side. Larger content must leave no
        // gap: with a view from 0 to 100 and content 300 long, a beginning at 10 gives -10, and
        // one at -220, which ends at 80, gives 20.
        if (size <= room) return from + room * at - low - size * at;
        return std::min(from - low, 0.0f) + std::max(from + room - low - size, 0.0f);
    };
    return Allowed({back(content.x + way.x, content.width, view.x, view.width, side.x),
                    back(content.y + way.y, content.height, view.y, view.height, side.y)});
}

Vec2 ScrollView::WayTo(Vec2 offset) const {
    const Vec2 way = Allowed(offset - Offset());
    return way + WayBack(way);
}

bool ScrollView::Fits() const {
    const Rect content = Content(), view = View();
    const Vec2 over = Allowed({content.width - view.width, content.height - view.height});
    return over.x < kStill && over.y < kStill;
}

void ScrollView::Shift(Vec2 way) {
    const Object& moved = object();
    // The way is in the object's own units, while its position is in its parent's, hence the scale
    // and the rotation.
    object().SetLocalPosition(moved.LocalPosition() + moved.LocalRotation() * (moved.LocalScale() * Vec3(way)));
    // A panel with an area of its own looks there anyway.
    if (Panel* panel = Get<Panel>(); panel && !panel->area) panel->clipOffset -= way;
}

void ScrollView::MoveBy(Vec2 way) {
    // From here on a new layout keeps the place instead of going back to the beginning;
    // `ResetPosition` clears this.
    isScrolled_ = true;
    Shift(way);
}

void ScrollView::MoveByInWorld(Vec3 way) { MoveBy(object().World().Inverse().Direction(way).XY()); }

void ScrollView::ResetPosition() {
    Stop();
    isScrolled_ = false;
    Shift(-Offset());
    UpdateScrollBars();
    RememberPlace();
}

void ScrollView::UpdatePosition() {
    Stop();
    Shift(WayBack());
    UpdateScrollBars();
    RememberPlace();
}

void ScrollView::TakeLayout() {
    const Rect content = Content();
    const bool isEmpty = content.width <= 0 && content.height <= 0;
    // A running motion measures the new content by itself in its next step, so it isn't cut short.
    if (IsMoving() && !isEmpty) return;
    if (!isScrolled_ || isEmpty) return ResetPosition();
    // Before the correction, so that a window changed since the last frame first gets its old
    // offset back.
    KeepPlace();
    UpdatePosition();
}

void ScrollView::MoveTo(Vec2 offset, float strength) {
    // Cut to the bounds now, and again at each step of the glide, as the content may change on the
    // way.
    target_ = Offset() + WayTo(offset);
    sought_ = nullptr;
    strength_ = strength;
    motion_ = Motion::Glide;
    // Without strength it doesn't wait for a frame: `Glide` goes the whole way at once and stops.
    if (strength <= 0) Glide(0);
}

Vec2 ScrollView::WayFor(const Object& thing) const {
    const Panel* panel = Get<Panel>();
    const auto rect = panel && thing.IsBelow(object()) ? WidgetBounds(thing, object()) : std::nullopt;
    if (!rect) return {};
    return Allowed(panel->WayInside(
        {rect->x - kMargin, rect->y - kMargin, rect->width + 2 * kMargin, rect->height + 2 * kMargin}));
}

void ScrollView::BringInSight(const Object& thing) {
    const Vec2 way = WayFor(thing);
    // What is in sight now may not be where it glides to.
    if (!IsMoving() && way.Length() <= kStill) return;
    MoveTo(Offset() + way);
    // Only after `MoveTo`, which clears it. From now on the glide follows the thing itself,
    // wherever a layout puts it.
    sought_ = thing;
}

// Touches

void ScrollView::Enabled() { TouchEvents::Instance().onPress.Add(Bind<&ScrollView::OnAnyPress>(this)); }
void ScrollView::Disabled() {
    TouchEvents::Instance().onPress.Remove(Bind<&ScrollView::OnAnyPress>(this));
    // One that is on its way finds its place when it is seen again.
    if (IsMoving()) window_.reset();
    Stop();
}

void ScrollView::OnAnyPress(Object* pressed, bool down) {
    const DragScroll* ground = pressed ? pressed->Get<DragScroll>() : nullptr;
    const bool isHere = (pressed && (pressed == &object() || pressed->IsBelow(object()))) ||
                        (ground && ground->View() == this);
    if (down && isHere && IsMoving()) {
        // A finger on a sliding list stops it and means nothing else.
        halted_ = true;
        if (motion_ == Motion::Slide) TouchEvents::Instance().CancelClick();
        Stop();
    } else if (!down && std::exchange(halted_, false) && motion_ == Motion::None) {
        speed_ = {};
        OnDragEnd();
    }
}

void ScrollView::OnDrag(Vec2 delta) {
    if (motion_ != Motion::Drag) {
        if (stillWhenFits && Fits()) return PassOn();
        // A list on a page that scrolls the other way leaves it the drags that way.
        const bool across =
            std::abs(delta.x) > std::abs(delta.y) ? movement == Scrolling::Vertical : movement == Scrolling::Horizontal;
        const Object* above = object().Parent();
        if (across && above && above->GetAbove<ScrollView>()) return PassOn();
        motion_ = Motion::Drag;
        speed_ = dragged_ = {};
    }
    const Vec2 finger = TouchEvents::Instance().LastPosition();
    // Both ends of the finger's way are put on the object's plane and then subtracted, so the
    // content stays under the finger in its own units.
    Vec2 way = Allowed(OnPlaneOf(object(), finger) - OnPlaneOf(object(), finger - delta));
    // Beyond the bounds it follows half the way.
    const Vec2 back = WayBack(way);
    // Opposite signs mean that the bounds pull against the drag: a way of 20 that would end 5
    // beyond them becomes 10.
    if (back.x * way.x < 0) way.x /= 2;
    if (back.y * way.y < 0) way.y /= 2;
    MoveBy(way);
    // Gathered until `Frame` makes a speed of it, since several drags may come between two frames.
    dragged_ += way;
    UpdateScrollBars();
}

void ScrollView::OnDragEnd() {
    if (motion_ == Motion::Glide || motion_ == Motion::Slide) return;
    if (!momentum) speed_ = {};
    motion_ = Motion::Slide;
    // Speed over friction is how far the slide would carry: 800 units a second end 200 further on.
    // If there is a resting place for that way, a glide there replaces the slide.
    if (const auto rest = RestingPlace(speed_ / kFriction)) MoveTo(*rest);
}

void ScrollView::OnScroll(float steps) { Fits() ? PassOn() : Turn(steps); }

void ScrollView::Turn(float steps) {
    // Wheel up is back to the beginning or, in lists that begin below, up.
    Vec2 way{0, -steps * kWheelStep};
    if (movement == Scrolling::Horizontal) way = {PivotOffset(start).x > 0.5f ? way.y : -way.y, 0};
    // While it glides, steps count from the target, so quick turns of the wheel add up: two steps
    // from 0 aim at 160, wherever the content is by then.
    MoveTo((motion_ == Motion::Glide ? target_ : Offset()) + way, 20);
}

// Motion

ScrollView::Corners ScrollView::Window() const {
    const Rect view = View();
    const Object& moved = object();
    const Matrix place = Matrix::Place(moved.LocalPosition(), moved.LocalRotation(), moved.LocalScale());
    return {place.Point({view.x, view.y, 0}).XY(), place.Point({view.Right(), view.Top(), 0}).XY()};
}

void ScrollView::RememberPlace() {
    window_ = Window();
    offset_ = Offset();
}

void ScrollView::KeepPlace() {
    constexpr float kSame = 0.1f;
    const Corners now = Window();
    const auto isAt = [&](size_t corner) { return (now[corner] - (*window_)[corner]).Length() < kSame; };
    // The corners are compared only if there is a remembered window, as `isAt` reads it unasked.
    if (!IsMoving() && !(window_ && isAt(0) && isAt(1))) {
        // Moves the content so that the same part of it is at the start as before the change;
        // `UpdatePosition` then brings it within the new bounds.
        if (window_) Shift(offset_ - Offset());
        if (window_ || isScrolled_) UpdatePosition();
    }
    RememberPlace();
}

void ScrollView::Frame() {
    // Before the motion below, whose steps would otherwise start from a place that no longer suits
    // the window.
    KeepPlace();
    const float seconds = Clock::Instance().UnscaledFrame();
    if (seconds > 0) {
        if (motion_ == Motion::Drag)
            speed_ = Lerp(speed_, std::exchange(dragged_, {}) / seconds, 1 - std::exp(-40 * seconds));
        if (motion_ == Motion::Slide) Slide(seconds);
        if (motion_ == Motion::Glide) Glide(seconds);
    }
    if (horizontalBar || verticalBar) UpdateScrollBars();
}

void ScrollView::Slide(float seconds) {
    const Vec2 back = WayBack();
    const auto along = [&](float& speed, float way) {
        const float friction = way == 0 ? kFriction : kFrictionBeyond;
        const float left = std::exp(-friction * seconds);
        // The exact way under this friction, so that the slide goes equally far at any frame rate.
        // A speed of 800 with friction 4 covers about 66 units in a tenth of a second.
        const float slid = speed * (1 - left) / friction;
        speed *= left;
        return slid + way * (1 - std::exp(-kSpring * seconds));
    };
    MoveBy({along(speed_.x, back.x), along(speed_.y, back.y)});
    if (speed_.Length() > 10) return;
    // Slow isn't enough: beyond the bounds the slide goes on until the spring has brought it back
    // to within `kStill`, and the last bit is made up at once.
    const Vec2 rest = WayBack();
    if (rest.Length() > kStill) return;
    MoveBy(rest);
    Stop();
}

void ScrollView::Glide(float seconds) {
    // Its content or its window may be another one by now.
    const Vec2 way = WayTo(sought_ ? Offset() + WayFor(*sought_) : target_);
    // A share of what is left, so it slows down as it nears; the last half unit is taken in one
    // step, or it would never quite arrive.
    if (way.Length() > kStill && strength_ > 0) return MoveBy(way * (1 - std::exp(-strength_ * seconds)));
    MoveBy(way);
    Stop();
}

// Bars

void ScrollView::UpdateScrollBars() {
    const Rect content = Content(), view = View();
    const auto update = [&](ScrollBar* bar, float before, float after, float shown) {
        if (!bar) return;
        // Heard from its first update on, and only once, so bars may also be assigned later.
        if (const auto heard = Bind<&ScrollView::OnBar>(this); !bar->onChange.Has(heard)) bar->onChange.Add(heard);
        before = std::max(before, 0.0f);
        const float hidden = before + std::max(after, 0.0f);
        const bool fits = hidden < kStill;
        // With 100 in sight, 50 before and 150 after it, the size is 100 / 300 and the value 50 /
        // 200 = 0.25. Beyond the bounds more is hidden on the other side, so the handle shrinks.
        bar->SetSize(fits ? 1 : shown / (shown + hidden));
        bar->SetValue(fits ? 0 : before / hidden);
    };
    // While this is set `OnBar` returns at once, so a notice from a bar set here doesn't scroll
    // the view. The old value is put back at the end, so an inner call doesn't lift it too early
    // for the outer one.
    const bool nested = std::exchange(updatingBars_, true);
    const float left = view.x - content.x, right = content.Right() - view.Right();
    const float above = content.Top() - view.Top(), below = view.y - content.y;
    const auto direction = [](const Ref<ScrollBar>& bar) { return bar ? bar->Direction() : BarDirection::LeftToRight; };
    const bool fromRight = direction(horizontalBar) == BarDirection::RightToLeft;
    const bool fromBelow = direction(verticalBar) == BarDirection::BottomToTop;
    update(horizontalBar.Get(), fromRight ? right : left, fromRight ? left : right, view.width);
    update(verticalBar.Get(), fromBelow ? below : above, fromBelow ? above : below, view.height);
    updatingBars_ = nested;
}

void ScrollView::OnBar() {
    if (updatingBars_) return;
    Stop();
    const Rect content = Content(), view = View();
    Vec2 way;
    // Only the bar whose notice is running moves its axis; the other one's value may be rounded or
    // out of date.
    if (const ScrollBar* bar = horizontalBar.Get(); bar && bar == ProgressBar::Current()) {
        const float value = bar->Direction() == BarDirection::RightToLeft ? 1 - bar->Value() : bar->Value();
        // From where the content is to where the value wants it: view from 0 to 100, content 300
        // long from -50, value 0.5 gives 50 - 100 = -50, so it then begins at -100, halfway.
        way.x = view.x - content.x - value * std::max(content.width - view.width, 0.0f);
    }
    if (const ScrollBar* bar = verticalBar.Get(); bar && bar == ProgressBar::Current()) {
        const float value = bar->Direction() == BarDirection::BottomToTop ? 1 - bar->Value() : bar->Value();
        way.y = view.Top() - content.Top() + value * std::max(content.height - view.height, 0.0f);
    }
    MoveBy(way);
}

void DragScroll::OnDrag(Vec2 delta) {
    if (ScrollView* to = View())
        to->OnDrag(delta);
    else
        PassOn();
}
void DragScroll::OnDragEnd() {
    if (ScrollView* to = View()) to->OnDragEnd();
}
void DragScroll::OnScroll(float steps) {
    if (ScrollView* to = View())
        to->OnScroll(steps);
    else
        PassOn();
}

// Takes the arrow keys only for a view it isn't part of, that scrolls up and down, has more than
// fits, and holds no target that uses keys itself; there, moving the selection would compete with
// scrolling.
TouchTarget::KeyUse DragScroll::UseOfKeys() const {
    if (!view || view->movement == Scrolling::Horizontal || object().IsBelow(view->object()) || view->Fits())
        return KeyUse::None;
    const auto targets = view->object().GetAllBelow<TouchTarget>();
    const bool hasButtons =
        std::ranges::any_of(targets, [](const TouchTarget* target) { return target->UseOfKeys() != KeyUse::None; });
    return hasButtons ? KeyUse::None : KeyUse::Own;
}

void DragScroll::OnKey(Key key) {
    // Asking `UseOfKeys` again also makes sure that there is a view before it is used.
    if ((key == Key::Up || key == Key::Down) && UseOfKeys() == KeyUse::Own) view->Turn(key == Key::Up ? 1.0f : -1.0f);
}

}  // namespace engine
