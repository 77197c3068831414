#include "engine/core/log.h"

#include <cxxabi.h>
#include <execinfo.h>

#include <algorithm>
#include <cstdio>
#include <mutex>
#include <typeinfo>

#include "engine/core/demangle.h"
#include "engine/core/log_place.h"
#include "engine/core/trace.h"

namespace engine {

namespace {

constexpr int kMaxDepth = 24;

struct Throw {
    const void* exception = nullptr;
    const std::type_info* type = nullptr;
    void* frames[kMaxDepth] = {};
    int depth = 0;
};

/// Where the latest exceptions were thrown. An error may be logged long after its throw and on another thread, as that
/// of a task is.
class Throws {
public:
    void Note(const Throw& thrown) {
        const std::lock_guard lock(mutex_);
        // An exception that has gone may have left its address to this one.
        Throw* place = Find(thrown.exception);
        *(place ? place : &latest_[count_++ % std::size(latest_)]) = thrown;
    }
    /// None for one that a library threw, whose address may have been another's.
    Throw Of(const void* exception, const std::type_info* type) {
        const std::lock_guard lock(mutex_);
        const Throw* found = exception ? Find(exception) : nullptr;
        return found && type && *found->type == *type ? *found : Throw();
    }

private:
    Throw* Find(const void* exception) {
        const auto found = std::ranges::find(latest_, exception, &Throw::exception);
        return found == std::end(latest_) ? nullptr : found;
    }

    std::mutex mutex_;
    Throw latest_[64];
    unsigned count_ = 0;
};
constinit Throws throws;

thread_local bool inHook = false;

CallbackList<void(const LogLine&)> hooks;
std::atomic<LogLevel> outputLevel{LogLevel::Info};

std::string TraceOfThrow(const void* exception, const std::type_info* type) {
    const Throw thrown = throws.Of(exception, type);
    return TraceOf(thrown.frames, thrown.depth);
}

/// Without the log's own functions, which may have been inlined or not.
std::string TraceOfCaller() {
    const std::string trace = CurrentTrace();
    size_t begin = 0;
    while (trace.find("engine::Log::", begin) < trace.find('\n', begin)) begin = trace.find('\n', begin) + 1;
    return trace.substr(begin);
}

}  // namespace

void Log::Write(LogLevel level, std::string text, std::string trace) {
    LogLine line{level, std::move(text), std::move(trace)};
    if (level >= outputLevel.load(std::memory_order_relaxed)) {
        static constexpr const char* kNames[] = {"info", "warning", "error", "assert", "exception"};
        const std::string said = level == LogLevel::Info ? line.text : LogPlace::AddTo(line.text);
        std::string output = Format("[{}] {}\n", kNames[size_t(level)], said);
        if (level == LogLevel::Exception && !line.trace.empty()) output += line.trace;
        std::fwrite(output.data(), 1, output.size(), stderr);
    }
    if (inHook) return;
    // Only the hooks want it.
    if (level >= LogLevel::Error && line.trace.empty() && !hooks.IsEmpty()) line.trace = TraceOfCaller();
    inHook = true;
    struct Leave {
        ~Leave() { inHook = false; }
    } leave;
    try {
        hooks(line);
    } catch (...) {
        // A hook that fails must not take the logging code with it, nor call the hooks again.
        std::fputs("[error] a log hook failed\n", stderr);
    }
}

void Log::Exception(std::exception_ptr error, std::string_view where) {
    if (!error) return;
    std::string text;
    const void* thrown = nullptr;
    const std::type_info* type = nullptr;
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& e) {
        thrown = dynamic_cast<const void*>(&e);
        type = &typeid(e);
        text = Demangle(type->name()) + ": " + e.what();
    } catch (...) {
        type = abi::__cxa_current_exception_type();
        text = type ? Demangle(type->name()) : "unknown exception";
    }
    if (!where.empty()) text += Format(" (in {})", where);
    Write(LogLevel::Exception, std::move(text), TraceOfThrow(thrown, type));
}

void Log::AddHook(Hook hook) { hooks.Add(std::move(hook)); }
void Log::RemoveHook(const Hook& hook) { hooks.Remove(hook); }
void Log::ClearHooks() { hooks.Clear(); }
void Log::SetOutputLevel(LogLevel level) { outputLevel = level; }

}  // namespace engine

// Linked with --wrap=__cxa_throw: notes where each exception is thrown, since nothing in the language keeps it.
extern "C" {
[[noreturn]] void __real___cxa_throw(void* exception, std::type_info* type, void (*destroy)(void*));
[[noreturn]] void __wrap___cxa_throw(void* exception, std::type_info* type, void (*destroy)(void*));

void __wrap___cxa_throw(void* exception, std::type_info* type, void (*destroy)(void*)) {
    engine::Throw thrown;
    thrown.exception = exception;
    thrown.type = type;
    thrown.depth = backtrace(thrown.frames, engine::kMaxDepth);
    engine::throws.Note(thrown);
    __real___cxa_throw(exception, type, destroy);
}
}
