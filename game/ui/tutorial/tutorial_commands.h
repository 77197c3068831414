#pragma once

#include "game/core/console/command_table.h"

namespace game {

/// What content, buttons and the console can ask of the tutorial:
///
///     tut_arrow play 90 1.2
///     tut_text play 90 0.4 Tap here
///     tut_clear_on_press play
CommandTable TutorialCommands();

/// Removes all highlights of a widget.
class ButtonPressCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};

/// Ends the module "Tutorial".
class TutorialQuitCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};

}  // namespace game
