/*
 * Handles UTF-8 text: changes of case, normal forms, comparing, converting, cutting, and the order
 * in which right-to-left lines are drawn. Conversions rest on ForEach, which decodes UTF-8, and
 * Append, which encodes it; the one turns broken bytes, the other lone surrogates into U+FFFD.
 * Normal forms and right-to-left text go through UTF-16 and back. Splitting, joining and replacing
 * work on the bytes instead. The only state kept between calls is a set of collators for each
 * thread.
 */
#include "engine/text/text.h"

#include <unicode/coll.h>
#include <unicode/normalizer2.h>
#include <unicode/ubidi.h>
#include <unicode/uchar.h>
#include <unicode/ushape.h>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <map>
#include <memory>

namespace engine::text {

namespace {

constexpr char32_t kReplacement = 0xFFFD;

// Such text has one byte for each character and each UTF-16 unit, and both normal forms leave it
// as it is. Callers use that to skip conversions.
bool IsAscii(std::string_view text) {
    return std::all_of(text.begin(), text.end(), [](char c) { return uint8_t(c) < 0x80; });
}

/// Calls `visit(character, begin, end)` for each character of UTF-8.
template <class Visit>
void ForEach(std::string_view text, Visit visit) {
    const auto* bytes = reinterpret_cast<const uint8_t*>(text.data());
    for (size_t i = 0; i < text.size();) {
        const size_t begin = i;
        UChar32 c = 0;
        // Moves i past the character or the broken bytes, so the loop goes on with any input.
        U8_NEXT_OR_FFFD(bytes, i, text.size(), c);
        visit(char32_t(c), begin, i);
    }
}

void Append(std::string& text, char32_t c) {
    // U8_APPEND_UNSAFE checks nothing, so what UTF-8 can't hold has to be replaced before it.
    if (c > 0x10FFFF || U_IS_SURROGATE(c)) c = kReplacement;
    uint8_t bytes[U8_MAX_LENGTH];
    size_t length = 0;
    U8_APPEND_UNSAFE(bytes, length, UChar32(c));
    text.append(reinterpret_cast<const char*>(bytes), length);
}

template <class Convert>
std::string Mapped(std::string_view text, Convert convert) {
    std::string mapped;
    mapped.reserve(text.size());
    // One character in, one out: with u_toupper ß stays ß, where a full mapping would give SS.
    ForEach(text, [&](char32_t c, size_t, size_t) { Append(mapped, char32_t(convert(UChar32(c)))); });
    return mapped;
}

std::string Normalized(std::string_view text, const icu::Normalizer2* (*form)(UErrorCode&)) {
    if (IsAscii(text)) return std::string(text);
    UErrorCode status = U_ZERO_ERROR;
    const icu::Normalizer2* normalizer = form(status);
    // Without ICU's normalizer the text passes unchanged rather than getting lost.
    if (U_FAILURE(status)) return std::string(text);
    const std::u16string units = ToUtf16(text);
    const icu::UnicodeString normalized =
        normalizer->normalize(icu::UnicodeString(units.data(), int32_t(units.size())), status);
    if (U_FAILURE(status)) return std::string(text);
    return ToUtf8(std::u16string_view(normalized.getBuffer(), size_t(normalized.length())));
}

const icu::Collator* CollatorFor(const std::string& language) {
    // One set for each thread, so no lock is needed. The pointer handed out belongs to this
    // thread's map and ends with the thread.
    thread_local std::map<std::string, std::unique_ptr<icu::Collator>> collators;
    auto& collator = collators[language];
    if (!collator) {
        UErrorCode status = U_ZERO_ERROR;
        const icu::Locale locale = language.empty() ? icu::Locale::getRoot() : icu::Locale(language.c_str());
        collator.reset(icu::Collator::createInstance(locale, status));
        // The empty entry stays in the map, and the next call for this language tries again.
        if (U_FAILURE(status)) collator.reset();
    }
    return collator.get();
}

bool IsRightToLeft(char32_t c) {
    const UCharDirection direction = u_charDirection(UChar32(c));
    return direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC;
}

// Testing single UTF-16 units is enough, because the whole range lies below U+10000.
bool IsArabicMark(char16_t c) { return c >= 0x0610 && c <= 0x06ED && IsMark(c); }

/// Arabic letters in the forms that their neighbours ask for.
std::u16string Shaped(std::string_view line, UErrorCode& status) {
    // Composed first, so that a letter keeps the marks that belong to it, such as the hamza of an alef.
    std::u16string units = ToUtf16(Compose(line));
    std::erase_if(units, IsArabicMark);
    // Whatever could end a paragraph doesn't within a line.
    std::ranges::replace_if(units, [](char16_t c) { return u_charDirection(c) == U_BLOCK_SEPARATOR; }, u' ');

    // The + 1 keeps the buffer from being empty. The result can be shorter than the line, as lam
    // and alef become one sign.
    std::u16string shaped(units.size() * 2 + 1, u'\0');
    const int32_t length =
        u_shapeArabic(units.data(), int32_t(units.size()), shaped.data(), int32_t(shaped.size()),
                      U_SHAPE_LETTERS_SHAPE | U_SHAPE_TEXT_DIRECTION_LOGICAL | U_SHAPE_LENGTH_GROW_SHRINK, &status);
    // An error gives an empty line. The caller sees it in `status`, with which later calls of ICU
    // do nothing.
    shaped.resize(U_SUCCESS(status) ? size_t(length) : 0);
    return shaped;
}

}  // namespace

std::string Upper(std::string_view text) { return Mapped(text, u_toupper); }
std::string Lower(std::string_view text) { return Mapped(text, u_tolower); }

// Folding goes one to one as well, so "ß" doesn't equal "ss". Identical texts are spared the
// folding.
bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
    const auto fold = [](std::string_view text) {
        return Mapped(text, [](UChar32 c) { return u_foldCase(c, U_FOLD_CASE_DEFAULT); });
    };
    return a == b || fold(a) == fold(b);
}

