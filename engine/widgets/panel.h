#pragma once

#include "engine/widgets/widget.h"

namespace engine {

/// What lies over what on a screen, lowest first. However deep the panels of one are, they never reach the next.
enum class Band { Scene, Hud, Menus, Mask, Dialogs, Loading, Console };
constexpr auto EnumMembers(Band) {
    return std::array{EnumMember{"Scene", 0},   EnumMember{"Hud", 1},     EnumMember{"Menus", 2},  EnumMember{"Mask", 3},
                      EnumMember{"Dialogs", 4}, EnumMember{"Loading", 5}, EnumMember{"Console", 6}};
}

/// Draws the widgets below it, in the order of their depths, up to the next panel. Widgets of one depth are drawn in the
/// order of the tree. Those that have no panel above them get one at their root.
class Panel : public Component {
public:
    Panel();

    /// Higher ones are drawn over lower ones of the same band.
    int Depth() const { return depth_; }
    void SetDepth(int depth);
    /// Its own, else that of the nearest panel above that has one, else `Scene`.
    Band GetBand() const;
    void SetBand(Band band);
    /// The higher one lies over the lower one.
    std::pair<Band, int> GetLevel() const { return {GetBand(), depth_}; }
    /// Over all others of its level.
    void BringToFront();
    float Alpha() const { return alpha_; }
    void SetAlpha(float alpha) { alpha_ = Clamp01(alpha); }
    /// With the panels' and widgets' above it.
    float FinalAlpha() const;
    /// The nearest one above it; may be none.
    Panel* Above() const;

    // Its rectangle: that of `area`, if there is one; else its own size, 0 taking the screen's; in the object's own
    // space.
    Rect LocalRect() const;
    std::array<Vec3, 4> Corners() const;
    int Width() const;
    int Height() const;
    void SetSize(int width, int height);
    /// The panel shows just this widget's place, wherever the panel itself is moved.
    Ref<Widget> area;

    /// Off, it shows everything.
    bool clips = false;
    /// The way of the rectangle's middle from the object. Who moves the panel to scroll it moves this the other way.
    Vec2 clipOffset;
    /// Units over which it fades out at the sides and at top and bottom.
    Vec2 softness;
    /// False for what this panel or one above it cuts off.
    bool Shows(Vec3 worldPoint) const;

    /// How far a rectangle of its own space must move to lie inside. One that is larger is centred.
    Vec2 WayInside(const Rect& content) const;
    /// Moves an object so that all widgets on and below it lie inside. False when they did.
    bool ConstrainInside(Object& object) const;

    /// Where its widgets begin in the render queue; 0 puts it behind the panels of lower depth.
    int firstQueue = 0;

    static constexpr auto Fields() {
        return ListFields(Field("band", &Panel::band_), Field("depth", &Panel::depth_), Field("alpha", &Panel::alpha_),
                          Field("width", &Panel::width_), Field("height", &Panel::height_), Field("area", &Panel::area),
                          Field("clips", &Panel::clips), Field("clipOffset", &Panel::clipOffset),
                          Field("softness", &Panel::softness), Field("firstQueue", &Panel::firstQueue));
    }

protected:
    void Enabled() override;
    void Disabled() override;

private:
    friend class PanelList;

    /// Fills what has changed; false when the batches must be put together anew.
    bool Refresh();
    void Compose();
    std::optional<FlatBatch::Clip> ClipOf() const;
    /// Long lists draw only the rows in sight.
    bool IsClippedAway(const Widget& widget) const;
    static void Write(const Widget& widget, const Widget::Shape& shape, FlatVertex* to);
    /// The largest place that one of its pictures hides.
    std::optional<FlatCover> FindCover() const;

    std::optional<Band> band_;
    int depth_ = 0;
    float alpha_ = 1;
    int width_ = 0;
    int height_ = 0;

    uint64_t order_;
    // As it was when they were put in order.
    std::pair<Band, int> level_;
    float nearness_ = 0;
    std::vector<Widget*> widgets_;
    std::vector<FlatBatch> batches_;
    std::optional<FlatBatch::Clip> clip_;
    bool stale_ = true;
};

/// The bounds of all widgets that are on, on an object and below it, in the space of another one; none when there are
/// none. A panel that clips counts with its rectangle; what is about to be destroyed doesn't count.
std::optional<Rect> WidgetBounds(const Object& object, const Object& space);

}  // namespace engine
