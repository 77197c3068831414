#pragma once

#include <mutex>
#include <source_location>

#include "engine/core/log.h"
#include "engine/core/trace.h"
#include "game/core/console/log_vo.h"
#include "game/core/i_analytics_service.h"

namespace engine {
class HeldSize;
}

namespace game {

/// Events of the shared dispatcher, without payload.
struct QRTLogEvents {
    /// There is a new record.
    static constexpr std::string_view MODEL_LOG_CHANGED = "Log.MODEL_LOG_CHANGED";
};

/// For who reports into a log of the caller's choice.
class ILog {
public:
    virtual ~ILog() = default;
    virtual void Info(const std::string& message) = 0;
    virtual void Warning(const std::string& message) = 0;
    virtual void Error(const std::string& message) = 0;
};

/// The application's log: keeps the latest lines of the engine's log, from its first use on, for the developer's
/// windows.
class QRTLog : public ILog {
public:
    static constexpr size_t MAX_ENTRIES = 500;
    /// Characters of all messages together.
    static constexpr size_t MAX_SIZE = 100'000;

    static QRTLog& Instance();
    ~QRTLog() override;
    void Begin();
    /// Makes sure that there is one.
    void Init() {}

    void Info(const std::string& message) override;
    void Warning(const std::string& message) override;
    /// Goes through the engine's log, and is kept once more for itself.
    void Error(const std::string& message) override;

    /// The oldest first.
    List<LogVO> getLogs() const;
    int64_t SizeIn(engine::HeldSize& held) const;

    /// For what leaves the game unable to go on as it should: it is logged, the player is told, and it is reported as a
    /// fatal exception with the data. The report names the caller, with its place in the sources: whoever reports for
    /// others hands theirs on. The caller goes on, below a popup that stays.
    static void ShowFatalMessageToUser(const std::string& message, const std::string& trace = engine::CurrentTrace(),
                                       const IAnalyticsService::Parameters& data = {},
                                       const std::source_location& caller = std::source_location::current());

    /// Of the records' times: yyyy, MM, dd, HH, mm and ss are replaced.
    std::string logTimeFormat = "yyyy-MM-dd HH:mm:ss";

private:
    /// On whichever thread logs.
    void CatchLogs(const engine::LogLine& line);
    void DispatchLog(const std::string& message, const std::string& trace, LogVO::ErrorLevel level);
    void AddToLogs(LogVO record);
    std::string TimeStamp() const;

    mutable std::mutex mutex_;
    Queue<LogVO> log_;
    size_t size_ = 0;
};

}  // namespace game
