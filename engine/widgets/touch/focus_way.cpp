#include "engine/widgets/touch/focus_way.h"

#include "engine/widgets/layout/scroll_view.h"
#include "engine/widgets/layout/table.h"
#include "engine/widgets/layout/wheel.h"
#include "engine/widgets/slider.h"
#include "engine/widgets/touch/back_key.h"

namespace engine::focus {

namespace {

/// The part of the screen that shows the lines which a thing stands in, such as a word; none for columns and maps.
std::optional<Rect> LinesOf(const Object& thing) {
    const ScrollView* list = thing.Parent() && thing.Parent()->Get<Table>() ? ListOf(thing) : nullptr;
    return list ? WindowOf(*list) : std::nullopt;
}

/// As if the key led to the right: one rule does for all four.
Rect Turned(const Rect& rect, Key key) {
    switch (key) {
        case Key::Left:
            return {-rect.Right(), rect.y, rect.width, rect.height};
        case Key::Up:
            return {rect.y, rect.x, rect.height, rect.width};
        case Key::Down:
            return {-rect.Top(), rect.x, rect.height, rect.width};
        default:
            return rect;
    }
}

/// How one thing stands to another, as if the key led to the right.
struct Way {
    Way(const Rect& from, const Rect& to)
        : ahead(to.x - from.Right()),
          aside(std::max({to.y - from.Top(), from.y - to.Top(), 0.0f})),
          middles(to.Center() - from.Center()) {}

    /// What overlaps, and what is only partly beside, is where most of the way leads. Whatever is lower stands below.
    bool LeadsThere(bool isSideways) const {
        constexpr float kTouching = 4;
        const bool isMostly = middles.x > std::abs(middles.y);
        return ahead > -kTouching ? aside == 0 || !isSideways || isMostly : aside == 0 && isMostly;
    }
    float Length() const {
        constexpr float kAside = 4, kOffMiddle = 0.5f;
        return std::max(ahead, 0.0f) + kAside * aside + kOffMiddle * std::abs(middles.y);
    }

    float ahead, aside;
    Vec2 middles;
};

/// Its own use for the key comes first: a slider, a wheel, a list that still goes on.
bool KeepsArrow(const Object& thing, bool isSideways) {
    if (isSideways) return thing.Get<Slider>();
    const auto* ground = thing.Get<DragScroll>();
    const bool isScrolled = ground && ground->UseOfKeys() == TouchTarget::KeyUse::Own && ground->view->IsMoving();
    return isScrolled || thing.Get<WheelGround>();
}

Object* Nearest(const Object& from, Key key, const std::vector<Object*>& things) {
    const bool isSideways = key == Key::Left || key == Key::Right;
    const Rect start = PlaceOf(from), here = Turned(start, key);
    const ScrollView* list = ListOf(from);
    const bool isInLayout = from.Parent() && from.Parent()->Get<Layout>();
    Object* nearest = nullptr;
    double least = INFINITY;
    for (Object* thing : things) {
        if (thing == &from) continue;
        const ScrollView* other = ListOf(*thing);
        Rect place = PlaceOf(*thing);
        // Beside a list that goes on out of sight is what it shows, and not below it.
        if (const auto window = other && other != list ? WindowOf(*other) : std::nullopt)
            if (!window->Contains(place.Center()) || !Way(here, Turned(*window, key)).LeadsThere(isSideways)) continue;
        // Lines stand below each other, however short they are, and each lies straight below what stands above any of it:
        // where a word stands in one only tells which is nearest.
        float inLine = 0;
        if (const auto lines = isSideways ? std::nullopt : LinesOf(*thing)) {
            constexpr float kInLine = 0.01f;
            inLine = kInLine * std::abs(place.Center().x - start.Center().x);
            const float below = std::clamp(start.Center().x, lines->x, lines->Right());
            place = {below - start.width / 2, place.y, start.width, place.height};
        }
        const Way way(here, Turned(place, key));
        if (!way.LeadsThere(isSideways)) continue;
        const bool isInLine = way.aside == 0;
        const bool isSibling = isInLayout && thing->Parent() == from.Parent();
        // From the end of a row one doesn't get to another one.
        if (isSideways && !isInLine && isSibling) continue;
        // Nobody leaves by looking for what may lie in that direction.
        const bool isClose = isInLine || (way.ahead < here.width && way.aside < here.height);
        const auto* back = thing->Get<BackKey>();
        if (!isClose && back && back->IsOn()) continue;
        const bool isNext = isInLine && list && list == other && WindowOf(*list);
        const bool isAside = !isInLine && (isSideways ? !isClose : isSibling);
        // A row of buttons goes on past what stands above or below it, such as the signs over people, and under a
        // column's last cell stands what is below it, before the next column's cells. What comes next in a list may be
        // out of sight, and lies before what stands below the list.
        constexpr double kFar = 1e6;
        const double length = way.Length() + inLine + (isNext ? -kFar : isAside ? kFar : 0);
        if (length >= least) continue;
        least = length;
        nearest = thing;
    }
    return nearest;
}

}  // namespace

Object* Next(const Object& from, Key arrow, const std::vector<Object*>& things) {
    if (KeepsArrow(from, arrow == Key::Left || arrow == Key::Right)) return nullptr;
    Object* nearest = Nearest(from, arrow, things);
    // Up and down turn a wheel, so what is done with wheels lies beside them.
    if (!nearest) return from.Get<WheelGround>() ? End(things) : nullptr;
    // Below the last line of words nobody wants to clear them first.
    const bool leavesLines = arrow == Key::Down && LinesOf(from) && !LinesOf(*nearest);
    Object* end = leavesLines ? End(things) : nullptr;
    return end ? end : nearest;
}

}  // namespace engine::focus
