/*
 * Holds a widget's size and place and brings both up to date when they are read, rather than once
 * a frame. Each getter goes through `Settle`, which measures content, settles the widgets above,
 * takes sizes from other objects and then places the widget by what it follows or by its anchors.
 * Those steps read other widgets, whose getters settle them in turn; the shared counter in
 * `Reading` makes all of that one pass. Setters store the new value and mark what must be drawn
 * anew.
 */
#include "engine/widgets/widget.h"

#include "engine/render/camera.h"
#include "engine/widgets/panel_list.h"
#include "engine/widgets/ui_root.h"

namespace engine {

namespace {

/// What is read in one go is worked out once. Each reading has a number of its own, which also ends circles of anchors.
class Reading {
public:
    // True just for the first `Reading` on the stack. A getter called while another widget settles
    // gets false and joins the pass under way instead of starting one.
    Reading() : isOutermost(depth_++ == 0) {}
    ~Reading() { --depth_; }
    const bool isOutermost;

    static uint64_t Number() { return number_; }
    // The first number handed out is 1, while a widget's `settledIn_` starts at 0, so a new widget
    // never counts as settled.
    static uint64_t Next() { return ++number_; }
    /// A size changed on the way: what was worked out before it may be wrong.
    static inline bool resized = false;

private:
    static inline int depth_ = 0;
    static inline uint64_t number_ = 0;
};

struct Sides {
    float left, bottom, right, top;
};

// The order is bottom left, top left, top right, bottom right. `PlaceByAnchors` picks edges by
// these indices, so it must change along with this.
std::array<Vec3, 4> CornersOf(const Rect& rect, const Object& object) {
    const Matrix& world = object.World();
    return {world.Point({rect.x, rect.y, 0}), world.Point({rect.x, rect.Top(), 0}),
            world.Point({rect.Right(), rect.Top(), 0}), world.Point({rect.Right(), rect.y, 0})};
}

}  // namespace

// The enum runs row by row from the top: the remainder by 3 is the column, the quotient the row.
// `Right` is 5, so column 2 and row 1 give {1, 0.5}; `BottomLeft` is 6 and gives {0, 0}.
// Reordering the enum breaks this.
Vec2 PivotOffset(Pivot pivot) {
    const int place = int(pivot);
    return {float(place % 3) * 0.5f, 1 - float(place / 3) * 0.5f};
}

Widget::Widget() : order_(PanelList::CountNew()) {}

// `Fields` writes `width_` and `height_` directly, past the limit in `SetSize`, so the least size
// is enforced here again.
void Widget::Created() {
    width_ = std::max(width_, 2);
    height_ = std::max(height_, 2);
}
void Widget::Enabled() {
    changed_ = true;
    PanelList::Instance().Add(*this);
}
void Widget::Disabled() { PanelList::Instance().Remove(*this); }

// Size and place

int Widget::Width() const {
    Settle();
    return width_;
}
int Widget::Height() const {
    Settle();
    return height_;
}

// An unchanged size returns before `resized` is raised. That is what lets the rounds in `Settle`
// end early.
void Widget::SetSize(int width, int height) {
    width = std::max(width, 2);
    height = std::max(height, 2);
    if (width == width_ && height == height_) return;
    width_ = width;
    height_ = height;
    Reading::resized = true;
    MarkChanged();
}

void Widget::SetPivot(engine::Pivot pivot) {
    if (pivot == pivot_) return;
    // The shift below is reckoned from the size, so the size must be current first.
    Settle();
    // From `Center` to `TopLeft` at 100 by 40 the offset changes by {-0.5, 0.5}, so the object
    // moves by {-50, 20} before its own scale and rotation are applied.
    const Vec2 way = (PivotOffset(pivot) - PivotOffset(pivot_)) * Vec2{float(width_), float(height_)};
    pivot_ = pivot;
    Object& self = object();
    self.SetLocalPosition(self.LocalPosition() + self.LocalRotation() * (Vec3(way) * self.LocalScale()));
    MarkChanged();
}

void Widget::SetDepth(int depth) {
    if (depth == depth_) return;
    depth_ = depth;
    PanelList::Instance().MarkChanged();
}

void Widget::SetColor(const Color& color) {
    if (color == color_) return;
    color_ = color;
    MarkChanged();
}

void Widget::SetContentShift(Vec2 shift) { contentShift_ = shift; }

// The pivot is the origin of the object's space. At 100 by 40 with pivot `Center` the corner lies
// at {-50, -20}.
Rect Widget::LocalRect() const {
    Settle();
    const Vec2 size{float(width_), float(height_)};
    const Vec2 corner = -(PivotOffset(pivot_) * size);
    return {corner.x, corner.y, size.x, size.y};
}

// `LocalRect` settles the widget, which may move the object, so the world matrix is read only
// after it.
std::array<Vec3, 4> Widget::Corners() const {
    const Rect rect = LocalRect();
    return CornersOf(rect, object());
}

Vec3 Widget::WorldCenter() const {
    const Vec2 center = LocalRect().Center();
    return object().ToWorld(center);
}

void Widget::Settle() const {
    const Reading reading;
    if (!reading.isOutermost) return SettleOnce(Reading::Number());
    // A box grows with its text, whose width is the box's: that settles in the second round. Sizes that chase each
    // other must end too.
    for (int round = 0; round < 4; ++round) {
        Reading::resized = false;
        SettleOnce(Reading::Next());
        if (!Reading::resized) break;
    }
}

// The number is noted before any work. In a circle of anchors the second visit therefore returns
// at once and reads the size and place as they stand, and a further round evens them out if a size
// changed.
void Widget::SettleOnce(uint64_t reading) const {
    if (settledIn_ == reading) return;
    settledIn_ = reading;
    auto& self = const_cast<Widget&>(*this);
    self.Measure();
    // What moves those above moves this one.
    if (const Widget* above = Above()) above->SettleOnce(reading);
    self.SizeByContent();
    // Following wins over anchors: while `follows_` is set, the anchors are not read.
    if (follows_)
        self.PlaceOverFollowed();
    else if (IsAnchored())
        self.PlaceByAnchors();
}

// Without a source the size stays as it is. The 0.01 keeps rounding noise from adding a unit:
// 120.004 gives 120, but 120.5 gives 121. `most` is applied last and so beats `least`: 120 with
// `plus` 20 and `most` 130 ends at 130.
void Widget::SizeByContent() {
    const auto follow = [&](const SizeBy& by, auto size, int now) {
        const Object* other = by.of.Get();
        if (!other) return now;
        const Widget* widget = other->Get<Widget>();
        const Panel* panel = widget ? nullptr : other->Get<Panel>();
        const std::optional<Rect> rect = widget  ? widget->LocalRect()
                                         : panel ? panel->LocalRect()
                                                 : WidgetBounds(*other, *other);
        const int own = std::max(by.least, by.plus + (rect ? int(std::ceil((*rect).*size - 0.01f)) : 0));
        return by.most > 0 ? std::min(own, by.most) : own;
    };
    const int width = follow(widthBy, &Rect::width, width_), height = follow(heightBy, &Rect::height, height_);
    if (width != width_ || height != height_) SetSize(width, height);
}

bool Widget::IsAnchored() const {
    return leftAnchor.target || rightAnchor.target || bottomAnchor.target || topAnchor.target;
}

void Widget::ClearAnchors() { leftAnchor = rightAnchor = bottomAnchor = topAnchor = {}; }

// Works in the parent's space, where the object's local position counts. Size comes first, because
// a side anchored alone is turned into a place with the width or height.
void Widget::PlaceByAnchors() {
    const Object* space = object().Parent();
    std::optional<Matrix> toSpace;
    const auto sidesOf = [&](const Object& target) -> Sides {
        const Widget* widget = target.Get<Widget>();
        const Panel* panel = widget ? nullptr : target.Get<Panel>();
        const UiRoot* screen = widget || panel ? nullptr : target.Get<UiRoot>();
        const Rect rect = widget   ? widget->LocalRect()
                          : panel  ? panel->LocalRect()
                          : screen ? screen->LocalRect()
                                   : Rect{};
        // The parent's rectangle is already in the wanted space, so no matrix is needed.
        if (&target == space) return {rect.x, rect.y, rect.Right(), rect.Top()};
        if (!toSpace) toSpace = space ? space->World().Inverse() : Matrix{};
        const bool isFlat = widget || panel || screen;
        const UiRoot* root = Root();
        if (!isFlat && root && !target.GetAbove<UiRoot>()) {
            // A thing of the 3D scene: where the player sees it.
            const Camera* camera = Camera::Main();
            const Vec3 seen =
                camera ? root->FromScreen(camera->WorldToScreen(target.Position()).XY()) : target.Position();
            const Vec3 place = toSpace->Point(seen);
            return {place.x, place.y, place.x, place.y};
        }
        const std::array<Vec3, 4> corners = CornersOf(rect, target);
        const auto middle = [&](int a, int b) {
            return toSpace->Point((corners[size_t(a)] + corners[size_t(b)]) * 0.5f);
        };
        // Takes the middle of each edge, so a turned target still gives one value per side.
        return {middle(0, 1).x, middle(0, 3).y, middle(2, 3).x, middle(1, 2).y};
    };
    // With sides at 0 and 200, `relative` 1 and `absolute` -10 give 190.
    const auto along = [](const Anchor& anchor, float from, float to) {
        return from + (to - from) * anchor.relative + anchor.absolute;
    };
    // Each side on its own: one that isn't anchored keeps the size, and both free keep the place too.
    const Object* known = nullptr;
    Sides sides{};
    // Leaves the target's sides in `sides` for the `along` that follows. Anchors in a row with the
    // same target work them out once.
    const auto read = [&](const Anchor& anchor) {
        const Object* target = anchor.target.Get();
        if (target && target != known) {
            known = target;
            sides = sidesOf(*target);
        }
        return target != nullptr;
    };
    std::optional<float> left, right, bottom, top;
    if (read(leftAnchor)) left = along(leftAnchor, sides.left, sides.right);
    if (read(rightAnchor)) right = along(rightAnchor, sides.left, sides.right);
    if (read(bottomAnchor)) bottom = along(bottomAnchor, sides.bottom, sides.top);
    if (read(topAnchor)) top = along(topAnchor, sides.bottom, sides.top);

    const int width = left && right ? std::max(2, int(std::lround(*right - *left))) : width_;
    const int height = bottom && top ? std::max(2, int(std::lround(*top - *bottom))) : height_;
    if (width != width_ || height != height_) {
        // Raised here too, since `SetSize` is virtual and this must not hang on what an override
        // does.
        Reading::resized = true;
        SetSize(width, height);
    }

    const Vec2 pivot = PivotOffset(pivot_);
    // Gives where the pivot goes. With only the right side at 300, width 100 and pivot 0.5, that
    // is 300 - 50 = 250.
    const auto place = [](std::optional<float> low, std::optional<float> high, int size, float at, float otherwise) {
        if (low && high) return *low + (*high - *low) * at;
        if (low) return *low + float(size) * at;
        if (high) return *high - float(size) * (1 - at);
        return otherwise;
    };
    const Vec3 before = object().LocalPosition();
    object().SetLocalPosition(
        {place(left, right, width_, pivot.x, before.x), place(bottom, top, height_, pivot.y, before.y), before.z});
}

// `follows_` is kept apart from the reference: when the target is gone the widget stays hidden
// instead of falling back to its anchors.
void Widget::FollowInScene(Object* target) {
    followed_ = target;
    follows_ = target != nullptr;
    offScreen_ = false;
}

void Widget::PlaceOverFollowed() {
    const Object* target = followed_.Get();
    const Camera* camera = Camera::Main();
    // Hidden until proven visible, so each early return below leaves it hidden at its last place.
    offScreen_ = true;
    if (!target || !target->IsActive() || !camera) return;
    const Vec3 seen = camera->WorldToScreen(target->Position());
    const Rect screen = camera->PixelRect();
    if (seen.z <= 0 || !screen.Contains(seen.XY())) return;
    offScreen_ = false;
    const UiRoot* root = Root();
    const Vec3 place = root ? root->FromScreen(seen.XY()) : target->Position();
    const Vec3 local = object().Parent() ? object().Parent()->ToLocal(place) : place;
    object().SetLocalPosition({local.x, local.y, root ? object().LocalPosition().z : local.z});
}

// What is above

void Widget::FindAbove() const {
    if (knownTree_ == PanelList::TreeVersion()) return;
    knownTree_ = PanelList::TreeVersion();
    panel_ = object().GetAbove<Panel>();
    above_ = object().Parent() ? object().Parent()->GetAbove<Widget>() : nullptr;
    root_ = object().GetAbove<UiRoot>();
}

Panel* Widget::GetPanel() const {
    FindAbove();
    return panel_.Get();
}
Widget* Widget::Above() const {
    FindAbove();
    return above_.Get();
}
UiRoot* Widget::Root() const {
    FindAbove();
    return root_.Get();
}

// Widget 0.5, the one above it 0.8 and their panel 0.5 make 0.2.
float Widget::FinalAlpha() const {
    float alpha = 1;
    for (const Widget* widget = this; widget; widget = widget->Above()) alpha *= widget->color_.a;
    for (const Panel* panel = GetPanel(); panel; panel = panel->Above()) alpha *= panel->Alpha();
    return alpha;
}

bool Widget::IsShown() const {
    if (!IsOn()) return false;
    // `offScreen_` is only worked out while settling, which also covers the widgets above.
    Settle();
    for (const Widget* widget = this; widget; widget = widget->Above())
        if (widget->offScreen_) return false;
    return true;
}

// The first call only asks for a queue place of its own and still returns the old number, so
// callers should read it again after the next drawing.
int Widget::RenderQueue() const {
    // From now on it is drawn on its own, so that something fits in before and behind it.
    if (!wantsQueue_) {
        wantsQueue_ = true;
        PanelList::Instance().MarkChanged();
    }
    return drawn_.queue;
}

void Widget::Shape::AddQuad(const Rect& at, const Rect& uv, const Color& color) {
    vertices.push_back({{at.x, at.y, 0}, {uv.x, uv.y}, color});
    vertices.push_back({{at.x, at.Top(), 0}, {uv.x, uv.Top()}, color});
    vertices.push_back({{at.Right(), at.Top(), 0}, {uv.Right(), uv.Top()}, color});
    vertices.push_back({{at.Right(), at.y, 0}, {uv.Right(), uv.y}, color});
}

}  // namespace engine
