#pragma once

#include <algorithm>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <variant>
#include <vector>

#include "engine/core/math.h"

namespace engine {

/// Keys by name, as the game uses them. Letters and digits are their own capitals.
enum class Key : int {
    None = 0,
    Tab = 9, Enter = 13, Escape = 27, Space = 32,
    Digit0 = '0', Digit9 = '9', A = 'A', B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Backspace = 256, Delete, Left, Right, Up, Down, Home, End, PageUp, PageDown, Shift, Control, Alt, BackQuote,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
};
/// None for a name that no key has: "Escape", "A", "7", "F1".
Key KeyByName(std::string_view name);

/// A finger or the mouse's button. Positions are in pixels from the screen's lower left corner.
struct Touch {
    enum class Phase { Began, Moved, Ended, Cancelled };
    /// Fingers count from 0; the mouse's buttons are -1, -2 for the right and -3 for the middle one.
    int id = 0;
    Phase phase = Phase::Began;
    Vec2 position;
};

/// What the player does. The host feeds it at any time; a frame begins with taking over what has come, and until the
/// next one everything reads the same.
class Input {
public:
    static Input& Instance();
    void Begin();

    bool IsHeld(Key key) const { return IsDown(key) && !taken_.contains(key); }
    /// In this frame.
    bool WentDown(Key key) const { return down_.contains(key) && !taken_.contains(key); }
    // The same for the key that lies where an English keyboard has this one, whatever it writes: for keys that are known
    // by how they lie together.
    bool IsHeldAt(Key place) const { return IsHeld(KeyAt(place)); }
    bool WentDownAt(Key place) const { return WentDown(KeyAt(place)); }
    /// Somebody has it alone, such as a text field: nobody else finds it down until it comes up again.
    void Take(Key key) { taken_.insert(key); }
    /// It went down in this frame, and somebody took it.
    bool WasTaken(Key key) const { return down_.contains(key) && taken_.contains(key); }
    /// Where the mouse or the last finger is.
    Vec2 Pointer() const { return pointer_; }
    /// Is the mouse's button or a finger down?
    bool IsPointerDown() const { return !fingers_.empty(); }
    /// "Horizontal" and "Vertical" from the arrow keys and WASD, "Wheel"; or what the host feeds under a name. -1..1.
    float Axis(const std::string& name) const;

    /// A touch, a key that went down, or typed text, UTF-8.
    using Event = std::variant<Touch, Key, std::string>;
    /// This frame's, in their order, for the widgets.
    const std::vector<Event>& Events() const { return events_; }
    // The same by kind.
    const std::vector<Touch>& Touches() const { return touches_; }
    const std::vector<Key>& KeysDown() const { return keysDown_; }
    const std::string& Typed() const { return typed_; }
    float Wheel() const { return wheel_; }

    // For hosts and tests.
    void FeedTouch(Touch touch);
    /// The mouse moved with no button down.
    void FeedHover(Vec2 position);
    void FeedKey(Key key, bool down) { FeedKey(key, down, key); }
    /// `place` is what an English keyboard has there; none when that has no name.
    void FeedKey(Key key, bool down, Key place);
    void FeedText(std::string_view text);
    void FeedWheel(float steps);
    void FeedAxis(const std::string& name, float value);

private:
    struct KeyChange {
        Key key, place;
        bool isDown;
    };
    using Change = std::variant<Touch, KeyChange, std::string>;

    void BeginFrame();
    bool MustWait(const Change& change) const;
    void Apply(const Change& change);
    void Apply(const KeyChange& change);
    bool IsDown(Key key) const { return std::ranges::find(held_, key, &KeyChange::key) != held_.end(); }
    /// None while nothing is held there.
    Key KeyAt(Key place) const;

    struct Fed {
        std::vector<Change> changes;
        float wheel = 0;
        Vec2 hover{-1, -1};
    } fed_;
    std::vector<KeyChange> held_;
    std::unordered_set<Key> down_, taken_;
    std::vector<Event> events_;
    std::vector<Key> keysDown_;
    std::vector<Touch> touches_;
    std::unordered_set<int> fingers_;
    std::unordered_map<std::string, float> axes_;
    std::string typed_;
    float wheel_ = 0;
    Vec2 pointer_;
};

}  // namespace engine
