#pragma once

#include "game/core/store/globals.h"

namespace game {

/// What an activity's button on the map looks like: a computed key that is "disabled", "highlighted" or "active".
class ButtonStateMachine {
public:
    /// It belongs to the store. The activity is the highlighted one when the texts of the two keys are equal.
    static void Create(const std::string& buttonKey, std::string highlightedKey, std::string idKey,
                       std::string availableKey);

    engine::Value ButtonState() const;

    std::string highlightedKey;
    std::string idKey;
    std::string availableKey;
};

}  // namespace game
