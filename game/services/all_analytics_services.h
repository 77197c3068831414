#pragma once

#include "game/core/i_analytics_service.h"

namespace game {

/// The one entry point for analytics: hands each report to every back end, as long as the setting "env.useAnalytics" is
/// on. What the player allows is the back ends' business.
class AllAnalyticsServices : public IAnalyticsService {
public:
    static AllAnalyticsServices& Instance();
    AllAnalyticsServices();

    /// Starts the back ends' sessions and tells them what version runs on what kind of device. Later calls do nothing.
    void Initialize();

    std::shared_ptr<IAnalyticsService> analyticsWeb, analyticsRemote, analyticsEngine, analyticsMobile;
    /// The same for all reports of a run.
    std::string session;

    void StartSession(const std::string& providerName, const std::string& trackingCode) override;
    void LogScreen(const std::string& title, const Parameters& parameters = {}) override;
    void LogEvent(const std::string& category, const std::string& action, const std::string& label, int64_t value = 0,
                  const Parameters& parameters = {}) override;
    void LogException(const std::string& description, bool isFatal, const Parameters& parameters = {}) override;
    void LogSocial(const std::string& network, const std::string& action, const std::string& target,
                   const Parameters& parameters = {}) override;
    void LogProgression(const std::string& info, const Parameters& parameters = {}) override;
    void LogTiming(const std::string& category, int64_t milliseconds, const std::string& name, const std::string& label,
                   const Parameters& parameters = {}) override;
    void UpdateUser(const std::string& attribute, const std::string& value) override;
    void UpdateUser(const std::string& attribute, const Parameters& value) override;
    void UpdateUser(const std::string& attribute, const List<Parameters>& value) override;
    void AssociateID(const std::string& snID) override;
    void UpdateABTests(const Parameters& segments) override;

    /// Adds device, session and time to the map, where the caller hasn't given them, and gives it back.
    const Parameters& AddCustomVariables(const Parameters& parameters) const;
    /// Milliseconds since 1970, a point, and twelve letters and digits.
    static std::string GenerateSessionID();
    /// Whole seconds since 1970.
    static std::string GetTimestamp();

private:
    template <auto Operation, class... Args>
    void Forward(const Args&... args);
    template <class Value>
    void ForwardToUser(const std::string& attribute, const Value& value);

    bool initialized_ = false;
};

}  // namespace game
