/*
 * Passes each analytics call on to four back ends, web, remote, engine and mobile, as long as the
 * environment has analytics switched on. The public methods check that switch at every call and
 * then go through Forward, or through ForwardToUser for user attributes. Log calls first have the
 * client, session and time added to their parameters. The session ID is made once, in the
 * constructor, so the events of one run share it. Initialize starts the web and mobile sessions
 * and reports the app's version and memory.
 */
#include "game/services/all_analytics_services.h"

#include <cmath>
#include <random>
#include <utility>

#include "engine/core/clock.h"
#include "engine/core/instances.h"
#include "engine/device/device.h"
#include "engine/text/number.h"
#include "game/core/analytics_const.h"
#include "game/core/env_model.h"
#include "game/core/version_service.h"
#include "game/services/analytics/mobile_analytics_service.h"
#include "game/services/analytics/silent_back_ends.h"
#include "game/services/analytics/web_analytics_service.h"

namespace game {

namespace {

bool IsOn() { return EnvModel::Instance().useAnalytics(); }

/// A single instance among the back ends, which others may take the place of.
template <class Service>
std::shared_ptr<IAnalyticsService> Shared() {
    // Built from an empty owner, the pointer has no count and deletes nothing, so letting go of it
    // leaves the single instance alone.
    return {std::shared_ptr<void>(), &Service::Instance()};
}

}  // namespace

AllAnalyticsServices& AllAnalyticsServices::Instance() { return engine::Single<AllAnalyticsServices>(); }

// The back ends are made before this is, and outlive it.
AllAnalyticsServices::AllAnalyticsServices()
    : analyticsWeb(Shared<WebAnalyticsService>()),
      analyticsRemote(Shared<AmazonAnalyticsService>()),
      analyticsEngine(Shared<EngineAnalyticsService>()),
      analyticsMobile(Shared<MobileAnalyticsService>()),
      session(GenerateSessionID()) {}

void AllAnalyticsServices::Initialize() {
    // The flag is set even when analytics are off, so only the first call can start anything;
    // switching them on later doesn't make up for it.
    if (std::exchange(initialized_, true) || !IsOn()) return;
    // Goes to these two directly rather than through Forward, since each gets its own arguments
    // and the other two are not started here.
    WebAnalyticsService::Instance().StartSession("", EnvModel::Instance().GATrackingID());
    MobileAnalyticsService::Instance().StartSession("", "");
    UpdateUser(AnalyticsConst::APP_VERSION, VersionService::Instance().Version);
    UpdateUser(AnalyticsConst::RAM, engine::text::FromNumber(engine::Device::Instance().memoryMegabytes));
}

// The operation is a pointer to a member given at compile time, and each back end is called
// through it with the same arguments, one after another. Nothing is caught here, so an exception
// from one would keep the call from those after it.
template <auto Operation, class... Args>
void AllAnalyticsServices::Forward(const Args&... args) {
    for (const auto& backEnd : {analyticsWeb, analyticsRemote, analyticsEngine, analyticsMobile})
        (backEnd.get()->*Operation)(args...);
}
// UpdateUser is overloaded, so its bare name can't serve as Forward's template argument. Calling
// it by name lets the value's type pick the overload.
template <class Value>
void AllAnalyticsServices::ForwardToUser(const std::string& attribute, const Value& value) {
    for (const auto& backEnd : {analyticsRemote, analyticsWeb, analyticsEngine, analyticsMobile})
        backEnd->UpdateUser(attribute, value);
}

void AllAnalyticsServices::StartSession(const std::string& providerName, const std::string& trackingCode) {
    if (IsOn()) Forward<&IAnalyticsService::StartSession>(providerName, trackingCode);
}
void AllAnalyticsServices::LogScreen(const std::string& title, const Parameters& parameters) {
    // The parameters are completed once, before the loop, so the back ends get the same timestamp.
    if (IsOn()) Forward<&IAnalyticsService::LogScreen>(title, AddCustomVariables(parameters));
}
void AllAnalyticsServices::LogEvent(const std::string& category, const std::string& action, const std::string& label,
                                    int64_t value, const Parameters& parameters) {
    if (IsOn()) Forward<&IAnalyticsService::LogEvent>(category, action, label, value, AddCustomVariables(parameters));
}
void AllAnalyticsServices::LogException(const std::string& description, bool isFatal, const Parameters& parameters) {
    if (IsOn()) Forward<&IAnalyticsService::LogException>(description, isFatal, AddCustomVariables(parameters));
}
void AllAnalyticsServices::LogSocial(const std::string& network, const std::string& action, const std::string& target,
                                     const Parameters& parameters) {
    if (IsOn()) Forward<&IAnalyticsService::LogSocial>(network, action, target, AddCustomVariables(parameters));
}
void AllAnalyticsServices::LogProgression(const std::string& info, const Parameters& parameters) {
    if (IsOn()) Forward<&IAnalyticsService::LogProgression>(info, AddCustomVariables(parameters));
}
void AllAnalyticsServices::LogTiming(const std::string& category, int64_t milliseconds, const std::string& name,
                                     const std::string& label, const Parameters& parameters) {
    if (IsOn())
        Forward<&IAnalyticsService::LogTiming>(category, milliseconds, name, label, AddCustomVariables(parameters));
}
void AllAnalyticsServices::UpdateUser(const std::string& attribute, const std::string& value) {
    if (IsOn()) ForwardToUser(attribute, value);
}
void AllAnalyticsServices::UpdateUser(const std::string& attribute, const Parameters& value) {
    if (IsOn()) ForwardToUser(attribute, AddCustomVariables(value));
}
void AllAnalyticsServices::UpdateUser(const std::string& attribute, const List<Parameters>& value) {
    // A list goes out as it is; the client, session and time are added only to single sets of
    // parameters.
    if (IsOn()) ForwardToUser(attribute, value);
}
void AllAnalyticsServices::AssociateID(const std::string& snID) {
    if (IsOn()) Forward<&IAnalyticsService::AssociateID>(snID);
}
void AllAnalyticsServices::UpdateABTests(const Parameters& segments) {
    if (IsOn()) Forward<&IAnalyticsService::UpdateABTests>(segments);
}

// Writes into the parameters that were passed in and returns the same reference, so no copy is
// made here. A name that is already there keeps its value, which lets a caller give its own
// timestamp, for example.
const IAnalyticsService::Parameters& AllAnalyticsServices::AddCustomVariables(const Parameters& parameters) const {
    using Custom = BramAnalyticsConst::Custom;
    const auto add = [&](std::string_view name, const std::string& value) {
        if (!parameters.Has(name)) parameters[name] = value;
    };
    add(Custom::CLIENT_ID, EnvModel::Instance().deviceID());
    add(Custom::SESSION_ID, session);
    add(Custom::HIT_TIMESTAMP, GetTimestamp());
    return parameters;
}

// Milliseconds since 1970, a dot and twelve random characters: at 1700000000.5 seconds it starts
// with "1700000000500.". The random part tells apart sessions begun in the same millisecond.
std::string AllAnalyticsServices::GenerateSessionID() {
    constexpr std::string_view kCharacters = "0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
    std::random_device random;
    // The upper bound is included in the range, hence the minus one: 62 characters give 0 to 61.
    std::uniform_int_distribution<size_t> any(0, kCharacters.size() - 1);
    std::string id = engine::text::FromNumber(int64_t(std::floor(engine::Clock::Instance().UtcNow().UnixSeconds() * 1000)));
    id += '.';
    for (int i = 0; i < 12; ++i) id += kCharacters[any(random)];
    return id;
}

// Whole seconds, unlike the session ID's milliseconds; the cast drops the fraction, so
// 1700000000.9 becomes "1700000000".
std::string AllAnalyticsServices::GetTimestamp() {
    return engine::text::FromNumber(int64_t(engine::Clock::Instance().UtcNow().UnixSeconds()));
}

}  // namespace game
