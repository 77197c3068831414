#pragma once

#include "game/core/console/command_library.h"

namespace game {

/// Only shows that the library's commands run.
class ToggleTerminal : public ConsoleCommands::CommandInterface {
public:
    void Execute(const List<std::string>& words) override;
};

/// For `ConsoleCommands::CommandLibrary::Register<CommandSet>()`.
struct CommandSet {
    ToggleTerminal c;
    static constexpr auto Fields() { return ListFields(engine::Field("c", &CommandSet::c)); }
};

}  // namespace game
