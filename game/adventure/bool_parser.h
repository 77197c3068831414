#pragma once

#include <string_view>

namespace game {

/// Yes and no as people write them in scripts: "true", "t", "1", "yes" and "y" are yes, in any case and with white
/// space around them. All else is no.
struct BoolParser {
    static bool IsTrue(std::string_view text);
    static bool IsFalse(std::string_view text) { return !IsTrue(text); }
    static bool GetValue(std::string_view text) { return IsTrue(text); }
};

}  // namespace game
