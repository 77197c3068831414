/*
 * Runs a command's Exec as a foreground job of its shell and reports the job's end with
 * ReturnValue and an error flag. The end comes right after Exec, or with a later Release if the
 * command retained itself.
 */
#include "game/core/console/shell_command.h"

#include "engine/core/demangle.h"
#include "engine/core/log.h"
#include "game/core/console/shell.h"
#include "game/core/console/shell_exception_forwarder.h"

namespace game {

void ShellCommand::Exec(const std::shared_ptr<Shell>& runner, std::vector<std::string> args) {
    const std::string className = engine::Demangle(typeid(*this).name());
    // Argument positions count from 1 behind the name, so index 0 must be filled even without
    // words.
    if (args.empty()) args.push_back(className);
    // While this is set, Release just clears retain_, and the job is finished once, below.
    running_ = true;
    if (runner) {
        shell = runner;
        runner->jobs->StartJob(shared_from_this(), true);
    }
    bool failed = true;
    try {
        Exec(args);
        failed = false;
    } catch (const ShellArgException& error) {
        engine::Log::Error("{}", error.what());
    } catch (...) {
        ShellExceptionForwarder::Enqueue(std::current_exception());
        engine::Log::Error("SHELL: Command threw exception. Command: {}", className);
    }
    // What it waits for may never come after a failure.
    if (failed) retain_ = false;
    if (!retain_) FinishAndSignalShell(failed);
    running_ = false;
}

std::string ShellCommand::ArgParseWord(const std::vector<std::string>& args) {
    std::string word;
    detail::FillArguments({{1, "word", &typeid(word), &word, &detail::ReadArgumentAs<std::string>}}, args);
    return word;
}

void ShellCommand::Release(bool error) {
    retain_ = false;
    if (!running_) FinishAndSignalShell(error);
}

engine::Callback<void()> ShellCommand::BindRelease() {
    return engine::Bind<static_cast<void (ShellCommand::*)()>(&ShellCommand::Release)>(shared_from_this());
}

void ShellCommand::FinishAndSignalShell(bool error) {
    // Without a shell, or when it is gone, there is no job to finish.
    if (const auto runner = shell.lock()) runner->jobs->Finish(shared_from_this(), ReturnValue, error);
}

}  // namespace game
