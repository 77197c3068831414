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
    /// The pressed object, with the way the finger went in pixels.
    virtual void OnDrag(Vec2 delta) { (void)delta; }
    virtual void OnDragEnd() {}
    /// Something was dragged here and let go.
    virtual void OnDrop(Object& dragged) { (void)dragged; }
    virtual void OnScroll(float steps) { (void)steps; }
    /// To the selected object.
    virtual void OnKey(Key key) { (void)key; }
    virtual void OnText(const std::string& typed) { (void)typed; }
};

}  // namespace engine
