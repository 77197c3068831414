#pragma once

#include "engine/core/instances.h"
#include "game/core/i_analytics_service.h"

namespace game {

/// Takes every report and sends none.
class SilentBackEnd : public IAnalyticsService {
public:
    void LogScreen(const std::string&, const Parameters&) override {}
    void LogEvent(const std::string&, const std::string&, const std::string&, int64_t, const Parameters&) override {}
    void LogException(const std::string&, bool, const Parameters&) override {}
    void LogTiming(const std::string&, int64_t, const std::string&, const std::string&, const Parameters&) override {}
    void UpdateUser(const std::string&, const std::string&) override {}
};

/// The places of two receivers that this build has no account with.
class AmazonAnalyticsService : public SilentBackEnd {
public:
    static AmazonAnalyticsService& Instance() { return engine::Single<AmazonAnalyticsService>(); }
};
class EngineAnalyticsService : public SilentBackEnd {
public:
    static EngineAnalyticsService& Instance() { return engine::Single<EngineAnalyticsService>(); }
};

}  // namespace game
