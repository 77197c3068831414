/*
 * Splits command lines into words and passes them to the console, or stores them with their shells
 * until SetConsole supplies one and runs them in order of arrival.
 */
#include "game/core/console/shell_executer.h"

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/text/text.h"
#include "game/core/console/console_service.h"
#include "game/core/console/shell.h"

namespace game {

ShellExecuter& ShellExecuter::Instance() { return engine::Single<ShellExecuter>(); }

void ShellExecuter::Execute(std::string_view line, const std::shared_ptr<Shell>& shell) {
    if (console_)
        ExecuteInternal(line, shell);
    else
        earlyCommands_.emplace_back(line, shell);
}

void ShellExecuter::ExecuteInNewShell(std::string_view line, engine::Callback<void()> onComplete) {
    const auto shell = Shell::New();
    if (onComplete) shell->onShellComplete.Add(std::move(onComplete));
    shell->Queue(line);
}

void ShellExecuter::SetConsole(ConsoleService& console) {
    console_ = &console;
    while (!earlyCommands_.empty()) {
        // Moved into a pair of its own, since the next line destroys the queue's element. A line
        // executed by one of these commands runs at once, ahead of the early ones left.
        const auto [line, shell] = std::move(earlyCommands_.front());
        earlyCommands_.pop_front();
        ExecuteInternal(line, shell);
    }
}

void ShellExecuter::ExecuteInternal(std::string_view line, const std::shared_ptr<Shell>& shell) {
    const std::vector<std::string> words = engine::text::Split(line, " ", engine::text::Empty::Drop);
    // Dropping empty pieces makes "sleep  1" two words, and a line of spaces none.
    if (words.empty())
        engine::Log::Warning("Blank Command Line.");
    else
        console_->Execute(words[0], words, shell);
}

}  // namespace game
