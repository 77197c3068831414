#include "engine/widgets/touch/key_focus.h"

#include "engine/core/clock.h"
#include "engine/core/instances.h"
#include "engine/device/screen.h"
#include "engine/scene/world.h"
#include "engine/widgets/button.h"
#include "engine/widgets/input_field.h"
#include "engine/widgets/label.h"
#include "engine/widgets/layout/scroll_view.h"
#include "engine/widgets/layout/table.h"
#include "engine/widgets/layout/wheel.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/touch/event_camera.h"
#include "engine/widgets/touch/touch_area.h"
#include "engine/widgets/touch/touch_events.h"
#include "engine/widgets/ui_root.h"

namespace engine {

namespace {

/// Things whose middles are no further apart than this stand in one row, in parts of the screen's height.
constexpr float kRow = 1 / 30.0f;
constexpr double kResizeSeconds = 0.3;
/// What comes later isn't what was pressed for.
constexpr double kAnswerSeconds = 5;
/// What fills this much of the screen is a page's ground, not a button.
constexpr float kGround = 0.95f;

TouchTarget::KeyUse UseOfKeys(const Object& thing) {
    TouchTarget::KeyUse use = TouchTarget::KeyUse::None;
    for (const Component* component : thing.Components())
        if (const auto* target = dynamic_cast<const TouchTarget*>(component); target && component->IsOn())
            use = std::max(use, target->UseOfKeys());
    return use;
}

/// The one that shows it and takes its touches; may be none.
const Camera* CameraOf(const Object& thing) {
    const auto cameras = EventCamera::Cameras();
    const auto found = std::ranges::find_if(cameras, [&](const Camera* camera) { return camera->Sees(thing.Layer()); });
    return found == cameras.end() ? nullptr : *found;
}

/// In pixels.
Rect OnScreen(const Object& object, const Rect& rect) {
    const Camera* camera = CameraOf(object);
    if (!camera) return {};
    Bounds bounds;
    for (const Vec2 corner :
         {Vec2{rect.x, rect.y}, Vec2{rect.x, rect.Top()}, Vec2{rect.Right(), rect.y}, Vec2{rect.Right(), rect.Top()}})
        bounds.Add(camera->WorldToScreen(object.ToWorld(corner)).XY());
    return {bounds.min.x, bounds.min.y, bounds.Size().x, bounds.Size().y};
}

Rect PlaceOf(const Object& thing) {
    const TouchArea* area = thing.Get<TouchArea>();
    return area ? OnScreen(thing, area->LocalRect()) : Rect{};
}

/// Else it belongs to a page.
bool IsBesideTheWay(const Object& thing) {
    const Panel* panel = thing.GetAbove<Panel>();
    return !panel || panel->GetBand() <= Band::Hud;
}

/// The list that it lies in; none when it lies in none.
ScrollView* ListOf(const Object& thing) { return thing.Parent() ? thing.Parent()->GetAbove<ScrollView>() : nullptr; }

/// The same where its things follow each other in lines, such as words, and not in columns or as on a map.
ScrollView* LinesOf(const Object& thing) {
    return thing.Parent() && thing.Parent()->Get<Table>() ? ListOf(thing) : nullptr;
}

/// The part of the screen that a list shows its things in.
Rect WindowOf(const ScrollView& list) {
    const Panel* view = list.Get<Panel>();
    return view ? OnScreen(view->object(), view->LocalRect()) : Rect{};
}

/// Others, such as a map, end with the screen.
bool HasWindow(const ScrollView& list) {
    const Panel* view = list.Get<Panel>();
    return view && view->clips;
}

enum class Reach { Free, Waits, Covered };

/// Could a finger touch it, if need be after a look further down its list? `Waits` is for a page on its way.
Reach ReachOf(const Object& thing) {
    if (!thing.IsActive()) return Reach::Covered;
    if (!thing.Get<TouchArea>()) return Reach::Free;
    const auto hit = TouchEvents::Instance().At(PlaceOf(thing).Center());
    if (hit) {
        if (hit->object.Get() == &thing) return Reach::Free;
        if (!hit->object) return Reach::Waits;
        const auto* ground = thing.Get<DragScroll>();
        if (ground && ground->view && hit->object->IsBelow(ground->view->object())) return Reach::Free;
    }
    const ScrollView* list = ListOf(thing);
    const Panel* view = list ? list->Get<Panel>() : nullptr;
    if (!view) return Reach::Covered;
    const Screen& screen = Screen::Instance();
    const Rect window = HasWindow(*list) ? WindowOf(*list) : Rect{0, 0, float(screen.Width()), float(screen.Height())};
    if (window.Contains(PlaceOf(thing).Center())) return Reach::Covered;
    const auto inList = TouchEvents::Instance().At(window.Center());
    if (!inList) return Reach::Free;
    if (!inList->object) return Reach::Waits;
    // What lies under a list belongs to its page.
    const Panel* ground = view->Above();
    const bool isOnPage = inList->object->IsBelow(view->object()) || inList->object.Get() == &view->object() ||
                          (ground && inList->object->GetAbove<Panel>() == ground);
    return isOnPage ? Reach::Free : Reach::Covered;
}

bool IsGround(const Rect& place) {
    const Screen& screen = Screen::Instance();
    return place.width > kGround * float(screen.Width()) && place.height > kGround * float(screen.Height());
}

/// Could a finger close a page by it? A page's ground can be touched beside the page, which may lie over its middle.
bool CanClose(const Object& thing) {
    if (ReachOf(thing) == Reach::Free) return true;
    const Rect place = PlaceOf(thing);
    const auto hit = TouchEvents::Instance().At(place.Center());
    const Panel* page = thing.GetAbove<Panel>();
    return thing.IsActive() && IsGround(place) && hit && hit->object && page && hit->object->IsBelow(page->object());
}

struct Place {
    Object* thing;
    Vec2 middle;
};

/// Row by row from the top.
template <class T>
void SortAsRead(std::vector<T>& places, bool rightToLeft) {
    const float row = kRow * float(Screen::Instance().Height());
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

/// All that can be in focus now, as it is read. A list or a text is read to its end before what stands beside it.
std::vector<Object*> Things(bool rightToLeft) {
    struct Block {
        const Component* whole;
        Vec2 middle;
        std::vector<Place> places;
    };
    std::vector<Block> blocks;
    for (const TouchArea* area : TouchEvents::Instance().Areas()) {
        Object& thing = area->object();
        if (UseOfKeys(thing) == TouchTarget::KeyUse::None) continue;
        const Rect place = PlaceOf(thing);
        if (IsGround(place)) continue;
        if (ReachOf(thing) != Reach::Free) continue;
        const ScrollView* list = ListOf(thing);
        const Label* text = list ? nullptr : TextOf(thing);
        const Component* whole = list ? static_cast<const Component*>(list) : text;
        auto block = whole ? std::ranges::find(blocks, whole, &Block::whole) : blocks.end();
        if (block == blocks.end()) {
            const Rect around = list ? WindowOf(*list) : text ? OnScreen(text->object(), text->LocalRect()) : place;
            block = blocks.insert(block, {whole, around.Center(), {}});
        }
        block->places.push_back({&thing, place.Center()});
    }
    SortAsRead(blocks, rightToLeft);
    std::vector<Object*> things;
    for (Block& block : blocks) {
        // English words keep their order on a page that is read from the right.
        const Object& first = *block.places.front().thing;
        const auto* layout = block.whole ? first.Parent()->Get<Layout>() : nullptr;
        SortAsRead(block.places, layout ? layout->IsReadFromRight() : rightToLeft && !TextOf(first));
        for (const Place& place : block.places) things.push_back(place.thing);
    }
    return things;
}

const FocusStart* StartOf(const Object& thing) {
    const auto* start = thing.GetAbove<FocusStart>();
    return start ? start : thing.GetBelow<FocusStart>();
}
bool IsStart(const Object& thing) { return StartOf(thing) != nullptr; }

Object* First(const std::vector<Object*>& things) {
    Object* first = nullptr;
    const FocusStart* beginning = nullptr;
    for (Object* thing : things) {
        const FocusStart* start = StartOf(*thing);
        // An inner one goes before what lies around it.
        if (!start || (beginning && !start->object().IsBelow(beginning->object()))) continue;
        first = thing;
        beginning = start;
    }
    if (first) return first;
    // Whoever goes on pressing shouldn't have left.
    const auto stays = std::ranges::find_if(things, [](const Object* thing) { return !thing->Get<BackKey>(); });
    return stays != things.end() ? *stays : things.front();
}

/// Where something begins for which this holds; without a look at all things.
template <class Is>
Object* FindStart(Is is, Reach reach = Reach::Free) {
    for (const TouchArea* area : TouchEvents::Instance().Areas()) {
        Object& thing = area->object();
        const FocusStart* start = StartOf(thing);
        if (start && is(*start) && UseOfKeys(thing) != TouchTarget::KeyUse::None && ReachOf(thing) == reach)
            return &thing;
    }
    return nullptr;
}
bool HasStart(Reach reach = Reach::Free) {
    return FindStart([](const FocusStart&) { return true; }, reach) != nullptr;
}

/// As if the key led to the right: one rule does for all four.
Rect Turned(const Rect& rect, Key key) {
    switch (key) {
        case Key::Left: return {-rect.Right(), rect.y, rect.width, rect.height};
        case Key::Up: return {rect.y, rect.x, rect.height, rect.width};
        case Key::Down: return {-rect.Top(), rect.x, rect.height, rect.width};
        default: return rect;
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

/// What stands nearest in an arrow key's direction, whatever it belongs to; none where nothing does.
Object* Nearest(const Object& from, Key key, const std::vector<Object*>& things) {
    const bool isSideways = key == Key::Left || key == Key::Right;
    const Rect start = PlaceOf(from), here = Turned(start, key);
    const ScrollView* list = ListOf(from);
    const bool isInLayout = from.Parent() && from.Parent()->Get<Layout>();
    // A row of buttons goes on past what stands above or below it, such as the signs over people, and under a column's
    // last cell stands what is below it, before the next column's cells. What comes next in a list may be out of sight,
    // and lies before what stands below the list.
    enum class Rank { Aside, Any, NextInList };
    Object* nearest = nullptr;
    Rank highest = Rank::Aside;
    float least = INFINITY;
    for (Object* thing : things) {
        if (thing == &from) continue;
        const ScrollView* other = ListOf(*thing);
        Rect place = PlaceOf(*thing);
        if (other && other != list && HasWindow(*other)) {
            // Beside a list that goes on out of sight is what it shows, and not below it.
            const Rect window = WindowOf(*other);
            if (!window.Contains(place.Center()) || !Way(here, Turned(window, key)).LeadsThere(isSideways)) continue;
        }
        // Lines stand below each other, however short they are: where a word stands in one only tells which is nearest.
        float inLine = 0;
        if (const ScrollView* lines = isSideways ? nullptr : LinesOf(*thing)) {
            constexpr float kInLine = 0.01f;
            inLine = kInLine * std::abs(place.Center().x - start.Center().x);
            const Rect window = WindowOf(*lines);
            place = {window.x, place.y, window.width, place.height};
        }
        const Way way(here, Turned(place, key));
        if (!way.LeadsThere(isSideways)) continue;
        const bool isInLine = way.aside == 0;
        const bool isSibling = isInLayout && thing->Parent() == from.Parent();
        // From the end of a row one doesn't get to another one.
        if (isSideways && !isInLine && isSibling) continue;
        const bool isNext = isInLine && list && list == other && HasWindow(*list);
        const bool isAside = !isInLine && (isSideways || isSibling);
        const Rank rank = isNext ? Rank::NextInList : isAside ? Rank::Aside : Rank::Any;
        const float length = way.Length() + inLine;
        if (rank < highest || (rank == highest && length >= least)) continue;
        highest = rank;
        least = length;
        nearest = thing;
    }
    return nearest;
}

/// The player goes about, or did before a page came.
bool HasScene() {
    const Object* scene = TouchEvents::Instance().fallback.Get();
    return scene && UseOfKeys(*scene) != TouchTarget::KeyUse::None;
}

/// What is done with all things of a list, if it is there.
Object* EndOf(const std::vector<Object*>& things) {
    const auto end = std::ranges::find_if(things, [](const Object* thing) { return thing->Get<FocusEnd>() != nullptr; });
    return end == things.end() ? nullptr : *end;
}

/// What follows a thing among those beside it, or stands before it where it is the last; none where it is the only one.
Object* NeighbourOf(const Object& thing, const std::vector<Object*>& things) {
    const auto at = std::ranges::find(things, &thing);
    const auto isBeside = [&](const Object* other) { return other != &thing && other->Parent() == thing.Parent(); };
    if (const auto next = std::find_if(at, things.end(), isBeside); next != things.end()) return *next;
    const auto before = std::find_if(std::reverse_iterator(at), things.rend(), isBeside);
    return before == things.rend() ? nullptr : *before;
}

/// A list that still goes on has the key for itself.
bool IsScrolled(const Object& thing) {
    const auto* ground = thing.Get<DragScroll>();
    return ground && ground->UseOfKeys() == TouchTarget::KeyUse::Own && ground->view->IsMoving();
}

bool Has(const std::vector<Object*>& things, const Object* thing) {
    return std::ranges::find(things, thing) != things.end();
}

}  // namespace

bool KeyFocus::HasFocus() {
    const auto* focus = World::Instance().FindFirst<KeyFocus>();
    return focus && focus->isShown_ && TouchEvents::Instance().Selected();
}

bool KeyFocus::IsSceneOpen() {
    if (!HasScene()) return false;
    const Vec2 screen{float(Screen::Instance().Width()), float(Screen::Instance().Height())};
    // Buttons leave room between them, a page doesn't.
    for (const float x : {0.25f, 0.5f, 0.75f})
        for (const float y : {0.25f, 0.5f, 0.75f})
            if (!TouchEvents::Instance().At({x * screen.x, y * screen.y})) return true;
    return false;
}

void KeyFocus::LateFrame() {
    const Input& input = Input::Instance();
    if (!input.Touches().empty()) {
        isShown_ = false;
        covered_.clear();
    }
    if (HasScene()) scene_ = TouchEvents::Instance().fallback;
    // A view or a finger has led it there.
    if (Object* selected = TouchEvents::Instance().Selected(); selected && !(lastSelected_ == selected))
        isWaiting_ = isStandIn_ = false;
    for (const Key key : input.KeysDown()) OnKey(key);
    if (pressed_.IsSet() && !input.IsHeld(Key::Enter) && !input.IsHeld(Key::Space)) Release();
    Keep();
    ShowFrame();
    lastSelected_ = TouchEvents::Instance().Selected();
}

void KeyFocus::OnKey(Key key) {
    // Between two lines somebody may go on pressing: that isn't for the button that only stands in.
    if (isStandIn_ && (key == Key::Enter || key == Key::Space || !Input::Instance().WentDown(key))) return;
    pressedAt_ = INFINITY;
    // Whoever still turns the view as a talk begins leads the focus nowhere, and neither does who walks into it.
    if (key == forScene_ && !Input::Instance().WentDown(key)) return;
    if (key != Key::Shift && !(key >= Key::A && key <= Key::Z)) isWaiting_ = false;
    Object* selected = TouchEvents::Instance().Selected();
    const bool isTyping = selected && selected->Get<InputField>();
    if (key == Key::Tab) {
        // A form may have gone to its next field by itself.
        if (isTyping && (selected->Get<OwnTab>() || !(lastSelected_ == selected))) return;
        return Move(key);
    }
    if (isTyping) return;
    if (key != Key::Enter && key != Key::Space && IsSceneOpen()) {
        forScene_ = isShown_ && selected ? Key::None : key;
        if (forScene_ != Key::None) return;
        if (key == Key::Escape && !BackKey::IsTaken()) return TouchEvents::Instance().Select(nullptr);
    }
    if (key >= Key::Left && key <= Key::Down) return Move(key);
    if (key != Key::Enter && key != Key::Space) return;
    // The scene may have taken it.
    if (const Input& input = Input::Instance(); !input.WentDown(key) && !input.IsHeld(key)) return;
    // Nobody presses what they can't see: the first time it only shows the focus.
    selected && isShown_ ? Press(*selected) : Move(key);
}

void KeyFocus::Move(Key key) {
    const std::vector<Object*> things = Things(rightToLeft);
    if (things.empty()) return;
    Object* focused = TouchEvents::Instance().Selected();
    const auto at = std::ranges::find(things, focused);
    // The first key shows where the focus is; one that types is known to be there.
    if (at == things.end() || (!isShown_ && !focused->Get<InputField>()))
        return Land(at == things.end() ? *First(things) : *focused, key == Key::Tab);
    const int count = int(things.size()), place = int(at - things.begin());
    if (key == Key::Tab) {
        const int step = Input::Instance().IsHeld(Key::Shift) ? count - 1 : 1;
        return Choose(things[size_t((place + step) % count)]);
    }
    const bool isSideways = key == Key::Left || key == Key::Right;
    if (isSideways ? bool(focused->Get<Slider>()) : focused->Get<WheelGround>() || IsScrolled(*focused)) return;
    Object* nearest = Nearest(*focused, key, things);
    // Below the last line of words nobody wants to clear them first.
    if (nearest && key == Key::Down && LinesOf(*focused) && !LinesOf(*nearest))
        if (Object* end = EndOf(things)) nearest = end;
    if (nearest) Choose(nearest);
}

void KeyFocus::Choose(Object* thing) {
    isShown_ = true;
    isStandIn_ = false;
    TouchEvents::Instance().Select(thing);
    if (ScrollView* list = thing ? ListOf(*thing) : nullptr) list->BringInSight(*thing);
}

void KeyFocus::Land(Object& thing, bool isWanted) {
    isWaiting_ = !HasStart();
    wasSceneOpen_ = IsSceneOpen();
    const bool isSceneBusy = scene_ && scene_ == TouchEvents::Instance().fallback && !HasScene();
    const bool isComing = isWaiting_ && (isSceneBusy || HasStart(Reach::Waits));
    Choose(isComing && !isWanted && IsBesideTheWay(thing) ? nullptr : &thing);
}

void KeyFocus::Press(Object& thing) {
    const TouchTarget::KeyUse use = UseOfKeys(thing);
    if (use == TouchTarget::KeyUse::None || ReachOf(thing) != Reach::Free) return;
    pressed_ = thing;
    pressedAt_ = Clock::Instance().SinceStart();
    holder_ = thing.Parent();
    next_ = NeighbourOf(thing, Things(rightToLeft));
    if (use == TouchTarget::KeyUse::Press) TouchEvents::Instance().PressByKey(thing, true);
}

void KeyFocus::Release() {
    const Ref<Object> thing = std::exchange(pressed_, nullptr);
    if (thing && UseOfKeys(*thing) == TouchTarget::KeyUse::Press) TouchEvents::Instance().PressByKey(*thing, false);
    if (!thing || !holder_ || thing->Parent() == holder_.Get()) return;
    // A word that has gone elsewhere leaves the focus to the next one, the last word to what is done with all of them.
    if (next_) return Choose(next_.Get());
    if (Object* end = EndOf(Things(rightToLeft))) Choose(end);
}

void KeyFocus::Keep() {
    Object* focused = TouchEvents::Instance().Selected();
    // In a window of another size a page needs a moment to find its places.
    const double now = Clock::Instance().SinceStart();
    const uint32_t screen = Screen::Instance().Version();
    if (std::exchange(screen_, screen) != screen) resizedAt_ = now;
    if (focused && focused->IsActive() && now < resizedAt_ + kResizeSeconds) return;
    // What a press has brought has the focus, also beside what was pressed.
    if (focused && isShown_ && now >= pressedAt_ && now < pressedAt_ + kAnswerSeconds) {
        const Panel* here = focused->GetAbove<Panel>();
        Object* answer = FindStart([&](const FocusStart& start) {
            return start.Since() >= pressedAt_ && start.object().GetAbove<Panel>() != here;
        });
        if (answer) {
            pressedAt_ = INFINITY;
            if (!isWaiting_) Cover(*focused, *answer);
            return Choose(answer);
        }
    }
    const Reach reach = focused ? ReachOf(*focused) : Reach::Covered;
    const bool givesWay = isWaiting_ && (HasStart() || IsSceneOpen() != wasSceneOpen_);
    if (reach != Reach::Covered && !givesWay) return;
    if (!isShown_) {
        // Keys don't go behind a page.
        if (focused && !focused->Get<InputField>() && TouchEvents::Instance().At(PlaceOf(*focused).Center()))
            TouchEvents::Instance().Select(nullptr);
        return;
    }
    // Who goes about needs no button until something begins.
    if (IsSceneOpen() && !HasStart()) {
        isWaiting_ = wasSceneOpen_ = true;
        covered_.clear();
        return Choose(nullptr);
    }
    const std::vector<Object*> things = Things(rightToLeft);
    if (things.empty()) return;
    if (Object* before = reach == Reach::Covered ? TakeBack(things) : nullptr) return Land(*before, true);
    Object* first = First(things);
    if (focused && !isWaiting_) Cover(*focused, *first);
    const bool isGone = !focused || !focused->IsActive() || focused->IsDoomed();
    Land(*first, false);
    isStandIn_ = isWaiting_ && isGone && IsBesideTheWay(*first);
}

void KeyFocus::Cover(Object& thing, const Object& by) {
    covered_.push_back({thing, !IsBesideTheWay(by), Clock::Instance().SinceStart()});
}

Object* KeyFocus::TakeBack(const std::vector<Object*>& things) {
    // Where people talk, what is gone may have been said, and then the talk goes on with what begins next.
    const auto goesOn = [&](double since) {
        return HasScene() || FindStart([&](const FocusStart& start) { return start.Since() > since; });
    };
    for (size_t i = covered_.size(); i-- > 0;) {
        const Covered& covered = covered_[i];
        Object* thing = covered.thing.Get();
        if (thing && Has(things, thing)) {
            if (!covered.isUnderPage && goesOn(covered.since)) return nullptr;
            covered_.resize(i);
            return thing;
        }
        // A menu closes as it opens a page.
        if (!covered.isUnderPage) return nullptr;
    }
    return nullptr;
}

void KeyFocus::ShowFrame() {
    if (!frame) return;
    Object* focused = isShown_ ? TouchEvents::Instance().Selected() : nullptr;
    const bool isSeen = focused && ReachOf(*focused) == Reach::Free;
    frame->object().SetActive(isSeen);
    if (!isSeen) return;
    constexpr float kOutside = 4;
    const auto* screen = frame->object().GetAbove<UiRoot>();
    const bool isTurned = std::abs(focused->Right().y) > 0.01f;
    if (screen && (isTurned || CameraOf(*focused) != CameraOf(frame->object()))) {
        // It has no sides to hold on to, or stands in a scene, the frame on the screen before it.
        const Rect place = PlaceOf(*focused);
        const float unit = screen->Width() / float(Screen::Instance().Width());
        frame->ClearAnchors();
        frame->SetSize(int(place.width * unit + 2 * kOutside), int(place.height * unit + 2 * kOutside));
        frame->object().SetPosition(screen->FromScreen(place.Center()));
    } else {
        frame->leftAnchor = {focused, 0, -kOutside};
        frame->rightAnchor = {focused, 1, kOutside};
        frame->bottomAnchor = {focused, 0, -kOutside};
        frame->topAnchor = {focused, 1, kOutside};
    }
    Panel* own = frame->GetPanel();
    const Panel* panel = focused->GetAbove<Panel>();
    if (!own || !panel || (lastSelected_ == focused && own->GetLevel() == panel->GetLevel())) return;
    own->SetBand(panel->GetBand());
    own->SetDepth(panel->Depth());
    own->BringToFront();
}

void FocusStart::Enabled() { since_ = Clock::Instance().SinceStart(); }

void KeyFocus::Enabled() { screen_ = Screen::Instance().Version(); }
void KeyFocus::Disabled() { pressed_ = nullptr; }

// Escape

namespace {
struct BackKeys {
    std::vector<BackKey*> all;
    uint64_t answeredIn = ~uint64_t(0);
};

/// Who goes about has led the focus to a button, and Escape gives that up first. It came by itself to who waits for an
/// answer.
bool IsFocusLed() {
    return KeyFocus::HasFocus() && !IsStart(*TouchEvents::Instance().Selected()) && KeyFocus::IsSceneOpen();
}
}  // namespace

void BackKey::Enabled() { Single<BackKeys>().all.push_back(this); }
void BackKey::Disabled() { std::erase(Single<BackKeys>().all, this); }

void BackKey::Take() { Single<BackKeys>().answeredIn = Clock::Instance().FrameNumber(); }

bool BackKey::IsTaken() { return Single<BackKeys>().answeredIn == Clock::Instance().FrameNumber(); }

void BackKey::Frame() {
    // The first one that has its turn answers for all.
    if (!Input::Instance().WentDown(Key::Escape) || IsTaken() || IsFocusLed()) return;
    Button* button = Answering();
    if (!button) return;
    Take();
    button->Click();
}

Button* BackKey::Answering() {
    const std::vector<BackKey*>& all = Single<BackKeys>().all;
    for (size_t i = all.size(); i-- > 0;) {
        Button* button = all[i]->Get<Button>();
        if (button && button->IsEnabled() && CanClose(button->object())) return button;
    }
    return nullptr;
}

}  // namespace engine
