#pragma once

#include <string_view>

namespace game {

/// Events of the shared dispatcher, without a payload.
struct TutorialServiceEvent {
    // The widgets that are highlighted in this style, or their settings, have changed.
    static constexpr std::string_view ARROW = "ARROW";
    static constexpr std::string_view PARTICLES = "PARTICLES";
    static constexpr std::string_view MODAL = "MODAL";
    static constexpr std::string_view LABEL = "LABEL";
    static constexpr std::string_view PRESS = "PRESS";
    static constexpr std::string_view BLOCK_CLICKS_CHANGED = "BLOCK_CLICKS_CHANGED";
};

}  // namespace game
