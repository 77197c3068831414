/*
 * Escapes text for JSON strings, and logs lines while holding back immediate repeats.
 */
#include "game/core/console/log_utils.h"

#include "engine/core/instances.h"
#include "engine/core/log.h"

namespace game {

namespace {
struct LatestText {
    std::string text;
};
}  // namespace

std::string LogUtils::cleanForJSON(std::string_view text) {
    // The two strings go in pairs by index: a newline is at 2 in the first, and the letter at 2 in
    // the second is "n".
    static constexpr std::string_view kEscaped = "\b\t\n\f\r\"\\/";
    static constexpr std::string_view kLetters = "btnfr\"\\/";
    std::string clean;
    for (const char c : text) {
        if (const size_t at = kEscaped.find(c); at != std::string_view::npos)
            clean += {'\\', kLetters[at]};
        else if (uint8_t(c) < 32)
            clean += engine::Format("\\u{:04X}", int(c));
        else
            clean += c;
    }
    return clean;
}

void LogExtensions::Log(std::string_view text) { engine::Log::Info("{}", text); }

void LogExtensions::LogOnce(const std::string& text) {
    // One text is shared by all callers and only the latest is kept, so A, B, A logs three lines.
    std::string& latest = engine::Single<LatestText>().text;
    if (latest == text) return;
    latest = text;
    Log(text);
}

}  // namespace game
