#include "engine/core/log.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <cstdio>
#include <mutex>
#include <typeinfo>

#include "engine/core/demangle.h"

namespace engine {

namespace {

constexpr int kMaxDepth = 24;

struct Throw {
    void* exception = nullptr;
    void* frames[kMaxDepth];
    int depth = 0;
};
// A few per thread: an error may be handled while another waits to be logged.
thread_local Throw lastThrows[4];
thread_local unsigned throwCount = 0;
thread_local bool inHook = false;

CallbackList<void(const LogLine&)> hooks;
std::atomic<LogLevel> outputLevel{LogLevel::Info};

std::string TraceText(void* const* frames, int depth) {
    std::string text;
    for (int i = 0; i < depth; ++i) {
        Dl_info info{};
        if (!dladdr(frames[i], &info) || !info.dli_sname) continue;
        text += Demangle(info.dli_sname);
        text += '\n';
    }
    return text;
}

std::string TraceOf(const void* exception) {
    for (const Throw& thrown : lastThrows)
        if (thrown.exception == exception && exception) return TraceText(thrown.frames, thrown.depth);
    return {};
}

}  // namespace

void Log::Write(LogLevel level, std::string text, std::string trace) {
    LogLine line{level, std::move(text), std::move(trace)};
    if (level >= outputLevel.load(std::memory_order_relaxed)) {
        static constexpr const char* kNames[] = {"info", "warning", "error", "assert", "exception"};
        std::string output = Format("[{}] {}\n", kNames[size_t(level)], line.text);
        if (level == LogLevel::Exception && !line.trace.empty()) output += line.trace;
        std::fwrite(output.data(), 1, output.size(), stderr);
    }
    if (inHook) return;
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
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& e) {
        thrown = dynamic_cast<const void*>(&e);
        text = Demangle(typeid(e).name()) + ": " + e.what();
    } catch (...) {
        const std::type_info* type = abi::__cxa_current_exception_type();
        text = type ? Demangle(type->name()) : "unknown exception";
    }
    if (!where.empty()) text += Format(" (in {})", where);
    Write(LogLevel::Exception, std::move(text), TraceOf(thrown));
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
    auto& note = engine::lastThrows[engine::throwCount++ % 4];
    note.exception = exception;
    note.depth = backtrace(note.frames, engine::kMaxDepth);
    __real___cxa_throw(exception, type, destroy);
}
}
