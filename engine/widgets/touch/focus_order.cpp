/*
 * Works out what the keys can bring into focus, and in which order. ThingsThat goes through the
 * touch areas, keeps those that have a use for keys and the wanted reach, gathers them into blocks
 * by list or text, and sorts first the blocks and then what is in them. Things and Starts differ
 * in what they let through. First, End and Neighbour pick from such a result and rely on its
 * order. Places are in pixels with y going up, taken as things stand at the time of the call.
 */
#include "engine/widgets/touch/focus_order.h"

#include "engine/core/clock.h"
#include "engine/device/screen.h"
#include "engine/widgets/label.h"
#include "engine/widgets/layout/layout.h"
#include "engine/widgets/layout/scroll_view.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/touch/back_key.h"
#include "engine/widgets/touch/event_camera.h"
#include "engine/widgets/touch/touch_area.h"
#include "engine/widgets/touch/touch_events.h"

namespace engine {

// Counts anew each time it is switched on, so that Starts can tell a page that has just come back
// from one that was there before.
void FocusStart::Enabled() { since_ = Clock::Instance().SinceStart(); }

const FocusStart* FocusStart::Of(const Object& thing) {
    const auto* start = thing.GetAbove<FocusStart>();
    // What lies around the thing goes before what lies within it.
    return start ? start : thing.GetBelow<FocusStart>();
}

namespace focus {

TouchTarget::KeyUse UseOfKeys(const Object& thing) {
    TouchTarget::KeyUse use = TouchTarget::KeyUse::None;
    for (const Component* component : thing.Components())
        if (const auto* target = dynamic_cast<const TouchTarget*>(component); target && component->IsOn())
            use = std::max(use, target->UseOfKeys());
    return use;
}

// Where things stand

const Camera* CameraOf(const Object& thing) {
    const auto cameras = EventCamera::Cameras();
    // The cameras come highest first, so this is the topmost one that sees the layer.
    const auto found = std::ranges::find_if(cameras, [&](const Camera* camera) { return camera->Sees(thing.Layer()); });
    return found == cameras.end() ? nullptr : *found;
}

namespace {

Rect OnScreen(const Object& object, const Rect& rect) {
    const Camera* camera = CameraOf(object);
    if (!camera) return {};
    Bounds bounds;
    // All four corners are needed, since a turned object's box on the screen isn't given by two of
    // them.
    for (const Vec2 corner :
         {Vec2{rect.x, rect.y}, Vec2{rect.x, rect.Top()}, Vec2{rect.Right(), rect.y}, Vec2{rect.Right(), rect.Top()}})
        bounds.Add(camera->WorldToScreen(object.ToWorld(corner)).XY());
    return {bounds.min.x, bounds.min.y, bounds.Size().x, bounds.Size().y};
}

Rect WholeScreen() { return {0, 0, float(Screen::Instance().Width()), float(Screen::Instance().Height())}; }

/// What fills the screen is a page's ground, not a button.
bool IsGround(const Rect& place) {
    constexpr float kMost = 0.95f;
    // Both sides must exceed the limit: on 1000 by 2000 pixels, 960 by 1950 is ground, but 960 by
    // 1800 isn't.
    return place.width > kMost * WholeScreen().width && place.height > kMost * WholeScreen().height;
}

}  // namespace

Rect PlaceOf(const Object& thing) {
    const TouchArea* area = thing.Get<TouchArea>();
    return area ? OnScreen(thing, area->LocalRect()) : Rect{};
}

// Begins at the parent, so a list isn't taken to lie in itself.
ScrollView* ListOf(const Object& thing) { return thing.Parent() ? thing.Parent()->GetAbove<ScrollView>() : nullptr; }

std::optional<Rect> WindowOf(const ScrollView& list) {
    const Panel* view = list.Get<Panel>();
    return view && view->clips ? std::optional(OnScreen(view->object(), view->LocalRect())) : std::nullopt;
}

Reach ReachOf(const Object& thing) {
    if (!thing.IsActive()) return Reach::Covered;
    if (!thing.Get<TouchArea>()) return Reach::Free;
    const Rect place = PlaceOf(thing);
    // First a touch is tried at the thing's middle. If something else takes it, the thing may
    // still be ground with its own contents on top, or be scrolled out of sight in its list.
    if (const auto hit = TouchEvents::Instance().At(place.Center())) {
        if (hit->object.Get() == &thing) return Reach::Free;
        if (!hit->object) return Reach::Waits;
        // A list and a page can lie over the middle of their ground.
        const auto* scroll = thing.Get<DragScroll>();
        if (scroll && scroll->view && hit->object->IsBelow(scroll->view->object())) return Reach::Free;
        const Panel* page = IsGround(place) ? thing.GetAbove<Panel>() : nullptr;
        if (page && hit->object->IsBelow(page->object())) return Reach::Free;
    }
    const ScrollView* list = ListOf(thing);
    const Panel* view = list ? list->Get<Panel>() : nullptr;
    const Rect window = view ? WindowOf(*list).value_or(WholeScreen()) : Rect{};
    // Within the window nothing but a cover can explain the miss. Outside of it, scrolling could
    // bring the thing in, so the list's middle is tried instead: for a window from 100 to 700 and
    // a thing at 900, the touch goes to 400.
    if (!view || window.Contains(place.Center())) return Reach::Covered;
    const auto inList = TouchEvents::Instance().At(window.Center());
    if (!inList) return Reach::Free;
    if (!inList->object) return Reach::Waits;
    // What lies under a list belongs to its page.
    const Panel* ground = view->Above();
    const bool isOnPage = inList->object->IsBelow(view->object()) || inList->object.Get() == &view->object() ||
                          (ground && inList->object->GetAbove<Panel>() == ground);
    // Another page over the list hides its things too, even those out of sight.
    return isOnPage ? Reach::Free : Reach::Covered;
}

// The order

namespace {

/// Row by row from the top. Things whose middles are hardly higher or lower than each other's stand in one row.
template <class T>
void SortAsRead(std::vector<T>& places, bool rightToLeft) {
    // On a screen 1800 high a row spans 60. Middles at 1000, 950 and 930 make two rows, as 930 is
    // 70 below the first: the distance counts from the row's first thing, so a gentle slope
    // doesn't merge into one row. A single comparison with such a tolerance would be no consistent
    // order for a sort.
    const float row = float(Screen::Instance().Height()) / 30;
    std::ranges::stable_sort(places, std::greater(), [](const T& place) { return place.middle.y; });
    for (auto begin = places.begin(); begin != places.end();) {
        const auto end =
            std::find_if(begin, places.end(), [&](const T& place) { return begin->middle.y - place.middle.y > row; });
        std::stable_sort(begin, end, [&](const T& a, const T& b) {
            return rightToLeft ? a.middle.x > b.middle.x : a.middle.x < b.middle.x;
        });
        begin = end;
    }
}

/// The text that it is a piece of; none when it is none.
const Label* TextOf(const Object& thing) { return thing.Parent() ? thing.Parent()->Get<Label>() : nullptr; }

struct Place {
    Object* thing;
    Vec2 middle;
};
/// What is read to its end: a list, a text, or a thing of its own.
struct Block {
    // Null for a thing of its own.
    const Component* whole;
    Vec2 middle;
    std::vector<Place> places;
};

template <class Is>
std::vector<Object*> ThingsThat(Is is, Reach reach, bool rightToLeft) {
    std::vector<Block> blocks;
    for (const TouchArea* area : TouchEvents::Instance().Areas()) {
        Object& thing = area->object();
        if (!is(thing) || UseOfKeys(thing) == TouchTarget::KeyUse::None) continue;
        const Rect place = PlaceOf(thing);
        // Reach is asked last, as it tries touches on the screen.
        if (IsGround(place) || ReachOf(thing) != reach) continue;
        const ScrollView* list = ListOf(thing);
        const Label* text = list ? nullptr : TextOf(thing);
        const Component* whole = list ? static_cast<const Component*>(list) : text;
        // Things without a list or text mustn't be looked up, or they would all share the block
        // whose whole is null.
        auto block = whole ? std::ranges::find(blocks, whole, &Block::whole) : blocks.end();
        if (block == blocks.end()) {
            // A list counts by its window, not by its things, so scrolling doesn't change its turn
            // among the blocks.
            const Rect around = list   ? WindowOf(*list).value_or(WholeScreen())
                                : text ? OnScreen(text->object(), text->LocalRect())
                                       : place;
            block = blocks.insert(block, {whole, around.Center(), {}});
        }
        block->places.push_back({&thing, place.Center()});
    }
    SortAsRead(blocks, rightToLeft);
    std::vector<Object*> things;
    for (Block& block : blocks) {
        // English words keep their order on a page that is read from the right.
        const Object& first = *block.places.front().thing;
        // A block with a whole has things with a parent, since ListOf and TextOf give none without
        // one. The first thing speaks for the whole block.
        const auto* layout = block.whole ? first.Parent()->Get<Layout>() : nullptr;
        SortAsRead(block.places, layout ? layout->IsReadFromRight() : rightToLeft && !TextOf(first));
        for (const Place& place : block.places) things.push_back(place.thing);
    }
    return things;
}

}  // namespace

std::vector<Object*> Things(bool rightToLeft) {
    return ThingsThat([](const Object&) { return true; }, Reach::Free, rightToLeft);
}

std::vector<Object*> Starts(bool rightToLeft, double since, Reach reach) {
    const auto hasBegun = [&](const Object& thing) {
        const FocusStart* start = FocusStart::Of(thing);
        // A start at exactly the given time counts as well.
        return start && start->Since() >= since;
    };
    return ThingsThat(hasBegun, reach, rightToLeft);
}

bool IsChosen(const Object& thing) {
    const FocusStart* start = FocusStart::Of(thing);
    // A start on the thing itself or around it doesn't count, only one within it.
    return start && start->object().IsBelow(thing);
}

Object* First(const std::vector<Object*>& things) {
    Object* first = nullptr;
    const FocusStart* beginning = nullptr;
    for (Object* thing : things) {
        const FocusStart* start = FocusStart::Of(*thing);
        // An inner one goes before what lies around it.
        if (!start || (beginning && !start->object().IsBelow(beginning->object()))) continue;
        first = thing;
        beginning = start;
    }
    if (first || things.empty()) return first;
    // Whoever goes on pressing shouldn't have left.
    const auto stays = std::ranges::find_if(things, [](const Object* thing) { return !thing->Get<BackKey>(); });
    // If all of them answer Escape, the first has to do.
    return stays != things.end() ? *stays : things.front();
}

Object* End(const std::vector<Object*>& things) {
    const auto end =
        std::ranges::find_if(things, [](const Object* thing) { return thing->Get<FocusEnd>() != nullptr; });
    return end == things.end() ? nullptr : *end;
}

// Takes its own copy of the list, because it strikes out what has another parent. Of a, b and c, b
// leads to c and c back to b; a thing alone leads nowhere.
Object* Neighbour(const Object& thing, std::vector<Object*> things) {
    std::erase_if(things, [&](const Object* other) { return other->Parent() != thing.Parent(); });
    const size_t at = size_t(std::ranges::find(things, &thing) - things.begin());
    return at + 1 < things.size() ? things[at + 1] : at > 0 ? things[at - 1] : nullptr;
}

}  // namespace focus
}  // namespace engine