std::string Compose(std::string_view text) { return Normalized(text, icu::Normalizer2::getNFCInstance); }
std::string Decompose(std::string_view text) { return Normalized(text, icu::Normalizer2::getNFDInstance); }

bool IsLetter(char32_t c) { return u_isalpha(UChar32(c)); }
bool IsDigit(char32_t c) { return u_isdigit(UChar32(c)); }
bool IsMark(char32_t c) { return u_charType(UChar32(c)) == U_NON_SPACING_MARK; }
bool IsPunctuation(char32_t c) { return u_ispunct(UChar32(c)); }
bool IsWhiteSpace(char32_t c) { return u_isUWhiteSpace(UChar32(c)); }

int Compare(std::string_view a, std::string_view b, const std::string& language) {
    const icu::Collator* collator = CollatorFor(language);
    UErrorCode status = U_ZERO_ERROR;
    const int order = collator ? collator->compareUTF8(icu::StringPiece(a.data(), int32_t(a.size())),
                                                       icu::StringPiece(b.data(), int32_t(b.size())), status)
                               : 0;
    // Without a collator the bytes decide, which for UTF-8 is the order of the code points.
    return collator && U_SUCCESS(status) ? order : a.compare(b);
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    // Enough for any input: one to three bytes give one unit, four bytes give two.
    units.reserve(text.size());
    ForEach(text, [&](char32_t c, size_t, size_t) {
        if (U_IS_BMP(c)) {
            units.push_back(char16_t(c));
        } else {
            // Characters above U+FFFF take two units: U+1F600 becomes D83D DE00.
            units.push_back(U16_LEAD(c));
            units.push_back(U16_TRAIL(c));
        }
    });
    return units;
}

std::u32string ToUtf32(std::string_view text) {
    std::u32string characters;
    characters.reserve(text.size());
    ForEach(text, [&](char32_t c, size_t, size_t) { characters.push_back(c); });
    return characters;
}

std::string ToUtf8(std::u16string_view text) {
    std::string bytes;
    bytes.reserve(text.size());
    for (size_t i = 0; i < text.size();) {
        UChar32 c = 0;
        // A lone surrogate comes out as itself, and Append replaces it.
        U16_NEXT(text, i, text.size(), c);
        Append(bytes, char32_t(c));
    }
    return bytes;
}

std::string ToUtf8(std::u32string_view text) {
    std::string bytes;
    bytes.reserve(text.size());
    for (const char32_t c : text) Append(bytes, c);
    return bytes;
}

std::string ToUtf8(char32_t c) { return ToUtf8(std::u32string_view(&c, 1)); }

size_t Utf16Length(std::string_view text) {
    size_t length = 0;
    ForEach(text, [&](char32_t c, size_t, size_t) { length += U16_LENGTH(c); });
    return length;
}

std::string Utf16Part(std::string_view text, size_t start, size_t count) {
    // `substr` throws for a start beyond the end, hence the `min` here and below.
    if (IsAscii(text)) return std::string(text.substr(std::min(start, text.size()), count));
    const std::u16string units = ToUtf16(text);
    return ToUtf8(std::u16string_view(units).substr(std::min(start, units.size()), count));
}

std::string Trim(std::string_view text) {
    // Begins as a range that holds nothing. If only white space comes, `begin` never gets below
    // `end` and the result is empty.
    size_t begin = text.size();
    size_t end = 0;
    ForEach(text, [&](char32_t c, size_t from, size_t to) {
        if (IsWhiteSpace(c)) return;
        begin = std::min(begin, from);
        end = to;
    });
    return begin < end ? std::string(text.substr(begin, end - begin)) : std::string();
}

