#pragma once

#include <string>
#include <string_view>
#include <vector>

/// Text as data. All texts are UTF-8; a byte that is none counts as U+FFFD and never does harm. Numbers are in
/// `number.h`, patterns in `regex.h`, web addresses in `query.h`.
namespace engine::text {

/// Letter by letter, whatever the device's language: no letter becomes two.
std::string Upper(std::string_view text);
std::string Lower(std::string_view text);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);

/// Letters with their marks as one character each where there is one (form C).
std::string Compose(std::string_view text);
/// Letters and marks apart, Korean syllables as their letters (form D).
std::string Decompose(std::string_view text);

bool IsLetter(char32_t c);
/// Decimal digits of any script.
bool IsDigit(char32_t c);
/// Marks that take no room of their own, as accents do.
bool IsMark(char32_t c);
bool IsPunctuation(char32_t c);
bool IsWhiteSpace(char32_t c);

/// Below 0, 0 or above 0, by the order that readers of a language expect ("en", "de"); without one, the common order.
int Compare(std::string_view a, std::string_view b, const std::string& language = {});

std::u16string ToUtf16(std::string_view text);
std::u32string ToUtf32(std::string_view text);
std::string ToUtf8(std::u16string_view text);
std::string ToUtf8(std::u32string_view text);
std::string ToUtf8(char32_t c);
/// Lengths and places in UTF-16 units, for what counts that way.
size_t Utf16Length(std::string_view text);
/// Clamped to the text. Half of a pair that is cut apart becomes U+FFFD.
std::string Utf16Part(std::string_view text, size_t start, size_t count = std::string_view::npos);

/// Without the white space at both ends.
std::string Trim(std::string_view text);
enum class Empty { Keep, Drop };
/// An empty separator splits nothing.
std::vector<std::string> Split(std::string_view text, std::string_view separator, Empty empty = Empty::Keep);
/// At each of these characters, which are ASCII.
std::vector<std::string> SplitAtAny(std::string_view text, std::string_view characters, Empty empty = Empty::Keep);
std::string Join(const std::vector<std::string>& parts, std::string_view separator);
/// Every occurrence, from the left.
std::string Replace(std::string_view text, std::string_view what, std::string_view with);

/// One line of right-to-left text as it is drawn from left to right: Arabic letters in the forms that their neighbours
/// ask for, without vowel marks; numbers and Latin words still read left to right, brackets mirrored. A line without
/// right-to-left letters comes back unchanged.
std::string ToDisplayOrder(std::string_view line);
/// The lines of one paragraph. Each has its marks where they stand in the unbroken paragraph.
std::vector<std::string> ToDisplayOrder(const std::vector<std::string>& lines);

}  // namespace engine::text
