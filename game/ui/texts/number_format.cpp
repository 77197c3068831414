/*
 * Both public functions let `Filled` copy the format string and differ only in the callback that
 * writes a placeholder. For numbers, `Written` handles the letters and leaves other specifiers to
 * `Patterned`; apart from G, both round with `Decimal`, which works on written digits instead of
 * binary fractions. Times are rounded to whole milliseconds first and then split with integers, so
 * no part can round up to 60.
 */
#include "game/ui/texts/number_format.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "engine/core/format.h"
#include "engine/text/number.h"

namespace game {

namespace {

std::string Filled(std::string_view format, const std::function<std::string(std::string_view specifier)>& argument) {
    std::string filled;
    for (size_t i = 0; i < format.size();) {
        const std::string_view rest = format.substr(i);
        // Doubled braces are tested before placeholders, so "{{0}}" gives the text "{0}".
        if (rest.starts_with("{{") || rest.starts_with("}}")) {
            filled += rest[0];
            i += 2;
        } else if (const size_t end = rest.find('}'); rest.starts_with("{0}") || (rest.starts_with("{0:") && end != rest.npos)) {
            // In "{0:F2}" the brace is at 5, which leaves the two characters from 3 on. In "{0}"
            // it is at 2 and the specifier is empty. The first closing brace ends the placeholder,
            // even within quotes.
            filled += argument(end > 3 ? rest.substr(3, end - 3) : std::string_view());
            i += end + 1;
        } else {
            filled += rest[0];
            ++i;
        }
    }
    return filled;
}

/// A number's digits on both sides of the point, rounded as on paper: halves go away from zero.
struct Decimal {
    bool isNegative = false;
    std::string whole, fraction;

    /// Of the number times so many tens, which itself may be more than a number can hold.
    Decimal(double number, int decimals, int tens = 0) {
        // So many digits hide the binary error: 1.005 is stored slightly too low, but is written
        // as 1.00500000000000 and rounds to 1.01.
        constexpr int kDigits = 15;
        const std::string written = engine::Format("{:.{}e}", std::abs(number), kDigits - 1);
        std::string digits = written[0] + written.substr(2, kDigits - 1);
        // Counts the digits before the point: 1234.5 has the exponent 3, so 4. Zero ignores the
        // tens, or its whole part would become "000" as a percentage.
        int point = std::stoi(written.substr(written.find('e') + 1)) + 1 + (number == 0 ? 0 : tens);
        // 0.05 has the exponent -2 and the point at -1, so two zeros go in front: "0" and "05" on
        // the two sides.
        if (point < 1) {
            digits.insert(0, size_t(1 - point), '0');
            point = 1;
        }
        const auto kept = size_t(point + decimals);
        // The digit behind the kept ones decides the rounding and has to exist.
        if (digits.size() <= kept) digits.resize(kept + 1, '0');
        const bool goesUp = digits[kept] >= '5';
        digits.resize(kept);
        // The carry runs through the nines: 9.99 with one decimal keeps "99", which turns into
        // "00" and then "100" with the point one place further, so 10.0.
        if (goesUp) {
            size_t i = kept;
            while (i > 0 && digits[i - 1] == '9') digits[--i] = '0';
            if (i > 0) {
                ++digits[i - 1];
            } else {
                digits.insert(0, 1, '1');
                ++point;
            }
        }
        // Tested after rounding, so that -0.001 with two decimals is 0.00 without a minus.
        isNegative = number < 0 && digits.find_first_not_of('0') != digits.npos;
        whole = digits.substr(0, size_t(point));
        fraction = digits.substr(size_t(point));
    }

