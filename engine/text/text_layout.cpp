/*
 * Lays out a text as placed letters, glyphs and lines and answers questions about places in it.
 * TextSetter does the work once, when a TextLayout is made: it takes out markup, shapes the signs
 * into parts with widths for size 1, marks where lines may end, breaks lines and fills in
 * coordinates. Shrinking repeats only the breaking, as the earlier steps don't depend on the size.
 * Parts and the layout's letters share their indices, and letters keep byte places in the original
 * text, which the queries at the end take and give. Line tops begin at 0 and go down into negative
 * y.
 */
#include "engine/text/text_layout.h"

#include <unicode/brkiter.h>
#include <unicode/uchar.h>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

#include <cmath>
#include <memory>

#include "engine/core/instances.h"
#include "engine/text/phrases.h"

namespace engine {

namespace {

std::optional<Color> ColorOf(std::string_view digits) {
    if (digits.size() != 6) return std::nullopt;
    uint32_t rgb = 0;
    for (const char c : digits) {
        // Sets the bit that tells small ASCII letters from capitals: 'F' (0x46) becomes 'f'
        // (0x66).
        const char small = char(c | 32);
        if (c >= '0' && c <= '9')
            rgb = rgb * 16 + uint32_t(c - '0');
        else if (small >= 'a' && small <= 'f')
            rgb = rgb * 16 + uint32_t(small - 'a' + 10);
        else
            return std::nullopt;
    }
    return Color::Hex(rgb);
}

/// What markup says at a place of a text that has a bracket there.
struct Tag {
    enum Kind { None, BeginColor, EndColor, BeginUnderline, EndUnderline, BeginLink, EndLink } kind = None;
    size_t length = 0;
    Color color;
    // Points into the text that was given to TagAt.
    std::string_view link;
};
// `text` must begin with the bracket, since the name is read from behind it. The first "]" ends
// the tag, so a link can't contain one. What is no tag gives None with length 0, and callers then
// take the bracket as ordinary text.
Tag TagAt(std::string_view text) {
    const size_t end = text.find(']');
    if (end == text.npos) return {};
    const std::string_view name = text.substr(1, end - 1);
    if (name == "-") return {Tag::EndColor, end + 1, {}, {}};
    if (name == "u") return {Tag::BeginUnderline, end + 1, {}, {}};
    if (name == "/u") return {Tag::EndUnderline, end + 1, {}, {}};
    if (name == "/url") return {Tag::EndLink, end + 1, {}, {}};
    // In "[url=a[u]" the first bracket stays text, so that the "[u]" behind it is still found.
    if (name.starts_with("url=") && name.find('[') == name.npos) return {Tag::BeginLink, end + 1, {}, name.substr(4)};
    if (const auto color = ColorOf(name)) return {Tag::BeginColor, end + 1, *color, {}};
    return {};
}

// The no-break spaces 0x00A0 and 0x2007 are left out, so they give no place to end a line.
bool IsSpace(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000 || (c >= 0x2000 && c <= 0x200B && c != 0x2007); }

/// Scripts that are written without spaces. Korean has them, and its words stay whole.
bool HasNoSpaces(char32_t c) {
    // The gaps from 0x3130 to 0x318F and from 0xA4D0 to 0xF8FF leave out Korean letters and
    // syllables.
    return (c >= 0x0E00 && c < 0x0F00) || (c >= 0x1000 && c < 0x10A0) || (c >= 0x1780 && c < 0x1800) ||
           (c >= 0x2E80 && c < 0x3130) || (c >= 0x3190 && c < 0xA4D0) || (c >= 0xF900 && c < 0xFB00) ||
           (c >= 0xFF00 && c < 0xFFF0) || (c >= 0x20000 && c < 0x40000);
}

/// The room that a script's lines take, compared with Latin ones.
float HeightOf(char32_t c) {
    // The tallest script found anywhere in the text sets the height of all its lines, through
    // `tallest_`.
    if ((c >= 0x0E00 && c < 0x0F00) || (c >= 0x1000 && c < 0x10A0)) return 1.25f;
    if ((c >= 0x0600 && c < 0x0780) || (c >= 0xFB50 && c < 0xFE00) || (c >= 0xFE70 && c < 0xFEFF)) return 1.18f;
    if ((c >= 0x1100 && c < 0x1200) || (c >= 0x2E80 && c < 0xD7B0)) return 1.1f;
    return 1;
}

/// The signs of Japanese, whose lines end between phrases, so that no ending stands alone.
bool HasPhrases(char32_t c) { return c >= 0x2E80 && HasNoSpaces(c); }

/// Where a line may end by the rules for its signs: none begins with a full stop.
struct LineBreaks {
    // Null if ICU can't make one. Then lines end at spaces, or words are cut where the room ends.
    std::unique_ptr<icu::BreakIterator> places;

