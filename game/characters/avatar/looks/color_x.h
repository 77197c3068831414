#pragma once

#include <string>
#include <string_view>

#include "engine/core/math.h"

namespace game {

/// The colours of looks as texts: "C98F66" is red, green and blue. Two digits more in front change nothing.
struct ColorX {
    /// Always opaque. Throws `AppearanceError` for what is no hexadecimal number of 32 bits.
    static engine::Color FromHex(std::string_view text);
    /// Six digits; alpha is left out.
    static std::string ToHex(const engine::Color& color);
};

}  // namespace game
