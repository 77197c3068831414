#pragma once

#include "game/core/console/command_table.h"

namespace game {

/// The map's commands, which are there while it is loaded:
///
///     load_adventure_spreadsheet SHEET [IS_MALE]
///     map_advance AFTER_LESSON ACTIVITY      goes on to the place behind an activity
///     map_focus ACTIVITY TWEEN
///     map_transition FROM TO
///     map_select ACTIVITY                    opens the page before it, or says that it is still to come
///     map_select_pronun ACTIVITY
///     map_confirm ACTIVITY                   these three end when the page has gone
///     map_pronun ACTIVITY
///     map_coming_soon ACTIVITY
///     map_start_adv ACTIVITY
///     start_pronun ACTIVITY
///     map_highlight, map_skill_up, map_skill_down, stop_music
CommandTable MapCommands();

// No table lists these; content may be given them by name.
struct MapNextCommand : ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
struct MapPrevCommand : ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
struct MapQuitCommand : ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
struct MapExitCommand : MapQuitCommand {};
struct ChangeDifficultyCommand : ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};

}  // namespace game