    LineBreaks() {
        UErrorCode status = U_ZERO_ERROR;
        places.reset(icu::BreakIterator::createLineInstance(icu::Locale::getRoot(), status));
        if (U_FAILURE(status)) places.reset();
    }
};

}  // namespace

/// Sets one text: reads the markup, finds the glyphs, which know no size yet, breaks lines for as many sizes as it
/// takes, and then gives everything its place.
class TextSetter {
public:
    // Keeps references only, so the layout, font and style must outlive the setter.
    TextSetter(TextLayout& layout, const Font& font, const TextStyle& style)
        : layout_(layout), font_(font), style_(style) {}

    // The order matters: Break needs the widths from Shape and the places from FindBreaks, Cut
    // measures its dots at the final size, and Place needs the lines that Cut leaves.
    void Set(std::string_view text) {
        layout_.end_ = int(text.size());
        Read(text);
        Shape();
        if (needsBreaks_) FindBreaks();

        const bool isFree = style_.overflow == TextOverflow::Resize || style_.width <= 0;
        // 0 means no limit: with Resize only a line feed ends a line, whatever the style's width.
        room_ = isFree ? 0 : style_.width;
        size_ = style_.size;
        Break();
        if (style_.overflow == TextOverflow::Shrink && !Fits()) Shrink();
        Cut();
        Place();
    }

private:
    // What is set as a whole: the glyphs for one or more signs. It belongs to the letter at the
    // same index in `layout_.letters`, so both lists must grow and shrink together.
    struct Part {
        char32_t first = 0;
        // For size 1 and without letter spacing; WidthOf applies both.
        float width = 0;
        uint32_t glyphBegin = 0, glyphEnd = 0;
        bool canBreakBefore = false;
        bool isSpace = false;
        /// Where nothing else is left, and how well it reads.
        bool canSplitBefore = false;
        int splitScore = 0;
    };
    // One line as a range of parts, `end` not included. The width of a wrapped line leaves out the
    // spaces at its end.
    struct Span {
        size_t begin = 0, end = 0;
        float width = 0;
    };

    // Fills `signs_`, `begins_` and, with markup, `looksOf_` side by side. On the way it counts
    // directions: a right-to-left letter adds 1, a left-to-right one takes 1 away.
    void Read(std::string_view text) {
        const bool hasMarkup = style_.markup && text.find('[') != text.npos;
        signs_.reserve(text.size());
        begins_.reserve(text.size() + 1);
        if (hasMarkup) looksOf_.reserve(text.size());
        // Look 0 is the plain one, and lookNumber starts there.
        layout_.looks.emplace_back();
        TextLayout::Look look;
        std::vector<Color> colors;
        int lookNumber = 0, rightToLeft = 0, inParts = 0;
        const auto* bytes = reinterpret_cast<const uint8_t*>(text.data());
        for (size_t i = 0; i < text.size();) {
            if (hasMarkup && text[i] == '[') {
                if (const Tag tag = TagAt(text.substr(i)); tag.kind != Tag::None) {
                    Apply(tag, look, colors);
                    i += tag.length;
                    // The look is searched for only when the next sign comes, so tags that follow
                    // one another leave no unused looks behind.
                    lookNumber = -1;
                    continue;
                }
            }
            if (lookNumber < 0) {
                const auto known = std::ranges::find(layout_.looks, look);
                lookNumber = int(known - layout_.looks.begin());
                if (known == layout_.looks.end()) layout_.looks.push_back(look);
            }
            begins_.push_back(int(i));
            UChar32 c = bytes[i];
            if (c < 0x80) {
                ++i;
                if ((c | 32) >= 'a' && (c | 32) <= 'z') --rightToLeft;
                // Still one sign for each character, so that `begins_` stays in step. Control
                // characters other than tab and line feed become zero-width spaces.
                if (c < ' ' && c != '\n') c = c == '\t' ? ' ' : 0x200B;
            } else {
                U8_NEXT_OR_FFFD(bytes, i, text.size(), c);
                const UCharDirection direction = u_charDirection(c);
                if (direction == U_LEFT_TO_RIGHT) --rightToLeft;
                if (direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC) ++rightToLeft;
                tallest_ = std::max(tallest_, HeightOf(char32_t(c)));
                needsBreaks_ |= HasNoSpaces(char32_t(c));
            }
            // A second line feed in a row ends a part of the text, and the count since the last
            // such place decides its direction. For four Hebrew letters, an empty line and "abc",
            // 4 > 0 gives true, and at the end 1 > 4 gives false.
            if (c == '\n' && !signs_.empty() && signs_.back() == '\n')
                areRightToLeft_.push_back(rightToLeft > std::exchange(inParts, rightToLeft));
            signs_.push_back(char32_t(c));
            if (hasMarkup) looksOf_.push_back(lookNumber);
        }
        // AddPart looks one sign ahead, even from the last one.
        begins_.push_back(int(text.size()));
        alignment_ = style_.alignment;
        if (alignment_ == TextAlignment::Automatic)
            alignment_ = rightToLeft > 0 ? TextAlignment::Right : TextAlignment::Left;
        areRightToLeft_.push_back(rightToLeft > inParts);
    }

