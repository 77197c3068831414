#pragma once

#include <string>

namespace game {

/// Shows the player that the game can't go on.
class IFatalMessageWindow {
public:
    virtual ~IFatalMessageWindow() = default;
    virtual void Show(const std::string& message, const std::string& buttonLabel) = 0;
};

}  // namespace game
