#pragma once

#include <deque>

#include "engine/core/callback.h"

namespace game {

class ConsoleService;
class Shell;

/// Turns a command line into words and has them run. Lines that come before the console exists wait for it.
class ShellExecuter {
public:
    static ShellExecuter& Instance();

    /// Words are parted by spaces. Without a shell, nothing waits for the command.
    void Execute(std::string_view line, const std::shared_ptr<Shell>& shell = nullptr);
    void ExecuteInNewShell(std::string_view line, engine::Callback<void()> onComplete = {});

    /// None at first.
    ConsoleService* console() const { return console_; }
    void SetConsole(ConsoleService& console);

private:
    void ExecuteInternal(std::string_view line, const std::shared_ptr<Shell>& shell);

    std::deque<std::pair<std::string, std::shared_ptr<Shell>>> earlyCommands_;
    ConsoleService* console_ = nullptr;
};

}  // namespace game