    // Colors nest, the rest doesn't: in "[ff0000]a[00ff00]b[-]c" the c is red again, while one
    // "[/u]" ends any number of "[u]".
    void Apply(const Tag& tag, TextLayout::Look& look, std::vector<Color>& colors) {
        switch (tag.kind) {
            case Tag::BeginColor:
                colors.push_back(tag.color);
                break;
            case Tag::EndColor:
                // An end without a beginning is ignored.
                if (!colors.empty()) colors.pop_back();
                break;
            case Tag::BeginUnderline:
                look.isUnderlined = true;
                break;
            case Tag::EndUnderline:
                look.isUnderlined = false;
                break;
            case Tag::BeginLink:
                // Each link gets a number of its own, even for an address seen before, so two
                // links side by side keep separate looks.
                look.link = int(layout_.links.size());
                layout_.links.emplace_back(tag.link);
                break;
            case Tag::EndLink:
                look.link = -1;
                break;
            case Tag::None:
                break;
        }
        look.color = colors.empty() ? std::nullopt : std::optional(colors.back());
    }

    // Shapes the text between line feeds piece by piece. A glyph's `character` counts from the
    // beginning of its piece, hence the `begin` added to it.
    void Shape() {
        glyphs_.reserve(signs_.size() + 4);
        parts_.reserve(signs_.size() + 1);
        layout_.letters.reserve(signs_.size() + 1);
        const std::u32string_view all = signs_;
        for (size_t begin = 0; begin < all.size();) {
            const size_t end = std::min(all.find(U'\n', begin), all.size());
            const size_t firstGlyph = glyphs_.size();
            font_.Shape(all.substr(begin, end - begin), glyphs_);
            for (size_t i = firstGlyph; i < glyphs_.size();) {
                const size_t letter = begin + glyphs_[i].character;
                size_t next = i;
                float width = 0;
                // Takes at least one glyph and then the others of the same sign, such as a mark
                // that is drawn apart from its letter.
                do width += glyphs_[next++].advance;
                while (next < glyphs_.size() && begin + glyphs_[next].character <= letter);
                // Signs without a glyph of their own go to the letter before them: if the glyphs
                // name signs 0 and 2, as after a ligature, the first letter covers signs 0 and 1.
                const size_t after = next < glyphs_.size() ? begin + glyphs_[next].character : end;
                AddPart(letter, after, width, i, next);
                i = next;
            }
            // The line feed becomes a part without width or glyphs, so that it too has a letter
            // and a place for the caret.
            if (end < all.size()) AddPart(end, end + 1, 0, glyphs_.size(), glyphs_.size());
            begin = end + 1;
        }
    }

