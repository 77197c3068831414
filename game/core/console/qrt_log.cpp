/*
 * Collects log records from two sides: the engine's lines arrive through the hook that `Begin`
 * adds, and direct calls through `Info`, `Warning` and `Error`. Both meet in `DispatchLog`, which
 * stamps the record, stores it under the mutex and has the listeners told on the main thread.
 * Readers get copies of the list. A fatal message takes the engine's log first, then the popup,
 * then the analytics report.
 */
#include "game/core/console/qrt_log.h"

#include <algorithm>
#include <cstdio>
#include <utility>

#include "engine/core/clock.h"
#include "engine/core/instances.h"
#include "engine/core/main_queue.h"
#include "engine/text/text.h"
#include "game/core/env_model.h"
#include "game/core/events/dispatcher.h"
#include "game/core/i_fatal_message_window.h"
#include "game/core/store/provided.h"
#include "game/core/store/string_table.h"
#include "game/core/store/text_ids.h"

namespace game {

using engine::Bind;
using engine::Log;
using engine::LogLevel;

namespace {

// Counts UTF-16 units of the message alone; the trace and the other data don't count towards the
// limit.
size_t LengthOf(const LogVO& record) { return engine::text::Utf16Length(record.message); }

void Tell() {
    // A listener may log itself: it has read the lines before its own, and isn't called for that one.
    static bool isTelling = false;
    // The exchange returns the old value: true means that a call further up the stack is still
    // telling. This return comes before `Leave` exists, so the flag stays set for that outer call.
    if (std::exchange(isTelling, true)) return;
    const struct Leave {
        ~Leave() { isTelling = false; }
    } leave;
    // One that fails doesn't harm who logs.
    try {
        Dispatcher::Instance().Dispatch(QRTLogEvents::MODEL_LOG_CHANGED);
    } catch (...) {
    }
}

// What goes to the engine comes back through the hook, once that is added, and is stored from
// there too. What goes to the standard output doesn't.
void WriteOut(bool toEngine, LogLevel level, const std::string& message) {
    if (toEngine)
        Log::Write(level, message);
    else
        std::puts(message.c_str());
}

/// "void game::AdvModel::Fail(int) const" → "game::AdvModel" and "Fail".
std::pair<std::string, std::string> ClassAndMethod(std::string function) {
    constexpr std::string_view kUnnamed = "(anonymous namespace)::";
    // This has to go first, because its parenthesis would be taken for the start of the argument
    // list in the next step.
    for (size_t at; (at = function.find(kUnnamed)) != std::string::npos;) function.erase(at, kUnnamed.size());
    // Without a parenthesis, find gives npos and the minimum keeps the whole text.
    function.resize(std::min(function.find('('), function.size()));
    // Cuts the return type. Without a space, rfind gives npos, and adding 1 wraps to 0, so nothing
    // is erased.
    function.erase(0, function.rfind(' ') + 1);
    const size_t colons = function.rfind("::");
    if (colons == std::string::npos) return {"", function};
    return {function.substr(0, colons), function.substr(colons + 2)};
}

}  // namespace

QRTLog& QRTLog::Instance() { return engine::Single<QRTLog>(); }
void QRTLog::Begin() { Log::AddHook(Bind<&QRTLog::CatchLogs>(this)); }
// The hook holds this object's address, so it has to go before the object does.
QRTLog::~QRTLog() { Log::RemoveHook(Bind<&QRTLog::CatchLogs>(this)); }

void QRTLog::CatchLogs(const engine::LogLine& line) {
    // The engine has written the line out already.
    switch (line.level) {
        case LogLevel::Info:
            return DispatchLog(line.text, line.trace, LogVO::ErrorLevel::INFO);
        case LogLevel::Warning:
            return DispatchLog(line.text, line.trace, LogVO::ErrorLevel::WARNING);
        // Any level other than Info and Warning is kept as an error.
        default:
            return DispatchLog(line.text, line.trace, LogVO::ErrorLevel::ERROR);
    }
}

void QRTLog::Info(const std::string& message) {
    // The setting only chooses where the line is written; the record is stored either way.
    WriteOut(EnvModel::Instance().useEngineDebugLog, LogLevel::Info, message);
    DispatchLog(message, "", LogVO::ErrorLevel::INFO);
}

void QRTLog::Warning(const std::string& message) {
    WriteOut(EnvModel::Instance().useEngineDebugWarn, LogLevel::Warning, message);
    DispatchLog(message, "", LogVO::ErrorLevel::WARNING);
}

void QRTLog::Error(const std::string& message) {
    WriteOut(true, LogLevel::Error, message);
    DispatchLog(message, "", LogVO::ErrorLevel::ERROR);
}

void QRTLog::DispatchLog(const std::string& message, const std::string& trace, LogVO::ErrorLevel level) {
    LogVO record{.errorLevel = level, .genericMessage = {}, .message = message, .data = {}};
    record.Add("timestamp", TimeStamp());
    if (!trace.empty()) record.Add("stacktrace", trace);
    // The record is stored before anyone is told, so listeners find it. The lock is released by
    // then, which lets them call `getLogs`: the mutex isn't recursive.
    AddToLogs(std::move(record));
    // The flag in `Tell` has no lock and relies on a single thread. A line from another thread is
    // stored at once and announced later.
    if (engine::MainQueue::IsMainThread())
        Tell();
    else
        engine::MainQueue::Post(Tell);
}

void QRTLog::AddToLogs(LogVO record) {
    const std::lock_guard lock(mutex_);
    // Measured before the move, which may leave the message empty.
    size_ += LengthOf(record);
    log_.push_back(std::move(record));
    // The oldest go until both limits hold: the 501st record pushes out the first. A single
    // message above MAX_SIZE removes everything, itself included, hence the check for empty.
    while (!log_.empty() && (log_.size() > MAX_ENTRIES || size_ > MAX_SIZE)) {
        size_ -= LengthOf(log_.front());
        log_.pop_front();
    }
}

std::string QRTLog::TimeStamp() const {
    const engine::DateTime::Parts now = engine::Clock::Instance().Now().ToParts();
    std::string text = logTimeFormat;
    // Replaces the first occurrence only and pads with zeros to the length of the pattern, so
    // month 7 becomes "07" for "MM". A part that the format lacks is skipped.
    const auto put = [&](std::string_view what, int value) {
        const size_t at = text.find(what);
        if (at != std::string::npos) text.replace(at, what.size(), engine::Format("{:0{}}", value, what.size()));
    };
    // Case tells months from minutes. The digits put in contain no letters, so a later step can't
    // match them.
    put("yyyy", now.year);
    put("MM", now.month);
    put("dd", now.day);
    put("HH", now.hour);
    put("mm", now.minute);
    put("ss", now.second);
    return text;
}

List<LogVO> QRTLog::getLogs() const {
    const std::lock_guard lock(mutex_);
    // Copied under the lock, so the caller can go through the list while other threads log.
    return {log_.begin(), log_.end()};
}

int64_t QRTLog::SizeIn(engine::HeldSize& held) const {
    const std::lock_guard lock(mutex_);
    return held.Of(log_);
}

void QRTLog::ShowFatalMessageToUser(const std::string& message, const std::string& trace,
                                    const IAnalyticsService::Parameters& data, const std::source_location& caller) {
    Log::Error("Fatal message! - {}", message);
    // A popup that fails is caught here, so the report below is still sent.
    engine::Guarded("showing a fatal message", [] {
        Provided<IFatalMessageWindow>::Instance().Show(StringTable::TextOf(TextIds::fatalErrorDefaultMsg),
                                                       StringTable::TextOf(TextIds::okButton));
    });
    // The default argument is evaluated where this function is called, so it names the caller and
    // not this function.
    const auto [type, method] = ClassAndMethod(caller.function_name());
    IAnalyticsService::Parameters parameters{{"caller_class", type},
                                             {"caller_method", method},
                                             {"caller_filename", caller.file_name()},
                                             {"caller_line_number", engine::Format("{}", caller.line())},
                                             {"stack_trace", trace}};
    for (const auto& [name, value] : data)
        if (!parameters.Has(name)) parameters[name] = value;
    Provided<IAnalyticsService>::Instance().LogException(message, true, parameters);
}

}  // namespace game
