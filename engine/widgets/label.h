#pragma once

#include "engine/text/text_layout.h"
#include "engine/widgets/widget.h"

namespace engine {

/// Text on the screen or in the scene. What a text may hold, and what an index means, stands at `TextLayout`.
///
/// It is laid out when somebody asks or when it is drawn, so setting it is cheap, and whatever is read is right at
/// once. Left to right is set by the alignment; up and down, text keeps to the side of its box that the pivot is on.
class Label : public Widget {
public:
    const std::string& Text() const { return text_; }
    void SetText(std::string_view text);
    /// None for the interface's own.
    void SetFont(std::shared_ptr<Font> font) { Set(font_, std::move(font)); }
    std::shared_ptr<Font> GetFont() const { return font_ ? font_ : Font::Default(); }
    float FontSize() const { return fontSize_; }
    void SetFontSize(float size) { Set(fontSize_, std::max(size, 1.0f)); }
    /// Text that shrinks to fit doesn't get smaller than this.
    float LeastFontSize() const { return leastFontSize_; }
    TextAlignment Alignment() const { return alignment_; }
    void SetAlignment(TextAlignment alignment) { Set(alignment_, alignment); }
    TextOverflow Overflow() const { return overflow_; }
    void SetOverflow(TextOverflow overflow) { Set(overflow_, overflow); }
    /// A box that takes the text's height grows up to this one; then the text shrinks, and at its least size it is cut
    /// off with "…". 0 is without bounds.
    int MostHeight() const { return mostHeight_; }
    void SetMostHeight(int height) { Set(mostHeight_, height); }
    void SetMaxLines(int lines) { Set(maxLines_, lines); }
    void SetEllipsis(bool ellipsis) { Set(ellipsis_, ellipsis); }
    bool HasMarkup() const { return markup_; }
    void SetMarkup(bool markup) { Set(markup_, markup); }

    /// The text with a line feed wherever a line ends.
    std::string ProcessedText() const;
    const TextLayout& Layout() const;
    TextStyle Style() const;
    /// What the text would take if nothing bound it, lines as given.
    Vec2 NaturalSize() const;

    // In the object's own space.
    /// What the text covers.
    Rect TextRect() const;
    /// None for an index where nothing is drawn: in markup, at a line's end, past the text.
    std::optional<Rect> CharacterRect(int index) const;
    /// One rectangle a line for the text between two indexes, in any order.
    std::vector<Rect> SelectionRects(int from, int to) const;
    /// Where a caret stands before an index, without width.
    Rect CaretRect(int index) const;
    /// The index of the character nearest to a point; 0 for an empty text.
    int CharacterAt(Vec2 point) const;
    /// The nearest index at which a caret can stand.
    int CaretAt(Vec2 point) const;

    int CharacterAtWorld(Vec3 point) const { return CharacterAt(object().ToLocal(point).XY()); }
    /// What the link right under a point in the world says; empty when there is none.
    std::string UrlAt(Vec3 point) const;

    /// Plain rectangles that are drawn behind the text: a selection, a caret.
    struct Mark {
        Rect at;
        Color color;
        bool operator==(const Mark&) const = default;
    };
    void SetMarks(std::vector<Mark> marks);

    void SetSize(int width, int height) override;
    void Fill(std::vector<Shape>& shapes, const Color& color) const override;

    static constexpr auto Fields() {
        return CombinedFields(
            Widget::Fields(),
            ListFields(Field("text", &Label::text_), Field("font", &Label::font_), Field("fontSize", &Label::fontSize_),
                       Field("leastFontSize", &Label::leastFontSize_), Field("alignment", &Label::alignment_),
                       Field("overflow", &Label::overflow_), Field("spacing", &Label::spacing_),
                       Field("mostHeight", &Label::mostHeight_), Field("maxLines", &Label::maxLines_),
                       Field("ellipsis", &Label::ellipsis_),
                       Field("markup", &Label::markup_)));
    }

protected:
    void Created() override;
    void Measure() override;

private:
    template <class T>
    void Set(T& member, std::type_identity_t<T> value) {
        if (member == value) return;
        member = std::move(value);
        Refresh();
    }
    void Refresh();
    bool TakesTextSize() const { return overflow_ == TextOverflow::Resize || overflow_ == TextOverflow::ResizeHeight; }
    /// The layout for the size that it has now.
    const TextLayout& Lay() const;
    /// The upper left corner of the text.
    Vec2 Origin() const;
    /// How many pixels of the screen a unit takes.
    float PixelsPerUnit() const;

    std::string text_;
    std::shared_ptr<Font> font_;
    float fontSize_ = 28;
    float leastFontSize_ = 24;
    TextAlignment alignment_ = TextAlignment::Automatic;
    TextOverflow overflow_ = TextOverflow::Shrink;
    Vec2 spacing_;
    int mostHeight_ = 0;
    int maxLines_ = 0;
    bool ellipsis_ = false;
    bool markup_ = true;
    std::vector<Mark> marks_;

    mutable TextLayout layout_;
    mutable bool isLaid_ = false;
    mutable int laidWidth_ = 0, laidHeight_ = 0;
    /// What the letters were drawn for; below 0 until then.
    mutable float drawnFor_ = -1;
};

}  // namespace engine
