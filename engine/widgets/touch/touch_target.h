#pragma once

#include "engine/core/math.h"
#include "engine/device/input.h"

namespace engine {

class Object;

/// What a component implements to hear what is done to its object. Touches go to the frontmost object with an enabled
/// `TouchArea` below a panel; all components of that object that are on get the call, in their order.
class TouchTarget {
public:
    virtual ~TouchTarget() = default;

    virtual void OnClick() {}
    virtual void OnDoubleClick() {}
    /// Down with true, up with false. An object that is hidden or destroyed while it is pressed gets false first.
    virtual void OnPress(bool pressed) { (void)pressed; }
    virtual void OnHover(bool over) { (void)over; }
    /// It was clicked last, and keys and typed text go to it; false when another one is.
    virtual void OnSelect(bool selected) { (void)selected; }
    // A drag goes to the pressed object or, when nothing there takes it, to the nearest one above that does: a list
    // moves under a button, which then isn't clicked.
    /// Before the first `OnDrag`.
    virtual void OnDragStart() {}
    /// With the way the finger went in pixels.
    virtual void OnDrag(Vec2 delta) {
        (void)delta;
        PassOn();
    }
    virtual void OnDragEnd() {}
    /// Something was dragged here and let go.
    virtual void OnDrop(Object& dragged) { (void)dragged; }
    /// Passed on upwards like a drag.
    virtual void OnScroll(float steps) {
        (void)steps;
        PassOn();
    }
    /// To the selected object.
    virtual void OnKey(Key key) { (void)key; }
    virtual void OnText(const std::string& typed) { (void)typed; }

    /// What Enter and the space bar do to it while it is in focus, see `KeyFocus`: nothing, and then it can't be; press
    /// it as a finger would; or go to `OnKey` like all keys.
    enum class KeyUse { None, Press, Own };
    virtual KeyUse UseOfKeys() const { return KeyUse::None; }

protected:
    /// Called in the first `OnDrag` or in `OnScroll`: this isn't for me, somebody above may have it.
    static void PassOn() { passedOn_ = true; }

private:
    friend class TouchEvents;
    static inline bool passedOn_ = false;
};

/// What a component implements to keep touches from what lies on and below its object, such as a page that nobody can
/// see yet. They don't go to what lies behind it either.
class TouchGate {
public:
    virtual ~TouchGate() = default;
    virtual bool LetsTouchesIn() const = 0;
};

}  // namespace engine