    void AddPart(size_t sign, size_t after, float width, size_t glyphBegin, size_t glyphEnd) {
        const char32_t c = signs_[sign];
        const bool isSpace = IsSpace(c);
        // A line may end behind a run of spaces, not within it, so the spaces stay on the line
        // before.
        const bool canBreak = !parts_.empty() && parts_.back().isSpace && !isSpace && c != '\n';
        // Dots stay with the word before them while a line has room for both.
        const bool isDots = c == '.' || c == U'…';
        parts_.push_back({.first = c,
                          .width = width,
                          .glyphBegin = uint32_t(glyphBegin),
                          .glyphEnd = uint32_t(glyphEnd),
                          .canBreakBefore = canBreak && !isDots,
                          .isSpace = isSpace,
                          .canSplitBefore = canBreak && isDots});
        TextLayout::Letter& letter = layout_.letters.emplace_back();
        letter.begin = begins_[sign];
        // Markup between two letters belongs to neither.
        letter.end = begins_[after - 1] + int(U8_LENGTH(UChar32(signs_[after - 1])));
        // A replaced sign can be longer in UTF-8 than the bytes it came from: a control character
        // has one byte, the 0x200B in its place three. Without this the letter would reach into
        // the next one.
        if (letter.end > begins_[after]) letter.end = begins_[after];
        if (!looksOf_.empty()) letter.look = looksOf_[sign];
    }

    // Marks places inside text without spaces: canBreakBefore for good ones, canSplitBefore for
    // those that Break takes only when a line has no good one.
    void FindBreaks() {
        const LineBreaks& breaks = Single<LineBreaks>();
        if (!breaks.places) return;
        icu::UnicodeString units;
        std::u32string signs;
        std::vector<int> places;
        places.reserve(parts_.size());
        for (const Part& part : parts_) {
            places.push_back(units.length());
            // One sign for each part, so that places[i] and scores[i] belong to parts_[i]. The
            // places count UTF-16 units, as ICU does.
            units.append(UChar32(part.first));
            signs += part.first;
        }
        // The iterator reads `units` where it is, so the string must not change before the last
        // isBoundary.
        breaks.places->setText(units);
        const std::vector<int> scores = Phrases::Instance().Scores(signs);
        for (size_t i = 1, phrase = 0; i < parts_.size(); ++i) {
            Part& part = parts_[i];
            const char32_t before = parts_[i - 1].first, c = part.first;
            // `phrase` is the part where the current phrase began.
            if (part.canBreakBefore || before == '\n') phrase = i;
            if (part.isSpace || c == '\n') continue;
            // Between two signs of scripts that have spaces, only spaces make a place to end a
            // line.
            if (!HasNoSpaces(c) && !HasNoSpaces(before)) continue;
            if (!breaks.places->isBoundary(places[i])) continue;
            part.canSplitBefore = true;
            // For other signs, such as Thai ones, each of ICU's boundaries is a good place.
            const bool isOfPhrase = HasPhrases(c) || HasPhrases(before);
            if (isOfPhrase) part.splitScore = scores[i];
            // A sign alone is no phrase, but the beginning of a word such as はい.
            if (isOfPhrase && (scores[i] <= 0 || i == phrase + 1)) continue;
            // With a phrase begun at part 4, a score of 30 at part 5 doesn't get here, but the
            // same score at part 6 does.
            part.canBreakBefore = true;
            phrase = i;
        }
    }

    float WidthOf(size_t part) const {
        const float width = parts_[part].width * size_;
        // Parts without width, such as line feeds, get no letter spacing either.
        return width > 0 ? width + style_.spacing.x : width;
    }

    // Fills one line after the other for the current `size_` and `room_`. It starts afresh on each
    // call, so Shrink can repeat it. Even an empty text gives one span, which later steps rely on
    // when they subtract 1 from the count.
    void Break() {
        spans_.clear();
        hasCutWord_ = false;
        // The 0.01 allows for rounding when a line fills the room exactly.
        const float room = room_ > 0 ? room_ + 0.01f : 1e30f;
        struct Chance {
            size_t at = 0;
            float width = 0;
            int score = 0;
        };
        // The last good place and the best poor one. A place at or before `begin` is from an
        // earlier line and no longer counts. In a room of 100, a poor place at width 30 gives way
        // to any later one, but one at 50 only to a score at least as high.
        Chance between, within;
        size_t begin = 0;
        // `width` counts the spaces at the end, `inked` doesn't.
        float width = 0, inked = 0;
        const auto end = [&](size_t at, float itsWidth) {
            spans_.push_back({begin, at, itsWidth});
            begin = at;
            width = inked = 0;
        };
        // Spaces at the end of a paragraph may hang out of the box.
        const auto whole = [&] { return std::max(inked, std::min(width, room)); };
        for (size_t i = 0; i < parts_.size(); ++i) {
            const Part& part = parts_[i];
            if (part.first == '\n') {
                // The line feed belongs to the line that it ends.
                end(i + 1, whole());
                continue;
            }
            // Noted before the part is measured, because this very part may be the one that has no
            // room.
            if (part.canBreakBefore && i > begin) between = {i, inked};
            // The best one that leaves no line nearly empty.
            if (part.canSplitBefore && i > begin &&
                (within.at <= begin || within.width < room * 0.4f || part.splitScore >= within.score))
                within = {i, inked, part.splitScore};
            const float itsWidth = WidthOf(i);
            // A space doesn't wrap but hangs out at the end. The first part of a line stays even
            // if it is too wide, or the loop would never move on.
            if (!part.isSpace && width + itsWidth > room && i > begin && itsWidth > 0) {
                if (const Chance chance = between.at > begin ? between : within; chance.at > begin) {
                    end(chance.at, chance.width);
                    // Goes back to measure the moved parts again on the new line; the loop's ++i
                    // makes it chance.at.
                    i = chance.at - 1;
                } else {
                    // There is no place at all, so the word is cut before this part. Fits counts
                    // that as not fitting, which makes Shrink try a smaller size.
                    hasCutWord_ = true;
                    end(i, inked);
                    --i;
                }
                continue;
            }
            width += itsWidth;
            if (!part.isSpace) inked = width;
        }
        end(parts_.size(), whole());
    }

