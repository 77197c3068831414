#pragma once

#include <string>

#include "engine/core/math.h"

namespace game {

struct ColorHexX {
    /// The tag that colours the text behind it in a label: "[FF7F00]". Alpha is left out.
    static std::string ToHexString(const engine::Color& color);
};

}  // namespace game
