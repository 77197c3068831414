#pragma once

#include <array>
#include <string>
#include <variant>

#include "engine/core/enums.h"

namespace game {

/// How a widget is highlighted.
enum class HighlightStyle { ARROW, PARTICLES, MODAL, LABEL, PRESS };

enum class ParticleFill { FILL, EDGE };
constexpr auto EnumMembers(ParticleFill) {
    return std::array{engine::EnumMember{"FILL", 0}, engine::EnumMember{"EDGE", 1}};
}
enum class ParticleShape { RECT, CIRCLE };
constexpr auto EnumMembers(ParticleShape) {
    return std::array{engine::EnumMember{"RECT", 0}, engine::EnumMember{"CIRCLE", 1}};
}

struct ArrowVO {
    /// Radians, from the widget's middle, counter-clockwise from the right.
    float angle = 0;
    /// 0 is the widget's middle, 1 its edge.
    float offset = 0;
};

struct ParticlesVO {
    ParticleFill fill = ParticleFill::FILL;
    ParticleShape shape = ParticleShape::RECT;
};

struct TextBoxVO {
    std::string text;
    /// Radians, from the widget's place.
    float angle = 0;
    /// In the world; a screen is 2 high.
    float offset = 0;
};

/// Without any, each view takes its own default, which isn't that of the records.
using HighlightSettings = std::variant<std::monostate, ArrowVO, ParticlesVO, TextBoxVO>;

}  // namespace game
