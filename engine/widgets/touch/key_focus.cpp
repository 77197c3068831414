#include "engine/widgets/touch/key_focus.h"

#include "engine/core/clock.h"
#include "engine/device/screen.h"
#include "engine/scene/world.h"
#include "engine/widgets/input_field.h"
#include "engine/widgets/layout/scroll_view.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/touch/focus_way.h"
#include "engine/widgets/touch/touch_events.h"
#include "engine/widgets/ui_root.h"

namespace engine {

using focus::Reach;

namespace {

/// What comes later isn't what was pressed for.
constexpr double kAnswerSeconds = 5;

/// Else it belongs to a page.
bool IsBesideTheWay(const Object& thing) {
    const Panel* panel = thing.GetAbove<Panel>();
    return !panel || panel->GetBand() <= Band::Hud;
}

/// The player goes about, or did before a page came.
bool HasScene() {
    const Object* scene = TouchEvents::Instance().fallback.Get();
    return scene && focus::UseOfKeys(*scene) != TouchTarget::KeyUse::None;
}

}  // namespace

bool KeyFocus::HasFocus() {
    const auto* focus = World::Instance().FindFirst<KeyFocus>();
    return focus && focus->state_ != State::Hidden && TouchEvents::Instance().Selected();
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

bool KeyFocus::IsPress(Key key) {
    const Input& input = Input::Instance();
    const auto* focus = World::Instance().FindFirst<KeyFocus>();
    const bool isHeldOn = std::ranges::count(input.KeysDown(), key) > 0 && !input.WentDown(key);
    return (key == Key::Enter || key == Key::Space) && !isHeldOn && (!focus || focus->seen_ >= kGlance);
}

void KeyFocus::Enabled() { screen_ = Screen::Instance().Version(); }
void KeyFocus::Disabled() { pressed_ = nullptr; }

void KeyFocus::LateFrame() {
    const Input& input = Input::Instance();
    Object* selected = TouchEvents::Instance().Selected();
    // Nobody sees more in a frame that takes long.
    constexpr float kMostOfFrame = 0.1f;
    seen_ += std::min(Clock::Instance().UnscaledFrame(), kMostOfFrame);
    // A view has led it there.
    if (selected && !(lastSelected_ == selected) && state_ != State::Hidden) {
        state_ = State::Led;
        seen_ = 0;
    }
    if (!input.Touches().empty()) {
        state_ = State::Hidden;
        before_.clear();
    }
    if (HasScene()) scene_ = TouchEvents::Instance().fallback;
    for (const Key key : input.KeysDown()) OnKey(key);
    if (pressed_.IsSet() && !input.IsHeld(Key::Enter) && !input.IsHeld(Key::Space)) LetGo(true);
    Follow();
    ShowFrame();
    lastSelected_ = TouchEvents::Instance().Selected();
}

void KeyFocus::OnKey(Key key) {
    Object* selected = TouchEvents::Instance().Selected();
    if (selected && selected->Get<InputField>()) {
        // Who types has the keys, and stays there whatever begins.
        pressedAt_ = -INFINITY;
        if (state_ != State::Hidden) state_ = State::Led;
        // A form may have gone to its next field by itself.
        if (key != Key::Tab || selected->Get<OwnTab>() || !(lastSelected_ == selected)) return;
    }
    const bool isPress = key == Key::Enter || key == Key::Space, isHeldOn = !Input::Instance().WentDown(key);
    // A key that is held on only leads further. Whoever still turns the view as a talk begins leads the focus nowhere,
    // and neither does who walks into it.
    if (isHeldOn && (isPress || key != leading_)) return;
    if (key == leading_) leading_ = Key::None;
    if (isPress && state_ == State::StandIn && seen_ < kAnswerSeconds) return;
    if (key != Key::Tab && !isPress && IsSceneOpen()) {
        if (!HasFocus()) return;
        if (key == Key::Escape && !BackKey::IsTaken()) {
            LetGo(false);
            return TouchEvents::Instance().Select(nullptr);
        }
    }
    // Nobody presses what they can't see: the first time it only shows the focus.
    if (isPress && HasFocus()) return Press(*selected);
    if (!isPress && key != Key::Tab && (key < Key::Left || key > Key::Down)) return;
    leading_ = key;
    const Object* before = HasFocus() ? selected : nullptr;
    Move(key);
    // Whoever leads it somewhere knows where that is. So does who clicked what now has an own use for the key.
    const Object* now = TouchEvents::Instance().Selected();
    const bool isUsed = now && now == selected && focus::UseOfKeys(*now) == TouchTarget::KeyUse::Own;
    if (isPress ? isUsed : now != before) seen_ = INFINITY;
}

void KeyFocus::Move(Key key) {
    const std::vector<Object*> things = focus::Things(rightToLeft);
    if (things.empty()) return;
    Object* focused = TouchEvents::Instance().Selected();
    const auto at = std::ranges::find(things, focused);
    // The first key shows where the focus is; one that types is known to be there.
    if (at == things.end() || (state_ == State::Hidden && !focused->Get<InputField>())) {
        // Whoever has done something by finger, and now presses, wants it to count.
        const bool isPress = key == Key::Enter || key == Key::Space;
        Object* end = isPress && state_ == State::Hidden ? focus::End(things) : nullptr;
        Object* thing = end ? end : at == things.end() ? focus::First(things) : focused;
        const State state = IsSceneOpen() ? State::InScene : State::Idle;
        return Show(key != Key::Tab && IsTooEarlyFor(*thing) ? nullptr : thing, state);
    }
    const size_t count = things.size(), step = Input::Instance().IsHeld(Key::Shift) ? count - 1 : 1;
    Object* next =
        key == Key::Tab ? things[(size_t(at - things.begin()) + step) % count] : focus::Next(*focused, key, things);
    if (!next) return;
    LetGo(false);
    pressedAt_ = -INFINITY;
    Show(next, State::Led);
}

void KeyFocus::Press(Object& thing) {
    if (pressed_.IsSet() || seen_ < kGlance) return;
    // What the last press has brought is still on its way, and this one is for that.
    if (focus::ReachOf(thing) != Reach::Free || !Answers(thing, Reach::Waits).empty()) return;
    asked_ = thing;
    pressedAt_ = Clock::Instance().SinceStart();
    state_ = State::Led;
    if (focus::UseOfKeys(thing) != TouchTarget::KeyUse::Press) return;
    pressed_ = thing;
    Tell(thing, true, false);
}

void KeyFocus::LetGo(bool isMeant) {
    const Ref<Object> thing = std::exchange(pressed_, nullptr);
    if (!thing) return;
    Tell(*thing, false, isMeant && focus::ReachOf(*thing) == Reach::Free);
    if (!(thing == TouchEvents::Instance().Selected())) seen_ = 0;
}

void KeyFocus::Tell(Object& thing, bool down, bool clicks) {
    const Ref<Object> pressed = thing, list = thing.Parent();
    const Ref<Object> next = focus::Neighbour(thing, focus::Things(rightToLeft));
    TouchEvents::Instance().PressByKey(thing, down, clicks);
    if (!pressed || !list) return;
    // A word that has gone elsewhere leaves the focus to the next one. The last word leaves it to what is done with all
    // of them, and so does what was chosen.
    const bool hasLeft = pressed->Parent() != list.Get();
    if (!hasLeft && !(clicks && focus::IsChosen(*pressed))) return;
    Object* other = hasLeft && next ? next.Get() : focus::End(focus::Things(rightToLeft));
    if (other) Show(other, State::Led);
    // Also where nothing takes it, and it has come along.
    seen_ = 0;
}

void KeyFocus::Follow() {
    Object* focused = TouchEvents::Instance().Selected();
    // In a window of another size a page needs a moment to find its places.
    constexpr double kResizeSeconds = 0.3;
    const double now = Clock::Instance().SinceStart();
    const uint32_t screen = Screen::Instance().Version();
    if (std::exchange(screen_, screen) != screen) resizedAt_ = now;
    if (focused && focused->IsActive() && now < resizedAt_ + kResizeSeconds) return;

    const bool isGone = focused ? focus::ReachOf(*focused) == Reach::Covered : state_ != State::InScene;
    if (state_ == State::Hidden) {
        // Keys don't go behind a page.
        if (focused && isGone && !focused->Get<InputField>() &&
            TouchEvents::Instance().At(focus::PlaceOf(*focused).Center()))
            TouchEvents::Instance().Select(nullptr);
        return;
    }
    // It stays while a finger could get there and nothing takes it.
    const bool isLed = state_ == State::Led || state_ == State::Begun;
    const std::vector<Object*> starts = isLed && !isGone ? Answers(*focused, Reach::Free) : focus::Starts(rightToLeft);
    if (!isGone && starts.empty() && (isLed || IsSceneOpen() == (state_ == State::InScene))) return;

    // Who goes about needs no button until something begins.
    if (starts.empty() && IsSceneOpen()) {
        before_.clear();
        return Show(nullptr, State::InScene);
    }
    const std::vector<Object*> things = focus::Things(rightToLeft);
    if (things.empty()) return;
    // Else where it was last has it again, of all that can be reached, unless something has begun since.
    const auto isThere = [&](const Before& one) { return std::ranges::find(things, one.thing.Get()) != things.end(); };
    const auto last = std::find_if(before_.rbegin(), before_.rend(), isThere);
    if (isGone && last != before_.rend() && focus::Starts(rightToLeft, last->at).empty()) {
        const Ref<Object> thing = last->thing;
        before_.erase(std::next(last).base(), before_.end());
        return Show(thing.Get(), State::Idle);
    }
    // Else it goes on to what begins.
    Object* next = focus::First(starts.empty() ? things : starts);
    const bool isBeside = IsBesideTheWay(*next), isStandIn = isBeside && !(focused && focused->IsActive());
    if (focused && isLed) before_.push_back({focused, isBeside ? now : INFINITY});
    Show(IsTooEarlyFor(*next) ? nullptr : next, isStandIn ? State::StandIn : State::Idle);
}

std::vector<Object*> KeyFocus::Answers(const Object& pressed, Reach reach) const {
    if (Clock::Instance().SinceStart() > pressedAt_ + kAnswerSeconds) return {};
    // Who still stands at a way back goes there and back, such as from one look at a map to the other.
    if (asked_ == &pressed && pressed.Get<BackKey>()) return {};
    std::vector<Object*> answers = focus::Starts(rightToLeft, pressedAt_, reach);
    std::erase_if(answers, [&](const Object* answer) {
        return asked_ == answer || FocusStart::Of(*answer)->object().GetAbove<Panel>() == pressed.GetAbove<Panel>();
    });
    return answers;
}

bool KeyFocus::IsTooEarlyFor(const Object& thing) const {
    if (!IsBesideTheWay(thing) || !focus::Starts(rightToLeft).empty()) return false;
    const bool isSceneBusy = scene_ && scene_ == TouchEvents::Instance().fallback && !HasScene();
    return isSceneBusy || !focus::Starts(rightToLeft, 0, Reach::Waits).empty();
}

void KeyFocus::Show(Object* thing, State state) {
    const bool wasHidden = state_ == State::Hidden;
    state_ = state == State::Led || focus::Starts(rightToLeft).empty() ? state : State::Begun;
    // Where it only goes back, what a press brings may be still to come.
    const FocusStart* start = thing ? FocusStart::Of(*thing) : nullptr;
    if (start && start->Since() >= pressedAt_) pressedAt_ = -INFINITY;
    if (wasHidden || thing != TouchEvents::Instance().Selected()) seen_ = 0;
    TouchEvents::Instance().Select(thing);
    if (ScrollView* list = thing ? focus::ListOf(*thing) : nullptr) list->BringInSight(*thing);
}

void KeyFocus::ShowFrame() {
    if (!frame) return;
    Object* focused = state_ != State::Hidden ? TouchEvents::Instance().Selected() : nullptr;
    const bool isSeen = focused && focus::ReachOf(*focused) == Reach::Free;
    frame->object().SetActive(isSeen);
    if (!isSeen) return;
    constexpr float kOutside = 4;
    const auto* screen = frame->object().GetAbove<UiRoot>();
    const bool isTurned = std::abs(focused->Right().y) > 0.01f;
    if (screen && (isTurned || focus::CameraOf(*focused) != focus::CameraOf(frame->object()))) {
        // It has no sides to hold on to, or stands in a scene, the frame on the screen before it.
        const Rect place = focus::PlaceOf(*focused);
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

}  // namespace engine
