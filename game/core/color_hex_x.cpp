/*
 * Turns a colour into a bracketed tag of six hex digits.
 */
#include "game/core/color_hex_x.h"

#include "engine/core/format.h"

namespace game {

std::string ColorHexX::ToHexString(const engine::Color& color) {
    // The cast drops the fraction: 0.5 gives 127.5, then 127, written 7F. Clamping first keeps
    // each channel at two digits.
    const auto byte = [](float channel) { return int(engine::Clamp01(channel) * 255); };
    return engine::Format("[{:02X}{:02X}{:02X}]", byte(color.r), byte(color.g), byte(color.b));
}

}  // namespace game
