/*
 * Reads and writes colours as hexadecimal texts.
 */
#include "game/characters/avatar/looks/color_x.h"

#include <charconv>
#include <cmath>

#include "engine/core/format.h"
#include "game/characters/avatar/looks/appearance_error.h"

namespace game {

engine::Color ColorX::FromHex(std::string_view text) {
    uint32_t number = 0;
    const char* const end = text.data() + text.size();
    const auto [rest, error] = std::from_chars(text.data(), end, number, 16);
    // from_chars stops at the first character that is no digit, so the end must be checked too:
    // "C98G66" would otherwise pass as C98. A leading "#" or "0x" is refused in the same way, and
    // so is an empty text.
    if (error != std::errc() || rest != end) throw AppearanceError(engine::Format("\"{}\" is no colour", text));
    return engine::Color::Hex(number);
}

std::string ColorX::ToHex(const engine::Color& color) {
    // Halves go to the even neighbour.
    const auto byte = [](float channel) { return int(std::nearbyint(engine::Clamp01(channel) * 255)); };
    // Clamping keeps each channel at two digits: 1.2 gives FF. A channel of 0.5 makes 127.5,
    // rounded to 128 and written as 80.
    return engine::Format("{:02X}{:02X}{:02X}", byte(color.r), byte(color.g), byte(color.b));
}

}  // namespace game