    float LineHeight() const { return Font::kLineHeight * size_ * tallest_; }
    // At least 1, so that negative spacing can't turn the order of the lines round, on which
    // LineAt relies.
    float Advance() const { return std::max(LineHeight() + style_.spacing.y, 1.0f); }

    bool Fits() const {
        if (hasCutWord_) return false;
        if (style_.maxLines > 0 && spans_.size() > size_t(style_.maxLines)) return false;
        // A part too wide for a line of its own shows here, since Break lets it stand.
        if (room_ > 0)
            for (const Span& span : spans_)
                if (span.width > room_ + 0.01f) return false;
        return HasRoomFor(spans_.size());
    }
    /// The free space above the first line and below the last may be missing.
    bool HasRoomFor(size_t lines) const {
        // With an Advance() of 24, size 20 and tallest_ 1, three lines need 2 * 24 + 20 = 68, so a
        // height of 67.5 still holds them. A height of 0 sets no limit.
        return style_.height <= 0 || float(lines - 1) * Advance() + size_ * tallest_ <= style_.height + 0.5f;
    }

    // Halves the range between a size taken as fitting and one known not to fit, in whole sizes.
    // From 10 and 20 it tries 15, then 17 if that fits or 12 if it doesn't. The least size isn't
    // tested: it is the answer even when the text doesn't fit at it.
    void Shrink() {
        const int least = int(std::ceil(std::min(style_.leastSize, style_.size)));
        int fits = least, tooLarge = int(std::ceil(style_.size));
        while (tooLarge - fits > 1) {
            const int middle = (fits + tooLarge) / 2;
            size_ = float(middle);
            Break();
            (Fits() ? fits : tooLarge) = middle;
        }
        // Rounding up can pass the wanted size: if both sizes are 12.5, `least` is 13 and 12.5 is
        // taken.
        size_ = std::min(float(fits), style_.size);
        // The spans are those of the last size tried, which need not be the one chosen.
        Break();
    }

    /// Leaves out the lines that are too many.
    void Cut() {
        size_t most = style_.maxLines > 0 ? size_t(style_.maxLines) : spans_.size();
        if (style_.overflow == TextOverflow::Clamp)
            while (most > 1 && !HasRoomFor(std::min(most, spans_.size()))) most = std::min(most, spans_.size()) - 1;
        if (spans_.size() <= most) return;
        spans_.resize(most);
        layout_.isCut = true;
        Span& last = spans_.back();
        // Otherwise the dots would follow a space or a line feed.
        while (last.end > last.begin && (parts_[last.end - 1].isSpace || parts_[last.end - 1].first == '\n'))
            --last.end;

        if (style_.ellipsis) {
            const size_t firstGlyph = glyphs_.size();
            // Added behind the others, so the glyph ranges of the parts stay valid.
            font_.Shape(U"…", glyphs_);
            Part dots{U'…', 0, uint32_t(firstGlyph), uint32_t(glyphs_.size()), false, false};
            for (size_t i = firstGlyph; i < glyphs_.size(); ++i) dots.width += glyphs_[i].advance;
            // Takes letters away until the dots have room and no space stands before them. In a
            // very narrow room only the dots are left.
            while (last.end > last.begin && room_ > 0 &&
                   (last.width + dots.width * size_ > room_ || parts_[last.end - 1].isSpace))
                last.width -= WidthOf(--last.end);
            TextLayout::Letter letter;
            if (last.end > 0) {
                letter = layout_.letters[last.end - 1];
                // The dots stand for no bytes of the text, and Broken knows them by begin being
                // equal to end. They keep the look of the last letter before them.
                letter.begin = letter.end;
            }
            parts_.resize(last.end);
            layout_.letters.resize(last.end);
            parts_.push_back(dots);
            layout_.letters.push_back(letter);
            layout_.cutAt_ = letter.end;
            last.width += dots.width * size_;
            ++last.end;
        } else {
            parts_.resize(last.end);
            layout_.letters.resize(last.end);
            layout_.cutAt_ = last.end > 0 ? layout_.letters.back().end : 0;
        }
    }

