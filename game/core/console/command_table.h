#pragma once

#include <variant>

#include "game/core/console/shell_command.h"

/// The commands of one part of the game. Each part writes its own table, in the order in which they are registered:
///
///     CommandTable MapCommands() {
///         return {{"map_focus", MakeCommand<FocusCommand>}, {"map_advance", MakeCommand<AdvanceCommand>}};
///     }
///
/// It calls `ConsoleRegisterService::Instance().RegisterAll(MapCommands())` when it starts, and `UnRegisterAll` when it
/// quits. How to write a command class is in `shell_command.h`.
namespace game {

/// Makes a command of one class.
using CommandClass = std::shared_ptr<ShellCommand> (*)();
template <std::derived_from<ShellCommand> T>
std::shared_ptr<ShellCommand> MakeCommand() {
    return std::make_shared<T>();
}

struct CommandFunctions {
    /// Takes the words of the line, the name first.
    using WithArgs = engine::Callback<void(const std::vector<std::string>&)>;
    using NoArgs = engine::Callback<void()>;
};

/// What a name on a command line stands for: an event of the shared dispatcher, a command class or a function.
using Command = std::variant<std::string, CommandClass, CommandFunctions::WithArgs, CommandFunctions::NoArgs>;

struct CommandEntry {
    std::string_view name;
    Command command;
};
using CommandTable = std::vector<CommandEntry>;

}  // namespace game
