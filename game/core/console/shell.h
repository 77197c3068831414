#pragma once

#include <deque>

#include "game/core/events/jobs.h"

namespace game {

/// Runs scripts: command lines, one a line, in order and one at a time.
///
///     Shell::New()->Queue("set_var runtime.door open\nsleep 1\nmap_focus adv3");
///
/// Lines run inside the call to `Queue` until a command waits for something, as `sleep` does; the lines behind it
/// follow in later frames. After the last one the shell raises `FINISHED`, never inside `Queue`, and can be used again.
/// It keeps itself until then. Commands that fail are logged, and the next line runs.
///
/// A line "address:rest" doesn't run; the rest goes to the `PostOffice`. What a line may say is registered with
/// `ConsoleService`; how to write a command is in `shell_command.h`.
class Shell : public std::enable_shared_from_this<Shell> {
public:
    /// Raised on `GoodDispatcher`, with the shell.
    static constexpr std::string_view FINISHED = "FINISHED";

    static std::shared_ptr<Shell> New() { return std::shared_ptr<Shell>(new Shell); }

    void Queue(std::string_view script);
    /// The lines of all scripts are there before the first one runs.
    void Queue(const std::vector<std::string>& scripts);
    /// Are there lines whose end `FINISHED` hasn't told yet?
    bool HasWork() const { return hasWork_; }

    const std::shared_ptr<Jobs> jobs = std::make_shared<Jobs>();
    Dispatcher GoodDispatcher;
    /// Called after `FINISHED`.
    engine::CallbackList<void()> onShellComplete;
    /// Logs each line before it runs.
    bool echo = false;

private:
    Shell() = default;

    void QueueInternal(std::string_view script, bool executeImmediately);
    void QueueLine(std::string line, bool executeImmediately);
    static bool CheckForPostOffice(std::string_view line);
    void Advance();
    void Finish();
    void OnForgroundJobComplete(const std::shared_ptr<JobResults>& results);
    void OnNoJobComplete();

    std::deque<std::string> cmds_;
    bool hasWork_ = false;
};

}  // namespace game
