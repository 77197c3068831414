#pragma once

#include "game/core/console/shell_command.h"

namespace game {

/// Opens or closes the developer's console.
class ConsoleToggleCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};

}  // namespace game
