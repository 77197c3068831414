#pragma once

#include "game/core/i_analytics_service.h"

namespace game {

/// The one entry point for analytics: hands each report to every back end, as long as the setting "env.useAnalytics" is
/// on.
class AllAnalyticsServices : public IAnalyticsService {
public:
    static AllAnalyticsServices& Instance();

    /// Tells the back ends what version runs on what kind of device. Later calls do nothing.
    void Initialize();

    List<std::shared_ptr<IAnalyticsService>> backEnds;

    void LogScreen(const std::string& title, const Parameters& parameters = {}) override;
    void LogEvent(const std::string& category, const std::string& action, const std::string& label, int64_t value = 0,
                  const Parameters& parameters = {}) override;
    void LogException(const std::string& description, bool isFatal, const Parameters& parameters = {}) override;
    void LogTiming(const std::string& category, int64_t milliseconds, const std::string& name, const std::string& label,
                   const Parameters& parameters = {}) override;
    void UpdateUser(const std::string& attribute, const std::string& value) override;
    void UpdateABTests(const Parameters& segments) override;

private:
    template <auto Operation, class... Args>
    void Forward(const Args&... args);

    bool isInitialized_ = false;
};

}  // namespace game
