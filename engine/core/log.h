#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "engine/core/callback.h"
#include "engine/core/format.h"

namespace engine {

enum class LogLevel { Info, Warning, Error, Assert, Exception };

struct LogLine {
    LogLevel level = LogLevel::Info;
    std::string text;
    /// Where an exception was thrown, or where an error was logged, a function a line; may be empty.
    std::string trace;
};

/// The engine's log, usable from any thread. Lines go to the error output and to the hooks.
class Log {
public:
    using Hook = Callback<void(const LogLine&)>;

    static void Write(LogLevel level, std::string text, std::string trace = {});
    template <class... Args>
    static void Info(fmt::format_string<Args...> pattern, Args&&... args) {
        Write(LogLevel::Info, fmt::format(pattern, std::forward<Args>(args)...));
    }
    template <class... Args>
    static void Warning(fmt::format_string<Args...> pattern, Args&&... args) {
        Write(LogLevel::Warning, fmt::format(pattern, std::forward<Args>(args)...));
    }
    template <class... Args>
    static void Error(fmt::format_string<Args...> pattern, Args&&... args) {
        Write(LogLevel::Error, fmt::format(pattern, std::forward<Args>(args)...));
    }
    /// Logs what was thrown, with the trace of its throw. `where` names the call that it left; it may be empty.
    static void Exception(std::exception_ptr error, std::string_view where = {});

    /// Hooks run on the thread that logs, never for what they log themselves.
    static void AddHook(Hook hook);
    static void RemoveHook(const Hook& hook);
    static void ClearHooks();
    /// What is below this level is not written to the error output; the hooks get everything.
    static void SetOutputLevel(LogLevel level);
};

/// Runs a call that must not harm what comes after it: an exception is logged, and the caller goes on. Gives false
/// then.
template <class Function>
bool Guarded(std::string_view where, Function&& function) {
    try {
        function();
        return true;
    } catch (...) {
        Log::Exception(std::current_exception(), where);
        return false;
    }
}

}  // namespace engine
