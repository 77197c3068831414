#pragma once

#include "engine/widgets/layout/scroll_bar.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/touch/touch_target.h"

namespace engine {

enum class Scrolling { Horizontal, Vertical, Free };
constexpr auto EnumMembers(Scrolling) {
    return std::array{EnumMember{"Horizontal", 0}, EnumMember{"Vertical", 1}, EnumMember{"Free", 2}};
}

/// Moves the panel beside it, and with it all that lies below, behind the panel's rectangle, which stays in place. It
/// takes the drags that nothing below it wants.
class ScrollView : public Component, public TouchTarget {
public:
    Scrolling movement = Scrolling::Vertical;
    /// The side or corner where the content begins: there it lies after a reset, and whenever all of it fits.
    Pivot start = Pivot::TopLeft;
    /// Content that fits can't be dragged.
    bool stillWhenFits = true;
    /// Let go, it slides on.
    bool momentum = true;
    Ref<ScrollBar> horizontalBar;
    Ref<ScrollBar> verticalBar;

    /// How far the content has gone from its beginning: right and up, in units. Further down a list is above 0.
    Vec2 Offset() const;
    /// To the beginning, at once.
    void ResetPosition();
    /// Back within its bounds, at once: for content that has changed.
    void UpdatePosition();
    /// Something below it was laid out: at rest, it keeps within its new bounds. One that was empty, or that nobody has
    /// scrolled, lies at its beginning.
    void TakeLayout();
    /// Happens by itself in each frame and after each layout below.
    void UpdateScrollBars();
    /// At once, and beyond the bounds if need be.
    void MoveBy(Vec2 way);
    void MoveByInWorld(Vec3 way);
    /// Glides to an offset, or as near as the bounds allow; at once with the strength 0. What is left of the way falls
    /// to a third about `strength` times a second.
    void MoveTo(Vec2 offset, float strength = kGlide);
    static constexpr float kGlide = 10;
    /// Glides until something below it is in sight, if it isn't, also when that is laid out anew on the way.
    void BringInSight(const Object& thing);
    /// Ends sliding and gliding where it is.
    void Stop() {
        motion_ = Motion::None;
        speed_ = {};
    }
    bool IsMoving() const { return motion_ != Motion::None; }
    bool IsDragged() const { return motion_ == Motion::Drag; }
    /// All of it is seen.
    bool Fits() const;
    /// By some lines, as a wheel does; nothing at its end.
    void Turn(float steps);

    void OnDrag(Vec2 delta) override;
    void OnDragEnd() override;
    void OnScroll(float steps) override;

    static constexpr auto Fields() {
        return ListFields(Field("movement", &ScrollView::movement), Field("start", &ScrollView::start),
                          Field("stillWhenFits", &ScrollView::stillWhenFits), Field("momentum", &ScrollView::momentum),
                          Field("horizontalBar", &ScrollView::horizontalBar),
                          Field("verticalBar", &ScrollView::verticalBar));
    }

protected:
    void Enabled() override;
    void Disabled() override;
    void Frame() override;

    /// What can be scrolled over, in the panel's own space.
    virtual Rect Content() const;
    /// Called when the finger lets go, with the way that it would still slide. Who gives an offset decides where it
    /// goes.
    virtual std::optional<Vec2> RestingPlace(Vec2 slide) { return (void)slide, std::nullopt; }
    /// The panel's rectangle.
    Rect View() const;
    /// A finger has stopped it and hasn't moved yet.
    bool IsHeld() const { return halted_; }

private:
    enum class Motion { None, Drag, Slide, Glide };

    /// Without what it can't do.
    Vec2 Allowed(Vec2 way) const;
    /// From where it would be after `way` to the nearest place within the bounds.
    Vec2 WayBack(Vec2 way = {}) const;
    /// To an offset, or as near as the bounds allow now.
    Vec2 WayTo(Vec2 offset) const;
    /// That brings something in sight.
    Vec2 WayFor(const Object& thing) const;
    void Shift(Vec2 way);
    /// The panel's lower left and upper right corner below the parent, where scrolling leaves them.
    using Corners = std::array<Vec2, 2>;
    Corners Window() const;
    /// What was seen stays in sight when the view gets another size or place.
    void KeepPlace();
    void RememberPlace();
    void Slide(float seconds);
    void Glide(float seconds);
    void OnAnyPress(Object* object, bool pressed);
    void OnBar();

    Motion motion_ = Motion::None;
    // As they were last seen.
    std::optional<Corners> window_;
    Vec2 offset_;
    /// Away from its beginning, by whomever.
    bool isScrolled_ = false;
    Vec2 speed_;
    Vec2 dragged_;
    Vec2 target_;
    /// What it glides for, wherever that is.
    Ref<const Object> sought_;
    float strength_ = 0;
    bool halted_ = false;
    bool updatingBars_ = false;
};

/// Hands the drags of its object to a scroll view, such as those on the ground behind a list. There the keys up and
/// down scroll one that holds nothing to press; others come along with the focus.
class DragScroll : public Component, public TouchTarget {
public:
    /// None takes the nearest one above.
    Ref<ScrollView> view;
    ScrollView* View() const { return view ? view.Get() : object().GetAbove<ScrollView>(); }

    void OnDrag(Vec2 delta) override;
    void OnDragEnd() override;
    void OnScroll(float steps) override;
    void OnKey(Key key) override;
    KeyUse UseOfKeys() const override;

    static constexpr auto Fields() { return ListFields(Field("view", &DragScroll::view)); }
};

}  // namespace engine
