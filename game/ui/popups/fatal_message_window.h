#pragma once

#include "game/core/i_fatal_message_window.h"

namespace game {

/// A popup over everything that is shown, without a button.
class FatalMessageWindow : public IFatalMessageWindow {
public:
    static FatalMessageWindow& Instance();

    void Show(const std::string& message, const std::string& buttonLabel) override;
};

}  // namespace game
