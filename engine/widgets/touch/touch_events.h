#pragma once

#include <map>
#include <optional>

#include "engine/core/callback.h"
#include "engine/device/input.h"
#include "engine/render/camera.h"
#include "engine/widgets/touch/touch_target.h"

namespace engine {

class TouchArea;

/// Brings what the player does to the widgets: the event cameras look, highest first, for the frontmost object with an
/// enabled `TouchArea`, and its `TouchTarget` components hear of it.
///
/// A press that lets go over the same object is a click; once something above or there takes the finger's way for a
/// drag, it is none. Keys and typed text go to the object that was clicked last.
class TouchEvents {
public:
    static TouchEvents& Instance();
    TouchEvents() = default;
    ~TouchEvents();
    void Begin();

    struct Hit {
        /// None where a `TouchGate` is shut, or where the object is about to be destroyed: nobody hears of the touch.
        Ref<Object> object;
        /// In the world.
        Vec3 point;
        Ref<Camera> camera;
    };
    /// What a touch at this point of the screen, in pixels, would meet; none when no widget takes it. What lies on and
    /// below `except` is looked through.
    std::optional<Hit> At(Vec2 point, const Object* except = nullptr);

    /// The touch whose event is under way, else the last one. Its id is -1 for the mouse's left button, -2 and -3 for
    /// the right and the middle one, and counts from 0 for fingers.
    const Touch& Current() const { return current_; }
    Vec2 LastPosition() const { return current_.position; }
    /// What it met when it was pressed or let go: at a drag's end, what lies under the thing that was dragged. Its
    /// object is none when there was nothing.
    const Hit& LastHit() const { return lastHit_; }
    /// Where it points to in the plane that an object lies in, in the object's own space, also beside the object.
    Vec2 PointOn(const Object& object) const;
    bool IsSecondaryButton() const { return current_.id < -1; }

    Object* Hovered() const { return hovered_.Get(); }
    /// Would letting go now click what is held? Not beside it, and not once its finger drags something.
    bool WouldClick(const Object& object);
    Object* Selected() const { return selected_.Get(); }
    /// Keys and text go there from now on; none ends that.
    void Select(Object* object);

    /// What a finger does to an object, done with a key: presses it or lets it go, which clicks it unless `clicks` is
    /// off.
    void PressByKey(Object& object, bool down, bool clicks = true);

    /// All that are on.
    const std::vector<TouchArea*>& Areas() const { return areas_; }

    /// Hears what no widget takes: presses, clicks, drags, the wheel.
    Ref<Object> fallback;
    /// Each press (true) and release, before its object hears of it; the object may be none.
    CallbackList<void(Object*, bool)> onPress;
    /// Each click, by finger or key, before its object hears of it.
    CallbackList<void(Object*)> onClick;

    /// The current finger's drag goes on with another object: a copy that was made to be dragged.
    void HandDragTo(Object& object);
    /// The current finger won't click what it holds.
    void CancelClick();

    /// Pixels that a finger may stray before it drags.
    static float DragThreshold();
    /// Seconds between the clicks of a double click.
    static constexpr double kDoubleClick = 0.35;

private:
    friend class TouchArea;

    struct Finger {
        Touch touch;
        Vec2 start;
        /// What was pressed; empty for what has gone meanwhile.
        Ref<Object> pressed;
        /// Who takes the drag.
        Ref<Object> dragged;
        bool isDrag = false;
        bool canClick = true;
    };

    /// The same for a finger, which is wider than much that is drawn: what nobody takes goes to what is drawn near it.
    std::optional<Hit> UnderFinger(Vec2 point, const Object* except = nullptr);
    /// What a drag or the wheel there is for.
    Object* MovedAt(Vec2 point, Object* touched);
    void Deliver();
    void Follow(const Touch& touch);
    void Press(const Touch& touch);
    void Move(Finger& finger, Vec2 position);
    void Release(Finger& finger, bool cancelled);
    void Remember(const std::optional<Hit>& hit);
    void Hover();
    void Scroll(float steps);
    /// Lets go of what is on or below an object that goes off.
    void LeaveBelow(const Object& object);
    static void BeforeOff(Object& object);
    void Leave(const Object& object);
    template <class Gone>
    void LeaveWhere(Gone gone);

    /// Calls all targets of an object; false when there are none, or all passed it on.
    template <class Call>
    static bool Send(Object* object, Call call);
    /// The first object from here upwards that takes it.
    template <class Call>
    static Object* SendUp(Object* object, Call call);

    std::vector<TouchArea*> areas_;
    std::map<int, Finger> fingers_;
    Touch current_;
    Hit lastHit_;
    Ref<Object> hovered_, selected_;
    bool hovers_ = false;
    Vec2 pointer_{-1, -1};
    Ref<Object> lastClicked_;
    double lastClick_ = -1;
};

}  // namespace engine
