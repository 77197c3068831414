#pragma once

#include <map>

#include "game/core/console/command_table.h"

namespace game {

/// The data of an event command that a shell ran; without a shell, it is the words alone.
struct ShellCommandArgs {
    std::shared_ptr<Shell> shell;
    std::vector<std::string> args;
};

/// All commands by name. Whole tables come in through `ConsoleRegisterService`, single functions here:
///
///     ConsoleService::Instance().Register("close_menu", engine::Bind<&Account::CloseMenu>(this));
///
/// Errors are logged and never thrown.
class ConsoleService {
public:
    static ConsoleService& Instance();
    void Begin();

    /// A name that is taken stays with its first command.
    void Register(std::string_view name, Command command);
    void UnRegister(std::string_view name);
    /// Runs a command. `words` begin with its name; there may be no shell.
    void Execute(std::string_view name, const std::vector<std::string>& words, const std::shared_ptr<Shell>& shell);

    /// The names in the order of the alphabet.
    std::vector<std::string> AvailableCommands() const;
    /// The same, one a line.
    std::string List() const;

private:
    std::map<std::string, Command, std::less<>> commands_;
};

}  // namespace game
