#include "game/services/all_analytics_services.h"

#include <utility>

#include "engine/core/instances.h"
#include "engine/device/device.h"
#include "engine/text/number.h"
#include "game/core/env_model.h"
#include "game/core/version_service.h"

namespace game {

AllAnalyticsServices& AllAnalyticsServices::Instance() { return engine::Single<AllAnalyticsServices>(); }

void AllAnalyticsServices::Initialize() {
    if (std::exchange(isInitialized_, true)) return;
    UpdateUser("APP_VERSION", VersionService::Instance().Version);
    UpdateUser("RAM", engine::text::FromNumber(engine::Device::Instance().memoryMegabytes));
}

template <auto Operation, class... Args>
void AllAnalyticsServices::Forward(const Args&... args) {
    if (!EnvModel::Instance().useAnalytics()) return;
    for (const auto& backEnd : backEnds) (backEnd.get()->*Operation)(args...);
}

void AllAnalyticsServices::LogScreen(const std::string& title, const Parameters& parameters) {
    Forward<&IAnalyticsService::LogScreen>(title, parameters);
}
void AllAnalyticsServices::LogEvent(const std::string& category, const std::string& action, const std::string& label,
                                    int64_t value, const Parameters& parameters) {
    Forward<&IAnalyticsService::LogEvent>(category, action, label, value, parameters);
}
void AllAnalyticsServices::LogException(const std::string& description, bool isFatal, const Parameters& parameters) {
    Forward<&IAnalyticsService::LogException>(description, isFatal, parameters);
}
void AllAnalyticsServices::LogTiming(const std::string& category, int64_t milliseconds, const std::string& name,
                                     const std::string& label, const Parameters& parameters) {
    Forward<&IAnalyticsService::LogTiming>(category, milliseconds, name, label, parameters);
}
void AllAnalyticsServices::UpdateUser(const std::string& attribute, const std::string& value) {
    Forward<&IAnalyticsService::UpdateUser>(attribute, value);
}
void AllAnalyticsServices::UpdateABTests(const Parameters& segments) {
    Forward<&IAnalyticsService::UpdateABTests>(segments);
}

}  // namespace game
