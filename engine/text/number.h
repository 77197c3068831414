#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// Numbers as text in the invariant form: a full stop as decimal point, whatever the device's language.
namespace engine::text {

template <std::integral T>
std::string FromNumber(T value) {
    return std::to_string(value);
}
/// The general form: "0.5", "1E+20". With 0 digits the shortest text that reads back as the same number, else at most
/// so many significant digits.
std::string FromNumber(double value, int digits = 0);
std::string FromNumber(float value, int digits = 0);

/// An optional sign and decimal digits, white space around them allowed. None for anything else, and when out of range.
std::optional<int32_t> ParseInt(std::string_view text);
std::optional<int64_t> ParseLong(std::string_view text);
/// Also with a decimal point, an exponent, and "," between groups of digits.
std::optional<float> ParseFloat(std::string_view text);
std::optional<double> ParseDouble(std::string_view text);

}  // namespace engine::text
