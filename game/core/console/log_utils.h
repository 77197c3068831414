#pragma once

#include <string>
#include <string_view>

namespace game {

struct LogUtils {
    /// The text as it stands between the quotes of a JSON string.
    static std::string cleanForJSON(std::string_view text);
};

struct LogExtensions {
    static void Log(std::string_view text);
    /// Not again while the text stays the same, whoever logs it.
    static void LogOnce(const std::string& text);
};

}  // namespace game
