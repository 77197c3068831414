#pragma once

#include "game/core/i_analytics_service.h"

namespace game {

/// Puts reports into the words of the device's analytics. These collect only while the player allows it; what they
/// refuse is logged and lost.
class MobileAnalyticsService : public IAnalyticsService {
public:
    static MobileAnalyticsService& Instance();
    void Begin();

    /// Says whose reports these are, and which campaign brought the player. It needs neither name nor code for that.
    void StartSession(const std::string& providerName, const std::string& trackingCode) override;
    void ApplyConsent();

    void LogScreen(const std::string& title, const Parameters& parameters = {}) override;
    /// Named by its action and its label or, without one, its category.
    void LogEvent(const std::string& category, const std::string& action, const std::string& label, int64_t value = 0,
                  const Parameters& parameters = {}) override;
    void LogException(const std::string& description, bool isFatal, const Parameters& parameters = {}) override;
    void LogSocial(const std::string& network, const std::string& action, const std::string& target,
                   const Parameters& parameters = {}) override;
    void LogProgression(const std::string& info, const Parameters& parameters = {}) override;
    void LogTiming(const std::string& category, int64_t milliseconds, const std::string& name, const std::string& label,
                   const Parameters& parameters = {}) override;
    void UpdateUser(const std::string& attribute, const std::string& value) override;
    /// As JSON. What has no value leaves the map.
    void UpdateUser(const std::string& attribute, const Parameters& value) override;
    void UpdateUser(const std::string& attribute, const List<Parameters>& value) override;
    void UpdateABTests(const Parameters& segments) override;
};

}  // namespace game