    std::string Sign() const { return isNegative ? "-" : ""; }
    std::string Point() const { return fraction.empty() ? "" : "." + fraction; }
    std::string Grouped() const {
        std::string grouped = whole;
        // Works from the right, so that the places still to come don't shift: 1234567 gets its
        // commas at 4 and then at 1.
        for (size_t i = whole.size(); i > 3; i -= 3) grouped.insert(i - 3, 1, ',');
        return grouped;
    }
};

/// A pattern such as "#,##0.0 km".
std::string Patterned(std::string_view pattern, double number) {
    // Escaped or quoted characters are text, so a "0" or "%" among them is only copied.
    struct Sign {
        char character;
        bool isText;
    };
    std::vector<Sign> signs;
    for (size_t i = 0; i < pattern.size(); ++i) {
        if (pattern[i] == '\\' && i + 1 < pattern.size()) {
            signs.push_back({pattern[++i], true});
        } else if (pattern[i] == '\'' || pattern[i] == '"') {
            // Without a closing quote the text runs to the pattern's end.
            const size_t end = std::min(pattern.find(pattern[i], i + 1), pattern.size());
            while (++i < end) signs.push_back({pattern[i], true});
        } else {
            signs.push_back({pattern[i], !std::string_view("0#.,%").contains(pattern[i])});
        }
    }
    int leastWhole = 0, decimals = 0, leastDecimals = 0, tens = 0;
    bool hasGroups = false, isBehindPoint = false, hasDigits = false;
    for (const Sign& sign : signs) {
        if (sign.isText) continue;
        if (sign.character == '.') isBehindPoint = true;
        if (sign.character == ',') hasGroups |= !isBehindPoint && hasDigits;
        if (sign.character == '%') tens += 2;
        if (sign.character != '0' && sign.character != '#') continue;
        hasDigits = true;
        if (isBehindPoint) {
            ++decimals;
            if (sign.character == '0') leastDecimals = decimals;
        } else if (leastWhole > 0 || sign.character == '0') {
            ++leastWhole;
        }
    }

    Decimal decimal(number, decimals, tens);
    while (decimal.fraction.size() > size_t(leastDecimals) && decimal.fraction.ends_with('0')) decimal.fraction.pop_back();
    // Without a "0" before the point none is written: "#.##" turns 0.5 into ".5" and 0 into
    // nothing.
    if (decimal.whole == "0") decimal.whole.clear();
    if (decimal.whole.size() < size_t(leastWhole)) decimal.whole.insert(0, size_t(leastWhole) - decimal.whole.size(), '0');
    // The minus comes before leading text: "$0" turns -5 into "-$5".
    std::string text = decimal.Sign();
    bool isWritten = false;
    for (const Sign& sign : signs) {
        if (sign.isText || sign.character == '%') {
            text += sign.character;
        } else if (!isWritten) {
            // The first digit, point or comma places the whole number, and the later ones write
            // nothing more.
            isWritten = true;
            text += (hasGroups ? decimal.Grouped() : decimal.whole) + decimal.Point();
        }
    }
    return text;
}

std::string Written(std::string_view specifier, double number) {
    if (specifier.empty()) return engine::text::FromNumber(number, 15);
    // Infinity and NaN have no digits that `Decimal` could take apart.
    if (!std::isfinite(number)) return engine::text::FromNumber(number);
    const std::string_view count = specifier.substr(1);
    // More than two digits, as in "F100", make the specifier a pattern.
    if (count.size() <= 2 && std::ranges::all_of(count, [](char c) { return c >= '0' && c <= '9'; })) {
        // -1 stands for no count: two decimals, no padding for D and 15 digits for G.
        const int digits = engine::text::ParseInt(count).value_or(-1);
        const int decimals = digits < 0 ? 2 : digits;
        // Setting this bit makes an ASCII capital small, so "F2" and "f2" are the same.
        switch (specifier[0] | 32) {
            case 'f': {
                const Decimal decimal(number, decimals);
                return decimal.Sign() + decimal.whole + decimal.Point();
            }
            case 'n': {
                const Decimal decimal(number, decimals);
                return decimal.Sign() + decimal.Grouped() + decimal.Point();
            }
            case 'p': {
                // The two tens move the point instead of multiplying: 0.12345 becomes 12.35 %.
                const Decimal decimal(number, decimals, 2);
                return decimal.Sign() + decimal.Grouped() + decimal.Point() + " %";
            }
            case 'd': {
                const Decimal decimal(number, 0);
                // The minus isn't counted: -5 with "D3" is -005.
                const size_t missing = size_t(std::max(digits - int(decimal.whole.size()), 0));
                return decimal.Sign() + std::string(missing, '0') + decimal.whole;
            }
            case 'g':
                return engine::text::FromNumber(number, digits > 0 ? digits : 15);
        }
    }
    return Patterned(specifier, number);
}

std::string WrittenInterval(std::string_view specifier, double seconds) {
    // What is longer than this many milliseconds is no time that anybody waits for.
    constexpr double kMost = 9e14;
    // The limit also keeps the conversion to an integer in range, and NaN counts as 0.
    const auto milliseconds = std::isnan(seconds) ? 0 : int64_t(std::round(std::clamp(seconds * 1000, -kMost, kMost)));
    const int64_t all = std::abs(milliseconds);
    // 3725.5 seconds are 3,725,500 milliseconds: 1 hour, 2 minutes, 5 seconds and 500 parts.
    const int64_t days = all / 86'400'000, hours = all / 3'600'000 % 24, minutes = all / 60'000 % 60;
    const int64_t whole = all / 1000 % 60, parts = all % 1000;
    if (specifier.empty() || specifier == "c") {
        std::string text = milliseconds < 0 ? "-" : "";
        if (days > 0) text += engine::Format("{}.", days);
        text += engine::Format("{:02}:{:02}:{:02}", hours, minutes, whole);
        return parts > 0 ? text + engine::Format(".{:03}0000", parts) : text;
    }
    std::string text;
    for (size_t i = 0; i < specifier.size();) {
        const char c = specifier[i];
        // A run of one letter is a single field, and its length is the least number of digits:
        // "mm" writes 5 as 05.
        const size_t length = std::min(specifier.find_first_not_of(c, i), specifier.size()) - i;
        const auto number = [&](int64_t value) { text += engine::Format("{:0{}}", value, length); };
        i += length;
        switch (c) {
            case 'd':
                number(days);
                break;
            case 'h':
                number(hours);
                break;
            case 'm':
                number(minutes);
                break;
            case 's':
                number(whole);
                break;
            case 'f':
                // Cuts and doesn't round: 678 milliseconds are "67" with "ff".
                text += engine::Format("{:03}0000", parts).substr(0, length);
                break;
            case '%':
                // Only says that the letter behind it is a specifier.
                break;
            case '\\':
                // Goes back to just behind the first backslash, because a second one is the
                // character it escapes.
                i -= length - 1;
                if (i < specifier.size()) text += specifier[i++];
                break;
            case '\'': {
                // Only the first apostrophe opens the text; the next may already close it. Without
                // a closing one the rest is text.
                i -= length - 1;
                const size_t end = std::min(specifier.find('\'', i), specifier.size());
                text += specifier.substr(i, end - i);
                i = end + 1;
                break;
            }
            default:
                text.append(length, c);
        }
    }
    return text;
}

}  // namespace

std::string FormatNumber(std::string_view format, double number) {
    return Filled(format, [&](std::string_view specifier) { return Written(specifier, number); });
}

std::string FormatInterval(std::string_view format, double seconds) {
    return Filled(format, [&](std::string_view specifier) { return WrittenInterval(specifier, seconds); });
}

}  // namespace game
