/*
 * Writes real numbers from their digits and exponent, and reads whole and real numbers that must
 * fill the text from end to end once it is trimmed. The conversion itself is left to std::to_chars
 * and std::from_chars, which ignore the device's language. General rearranges what the first
 * returns; ParseReal prepares the text for the second.
 */
#include "engine/text/number.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/text/text.h"

namespace engine::text {

namespace {

/// The exponent's form begins where a number needs more places than it has digits, but not below `usual` places.
template <class T>
std::string General(T value, int digits, int usual) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    if (value == 0) return "0";

    char buffer[128];
    // Scientific form separates digits from magnitude: 1500 gives "1.5e+03", hence the digits "15"
    // and the exponent 3. The sign is added later, and the cap of 60 digits keeps the text within
    // the buffer.
    const auto result = digits > 0
                            ? std::to_chars(buffer, std::end(buffer), std::abs(value), std::chars_format::scientific,
                                            std::min(digits, 60) - 1)
                            : std::to_chars(buffer, std::end(buffer), std::abs(value), std::chars_format::scientific);
    const std::string_view written(buffer, size_t(result.ptr - buffer));
    const size_t mark = written.find('e');
    std::string significant(written.substr(0, mark));
    std::erase(significant, '.');
    significant.erase(significant.find_last_not_of('0') + 1);
    // from_chars takes a minus but no plus, so a plus is stepped over.
    const char* exponentText = written.data() + mark + 1 + (written[mark + 1] == '+');
    int exponent = 0;
    std::from_chars(exponentText, result.ptr, exponent);

    // The shortest text may have more digits than `usual`; the limit then rises with them, so that
    // a number is not put in exponent form while its digits reach the units.
    const int places = digits > 0 ? digits : std::max(usual, int(significant.size()));
    std::string text = value < 0 ? "-" : "";
    // 0.0001 has the exponent -4 and is written out, while 0.00001 becomes "1E-05".
    if (exponent >= places || exponent < -4) {
        text += significant[0];
        if (significant.size() > 1) text.append(".").append(significant, 1);
        text += exponent < 0 ? "E-" : "E+";
        const std::string power = std::to_string(std::abs(exponent));
        return text + (power.size() < 2 ? "0" : "") + power;
    }
    if (exponent < 0) return text + "0." + std::string(size_t(-exponent - 1), '0') + significant;
    const size_t whole = size_t(exponent) + 1;
    // "15" with exponent 3 needs four places before the point and is filled up to "1500".
    if (significant.size() <= whole) return text + significant + std::string(whole - significant.size(), '0');
    return text + significant.substr(0, whole) + "." + significant.substr(whole);
}

template <class T>
std::optional<T> ParseWhole(std::string_view text) {
    const std::string trimmed = Trim(text);
    const char* first = trimmed.data();
    const char* last = first + trimmed.size();
    // The plus is skipped because from_chars refuses it, but not before a minus, or "+-5" would
    // read as -5.
    if (trimmed.size() > 1 && trimmed[0] == '+' && trimmed[1] != '-') ++first;
    T value{};
    const auto [end, error] = std::from_chars(first, last, value);
    if (error != std::errc() || end != last) return std::nullopt;
    return value;
}

template <class T>
std::optional<T> ParseReal(std::string_view text) {
    const std::string trimmed = Trim(text);
    if (trimmed == "NaN") return std::numeric_limits<T>::quiet_NaN();
    if (trimmed == "Infinity") return std::numeric_limits<T>::infinity();
    if (trimmed == "-Infinity") return -std::numeric_limits<T>::infinity();

    // The reader below takes more forms than a number may have here, and no separators.
    std::string plain;
    size_t i = !trimmed.empty() && (trimmed[0] == '+' || trimmed[0] == '-');
    if (i && trimmed[0] == '-') plain += '-';
    bool digits = false, point = false;
    for (; i < trimmed.size(); ++i) {
        const char c = trimmed[i];
        if (c >= '0' && c <= '9') {
            // Commas are dropped between the first digit and the point, so "1,234.5" becomes
            // "1234.5". Elsewhere a comma ends the loop and the text is refused below.
            digits = true;
        } else if (c == ',' && digits && !point) {
            continue;
        } else if (c == '.' && !point) {
            point = true;
        } else {
            break;
        }
        plain += c;
    }
    if (!digits) return std::nullopt;
    if (i < trimmed.size()) {
        // What stopped the loop can only be an exponent, which keeps out words and other forms.
        // Its digits are checked by from_chars: "1e" leaves the "e" unread and gives none.
        if (trimmed[i] != 'e' && trimmed[i] != 'E') return std::nullopt;
        plain += trimmed.substr(i);
    }

    T value{};
    const char* last = plain.data() + plain.size();
    const auto [end, error] = std::from_chars(plain.data(), last, value);
    if (end != last) return std::nullopt;
    if (error == std::errc::result_out_of_range) {
        // Too small reads as 0, too large as nothing.
        long double wide = 0;
        const bool fits = std::from_chars(plain.data(), last, wide).ec == std::errc();
        return fits && std::abs(wide) < 1 ? std::optional<T>(T(0)) : std::nullopt;
    }
    if (error != std::errc()) return std::nullopt;
    return value;
}

}  // namespace

// With 0 digits, 1e14 is written out as a double and 1e15 becomes "1E+15"; for a float the change
// comes at 1e7.
std::string FromNumber(double value, int digits) { return General(value, digits, 15); }
std::string FromNumber(float value, int digits) { return General(value, digits, 7); }

std::optional<int32_t> ParseInt(std::string_view text) { return ParseWhole<int32_t>(text); }
std::optional<int64_t> ParseLong(std::string_view text) { return ParseWhole<int64_t>(text); }
std::optional<float> ParseFloat(std::string_view text) { return ParseReal<float>(text); }
std::optional<double> ParseDouble(std::string_view text) { return ParseReal<double>(text); }

}  // namespace engine::text
