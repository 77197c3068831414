/*
 * Picks the item nearest to the middle of the view and steers the scrolling so that it rests
 * there. A drag, the end of a slide, a wheel step or CenterOn chooses an item, and Frame then
 * keeps moving the view towards the chosen one. Distances are measured in the wheel's own space,
 * where OffsetOf turns an item's place into a scroll offset.
 */
#include "engine/widgets/layout/wheel.h"

namespace engine {

std::vector<Object*> Wheel::Items() const {
    const Object* parent = items.Get();
    if (!parent && object().ChildCount() > 0) parent = object().Children().front();
    std::vector<Object*> active;
    if (parent)
        for (Object* child : parent->Children())
            if (child->IsActiveSelf() && !child->IsDoomed()) active.push_back(child);
    return active;
}

Vec2 Wheel::MiddleOf(const Object& item) const {
    const Widget* widget = item.Get<Widget>();
    return object().ToLocal(widget ? widget->WorldCenter() : item.Position()).XY();
}

Object* Wheel::Nearest(Vec2 way) const {
    // Just the distance along the movement counts, so items that are shifted sideways in a
    // vertical wheel compete as equals. Of two at the same distance the earlier one wins.
    const Vec2 middle = View().Center() + way;
    Object* nearest = nullptr;
    float least = INFINITY;
    for (Object* item : Items()) {
        const Vec2 off = MiddleOf(*item) - middle;
        const float distance = movement == Scrolling::Horizontal ? std::abs(off.x)
                               : movement == Scrolling::Vertical ? std::abs(off.y)
                                                                 : off.Length();
        if (distance >= least) continue;
        least = distance;
        nearest = item;
    }
    return nearest;
}

Rect Wheel::Content() const {
    // The first and the last one can reach the middle.
    Bounds middles;
    for (const Object* item : Items()) middles.Add(Vec3(MiddleOf(*item)));
    const Rect view = View();
    if (middles.IsEmpty()) return view;
    const Vec3 size = middles.Size();
    // Half a view is added at each end. Middles from -80 to 0 in a view 120 high give -140 to 60,
    // so the item at 0 lies 60 below the top, in the middle.
    return {middles.min.x - view.width / 2, middles.min.y - view.height / 2, size.x + view.width, size.y + view.height};
}

Object* Wheel::Centered() const { return chosen_ && !chosen_->IsDoomed() ? chosen_.Get() : Nearest(); }

void Wheel::Choose(Object* item) {
    if (chosen_ == item) return;
    // The first choice is made silently; onCentered tells of changes from one item to another.
    const bool isFirst = !chosen_.IsSet();
    chosen_ = item;
    if (!isFirst) onCentered();
}

// An item 40 below the middle needs an offset 40 larger, as the content has to go up by that much.
Vec2 Wheel::OffsetOf(const Object& item) const { return Offset() + View().Center() - MiddleOf(item); }

void Wheel::CenterOn(Object& item) {
    MoveTo(OffsetOf(item));
    Choose(&item);
}

std::optional<Vec2> Wheel::RestingPlace(Vec2 slide) {
    // The content moves, not the middle: if it would still slide up by 80, the item that is now 80
    // below the middle arrives there.
    Object* item = Nearest(-slide);
    if (!item) return std::nullopt;
    Choose(item);
    return OffsetOf(*item);
}

void Wheel::OnScroll(float steps) {
    const std::vector<Object*> all = Items();
    const auto now = std::ranges::find(all, Centered());
    // Also the case when the chosen item is no longer active, as Items leaves it out.
    if (now == all.end()) return PassOn();
    // A positive step goes towards the front of the list, and the ends hold: from item 0 a step of
    // 1 gives -1, clamped to 0.
    const ptrdiff_t next = now - all.begin() - ptrdiff_t(std::lround(steps));
    CenterOn(*all[size_t(std::clamp<ptrdiff_t>(next, 0, std::ssize(all) - 1))]);
}

void Wheel::Start() {
    if (Object* first = Centered()) MoveTo(OffsetOf(*first), 0);
}

void Wheel::Frame() {
    if (IsDragged()) {
        Choose(Nearest());
    } else if (Object* item = IsHeld() ? nullptr : Centered()) {
        // Asked for anew each time: its items may be laid out, or go, while it turns and while it rests.
        Choose(item);
        // At rest it jumps, so a new layout doesn't show as a glide; on the move it keeps gliding
        // to where the item is now.
        MoveTo(OffsetOf(*item), IsMoving() ? kGlide : 0);
    }
    ScrollView::Frame();
}

void WheelGround::OnKey(Key key) {
    if (key == Key::Up || key == Key::Down) OnScroll(key == Key::Up ? 1 : -1);
}

}  // namespace engine
