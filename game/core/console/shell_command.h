#pragma once

#include <memory>
#include <stdexcept>

#include "engine/core/callback.h"
#include "game/core/console/command_arguments.h"

namespace game {

class Shell;

/// The base of every command. `args` are the words of its line, its own name first. Each run makes a new object, and is
/// over when `Exec` returns or, where that called `Retain`, with `Release`:
///
///     class WaitTime : public ShellCommand {
///         struct MyArgs {
///             float time = 0;
///             static constexpr auto Fields() {
///                 return ListFields(engine::Field("time", &MyArgs::time, {.position = 1}));
///             }
///         };
///         void Exec(const std::vector<std::string>& args) override {
///             const auto myArgs = ArgParse<MyArgs>(args);
///             Retain();
///             EventTimerService::RunOnce(BindRelease(), myArgs.time);
///         }
///     };
///
/// What `Exec` throws is logged, and the command has failed; `Retain` has no effect then.
class ShellCommand : public std::enable_shared_from_this<ShellCommand> {
public:
    /// Wrong arguments. Only its message is logged.
    struct ShellArgException : std::runtime_error {
        using std::runtime_error::runtime_error;
    };
    struct ShellExitException : std::runtime_error {
        using std::runtime_error::runtime_error;
    };

    virtual ~ShellCommand() = default;

    /// Runs it as the foreground job of a shell, or without one.
    void Exec(const std::shared_ptr<Shell>& shell, std::vector<std::string> args);

protected:
    virtual void Exec(const std::vector<std::string>& args) = 0;

    /// A new record, its fields with a `position` filled in that order from the words behind the command's name. They
    /// are texts, `int`, `float`, `bool` ("true" or "false") or enumerations, and each takes one word. Throws
    /// `ShellArgException`, also for words left over.
    template <class T>
    static T ArgParse(const std::vector<std::string>& args) {
        T record;
        detail::FillArguments(detail::ArgumentsOf(record), args);
        return record;
    }
    /// The same for a command that takes one word.
    static std::string ArgParseWord(const std::vector<std::string>& args);

    /// The command goes on after `Exec` has returned.
    void Retain() { retain_ = true; }
    void Release() { Release(false); }
    void Release(bool error);
    [[noreturn]] static void Exit(const std::string& error = {}) { throw ShellExitException(error); }

    /// `Release`, or an operation that calls it, for whatever the command waits for. These keep the command, which
    /// nobody else does when it runs without a shell: `BindSelf<&ApplyPatchCommand::FinishApplyPatch>()`.
    engine::Callback<void()> BindRelease();
    template <auto Operation, class Self>
    auto BindSelf(this Self& self) {
        return engine::Bind<Operation>(std::static_pointer_cast<Self>(self.shared_from_this()));
    }

    /// None when the command runs without a shell.
    std::weak_ptr<Shell> shell;
    /// Reported with the finished job.
    engine::Value ReturnValue;

private:
    void FinishAndSignalShell(bool error);

    bool running_ = false;
    bool retain_ = false;
};

}  // namespace game
