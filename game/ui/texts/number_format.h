#pragma once

#include <string>
#include <string_view>

namespace game {

// Format strings are text with the placeholder {0}, or {0:SPECIFIER}; braces that are meant as such are doubled. What is
// no placeholder stays as it is written. Numbers come in the invariant form.

/// Without a specifier a number has up to 15 significant digits. With one, each letter may be followed by the number of
/// digits:
///
///     F  12.35      N  1,234.50     P  12.35 %     G  12.345     D  00012
///
/// Any other specifier is a pattern of digits: "0" for one that is always there, "#" for one that may be left out, ".",
/// "," for groups, "%", and text: "#,##0.0".
std::string FormatNumber(std::string_view format, double number);

/// Seconds as a time, to the millisecond. Without a specifier it is [-][d.]hh:mm:ss[.fffffff]. In one, d, h, m, s and f
/// stand for days, hours, minutes, seconds and parts of a second, doubled for two digits; all other characters are
/// escaped with a backslash or stand in apostrophes: "{0:mm\:ss}".
std::string FormatInterval(std::string_view format, double seconds);

}  // namespace game