namespace {
/// `find(from)` gives where the next separator begins, or npos.
template <class Find>
std::vector<std::string> SplitBy(std::string_view text, size_t separatorLength, Empty empty, Find find) {
    // With Empty::Keep, n separators give n + 1 parts: an empty text gives one empty part, and
    // ",a" split at "," gives "" and "a".
    std::vector<std::string> parts;
    for (size_t from = 0;;) {
        const size_t at = find(from);
        // For the last part `at` is npos, which as a length takes the rest.
        const std::string_view part = text.substr(from, at == std::string_view::npos ? at : at - from);
        if (!part.empty() || empty == Empty::Keep) parts.emplace_back(part);
        if (at == std::string_view::npos) return parts;
        from = at + separatorLength;
    }
}
}  // namespace

std::vector<std::string> Split(std::string_view text, std::string_view separator, Empty empty) {
    return SplitBy(text, separator.size(), empty, [&](size_t from) {
        return separator.empty() ? std::string_view::npos : text.find(separator, from);
    });
}

std::vector<std::string> SplitAtAny(std::string_view text, std::string_view characters, Empty empty) {
    // The separator length of 1 is what limits `characters` to ASCII: a longer one would be found
    // by each of its bytes.
    return SplitBy(text, 1, empty, [&](size_t from) { return text.find_first_of(characters, from); });
}

std::string Join(const std::vector<std::string>& parts, std::string_view separator) {
    std::string joined;
    for (size_t i = 0; i < parts.size(); ++i) {
        if (i > 0) joined += separator;
        joined += parts[i];
    }
    return joined;
}

std::string Replace(std::string_view text, std::string_view what, std::string_view with) {
    std::string replaced;
    size_t from = 0;
    // An empty `what` would be found at `from` again and again, so the loop must not start with
    // one. The search goes on behind each match in the old text: "aa" to "b" in "aaa" gives "ba",
    // and what was put in is not searched.
    for (size_t at; !what.empty() && (at = text.find(what, from)) != std::string_view::npos; from = at + what.size()) {
        replaced += text.substr(from, at - from);
        replaced += with;
    }
    replaced += text.substr(from);
    return replaced;
}

std::string ToDisplayOrder(std::string_view line) { return ToDisplayOrder(std::vector{std::string(line)}).front(); }

// Shapes each line, joins them into one paragraph, lets ICU find the directions for the whole and
// then reorders each line by itself. The result has as many lines as the input. An error in any
// line gives all of them back as they came.
std::vector<std::string> ToDisplayOrder(const std::vector<std::string>& lines) {
    const auto isPlain = [](const std::string& line) { return std::ranges::none_of(ToUtf32(line), IsRightToLeft); };
    if (std::ranges::all_of(lines, isPlain)) return lines;

    UErrorCode status = U_ZERO_ERROR;
    std::u16string paragraph;
    std::vector<int32_t> ends;
    for (const std::string& line : lines) {
        paragraph += Shaped(line, status);
        ends.push_back(int32_t(paragraph.size()));
        // Stands for the break between two lines. `ends` doesn't count it, and `begin` steps over
        // it below.
        paragraph += u' ';
    }

    using Order = std::unique_ptr<UBiDi, void (*)(UBiDi*)>;
    // `part` refers to `whole`, and `whole` to the paragraph, which must therefore stay unchanged
    // until the last line is written.
    const Order whole(ubidi_open(), ubidi_close), part(ubidi_open(), ubidi_close);
    // The base direction is right to left even if the first line begins with Latin letters.
    ubidi_setPara(whole.get(), paragraph.data(), int32_t(paragraph.size()), UBIDI_RTL, nullptr, &status);
    std::vector<std::string> drawn;
    int32_t begin = 0;
    for (const int32_t end : ends) {
        std::u16string line(size_t(end - begin) * 2 + 1, u'\0');
        int32_t length = 0;
        // ubidi_setLine refuses an empty range, so an empty line skips it and stays empty.
        if (end > begin) {
            ubidi_setLine(whole.get(), begin, end, part.get(), &status);
            length = ubidi_writeReordered(part.get(), line.data(), int32_t(line.size()),
                                          UBIDI_DO_MIRRORING | UBIDI_KEEP_BASE_COMBINING | UBIDI_REMOVE_BIDI_CONTROLS,
                                          &status);
        }
        if (U_FAILURE(status)) return lines;
        line.resize(size_t(length));
        drawn.push_back(ToUtf8(line));
        begin = end + 1;
    }
    return drawn;
}

}  // namespace engine::text
