/*
 * Builds the quads of a picture at the widget's size: whole, in nine parts or tiled. `Fill` takes
 * the picture from `GetPicture`, lays out its quads, notes the rectangle that is surely opaque,
 * mirrors the vertices and lastly cuts them to the fill amount. The cutting works on convex
 * polygons and turns the results back into groups of four vertices, the form in which shapes are
 * read here. The setters call `MarkChanged` when they change what is drawn.
 */
#include "engine/widgets/sprite.h"

#include <numbers>

namespace engine {

namespace {

using Polygon = std::vector<FlatVertex>;

/// What lies on the side of a line that `towards` points to.
Polygon Cut(const Polygon& polygon, Vec2 point, Vec2 towards) {
    // Walks round the edges, keeping the corners on the wanted side and adding a point where an
    // edge crosses the line. Corners right on the line are kept.
    Polygon kept;
    for (size_t i = 0; i < polygon.size(); ++i) {
        const FlatVertex& a = polygon[i];
        const FlatVertex& b = polygon[(i + 1) % polygon.size()];
        const float sideA = Dot(a.position.XY() - point, towards), sideB = Dot(b.position.XY() - point, towards);
        if (sideA >= 0) kept.push_back(a);
        if ((sideA >= 0) == (sideB >= 0)) continue;
        // The share of the way from a to b: distances of 3 and -1 give 0.75. The signs differ
        // here, so the divisor isn't 0.
        const float at = sideA / (sideA - sideB);
        kept.push_back({Lerp(a.position, b.position, at), Lerp(a.uv, b.uv, at), Lerp(a.color, b.color, at)});
    }
    // Fewer than three points enclose nothing.
    return kept.size() < 3 ? Polygon() : kept;
}

void AddPolygon(const Polygon& polygon, std::vector<FlatVertex>& to) {
    // A fan of quads round the first corner. Five corners give 0 1 2 3 and 0 3 4 4; the repeated
    // last one keeps four vertices to a group.
    for (size_t i = 1; i + 1 < polygon.size(); i += 2)
        to.insert(to.end(), {polygon[0], polygon[i], polygon[i + 1], polygon[std::min(i + 2, polygon.size() - 1)]});
}

/// More would be a mistake in the data.
constexpr int kMostTiles = 64;

}  // namespace

void CutToFill(Widget::Shape& shape, const Rect& whole, FillDirection direction, float amount, bool fromOtherEnd) {
    amount = Clamp01(amount);
    if (amount >= 1) return;
    // The old vertices are taken out and the cut ones written in their place, so an amount of 0
    // leaves the shape empty.
    const std::vector<FlatVertex> all = std::exchange(shape.vertices, {});
    if (amount <= 0) return;
    const float turn = amount * 2 * std::numbers::pi_v<float> * (fromOtherEnd ? -1.0f : 1.0f);
    const float side = fromOtherEnd ? -1.0f : 1.0f;
    // The quads are all cut against `whole`, so the parts of a sliced picture end at one common
    // line.
    for (size_t i = 0; i + 3 < all.size(); i += 4) {
        const Polygon quad(all.begin() + ptrdiff_t(i), all.begin() + ptrdiff_t(i) + 4);
        const Vec2 middle = whole.Center();
        switch (direction) {
            case FillDirection::Horizontal: {
                // With a width of 200 from 0 and an amount of 0.25, the edge is at 50 and what is
                // left of it stays; from the other end it is at 150 and the right part stays.
                const float edge = fromOtherEnd ? whole.Right() - whole.width * amount : whole.x + whole.width * amount;
                AddPolygon(Cut(quad, {edge, 0}, {-side, 0}), shape.vertices);
                break;
            }
            case FillDirection::Vertical: {
                const float edge = fromOtherEnd ? whole.Top() - whole.height * amount : whole.y + whole.height * amount;
                AddPolygon(Cut(quad, {0, edge}, {0, -side}), shape.vertices);
                break;
            }
            case FillDirection::Radial: {
                // Half a turn at a time, so that each part is convex.
                const Vec2 end = Vec2{-std::cos(turn), std::sin(turn)} * side;
                // The half where the turn begins: the right one clockwise, the left one from the
                // other end. At 0.25 `end` points up, which leaves the upper right quarter. At
                // 0.75 this half stays whole and the other one is cut to its lower quarter.
                const Polygon first = Cut(quad, middle, {side, 0});
                if (amount <= 0.5f) {
                    AddPolygon(Cut(first, middle, end), shape.vertices);
                } else {
                    AddPolygon(first, shape.vertices);
                    AddPolygon(Cut(Cut(quad, middle, {-side, 0}), middle, end), shape.vertices);
                }
                break;
            }
        }
    }
}

void Sprite::SetSprite(const std::string& name) {
    // A texture hides the name, so setting the same name still has to drop the texture.
    if (name == sprite_ && !texture_) return;
    sprite_ = name;
    texture_ = nullptr;
    MarkChanged();
}
void Sprite::SetTexture(std::shared_ptr<Texture> texture, const Borders& borders) {
    texture_ = std::move(texture);
    borders_ = borders;
    MarkChanged();
}
void Sprite::SetMode(Mode mode) {
    if (std::exchange(mode_, mode) != mode) MarkChanged();
}
void Sprite::SetFlip(Flip flip) {
    if (std::exchange(flip_, flip) != flip) MarkChanged();
}
void Sprite::SetFillAmount(float amount) {
    if (std::exchange(fillAmount_, Clamp01(amount)) != fillAmount_) MarkChanged();
}
void Sprite::SetFillDirection(FillDirection direction, bool fromOtherEnd) {
    if (direction == fillDirection_ && fromOtherEnd == fillFromOtherEnd_) return;
    fillDirection_ = direction;
    fillFromOtherEnd_ = fromOtherEnd;
    MarkChanged();
}

Picture Sprite::GetPicture() const {
    // A texture goes before the name. An unknown or empty name gives a picture without a texture,
    // and `Fill` then adds no shape.
    if (texture_) {
        Picture picture;
        picture.texture = texture_;
        picture.borders = borders_;
        picture.size = {float(texture_->Width()), float(texture_->Height())};
        return picture;
    }
    const Picture* found = sprite_.empty() ? nullptr : Atlas::Instance().Find(sprite_);
    return found ? *found : Picture{};
}

void Sprite::Fill(std::vector<Shape>& shapes, const Color& color) const {
    const Picture picture = GetPicture();
    if (!picture.texture) return;
    Shape& shape = shapes.emplace_back();
    shape.texture = picture.texture;

    const Rect own = LocalRect();
    Rect rect{own.x - picture.outset.left, own.y - picture.outset.bottom,
              own.width + picture.outset.left + picture.outset.right,
              own.height + picture.outset.top + picture.outset.bottom};
    // A picture of fixed height isn't stretched upwards but centred: 30 in a height of 50 moves up
    // by 10.
    if (picture.fixedHeight && rect.height > picture.size.y) {
        rect.y += (rect.height - picture.size.y) * 0.5f;
        rect.height = picture.size.y;
    }
    const float perUnitX = picture.uv.width / picture.size.x, perUnitY = picture.uv.height / picture.size.y;

    // How much its outermost parts are stretched.
    Vec2 stretch{rect.width / picture.size.x, rect.height / picture.size.y};
    if (mode_ == Mode::Tiled || picture.tiles) {
        // Zero keeps tiled pictures from being given an opaque rectangle below.
        stretch = {};
        const auto count = [](float length, float size) {
            // The small deduction spares a sliver of a tile when the length is a hair over a whole
            // number: 2.005 still gives 2, while 2.3 gives 3.
            return std::clamp(int(std::ceil(length / size - 0.01f)), 1, kMostTiles);
        };
        if (picture.tiles) {
            // Whole tiles, spread evenly: a width of 100 with pictures of 30 gives 3 tiles, each
            // in the middle of its 33.3 units. If there is no room for one, a single tile is
            // squeezed to the width.
            const int tiles = std::clamp(int(rect.width / picture.size.x), 1, kMostTiles * 4);
            const float step = rect.width / float(tiles), width = std::min(step, picture.size.x);
            for (int i = 0; i < tiles; ++i)
                shape.AddQuad({rect.x + (float(i) + 0.5f) * step - width * 0.5f,
                               rect.Center().y - picture.size.y * 0.5f, width, picture.size.y},
                              picture.uv, color);
        } else {
            for (int row = 0; row < count(rect.height, picture.size.y); ++row)
                for (int column = 0; column < count(rect.width, picture.size.x); ++column) {
                    const Vec2 at{float(column) * picture.size.x, float(row) * picture.size.y};
                    // The last tile is cut, not squeezed: a width of 70 with pictures of 30 gives
                    // 30, 30 and 10, and the last shows a third of the picture.
                    const Vec2 size{std::min(picture.size.x, rect.width - at.x),
                                    std::min(picture.size.y, rect.height - at.y)};
                    shape.AddQuad({rect.x + at.x, rect.y + at.y, size.x, size.y},
                                  {picture.uv.x, picture.uv.y, size.x * perUnitX, size.y * perUnitY}, color);
                }
        }
    } else if (mode_ == Mode::Simple || picture.borders == Borders{}) {
        shape.AddQuad(rect, picture.uv, color);
    } else {
        const Borders& borders = picture.borders;
        // Corners stay round when there is no room for them.
        float shrink = 1;
        if (picture.fixedHeight)
            shrink = rect.height / picture.size.y;
        else if (borders.top + borders.bottom > 0)
            shrink = std::min(shrink, rect.height / (borders.top + borders.bottom));
        // Both axes take the smaller factor, so corners keep their proportions. Borders of 20 and
        // 20 in a height of 30 give 0.75, which makes them 15 each.
        if (borders.left + borders.right > 0) shrink = std::min(shrink, rect.width / (borders.left + borders.right));
        stretch = {shrink, shrink};
        const std::array<float, 4> x{rect.x, rect.x + borders.left * shrink, rect.Right() - borders.right * shrink,
                                     rect.Right()};
        const std::array<float, 4> y{rect.y, rect.y + borders.bottom * shrink, rect.Top() - borders.top * shrink,
                                     rect.Top()};
        // The borders aren't shrunk here: a smaller corner still shows its whole part of the
        // picture.
        const std::array<float, 4> u{picture.uv.x, picture.uv.x + borders.left * perUnitX,
                                     picture.uv.Right() - borders.right * perUnitX, picture.uv.Right()};
        const std::array<float, 4> v{picture.uv.y, picture.uv.y + borders.bottom * perUnitY,
                                     picture.uv.Top() - borders.top * perUnitY, picture.uv.Top()};
        // Where the middle is shorter than it was drawn, part of it is enough: squeezed, its edges would blur.
        const auto part = [](float from, float to, float length, float perUnit) {
            // Takes what fits from the middle of the range: 0.6 wide with room for 0.5 begins 0.05
            // later. A longer place gets the whole range, stretched.
            const float most = std::min(to - from, length * perUnit);
            return std::pair(from + (to - from - most) * 0.5f, most);
        };
        for (size_t row = 0; row < 3; ++row)
            for (size_t column = 0; column < 3; ++column) {
                const Rect at{x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]};
                // Parts without room are left out, such as the middle when the borders meet.
                if (at.width <= 1e-3f || at.height <= 1e-3f) continue;
                Rect uv{u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]};
                if (column == 1) std::tie(uv.x, uv.width) = part(u[1], u[2], at.width, perUnitX);
                if (row == 1) std::tie(uv.y, uv.height) = part(v[1], v[2], at.height, perUnitY);
                shape.AddQuad(at, uv, color);
            }
    }

    // A tint that lets light through, an outset or a partly filled picture rules this out. The
    // margin grows with the stretch: 8 at a stretch of 1 leaves 84 of 100 units. It is the same on
    // opposite sides, so the mirroring below doesn't move the rectangle.
    if (picture.opaqueFrom && picture.outset == Borders{} && color.a >= 1 && stretch.x > 0 &&
        (mode_ != Mode::Filled || fillAmount_ >= 1)) {
        const Vec2 from = stretch * *picture.opaqueFrom;
        if (rect.width > 2 * from.x && rect.height > 2 * from.y)
            shape.opaque = Rect{rect.x + from.x, rect.y + from.y, rect.width - 2 * from.x, rect.height - 2 * from.y};
    }

    const Vec2 middle = own.Center();
    const bool mirrorX = flip_ == Flip::Horizontal || flip_ == Flip::Both,
               mirrorY = flip_ == Flip::Vertical || flip_ == Flip::Both;
    // Mirrored round the widget's own middle, so that an uneven outset changes sides too. With the
    // middle at 50, 10 goes to 90.
    for (FlatVertex& vertex : shape.vertices) {
        if (mirrorX) vertex.position.x = 2 * middle.x - vertex.position.x;
        if (mirrorY) vertex.position.y = 2 * middle.y - vertex.position.y;
    }
    // Cut after mirroring, so a flip doesn't turn the fill direction round. The amount is measured
    // on the widget's own rectangle, without the outset.
    if (mode_ == Mode::Filled) CutToFill(shape, own, fillDirection_, fillAmount_, fillFromOtherEnd_);
}

}  // namespace engine
