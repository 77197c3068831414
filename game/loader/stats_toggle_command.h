#pragma once

#include "game/core/console/shell_command.h"

namespace game {

/// Shows or hides the frame rate and other figures.
class StatsToggleCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};

}  // namespace game
