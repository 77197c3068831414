#pragma once

#include <optional>
#include <string_view>

namespace game {

/// Marks a field that a sheet sets: with a default as text, or required.
struct SpreadsheetConfigAttribute {
    constexpr SpreadsheetConfigAttribute() = default;
    constexpr explicit SpreadsheetConfigAttribute(std::string_view defaultValue)
        : Required(false), DefaultValue(defaultValue) {}

    bool Required = true;
    std::optional<std::string_view> DefaultValue;
};

}  // namespace game
