/*
 * Gathers what a host feeds at any time and turns it into input that stays the same for a whole
 * frame. Touches, keys and text queue up in `fed_` until `BeginFrame`, which clears the last
 * frame's lists and applies the queue in order, as far as `MustWait` allows; the rest stays first
 * in line for the next frame. Held keys, taken keys, fingers and the pointer last beyond a frame.
 * Fed axes skip the queue and count at once.
 */
#include "engine/device/input.h"

#include <algorithm>
#include <array>

#include "engine/core/frame.h"
#include "engine/core/instances.h"

namespace engine {

Key KeyByName(std::string_view name) {
    static constexpr std::array<std::pair<std::string_view, Key>, 20> kNamed{{
        {"Tab", Key::Tab}, {"Enter", Key::Enter}, {"Escape", Key::Escape}, {"Space", Key::Space},
        {"Backspace", Key::Backspace}, {"Delete", Key::Delete}, {"Left", Key::Left}, {"Right", Key::Right},
        {"Up", Key::Up}, {"Down", Key::Down}, {"Home", Key::Home}, {"End", Key::End}, {"PageUp", Key::PageUp},
        {"PageDown", Key::PageDown}, {"Shift", Key::Shift}, {"Control", Key::Control}, {"Alt", Key::Alt},
        {"BackQuote", Key::BackQuote}, {"`", Key::BackQuote}, {" ", Key::Space},
    }};
    for (const auto& [known, key] : kNamed)
        if (known == name) return key;
    if (name.size() == 1) {
        const char c = name[0] >= 'a' && name[0] <= 'z' ? char(name[0] - 32) : name[0];
        if ((c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9')) return Key(c);
    }
    if (name.size() >= 2 && name.size() <= 3 && name[0] == 'F') {
        int number = 0;
        // A character that is no digit sets the number to 99, and digits after it only enlarge it:
        // "F12" gives 1, then 12, but "F1x" ends at 99 and "Fx1" at 991, so both are refused.
        for (const char c : name.substr(1)) number = c >= '0' && c <= '9' ? number * 10 + (c - '0') : 99;
        if (number >= 1 && number <= 12) return Key(int(Key::F1) + number - 1);
    }
    return Key::None;
}

Input& Input::Instance() { return Single<Input>(); }

void Input::Begin() { FrameSteps::Add(FramePhase::Input, Bind<&Input::BeginFrame>(this)); }

float Input::Axis(const std::string& name) const {
    const auto pair = [&](Key less, Key lessToo, Key more, Key moreToo) {
        // Held both ways gives 1 - 1 = 0. Arrows go by their key and letters by their place, so
        // the WASD block works on other keyboard layouts too.
        return float(IsHeld(more) || IsHeldAt(moreToo)) - float(IsHeld(less) || IsHeldAt(lessToo));
    };
    const auto fed = axes_.find(name);
    // A fed 0 leaves the axis to the keys; another value stays until the host feeds the next.
    if (fed != axes_.end() && fed->second != 0) return std::clamp(fed->second, -1.0f, 1.0f);
    if (name == "Horizontal") return pair(Key::Left, Key::A, Key::Right, Key::D);
    if (name == "Vertical") return pair(Key::Down, Key::S, Key::Up, Key::W);
    if (name == "Wheel") return std::clamp(wheel_, -1.0f, 1.0f);
    return 0;
}

void Input::FeedTouch(Touch touch) { fed_.changes.emplace_back(touch); }
void Input::FeedHover(Vec2 position) { fed_.hover = position; }
void Input::FeedKey(Key key, bool down, Key place) { fed_.changes.emplace_back(KeyChange{key, place, down}); }
void Input::FeedText(std::string_view text) { fed_.changes.emplace_back(std::string(text)); }
void Input::FeedWheel(float steps) { fed_.wheel += steps; }
void Input::FeedAxis(const std::string& name, float value) { axes_[name] = value; }

void Input::BeginFrame() {
    // A key that went down and up within one frame can be taken after its release, which then
    // clears nothing. Without this line it would still be taken when it is next pressed.
    std::erase_if(taken_, [this](Key key) { return !IsDown(key); });
    down_.clear();
    keysDown_.clear();
    touches_.clear();
    typed_.clear();
    events_.clear();
    const Fed fed = std::exchange(fed_, {});
    wheel_ = fed.wheel;
    // A negative x stands for no hover. Touches are applied afterwards, so their position wins.
    if (fed.hover.x >= 0) pointer_ = fed.hover;
    auto change = fed.changes.begin();
    for (; change != fed.changes.end() && !MustWait(*change); ++change) Apply(*change);
    fed_.changes.assign(change, fed.changes.end());
}

// Judges by what this frame has applied so far. With A down and then Shift up in the queue, Shift
// waits, since whoever handles A would otherwise find it released. Nothing waits forever:
// `keysDown_` is empty when a frame begins, so the first change in the queue goes through.
bool Input::MustWait(const Change& change) const {
    const auto isModifier = [](Key key) { return key >= Key::Shift && key <= Key::Alt; };
    const auto* key = std::get_if<KeyChange>(&change);
    // Tab hands the focus on in the course of the frame, and what is typed after it belongs there.
    const bool hasTab = std::ranges::find(keysDown_, Key::Tab) != keysDown_.end();
    if (hasTab && !(key && key->key == Key::Tab)) return true;
    // Whoever hears of a key asks what is held with it.
    return key && isModifier(key->key) && key->isDown != IsDown(key->key) &&
           !std::ranges::all_of(keysDown_, isModifier);
}

void Input::Apply(const Change& change) {
    if (const auto* text = std::get_if<std::string>(&change)) {
        typed_ += *text;
        events_.emplace_back(*text);
    } else if (const auto* changed = std::get_if<KeyChange>(&change)) {
        Apply(*changed);
    } else {
        const Touch& touch = std::get<Touch>(change);
        pointer_ = touch.position;
        if (touch.phase == Touch::Phase::Began)
            fingers_.insert(touch.id);
        else if (touch.phase != Touch::Phase::Moved)
            fingers_.erase(touch.id);
        touches_.push_back(touch);
        events_.emplace_back(touch);
    }
}

void Input::Apply(const KeyChange& change) {
    // It may write another letter by the time it comes up.
    const auto held = std::ranges::find_if(held_, [&](const KeyChange& one) {
        return change.place == Key::None ? one.key == change.key : one.place == change.place;
    });
    if (!change.isDown) {
        if (held == held_.end()) return;
        // By the key as it was pressed, since the release may name another one.
        taken_.erase(held->key);
        held_.erase(held);
        return;
    }
    // A repeated key event types again, but the key went down once.
    if (held == held_.end()) {
        held_.push_back(change);
        down_.insert(change.key);
    }
    keysDown_.push_back(change.key);
    events_.emplace_back(change.key);
}

Key Input::KeyAt(Key place) const {
    const auto held = std::ranges::find(held_, place, &KeyChange::place);
    return held == held_.end() ? Key::None : held->key;
}

}  // namespace engine