    void Place() {
        layout_.size = size_;
        layout_.lineHeight = LineHeight();
        for (const Span& span : spans_) layout_.width = std::max(layout_.width, span.width);
        if (!parts_.empty()) layout_.height = layout_.lineHeight + float(spans_.size() - 1) * Advance();
        // Without a limit the widest line is the box in which the others are aligned.
        const float box = room_ > 0                                                     ? room_
                          : style_.overflow != TextOverflow::Resize && style_.width > 0 ? style_.width
                                                                                        : layout_.width;
        const float share = alignment_ == TextAlignment::Right    ? 1.0f
                            : alignment_ == TextAlignment::Center ? 0.5f
                                                                  : 0.0f;
        // Puts capitals in the middle of the line: with a line height of 24 and capitals of 14,
        // the baseline lies 19 below the top, which leaves 5 above them and 5 below.
        const float baseline = (layout_.lineHeight + font_.CapitalHeight() * size_) * 0.5f;
        // Where the caret stands on a last line without letters.
        layout_.emptyX_ = box * share;

        layout_.lines.reserve(spans_.size());
        layout_.glyphs.reserve(glyphs_.size());
        size_t part = 0;
        for (size_t i = 0; i < spans_.size(); ++i) {
            const Span& span = spans_[i];
            // A line with nothing but a line feed begins the next part, in step with how Read
            // counts them. The first line is left out, since no line feed comes before it.
            if (i > 0 && span.end == span.begin + 1 && parts_[span.begin].first == '\n') ++part;
            const bool isOwn = style_.alignment == TextAlignment::Automatic && part < areRightToLeft_.size();
            TextLayout::Line line;
            line.firstLetter = int(span.begin);
            line.letterCount = int(span.end - span.begin);
            line.width = span.width;
            // The free room times 0 keeps the line at the left, times 1 puts it at the right.
            // Centered, a line of 60 in a box of 100 begins at 20.
            line.x = (box - span.width) * (isOwn ? float(areRightToLeft_[part]) : share);
            line.top = -float(i) * Advance();
            line.baseline = line.top - baseline;
            PlaceLetters(line, i, span, box);
            layout_.lines.push_back(line);
        }
    }

