/*
 * Lays out a text when somebody first needs it and turns the result into coloured quads, one shape
 * for each texture page. Setters that change text or style drop the cached layout through
 * `Refresh`; readers and drawing fetch it through `Lay`, which builds it again if it was dropped
 * or the box has changed. The layout counts from the upper left corner of the text, so `Origin` is
 * added on the way out and taken off points that come in. Drawing also records the scale it was
 * done for, and `Measure` compares that with the present one.
 */
#include "engine/widgets/label.h"

#include "engine/device/screen.h"
#include "engine/render/camera.h"
#include "engine/widgets/ui_root.h"

namespace engine {

namespace {
Rect Moved(Rect rect, Vec2 way) {
    rect.x += way.x;
    rect.y += way.y;
    return rect;
}

/// A bar whose upper and lower edge fade over a pixel, so that it looks equally thick wherever it lies.
void AddSoftBar(Widget::Shape& shape, const Rect& at, const Rect& uv, const Color& color, float pixel) {
    // The four levels bound a rising ramp, a full middle and a falling ramp. With a pixel of 1, a
    // bar 3 high has ramps 1 high around its edges and a middle of 2. One 0.4 high gets alpha 0.4
    // and an empty middle, and its two ramps add up to the same 0.4 of ink.
    const float soft = std::min(pixel, at.height) * 0.5f;
    const float full = std::min(at.height / pixel, 1.0f);
    const std::array levels{at.y - pixel + soft, at.y + soft, at.Top() - soft, at.Top() + pixel - soft};
    const std::array alphas{0.0f, full, full, 0.0f};
    for (size_t i = 0; i < 3; ++i) {
        shape.AddQuad({at.x, levels[i], at.width, levels[i + 1] - levels[i]}, uv, color);
        // Taken anew after each `AddQuad`, since the growing vector may move its vertices.
        FlatVertex* corners = &shape.vertices[shape.vertices.size() - 4];
        corners[0].color.a = corners[3].color.a = color.a * alphas[i];
        corners[1].color.a = corners[2].color.a = color.a * alphas[i + 1];
    }
}
}  // namespace

void Label::Created() {
    Widget::Created();
    Refresh();
}

void Label::SetText(std::string_view text) {
    if (text == text_) return;
    text_ = text;
    Refresh();
}

// Marks don't affect the layout, so it is kept: a change of selection or caret costs a redraw, not
// a new layout.
void Label::SetMarks(std::vector<Mark> marks) {
    if (marks == marks_) return;
    marks_ = std::move(marks);
    MarkChanged();
}

// `Lay` compares just the box by itself. Whatever else goes into the layout has to come through
// here when it changes, or the old layout stays in use.
void Label::Refresh() {
    isLaid_ = false;
    MarkChanged();
}

// Layout

TextStyle Label::Style() const {
    return {.size = fontSize_,
            .leastSize = leastFontSize_,
            .width = float(width_),
            .height = float(height_),
            .alignment = alignment_,
            .overflow = overflow_,
            .spacing = spacing_,
            .maxLines = maxLines_,
            .ellipsis = ellipsis_,
            .markup = markup_};
}

const TextLayout& Label::Lay() const {
    // A side that the text itself decides isn't compared. `SetSize` writes the measured size back,
    // and that would otherwise make the layout stale that it came from.
    const bool isSameBox =
        (overflow_ == TextOverflow::Resize || laidWidth_ == width_) && (TakesTextSize() || laidHeight_ == height_);
    if (isLaid_ && isSameBox) return layout_;
    layout_ = TextLayout(text_, GetFont().get(), Style());
    // Shrinking is tried first, with the bound as the box's height. If the text is cut off after
    // all, it keeps the size that the shrinking reached.
    if (overflow_ == TextOverflow::ResizeHeight && mostHeight_ > 0 && layout_.height > float(mostHeight_)) {
        TextStyle style = Style();
        style.overflow = TextOverflow::Shrink;
        style.height = float(mostHeight_);
        layout_ = TextLayout(text_, GetFont().get(), style);
        if (layout_.height > style.height + layout_.lineHeight) {
            style.size = layout_.size;
            style.overflow = TextOverflow::Clamp;
            style.ellipsis = true;
            layout_ = TextLayout(text_, GetFont().get(), style);
        }
    }
    isLaid_ = true;
    laidWidth_ = width_;
    laidHeight_ = height_;
    return layout_;
}

const TextLayout& Label::Layout() const {
    // Brings the size up to date first.
    (void)Width();
    return Lay();
}

void Label::Measure() {
    if (drawnFor_ >= 0) {
        // A little larger or smaller doesn't show; redrawing in every frame of a movement would.
        const float pixels = PixelsPerUnit();
        // Drawn for 2 pixels a unit, the letters stay as they are between 0.9 and 2.4.
        if (pixels > 1.2f * drawnFor_ || pixels < 0.45f * drawnFor_) MarkChanged();
    }
    if (TakesTextSize()) SetSize(width_, height_);
}

void Label::SetSize(int width, int height) {
    // The new width has to be stored before `Lay` runs, because the lines are broken to it and the
    // height follows from them.
    if (overflow_ == TextOverflow::ResizeHeight && width != width_) {
        width_ = std::max(width, 2);
        MarkChanged();
    }
    if (TakesTextSize()) {
        const TextLayout& layout = Lay();
        // The small deduction keeps rounding errors from costing a unit: 100.005 gives 100, 100.02
        // gives 101.
        if (overflow_ == TextOverflow::Resize) width = int(std::ceil(layout.width - 0.01f));
        height = int(std::ceil(layout.height - 0.01f));
    }
    Widget::SetSize(width, height);
}

Vec2 Label::Origin() const {
    const Rect box = LocalRect();
    const TextLayout& layout = Lay();
    const float fromTop = 1 - PivotOffset(GetPivot()).y;
    // An empty text counts as one line, so its origin lies where that of a single line would.
    const float height = std::max(layout.height, layout.lineHeight);
    // The free space of a line may lie outside, but its beginning stays in sight.
    const float above = (box.height - height) * fromTop;
    // In a box 100 high with the pivot halfway up, a text 40 high begins 30 below the top. If the
    // text is higher than the box, `above` is negative, and the text may rise by no more than half
    // of what the line height exceeds the letter size.
    return {box.x, box.Top() - std::max(above, -(layout.lineHeight - layout.size) * 0.5f)};
}

std::string Label::ProcessedText() const { return Layout().Broken(text_); }

// Works on a layout of its own, so the cached one stays valid; each call lays the text out anew.
Vec2 Label::NaturalSize() const {
    TextStyle style = Style();
    style.overflow = TextOverflow::Resize;
    style.maxLines = 0;
    const TextLayout layout(text_, GetFont().get(), style);
    return {layout.width, layout.height};
}

Rect Label::TextRect() const {
    const Vec2 origin = Origin();
    const TextLayout& layout = Lay();
    // Begins with the first line instead of 0, which would be too far left when each line is
    // indented.
    float left = layout.lines.empty() ? 0 : layout.lines.front().x;
    for (const TextLayout::Line& line : layout.lines) left = std::min(left, line.x);
    return {origin.x + left, origin.y - layout.height, layout.width, layout.height};
}

std::optional<Rect> Label::CharacterRect(int index) const {
    const Vec2 origin = Origin();
    const std::optional<Rect> rect = Lay().LetterRect(index);
    return rect ? std::optional(Moved(*rect, origin)) : std::nullopt;
}

std::vector<Rect> Label::SelectionRects(int from, int to) const {
    const Vec2 origin = Origin();
    std::vector<Rect> rects = Lay().Between(from, to);
    for (Rect& rect : rects) rect = Moved(rect, origin);
    return rects;
}

Rect Label::CaretRect(int index) const {
    const Vec2 origin = Origin();
    return Moved(Lay().CaretRect(index), origin);
}

int Label::CharacterAt(Vec2 point) const {
    const Vec2 origin = Origin();
    const TextLayout::Letter* letter = Lay().LetterAt(point - origin);
    return letter ? letter->begin : 0;
}

int Label::CaretAt(Vec2 point) const {
    const Vec2 origin = Origin();
    return Lay().CaretAt(point - origin);
}

std::string Label::UrlAt(Vec3 point) const {
    const Vec2 origin = Origin();
    const std::string* link = Lay().LinkAt(object().ToLocal(point).XY() - origin);
    return link ? *link : std::string();
}

// Drawing

float Label::PixelsPerUnit() const {
    const float scale = object().World().Direction(Vec3::Up()).Length();
    const auto screen = float(Screen::Instance().Height());
    if (const UiRoot* root = Root()) {
        // What grows into its place is drawn for that place from the start.
        const float whole = root->object().World().Direction(Vec3::Up()).Length();
        return std::max(scale, whole) * screen * 0.5f;
    }
    const Camera* camera = Camera::Main();
    if (!camera) return scale * screen * 0.5f;
    // The height of the scene that the camera sees at the object's depth. At 60 degrees and a
    // depth of 10 that is 2 * 10 * tan(30°), about 11.5 units. The near plane is the least depth,
    // so an object behind the camera gives no negative height.
    const float height = camera->orthographic
                             ? camera->orthographicSize * 2
                             : 2 * std::max(camera->WorldToScreen(object().Position()).z, camera->near) *
                                   std::tan(camera->SeenAngle() * 0.5f * kDegreesToRadians);
    return scale * camera->PixelRect().height / std::max(height, 0.001f);
}

void Label::Fill(std::vector<Shape>& shapes, const Color& color) const {
    if (!marks_.empty()) {
        Shape& plain = shapes.emplace_back();
        // A mark's alpha is multiplied by the label's, so marks fade with it. A colour set within
        // the text takes the label's alpha in place of its own.
        for (const Mark& mark : marks_) plain.AddQuad(mark.at, {}, mark.color.WithAlpha(mark.color.a * color.a));
    }
    const Vec2 origin = Origin();
    const TextLayout& layout = Lay();
    drawnFor_ = PixelsPerUnit();
    const float pixels = layout.size * drawnFor_;

    // The search for a page starts behind the marks. Their shape has no texture either, and
    // underlines without a page would otherwise end up in it, behind the letters.
    const size_t first = shapes.size();
    const auto shapeOf = [&](const std::shared_ptr<Texture>& page) -> Shape& {
        for (size_t i = first; i < shapes.size(); ++i)
            if (shapes[i].texture == page) return shapes[i];
        Shape& shape = shapes.emplace_back();
        shape.texture = page;
        shape.vertices.reserve((layout.glyphs.size() + layout.underlines.size()) * 4);
        return shape;
    };
    const auto colorOf = [&](int number) {
        const std::optional<Color>& own = layout.looks[size_t(number)].color;
        return own ? own->WithAlpha(color.a) : color;
    };

    std::shared_ptr<Texture> page;
    Rect solid;
    for (const TextLayout::Glyph& glyph : layout.glyphs) {
        const Font::Picture& picture = Font::PictureOf(glyph.glyph, pixels);
        if (!picture.page) continue;
        // Pictures are measured in parts of the font size: a width of 0.5 at size 28 is 14 units.
        const Rect at{origin.x + glyph.at.x + picture.at.x * layout.size,
                      origin.y + glyph.at.y + picture.at.y * layout.size, picture.at.width * layout.size,
                      picture.at.height * layout.size};
        shapeOf(picture.page).AddQuad(at, picture.uv, colorOf(glyph.look));
        // Underlines are filled from a solid spot on a page that letters use already, so they
        // share that page's shape. If no letter brings one, `page` stays null and they get a shape
        // without texture.
        if (picture.solid.y > 0 && picture.page != page) {
            page = picture.page;
            solid = picture.solid;
        }
    }
    for (const TextLayout::Underline& line : layout.underlines)
        AddSoftBar(shapeOf(page), Moved(line.at, origin), solid, colorOf(line.look), 1 / drawnFor_);
}

}  // namespace engine
