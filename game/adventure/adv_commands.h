#pragma once

#include "game/core/console/command_table.h"

namespace game {

/// What content, testers and the console can ask of a running adventure:
///
///     goal meet_max
///     skip_current_script_element
///     quit_adventure false
CommandTable AdvCommands();

// Further commands, for tables of other parts.

/// Quits, and starts again with "true".
class QuitCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
/// Takes the loading screen away.
class UnlockPlayerCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
/// Reads a sheet again: the one that is named, else the adventure's.
class SpreadsheetCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
/// Puts up the adventure's sky.
class SkyboxChangeCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
/// Plays the goal of a quest's step.
class GoToActivityFromQuestCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
class ClosePopupCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};

}  // namespace game
