/*
 * Cuts a log to whole lines from its end and limits how often its text is built.
 */
#include "game/devtools/console/log_text.h"

#include "engine/core/clock.h"

namespace game {

std::string LastLines(std::string_view text, int mostCharacters) {
    // Bytes of the form 10xxxxxx continue a UTF-8 character and aren't counted.
    const auto beginsCharacter = [](char byte) { return (uint8_t(byte) & 0xC0) != 0x80; };
    size_t begin = text.size();
    for (int left = mostCharacters; begin > 0 && left > 0;)
        if (beginsCharacter(text[--begin])) --left;
    if (begin == 0) return std::string(text);
    // The line that the limit falls into is dropped: "ab\ncd\nef" with 4 characters begins at "d"
    // and gives "ef".
    const size_t feed = text.find('\n', begin);
    if (feed == text.npos || feed + 1 == text.size()) return "Last line exceeds maximum log buffer size.";
    return std::string(text.substr(feed + 1));
}

bool RebuildPace::IsDue() {
    constexpr double kSecondsBetween = 0.1;
    const double now = engine::Clock::Instance().SinceStart();
    // A wish that comes too early stays set and is met later.
    if (!isWanted_ || now < next_) return false;
    isWanted_ = false;
    next_ = now + kSecondsBetween;
    return true;
}

}  // namespace game
