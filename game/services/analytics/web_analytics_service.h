#pragma once

#include "game/core/i_analytics_service.h"
#include "game/services/analytics/web_analytics_plugin.h"

namespace game {

/// Reports to the web analytics, as the player allows it: until then hits wait in memory, and when the run ends before
/// that they are gone. Once allowed, those that waited follow one a frame, oldest first.
class WebAnalyticsService : public IAnalyticsService {
public:
    static WebAnalyticsService& Instance();

    /// Begins anew with each consent.
    void StartSession(const std::string& providerName, const std::string& trackingCode) override;
    void OnPermissionsChanged();
    void SendQueuedItems();
    /// None before the player has allowed it.
    WebAnalyticsPlugin* pluginInstance() const;

    void LogScreen(const std::string& title, const Parameters& parameters = {}) override;
    void LogEvent(const std::string& category, const std::string& action, const std::string& label, int64_t value = 0,
                  const Parameters& parameters = {}) override;
    void LogException(const std::string& description, bool isFatal, const Parameters& parameters = {}) override;
    void LogSocial(const std::string& network, const std::string& action, const std::string& target,
                   const Parameters& parameters = {}) override;
    void LogTiming(const std::string& category, int64_t milliseconds, const std::string& name, const std::string& label,
                   const Parameters& parameters = {}) override;
    // These are events as well.
    void LogProgression(const std::string& info, const Parameters& parameters = {}) override;
    void UpdateUser(const std::string& attribute, const std::string& value) override;
    void UpdateUser(const std::string& attribute, const Parameters& value) override;
    void UpdateUser(const std::string& attribute, const List<Parameters>& value) override;
    void UpdateABTests(const Parameters& segments) override;

private:
    void Report(WebHit hit, const Parameters& parameters);

    engine::Ref<engine::Object> pluginObject_;
    Queue<WebHit> queue_;
    std::string trackingCode_;
};

}  // namespace game
