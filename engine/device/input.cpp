#include "engine/device/input.h"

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
        for (const char c : name.substr(1)) number = c >= '0' && c <= '9' ? number * 10 + (c - '0') : 99;
        if (number >= 1 && number <= 12) return Key(int(Key::F1) + number - 1);
    }
    return Key::None;
}

Input& Input::Instance() { return Single<Input>(); }

void Input::Begin() { FrameSteps::Add(FramePhase::Input, Bind<&Input::Take>(this)); }

float Input::Axis(const std::string& name) const {
    const auto pair = [&](Key less, Key lessToo, Key more, Key moreToo) {
        return float(IsHeld(more) || IsHeld(moreToo)) - float(IsHeld(less) || IsHeld(lessToo));
    };
    const auto fed = axes_.find(name);
    if (fed != axes_.end() && fed->second != 0) return std::clamp(fed->second, -1.0f, 1.0f);
    if (name == "Horizontal") return pair(Key::Left, Key::A, Key::Right, Key::D);
    if (name == "Vertical") return pair(Key::Down, Key::S, Key::Up, Key::W);
    if (name == "Wheel") return std::clamp(wheel_, -1.0f, 1.0f);
    return 0;
}

void Input::FeedTouch(Touch touch) { fed_.touches.push_back(touch); }
void Input::FeedHover(Vec2 position) { fed_.hover = position; }
void Input::FeedKey(Key key, bool down) { fed_.keys.emplace_back(key, down); }
void Input::FeedText(std::string_view text) { fed_.text += text; }
void Input::FeedWheel(float steps) { fed_.wheel += steps; }
void Input::FeedAxis(const std::string& name, float value) { axes_[name] = value; }

void Input::Take() {
    const Fed fed = std::exchange(fed_, {});
    down_.clear();
    keysDown_.clear();
    for (const auto& [key, isDown] : fed.keys) {
        if (isDown) {
            // A repeated key event types again, but the key went down once.
            if (held_.insert(key).second) down_.insert(key);
            keysDown_.push_back(key);
        } else {
            held_.erase(key);
        }
    }
    touches_ = fed.touches;
    typed_ = fed.text;
    wheel_ = fed.wheel;
    if (fed.hover.x >= 0) pointer_ = fed.hover;
    for (const Touch& touch : touches_) {
        pointer_ = touch.position;
        if (touch.phase == Touch::Phase::Began)
            fingers_.insert(touch.id);
        else if (touch.phase != Touch::Phase::Moved)
            fingers_.erase(touch.id);
    }
}

}  // namespace engine