    void PlaceLetters(TextLayout::Line& line, size_t number, const Span& span, float box) {
        // Neither the last line nor one that ends with a line feed. Only wrapped lines are
        // stretched and lose the spaces at their end.
        const bool isWrapped = number + 1 < spans_.size() && parts_[span.end - 1].first != '\n';
        size_t inkEnd = span.end;
        if (isWrapped)
            while (inkEnd > span.begin && parts_[inkEnd - 1].isSpace) --inkEnd;
        else if (inkEnd > span.begin && parts_[inkEnd - 1].first == '\n')
            --inkEnd;

        // What each space or each gap between letters gets when justified. A line of 88 in a box
        // of 100 with three spaces gets 4 at each. Without spaces the gaps share the room, but
        // none gets more than 0.15 of the size.
        float atSpaces = 0, atLetters = 0;
        if (alignment_ == TextAlignment::Justified && isWrapped && box > span.width) {
            size_t spaces = 0;
            for (size_t i = span.begin; i < inkEnd; ++i) spaces += parts_[i].isSpace;
            if (spaces > 0)
                atSpaces = (box - span.width) / float(spaces);
            else if (inkEnd - span.begin > 1)
                atLetters = std::min((box - span.width) / float(inkEnd - span.begin - 1), size_ * 0.15f);
        }

        // The look of the letter before, if that is underlined. The same look makes the last
        // underline longer, another one begins a new underline.
        const TextLayout::Look* underlined = nullptr;
        float x = line.x;
        for (size_t i = span.begin; i < span.end; ++i) {
            const Part& part = parts_[i];
            TextLayout::Letter& letter = layout_.letters[i];
            letter.line = int(number);
            letter.x = x;
            // Such letters get a place for the caret, but no glyphs, and they don't move x.
            letter.isBreak = i >= inkEnd;
            if (letter.isBreak) continue;
            float pen = x;
            for (uint32_t g = part.glyphBegin; g < part.glyphEnd; ++g) {
                const Font::Glyph& glyph = glyphs_[g];
                layout_.glyphs.push_back(
                    {glyph, {pen + glyph.x * size_, line.baseline + glyph.y * size_}, letter.look});
                pen += glyph.advance * size_;
            }
            // The last visible letter gets no extra gap, so that a stretched line doesn't pass the
            // box.
            letter.width = WidthOf(i) + (part.isSpace ? atSpaces : 0) + (i + 1 < inkEnd ? atLetters : 0);
            x += letter.width;

            const TextLayout::Look& look = layout_.looks[size_t(letter.look)];
            if (look.isUnderlined) {
                if (underlined != &look) {
                    const float thickness = font_.UnderlineThickness() * size_;
                    layout_.underlines.push_back(
                        {{letter.x, line.baseline - font_.UnderlineDepth() * size_ - thickness * 0.5f, 0, thickness},
                         letter.look});
                }
                layout_.underlines.back().at.width = x - layout_.underlines.back().at.x;
            }
            underlined = look.isUnderlined ? &look : nullptr;
        }
        // Now includes what justifying has added.
        line.width = x - line.x;
    }

    TextLayout& layout_;
    const Font& font_;
    const TextStyle& style_;

