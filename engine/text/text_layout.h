#pragma once

#include <optional>

#include "engine/core/enums.h"
#include "engine/core/math.h"
#include "engine/text/font.h"

namespace engine {

/// `Automatic` is left, and right for text that is mostly written from right to left.
enum class TextAlignment { Automatic, Left, Center, Right, Justified };
constexpr auto EnumMembers(TextAlignment) {
    return std::array{EnumMember{"Automatic", 0}, EnumMember{"Left", 1}, EnumMember{"Center", 2},
                      EnumMember{"Right", 3}, EnumMember{"Justified", 4}};
}

/// What happens to text that doesn't fit its box: it is set smaller, lines are left out, the box takes the text's size,
/// or the box keeps its width and takes the text's height.
enum class TextOverflow { Shrink, Clamp, Resize, ResizeHeight };
constexpr auto EnumMembers(TextOverflow) {
    return std::array{EnumMember{"Shrink", 0}, EnumMember{"Clamp", 1}, EnumMember{"Resize", 2},
                      EnumMember{"ResizeHeight", 3}};
}

struct TextStyle {
    /// In units, as all lengths here.
    float size = 28;
    /// Shrinking ends here.
    float leastSize = 24;
    /// The box; 0 is without bounds.
    float width = 0, height = 0;
    TextAlignment alignment = TextAlignment::Automatic;
    TextOverflow overflow = TextOverflow::Shrink;
    /// Added between letters and between lines.
    Vec2 spacing;
    /// 0 for any number.
    int maxLines = 0;
    /// Text that is cut off ends in "…".
    bool ellipsis = false;
    /// Off, brackets are text like any other.
    bool markup = true;
};

/// A text set in lines, each drawn from left to right as given: right-to-left text comes in display order.
///
/// Markup: [RRGGBB] colours what follows, [-] ends the last colour; [u] and [/u] underline; [url=x] and [/url] make a
/// link. Anything else in brackets is text. Lines break at spaces, and between words where a script writes none;
/// words that are longer than a line are cut.
///
/// Indexes are places in the marked-up text, in bytes; one inside a character means that character, one inside markup
/// the next. Points are relative to the box's upper left corner, y going up.
class TextLayout {
public:
    TextLayout() = default;
    /// Without a font nothing is drawn.
    TextLayout(std::string_view text, const Font* font, const TextStyle& style);

    /// What one sees as a letter, with its accents.
    struct Letter {
        int begin = 0, end = 0;
        int line = 0;
        int look = 0;
        float x = 0, width = 0;
        /// The space or line feed where a line ended.
        bool isBreak = false;
    };
    struct Line {
        int firstLetter = 0, letterCount = 0;
        float x = 0, width = 0;
        float top = 0, baseline = 0;
    };
    struct Look {
        std::optional<Color> color;
        bool isUnderlined = false;
        /// A place in `links`, or -1.
        int link = -1;
        bool operator==(const Look&) const = default;
    };
    struct Glyph {
        Font::Glyph glyph;
        Vec2 at;
        int look = 0;
    };
    struct Underline {
        Rect at;
        int look = 0;
    };

    std::vector<Letter> letters;
    std::vector<Line> lines;
    std::vector<Glyph> glyphs;
    std::vector<Underline> underlines;
    std::vector<Look> looks;
    std::vector<std::string> links;
    /// The size that the text was set in.
    float size = 0;
    float lineHeight = 0;
    /// Of the text, not of the box.
    float width = 0, height = 0;
    /// Not everything is shown.
    bool isCut = false;

    /// The marked-up text with a line feed wherever a line ends: in place of the space there, or where a word was cut.
    std::string Broken(std::string_view text) const;
    /// None for a place that is not drawn.
    std::optional<Rect> LetterRect(int index) const;
    /// The letter nearest to a point; none when there is none.
    const Letter* LetterAt(Vec2 point) const;
    /// The link right under a point; none when there is none.
    const std::string* LinkAt(Vec2 point) const;
    /// One rectangle a line for what lies between two places, in any order.
    std::vector<Rect> Between(int from, int to) const;
    /// Where the caret stands before a place, as a rectangle without width.
    Rect CaretRect(int index) const;
    /// The place nearest to a point at which a caret can stand.
    int CaretAt(Vec2 point) const;

private:
    friend class TextSetter;
    const Line* LineAt(float y) const;
    int PlaceOf(int index) const;
    /// Where the text ends, and where it was cut off.
    int end_ = 0;
    int cutAt_ = -1;
    /// Where an alignment puts an empty line.
    float emptyX_ = 0;
};

/// The text without its markup.
std::string StripMarkup(std::string_view text);

}  // namespace engine
