/*
 * Gathers the pictures of a panel's widgets into batches of quads that share texture and material,
 * and works out the panel's rectangle, clipping and bounds. Refresh comes first: it brings each
 * widget's place, alpha and visibility up to date and, where the arrangement still holds, writes
 * new vertices into the old batches. When it returns false, Compose has to sort the shapes into
 * batches anew from what Refresh left in drawn_. FindCover reads the results of both, so it
 * belongs after them. Lengths are in the panel's own space unless a name says world.
 */
#include "engine/widgets/panel.h"

#include "engine/core/log.h"
#include "engine/widgets/panel_list.h"
#include "engine/widgets/ui_root.h"

namespace engine {

Panel::Panel() : order_(PanelList::CountNew()) {}

void Panel::Enabled() {
    // Makes the next Refresh return false even if no widget has changed, since Disabled has
    // emptied the batches.
    stale_ = true;
    PanelList::Instance().Add(*this);
}
void Panel::Disabled() {
    PanelList::Instance().Remove(*this);
    widgets_.clear();
    batches_.clear();
}

void Panel::SetDepth(int depth) {
    if (depth == depth_) return;
    depth_ = depth;
    PanelList::Instance().MarkChanged();
}

Band Panel::GetBand() const {
    // The nearest panel with a band of its own decides, this one first; so a panel without one
    // follows those above it.
    for (const Panel* panel = this; panel; panel = panel->Above())
        if (panel->band_) return *panel->band_;
    return Band::Scene;
}
void Panel::SetBand(Band band) {
    if (std::exchange(band_, band) != band) PanelList::Instance().MarkChanged();
}
void Panel::BringToFront() {
    // Draws a new number from the count that the constructor uses, which leaves the depth as it
    // was.
    order_ = PanelList::CountNew();
    PanelList::Instance().MarkChanged();
}

// The search begins at the parent, so this panel can't find itself. Loops that climb from panel to
// panel end at the null from here.
Panel* Panel::Above() const { return object().Parent() ? object().Parent()->GetAbove<Panel>() : nullptr; }

float Panel::FinalAlpha() const {
    float alpha = 1;
    for (const Panel* panel = this; panel; panel = panel->Above()) alpha *= panel->alpha_;
    // Widgets above count as well as panels: a panel of 0.5 within one of 0.8, below a widget of
    // 0.5, ends at 0.2.
    for (const Widget* widget = object().GetAbove<Widget>(); widget; widget = widget->Above()) alpha *= widget->Alpha();
    return alpha;
}

// Geometry

Rect Panel::LocalRect() const {
    if (const Widget* widget = area.Get()) {
        // Reading them may move the widget, and this panel with it.
        const std::array<Vec3, 4> corners = widget->Corners();
        const Matrix toLocal = object().World().Inverse();
        Bounds bounds;
        // A widget that is turned against the panel gives the upright rectangle round its four
        // corners, which is larger than the widget.
        for (const Vec3 corner : corners) bounds.Add(toLocal.Point(corner));
        return {bounds.min.x, bounds.min.y, bounds.Size().x, bounds.Size().y};
    }
    Vec2 size{float(width_), float(height_)};
    // One missing side is enough to take both from the root. Without a root the given numbers
    // stay, zeros included.
    if (width_ <= 0 || height_ <= 0)
        if (const UiRoot* root = object().GetAbove<UiRoot>()) size = {root->Width(), float(root->Height())};
    // The rectangle lies round the object's place: 200 by 100 without an offset reaches from -100
    // to 100 and from -50 to 50.
    return {clipOffset.x - size.x * 0.5f, clipOffset.y - size.y * 0.5f, size.x, size.y};
}

std::array<Vec3, 4> Panel::Corners() const {
    const Rect rect = LocalRect();
    // Lower left, upper left, upper right, lower right: the order that FindCover gives its corners
    // too.
    return {object().ToWorld({rect.x, rect.y, 0}), object().ToWorld({rect.x, rect.Top(), 0}),
            object().ToWorld({rect.Right(), rect.Top(), 0}), object().ToWorld({rect.Right(), rect.y, 0})};
}

int Panel::Width() const { return int(std::lround(LocalRect().width)); }
int Panel::Height() const { return int(std::lround(LocalRect().height)); }
void Panel::SetSize(int width, int height) {
    width_ = std::max(width, 0);
    height_ = std::max(height, 0);
}

bool Panel::Shows(Vec3 worldPoint) const {
    // Each clipping panel tests the point in its own space, so panels may be turned or scaled
    // against each other. The soft border counts as shown.
    for (const Panel* panel = this; panel; panel = panel->Above())
        if (panel->clips && !panel->LocalRect().Contains(panel->object().ToLocal(worldPoint).XY())) return false;
    return true;
}

std::optional<FlatBatch::Clip> Panel::ClipOf() const {
    std::optional<FlatBatch::Clip> clip;
    const Panel* space = nullptr;
    for (const Panel* panel = this; panel; panel = panel->Above()) {
        if (!panel->clips) continue;
        Rect rect = panel->LocalRect();
        if (!clip) {
            // The innermost clipping panel sets the space and the softness; those further out just
            // narrow the area.
            space = panel;
            clip = FlatBatch::Clip{panel->object().World().Inverse(), rect, panel->softness};
            continue;
        }
        // A list within a list: what both show, as the inner one sees it.
        Bounds outer;
        for (const Vec3 corner : panel->Corners()) outer.Add(space->object().ToLocal(corner));
        const float left = std::max(clip->area.x, outer.min.x), right = std::min(clip->area.Right(), outer.max.x);
        const float bottom = std::max(clip->area.y, outer.min.y), top = std::min(clip->area.Top(), outer.max.y);
        // Spans are cut to what they share: 0 to 100 and -20 to 60 leave 0 to 60. Where they don't
        // meet, the size becomes 0 rather than negative, and so nothing is shown.
        clip->area = {left, bottom, std::max(0.0f, right - left), std::max(0.0f, top - bottom)};
    }
    return clip;
}

namespace {

/// From one object's space to another's. Without a way round through the world, which costs the last digits, when the
/// other one is above.
Matrix ToSpaceOf(const Object& space, const Object& object) {
    Matrix way;
    for (const Object* at = &object; at; at = at->Parent()) {
        // An object measured in its own space gets the identity, so its own scale isn't in the
        // result; Table multiplies it in for that reason.
        if (at == &space) return way;
        // The parent's placement goes in front, so a point passes through the lower objects first.
        way = Matrix::Place(at->LocalPosition(), at->LocalRotation(), at->LocalScale()) * way;
    }
    return space.World().Inverse() * object.World();
}

/// `above` is the way from its parent's space; none for the first object.
void AddBounds(const Object& object, const Object& space, const Matrix* above, Bounds& bounds) {
    if (!object.IsActive() || object.IsDoomed()) return;
    std::vector<Rect> rects;
    const Panel* panel = object.Get<Panel>();
    // A clipping panel counts as its window alone. What lies below it is skipped further down, or
    // a long list would stretch the bounds by rows that can't be seen.
    const bool isWindow = panel && panel->IsOn() && panel->clips;
    if (isWindow)
        rects.push_back(panel->LocalRect());
    else
        for (const Widget* widget : object.GetAll<Widget>())
            if (widget->IsOn()) rects.push_back(widget->LocalRect());
    // Reading a rectangle may have moved its object, so the way is taken after it.
    const Matrix way = above
                           ? *above * Matrix::Place(object.LocalPosition(), object.LocalRotation(), object.LocalScale())
                           : ToSpaceOf(space, object);
    for (const Rect& rect : rects)
        for (const Vec2 corner : {Vec2{rect.x, rect.y}, Vec2{rect.x, rect.Top()}, Vec2{rect.Right(), rect.Top()},
                                  Vec2{rect.Right(), rect.y}})
            bounds.Add(way.Point(corner));
    if (isWindow) return;
    for (const Object* child : object.Children()) AddBounds(*child, space, &way, bounds);
}

}  // namespace

std::optional<Rect> WidgetBounds(const Object& object, const Object& space) {
    Bounds bounds;
    AddBounds(object, space, nullptr, bounds);
    // Nothing that counts was found, which is not the same as a rectangle of size 0; callers
    // choose what to do then.
    if (bounds.IsEmpty()) return std::nullopt;
    return Rect{bounds.min.x, bounds.min.y, bounds.Size().x, bounds.Size().y};
}

Vec2 Panel::WayInside(const Rect& content) const {
    const Rect rect = LocalRect();
    const auto way = [](float low, float high, float from, float to) {
        // Content that is too large is centred: 0 to 150 within 0 to 100 moves by -25 and sticks
        // out by 25 on both sides. Smaller content moves just as far as it must: 90 to 120 moves
        // by -20.
        if (high - low > to - from) return (from + to - low - high) * 0.5f;
        return std::max(from - low, 0.0f) + std::min(to - high, 0.0f);
    };
    return {way(content.x, content.Right(), rect.x, rect.Right()), way(content.y, content.Top(), rect.y, rect.Top())};
}

bool Panel::ConstrainInside(Object& inner) const {
    const std::optional<Rect> content = WidgetBounds(inner, object());
    const Vec2 way = content ? WayInside(*content) : Vec2{};
    // A remainder this small is rounding. Moving for it would report a change though nothing
    // visible has happened.
    if (way.Length() < 0.01f) return false;
    inner.SetPosition(inner.Position() + object().World().Direction(way));
    return true;
}

// Drawing

namespace {

bool Overlap(const Rect& a, const Rect& b) {
    return a.x < b.Right() && b.x < a.Right() && a.y < b.Top() && b.y < a.Top();
}

Rect BoundsOf(const Widget::Shape& shape, const Matrix& place) {
    Bounds bounds;
    for (const FlatVertex& vertex : shape.vertices) bounds.Add(vertex.position);
    bounds = bounds.Transformed(place);
    return {bounds.min.x, bounds.min.y, bounds.Size().x, bounds.Size().y};
}

/// Units that a picture may reach beyond its widget.
constexpr float kOutset = 64;

}  // namespace

// Needs room for all of the shape's vertices at `to`. Alpha is multiplied in the copy while the
// shape keeps its own, so repeated fades start from the same colour instead of adding up.
void Panel::Write(const Widget& widget, const Widget::Shape& shape, FlatVertex* to) {
    const Widget::Drawn& drawn = widget.drawn_;
    for (const FlatVertex& vertex : shape.vertices) {
        *to = vertex;
        to->position = drawn.place.Point(vertex.position);
        to->color.a *= drawn.alphaAbove;
        ++to;
    }
}

bool Panel::IsClippedAway(const Widget& widget) const {
    if (!clip_) return false;
    Bounds bounds;
    for (const Vec3 corner : widget.Corners()) bounds.Add(clip_->toClip.Point(corner));
    // The margin keeps a widget whose picture may still reach in: one that ends 50 units outside
    // the area is drawn, one 70 outside isn't.
    return !Overlap(
        {bounds.min.x - kOutset, bounds.min.y - kOutset, bounds.Size().x + 2 * kOutset, bounds.Size().y + 2 * kOutset},
        clip_->area);
}

// True means that the batches are up to date as they stand; false means that Compose must follow.
// Even after the answer is settled the loop runs to its end, because Compose needs the fresh state
// of each widget.
bool Panel::Refresh() {
    bool whole = !stale_;
    // Taken before the loop, as IsClippedAway tests each widget against it.
    clip_ = ClipOf();
    const Matrix& world = object().World();
    const Matrix toLocal = world.Inverse();
    // The same for all widgets here, so it is worked out once; the alpha of the widgets above is
    // multiplied in for each one.
    const float panelAlpha = [&] {
        float alpha = 1;
        for (const Panel* panel = this; panel; panel = panel->Above()) alpha *= panel->alpha_;
        return alpha;
    }();
    for (Widget* widget : widgets_) {
        Widget::Drawn& drawn = widget->drawn_;
        widget->Settle();
        float alphaAbove = panelAlpha;
        Vec3 shift;
        bool shown = !widget->offScreen_;
        for (const Widget* above = widget->Above(); above; above = above->Above()) {
            alphaAbove *= above->color_.a;
            shown = shown && !above->offScreen_;
            // A content shift moves what lies below a widget without moving the objects. It is
            // given in that widget's space, so it is turned into the world's and then the panel's
            // before it is added.
            if (above->contentShift_ != Vec2{})
                shift += toLocal.Direction(above->object().World().Direction(above->contentShift_));
        }
        const bool visible = shown && alphaAbove * widget->color_.a > 0.001f && !IsClippedAway(*widget);
        Matrix place = toLocal * widget->object().World();
        place.m[3][0] += shift.x;
        place.m[3][1] += shift.y;
        place.m[3][2] += shift.z;
        // A panel on the move gives the same places but for rounding.
        bool moved = false;
        for (int column = 0; column < 4; ++column)
            for (int row = 0; row < 3; ++row)
                moved = moved ||
                        std::abs(place.m[column][row] - drawn.place.m[column][row]) > (column == 3 ? 2e-3f : 1e-5f);
        // The old place stays until the difference is large enough. Comparing with the last one
        // taken, not the last one seen, lets a slow drift add up until it counts.
        if (moved) drawn.place = place;
        const bool faded = alphaAbove != drawn.alphaAbove;
        drawn.alphaAbove = alphaAbove;
        // The batches either lack its quads or hold some too many, so they can't be patched.
        if (visible != drawn.shown) whole = false;
        drawn.shown = visible;
        // Leaves changed_ as it is, so a hidden widget is filled once it is seen again.
        if (!visible) continue;
        // Another place may change what overlaps, and with it which batch a shape may join.
        whole = whole && !moved;

        // Cleared before Fill runs, so a change that is marked meanwhile is still there for the
        // next Refresh.
        if (std::exchange(widget->changed_, false)) {
            std::vector<Widget::Shape> shapes;
            Guarded("drawing a widget", [&] { widget->Fill(shapes, widget->color_); });
            // Fewer than four vertices don't make a quad.
            std::erase_if(shapes, [](const Widget::Shape& shape) { return shape.vertices.size() < 4; });
            // The same quads in other colours can go where the old ones were.
            whole =
                whole && std::ranges::equal(shapes, drawn.shapes, [](const Widget::Shape& a, const Widget::Shape& b) {
                    return a.texture == b.texture && a.material == b.material &&
                           std::ranges::equal(a.vertices, b.vertices, {}, &FlatVertex::position, &FlatVertex::position);
                });
            drawn.shapes = std::move(shapes);
        } else if (!faded) {
            // Neither picture nor alpha is new, so the vertices that were written earlier still
            // hold. If it has moved, `whole` is false and Compose writes them.
            continue;
        }
        // From here on the parts match the shapes one to one. Otherwise writing would be wasted or
        // go to the wrong place, as Compose lays everything out again.
        if (!whole) continue;
        for (size_t i = 0; i < drawn.parts.size(); ++i)
            Write(*widget, drawn.shapes[i], &batches_[drawn.parts[i].batch].vertices[drawn.parts[i].firstVertex]);
    }
    return whole;
}

// Keeps the order of the widgets wherever pictures overlap, and joins shapes of the same look
// where they don't. Batches from last time are filled again in place, which spares their memory.
void Panel::Compose() {
    stale_ = false;
    std::vector<std::vector<Rect>> drawnAt;
    size_t used = 0, barrier = 0;
    for (Widget* widget : widgets_) {
        Widget::Drawn& drawn = widget->drawn_;
        drawn.parts.clear();
        if (!drawn.shown) continue;
        // Shapes can't join a batch before the barrier. Set both before and after such a widget,
        // it keeps the widget's batches to itself: with 3 in use, its own begin at 3, and later
        // widgets begin behind them.
        if (widget->wantsQueue_) barrier = used;
        for (const Widget::Shape& shape : drawn.shapes) {
            const Rect rect = BoundsOf(shape, drawn.place);
            // Into the last batch of the same look, if nothing that was drawn since lies under it.
            size_t at = used;
            // Compares before it counts down, so i never falls below 0: with 3 used and the
            // barrier at 1 it visits 2, then 1.
            for (size_t i = used; i-- > barrier;) {
                if (batches_[i].texture == shape.texture && batches_[i].material == shape.material) {
                    at = i;
                    break;
                }
                // A picture, then a label on it: a second picture clear of the label joins the
                // first one's batch, but one that touches the label must start a new batch to lie
                // above it.
                if (std::ranges::any_of(drawnAt[i], [&](const Rect& other) { return Overlap(rect, other); })) break;
            }
            if (at == used) {
                if (batches_.size() == used) batches_.emplace_back();
                // The indices stay, as they depend on the number of quads alone.
                batches_[at].vertices.clear();
                batches_[at].texture = shape.texture;
                batches_[at].material = shape.material;
                drawnAt.emplace_back();
                ++used;
            }
            drawnAt[at].push_back(rect);
            std::vector<FlatVertex>& vertices = batches_[at].vertices;
            // Kept as positions rather than pointers, since both vectors may still grow and move.
            drawn.parts.push_back({at, vertices.size()});
            vertices.resize(vertices.size() + shape.vertices.size());
            Write(*widget, shape, &vertices[drawn.parts.back().firstVertex]);
        }
        if (widget->wantsQueue_) barrier = used;
    }
    batches_.resize(used);
    for (FlatBatch& batch : batches_) {
        const size_t quads = batch.vertices.size() / 4, known = batch.indices.size() / 6;
        batch.indices.resize(quads * 6);
        // Each quad takes the same six steps from its first vertex, so just the added ones are
        // written: quad 1 gets 4, 5, 6, 4, 6, 7.
        for (size_t quad = known; quad < quads; ++quad)
            for (size_t i = 0; i < 6; ++i)
                batch.indices[quad * 6 + i] = uint32_t(quad * 4 + std::array<size_t, 6>{0, 1, 2, 0, 2, 3}[i]);
    }
}

namespace {

/// Rectangles stay rectangles.
bool IsUpright(const Matrix& way) {
    // Measured against the scale, so small panels are judged like large ones. Mirroring passes; a
    // quarter turn doesn't, as its size lies off the diagonal, and neither does a scale of 0.
    const float size = std::max(std::abs(way.m[0][0]), std::abs(way.m[1][1]));
    return std::max(std::abs(way.m[1][0]), std::abs(way.m[0][1])) < size * 1e-5f;
}

Rect Placed(const Rect& rect, const Matrix& way) {
    const Vec3 a = way.Point({rect.x, rect.y, 0}), b = way.Point({rect.Right(), rect.Top(), 0});
    // A mirrored way swaps the corners, so the smaller one is looked for and the size made
    // positive.
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x), std::abs(b.y - a.y)};
}