    // The text decoded, without its tags.
    std::u32string signs_;
    /// For each sign, and for the text's end.
    std::vector<int> begins_;
    // Stays empty for a text without markup.
    std::vector<int> looksOf_;
    std::vector<Font::Glyph> glyphs_;
    /// One for each letter.
    std::vector<Part> parts_;
    std::vector<Span> spans_;
    TextAlignment alignment_ = TextAlignment::Left;
    /// For each part of the text between empty lines, which `Automatic` aligns by itself.
    std::vector<bool> areRightToLeft_;
    float tallest_ = 1;
    // 0 for no limit.
    float room_ = 0;
    float size_ = 0;
    bool needsBreaks_ = false;
    // Set by Break and read by Fits, so it tells about the size tried last.
    bool hasCutWord_ = false;
};

// Without a font there are no letters, but still one empty line with a height, so that the caret
// has a place.
TextLayout::TextLayout(std::string_view text, const Font* font, const TextStyle& style) {
    if (font) {
        TextSetter(*this, *font, style).Set(text);
    } else {
        size = style.size;
        lineHeight = Font::kLineHeight * size;
        end_ = int(text.size());
        lines.emplace_back();
    }
}

// `text` must be the one that the layout was made from, as letters hold byte places in it. "one
// two three" wrapped behind "two " becomes "one two", a line feed and "three". Markup is copied
// along.
std::string TextLayout::Broken(std::string_view text) const {
    std::string broken;
    broken.reserve(text.size() + lines.size());
    size_t done = 0;
    for (size_t i = 0; i + 1 < lines.size(); ++i) {
        const Letter& last = letters[size_t(lines[i].firstLetter + lines[i].letterCount - 1)];
        // The text has this line feed already. `done` stays where it is, and the line feed is
        // copied with the next piece.
        if (last.isBreak && text[size_t(last.begin)] == '\n') continue;
        // The last space of a wrapped line gives way to the line feed; spaces before it stay.
        const auto end = size_t(last.isBreak ? last.begin : last.end);
        broken.append(text.substr(done, end - done));
        broken += '\n';
        done = size_t(last.end);
    }
    if (cutAt_ < 0) return broken.append(text.substr(done));
    if (size_t(cutAt_) > done) broken.append(text.substr(done, size_t(cutAt_) - done));
    if (!letters.empty() && letters.back().begin == letters.back().end) broken += "…";
    return broken;
}

// The first letter that ends behind `index`, found by halving, as the ends never go down. A place
// inside a tag gives the letter behind the tag, one past the last letter gives letters.size().
int TextLayout::PlaceOf(int index) const {
    return int(std::ranges::upper_bound(letters, index, {}, &Letter::end) - letters.begin());
}

std::optional<Rect> TextLayout::LetterRect(int index) const {
    const auto place = size_t(PlaceOf(index));
    // An index below the letter's begin lies in markup.
    if (place >= letters.size() || letters[place].isBreak || index < letters[place].begin) return std::nullopt;
    const Letter& letter = letters[place];
    return Rect{letter.x, lines[size_t(letter.line)].top - lineHeight, letter.width, lineHeight};
}

// Lines go downwards, so the first one whose lower edge isn't above y is meant. A point above the
// text gets the first line, one below it the last.
const TextLayout::Line* TextLayout::LineAt(float y) const {
    for (const Line& line : lines)
        if (y >= line.top - lineHeight) return &line;
    return lines.empty() ? nullptr : &lines.back();
}

const TextLayout::Letter* TextLayout::LetterAt(Vec2 point) const {
    const Line* line = LineAt(point.y);
    if (!line || letters.empty()) return nullptr;
    const auto first = size_t(line->firstLetter);
    // An empty last line begins at letters.size(), so the last letter of the text stands in for
    // it.
    size_t nearest = std::min(first, letters.size() - 1);
    for (size_t i = first; i < first + size_t(line->letterCount); ++i)
        if (!letters[i].isBreak && point.x >= letters[i].x) nearest = i;
    return &letters[nearest];
}

const std::string* TextLayout::LinkAt(Vec2 point) const {
    const Letter* letter = LetterAt(point);
    if (!letter || looks[size_t(letter->look)].link < 0) return nullptr;
    // Taken from the letter's own line, which isn't the point's line when that one is empty.
    // Contains then refuses such points, as well as those beside the letter.
    const float top = lines[size_t(letter->line)].top;
    const Rect room{letter->x, top - lineHeight, letter->width, lineHeight};
    return room.Contains(point) ? &links[size_t(looks[size_t(letter->look)].link)] : nullptr;
}

// One rectangle for each line that has visible letters in the range; a line with only a line feed
// gets none. A letter that begins before `to` counts whole.
std::vector<Rect> TextLayout::Between(int from, int to) const {
    if (from > to) std::swap(from, to);
    std::vector<Rect> rects;
    int line = -1;
    for (auto i = size_t(PlaceOf(from)); i < letters.size() && letters[i].begin < to; ++i) {
        const Letter& letter = letters[i];
        if (letter.isBreak) continue;
        if (letter.line != line)
            rects.push_back({letter.x, lines[size_t(letter.line)].top - lineHeight, 0, lineHeight});
        line = letter.line;
        rects.back().width = letter.x + letter.width - rects.back().x;
    }
    return rects;
}

// The caret stands before the letter at `index`, or behind the last line when no letter follows.
Rect TextLayout::CaretRect(int index) const {
    const auto place = size_t(PlaceOf(index));
    if (place < letters.size()) {
        const Letter& letter = letters[place];
        return {letter.x, lines[size_t(letter.line)].top - lineHeight, 0, lineHeight};
    }
    if (lines.empty()) return {};
    const Line& last = lines.back();
    return {last.letterCount > 0 ? last.x + last.width : emptyX_, last.top - lineHeight, 0, lineHeight};
}

int TextLayout::CaretAt(Vec2 point) const {
    const Line* line = LineAt(point.y);
    if (!line) return 0;
    const auto first = size_t(line->firstLetter), last = first + size_t(line->letterCount);
    // The left half of a letter means before it, the right half goes on: for x 10 and width 8, a
    // point at 13 gives its begin, one at 15 doesn't. A letter of the break ends the search, so
    // the caret stays on this line.
    for (size_t i = first; i < last; ++i)
        if (letters[i].isBreak || point.x < letters[i].x + letters[i].width * 0.5f) return letters[i].begin;
    // Behind the last letter, or, on a line without letters, the next letter's begin or the text's
    // end.
    return last > first ? letters[last - 1].end : last < letters.size() ? letters[last].begin : end_;
}

// Asks TagAt as Read does, so both agree on what a tag is: "[u]a[b" gives "a[b".
std::string StripMarkup(std::string_view text) {
    std::string plain;
    plain.reserve(text.size());
    for (size_t i = 0; i < text.size();) {
        const Tag tag = text[i] == '[' ? TagAt(text.substr(i)) : Tag();
        if (tag.kind == Tag::None) plain += text[i++];
        i += tag.length;
    }
    return plain;
}

}  // namespace engine
