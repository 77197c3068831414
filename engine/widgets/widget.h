#pragma once

#include <array>
#include <optional>

#include "engine/render/draw_queue.h"
#include "engine/scene/object.h"

/// The widget toolkit. Start here; `docs/architecture.md` shows how the parts meet.
namespace engine {

class Panel;
class UiRoot;

/// Which of its nine points lies at a widget's place.
enum class Pivot { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
constexpr auto EnumMembers(Pivot) {
    return std::array{EnumMember{"TopLeft", 0}, EnumMember{"Top", 1},        EnumMember{"TopRight", 2},
                      EnumMember{"Left", 3},    EnumMember{"Center", 4},     EnumMember{"Right", 5},
                      EnumMember{"BottomLeft", 6}, EnumMember{"Bottom", 7}, EnumMember{"BottomRight", 8}};
}
/// 0..1 from the lower left corner.
Vec2 PivotOffset(Pivot pivot);

/// One side of a widget that follows another object: a widget or panel with its sides, any other object with its place.
struct Anchor {
    Ref<Object> target;
    /// Along the target, 0 left or bottom, 1 right or top.
    float relative = 0;
    /// Added, in units.
    float absolute = 0;
    static constexpr auto Fields() {
        return ListFields(Field("target", &Anchor::target), Field("relative", &Anchor::relative),
                          Field("absolute", &Anchor::absolute));
    }
};

/// A size that follows from another object: a widget's or panel's size, else the room that the widgets below it take.
struct SizeBy {
    Ref<Object> of;
    /// Added, in units.
    int plus = 0;
    int least = 0;
    /// 0 for any size.
    int most = 0;
    static constexpr auto Fields() {
        return ListFields(Field("of", &SizeBy::of), Field("plus", &SizeBy::plus), Field("least", &SizeBy::least),
                          Field("most", &SizeBy::most));
    }
};

/// Something flat with a size, in units: 720 of them make a screen's height below a `UiRoot`.
///
/// Sizes, corners and line breaks are right whenever they are read, also in the call that changed them and without any
/// picture. Anchored sides are worked out anew when they are read.
class Widget : public Component {
public:
    Widget();

    int Width() const;
    int Height() const;
    void SetWidth(int width) { SetSize(width, Height()); }
    void SetHeight(int height) { SetSize(Width(), height); }
    /// At least 2 by 2. Keeps the pivot's place.
    virtual void SetSize(int width, int height);

    engine::Pivot GetPivot() const { return pivot_; }
    /// Keeps the picture where it is and moves the object.
    void SetPivot(engine::Pivot pivot);
    /// Higher ones are drawn over lower ones of the same panel.
    int Depth() const { return depth_; }
    void SetDepth(int depth);
    Color GetColor() const { return color_; }
    void SetColor(const Color& color);
    float Alpha() const { return color_.a; }
    void SetAlpha(float alpha) { SetColor(color_.WithAlpha(alpha)); }
    /// With the widgets' above it and the panels'.
    float FinalAlpha() const;

    /// Bottom left, top left, top right, bottom right, in the world, and the middle.
    std::array<Vec3, 4> Corners() const;
    Vec3 WorldCenter() const;
    /// The same in the object's own space, as a rectangle.
    Rect LocalRect() const;

    Anchor leftAnchor, rightAnchor, bottomAnchor, topAnchor;
    bool IsAnchored() const;
    void ClearAnchors();
    /// A box that grows with what lies in it. Anchors come before these.
    SizeBy widthBy, heightBy;
    /// Follows an object in the 3D scene: the widget stands where the main camera sees it, and is hidden when it is
    /// behind or off the screen. None ends that.
    void FollowInScene(Object* target);

    /// The panel that draws it; none when there is none above it.
    Panel* GetPanel() const;
    /// The nearest one above it; may be none.
    Widget* Above() const;
    /// Its place in the render queue: particles one lower are drawn just before it, one higher just after it. 0 until
    /// it has been drawn once.
    int RenderQueue() const;
    /// On, and not hidden by `FollowInScene`, here or above.
    bool IsShown() const;

    /// Draws the widgets below it shifted, in its own units, without moving them: a pressed button's content sinks.
    void SetContentShift(Vec2 shift);
    Vec2 ContentShift() const { return contentShift_; }

    /// Fills what is drawn, in the object's own space, into batches by texture. `color` is the widget's own; the alpha
    /// of what is above it comes later, so that fading a whole screen fills nothing anew. Each picture is appended as
    /// quads with `AddQuad`.
    struct Shape {
        std::shared_ptr<Texture> texture;
        std::shared_ptr<Material> material;
        std::vector<FlatVertex> vertices;  // four a quad: bottom left, top left, top right, bottom right
        /// Here nothing shows through, so that what lies behind need not be drawn. None when its colour lets through.
        std::optional<Rect> opaque;
        void AddQuad(const Rect& at, const Rect& uv, const Color& color);
    };
    virtual void Fill(std::vector<Shape>& shapes, const Color& color) const { (void)shapes, (void)color; }

    /// Call it after a change of what `Fill` gives.
    void MarkChanged() { changed_ = true; }

    static constexpr auto Fields() {
        return ListFields(Field("width", &Widget::width_), Field("height", &Widget::height_),
                          Field("pivot", &Widget::pivot_), Field("depth", &Widget::depth_),
                          Field("color", &Widget::color_), Field("alpha", &Widget::color_, {}, &ReadAlpha),
                          Field("left", &Widget::leftAnchor), Field("right", &Widget::rightAnchor),
                          Field("bottom", &Widget::bottomAnchor), Field("top", &Widget::topAnchor),
                          Field("widthBy", &Widget::widthBy), Field("heightBy", &Widget::heightBy));
    }

protected:
    // Whoever overrides these calls them too.
    void Created() override;
    void Enabled() override;
    void Disabled() override;

    /// Asked before the size or a corner is read: a widget whose size follows from its content sets it here, with
    /// `SetSize`, if the content has changed since.
    virtual void Measure() {}

    /// The screen it belongs to; none in a 3D scene.
    UiRoot* Root() const;

    static void ReadAlpha(const Json& json, Color& color) { ReadJson(json, color.a); }

    int width_ = 100;
    int height_ = 100;
    engine::Pivot pivot_ = engine::Pivot::Center;
    int depth_ = 0;
    Color color_;

private:
    friend class Panel;
    friend class PanelList;

    /// Brings size and place up to date with content, anchors and what is followed, of those above it first.
    void Settle() const;
    void SettleOnce(uint64_t reading) const;
    void SizeByContent();
    void PlaceByAnchors();
    void PlaceOverFollowed();
    void FindAbove() const;

    Ref<Object> followed_;
    bool follows_ = false;
    bool offScreen_ = false;
    Vec2 contentShift_;
    mutable uint64_t settledIn_ = 0;

    mutable uint64_t knownTree_ = 0;
    mutable Ref<Panel> panel_;
    mutable Ref<Widget> above_;
    mutable Ref<UiRoot> root_;

    // What the panel knows of it.
    struct Drawn {
        std::vector<Shape> shapes;
        struct Part {
            size_t batch, firstVertex;
        };
        std::vector<Part> parts;
        Matrix place;
        float alphaAbove = -1;
        bool shown = false;
        int queue = 0;
    };
    Drawn drawn_;
    uint64_t order_;
    bool changed_ = true;
    mutable bool wantsQueue_ = false;
};

}  // namespace engine