Rect Common(const Rect& a, const Rect& b) {
    const float left = std::max(a.x, b.x), bottom = std::max(a.y, b.y);
    return {left, bottom, std::max(0.0f, std::min(a.Right(), b.Right()) - left),
            std::max(0.0f, std::min(a.Top(), b.Top()) - bottom)};
}

}  // namespace

// Finds the largest single rectangle that is opaque and fully shown, in world space, with the
// queue of the batch it is drawn in. Rectangles aren't joined, so two halves side by side count as
// one half.
std::optional<FlatCover> Panel::FindCover() const {
    std::optional<Rect> shown;
    if (clip_) {
        const Matrix fromClip = (clip_->toClip * object().World()).Inverse();
        if (!IsUpright(fromClip)) return std::nullopt;
        const Rect& area = clip_->area;
        const Vec2 softness = clip_->softness;
        // The soft border is left out, because what lies behind shows through there: an area 100
        // wide with a softness of 10 leaves 80.
        shown = Placed({area.x + softness.x, area.y + softness.y, std::max(0.0f, area.width - 2 * softness.x),
                        std::max(0.0f, area.height - 2 * softness.y)},
                       fromClip);
    }
    Rect largest;
    float height = 0;
    int queue = 0;
    for (const Widget* widget : widgets_) {
        const Widget::Drawn& drawn = widget->drawn_;
        // Any fading from above makes even an opaque shape let something through.
        if (!drawn.shown || drawn.alphaAbove < 1 || !IsUpright(drawn.place)) continue;
        for (size_t i = 0; i < drawn.parts.size(); ++i) {
            if (!drawn.shapes[i].opaque) continue;
            Rect rect = Placed(*drawn.shapes[i].opaque, drawn.place);
            if (shown) rect = Common(rect, *shown);
            // The first one has to beat a size of 0, so rectangles that the clip has cut to
            // nothing drop out here.
            if (rect.width * rect.height <= largest.width * largest.height) continue;
            largest = rect;
            height = drawn.place.m[3][2];
            queue = batches_[drawn.parts[i].batch].queue;
        }
    }
    // Still 0 when no rectangle was found.
    if (queue == 0) return std::nullopt;
    const Matrix& world = object().World();
    return FlatCover{
        {world.Point({largest.x, largest.y, height}), world.Point({largest.x, largest.Top(), height}),
         world.Point({largest.Right(), largest.Top(), height}), world.Point({largest.Right(), largest.y, height})},
        queue};
}

}  // namespace engine
