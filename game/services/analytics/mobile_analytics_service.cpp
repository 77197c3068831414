/*
 * Translates the game's reports into calls on the device's analytics, where each ends up as a
 * named event, the current screen or a user property. The reports go through Try, which turns a
 * refusal into a logged error, so a failed report doesn't interrupt its caller. Begin ties
 * collecting to the player's answer in the store, and ApplyConsent passes on whatever holds at
 * that moment; nothing is queued here. StartSession sets user and campaign directly, outside Try.
 */
#include "game/services/analytics/mobile_analytics_service.h"

#include <algorithm>

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/text/text.h"
#include "engine/vendor/mobile_analytics.h"
#include "game/core/env_model.h"
#include "game/core/store/globals.h"
#include "game/core/store/vars.h"
#include "game/services/analytics/parameters_json.h"
#include "game/services/permissions.h"

namespace game {

using engine::MobileAnalytics;

namespace {

constexpr size_t kLongestEvent = 32;
// Test names should differ within this length: two that agree up to here share one user property,
// and the later one overwrites the earlier.
constexpr size_t kLongestProperty = 24;

// The instance is fetched inside the try block, so a failure to get it is logged like a failure of
// the report itself. Only exceptions derived from std::exception stop here. The failure text is
// built by the caller before the attempt, even when all goes well.
template <class Report>
void Try(const std::string& failure, Report report) {
    try {
        report(MobileAnalytics::Instance());
    } catch (const std::exception&) {
        engine::Log::Error("{}", failure);
    }
}

// Action "level.start" with category "MAP" and no label gives "level_start_MAP"; with label "a/b"
// it gives "level_start_a_b". Each replaced character makes way for exactly one underscore, so
// replacing doesn't change where the cut falls.
std::string EventName(const std::string& category, const std::string& action, const std::string& label) {
    std::string name = action + "_" + (label.empty() ? category : label);
    std::ranges::replace_if(name, [](char c) { return std::string_view("/.-:").contains(c); }, '_');
    return engine::text::Utf16Part(name, 0, kLongestEvent);
}

// The report's own entries go behind the caller's. A name that occurs in both isn't merged here:
// both entries are passed on.
MobileAnalytics::Parameters Together(const IAnalyticsService::Parameters& parameters,
                                     MobileAnalytics::Parameters own) {
    MobileAnalytics::Parameters all(parameters.begin(), parameters.end());
    std::ranges::move(own, std::back_inserter(all));
    return all;
}

}  // namespace

MobileAnalyticsService& MobileAnalyticsService::Instance() { return engine::Single<MobileAnalyticsService>(); }

// With the setting off no listener is added, so a later answer from the player doesn't lead to
// ApplyConsent from here.
void MobileAnalyticsService::Begin() {
    if (!EnvModel::Instance().useAnalytics()) return;
    Globals::Instance().AddListener(Vars::Permissions::Persist::ANONYMIZED_DATA_GRANTED,
                                    engine::Bind<&MobileAnalyticsService::ApplyConsent>(this));
}

// Asks for the current answer instead of being told it, so the same method serves for consent
// given and consent withdrawn. Setting and consent must both hold.
void MobileAnalyticsService::ApplyConsent() {
    MobileAnalytics::Instance().SetCollecting(
        EnvModel::Instance().useAnalytics() &&
        Permissions::UserHasApproved(Permissions::PermissionTypes::ANONYMIZED_DATA));
}

void MobileAnalyticsService::StartSession(const std::string&, const std::string&) {
    MobileAnalytics& analytics = MobileAnalytics::Instance();
    analytics.SetUserId(EnvModel::Instance().user_id());
    // The loop variable is a std::string because two plain character pointers couldn't be joined
    // with +. For example, "env.analytics.utm_source" is read and set as "utm_source".
    for (const std::string name : {"utm_campaign", "utm_medium", "utm_source"})
        analytics.SetUserProperty(name, Globals::Instance().Get<std::string>("env.analytics." + name));
}

void MobileAnalyticsService::LogScreen(const std::string& title, const Parameters&) {
    Try("Couldn't log screen: " + title, [&](MobileAnalytics& analytics) { analytics.SetScreen(title); });
}

void MobileAnalyticsService::LogEvent(const std::string& category, const std::string& action, const std::string& label,
                                      int64_t, const Parameters& parameters) {
    // The number isn't passed on. Action and label go along uncut, so their full text is there
    // even where the event's name had to be shortened.
    Try("Couldn't log event: " + category + ", " + action + ", " + label, [&](MobileAnalytics& analytics) {
        analytics.LogEvent(EventName(category, action, label),
                           Together(parameters, {{"action", action}, {"label", label}}));
    });
}

void MobileAnalyticsService::LogException(const std::string& description, bool isFatal, const Parameters& parameters) {
    Try("Couldn't log exception: " + description, [&](MobileAnalytics& analytics) {
        analytics.LogEvent("exception", Together(parameters, {{"exception_description", description},
                                                              {"is_fatal", std::string(isFatal ? "True" : "False")}}));
    });
}

void MobileAnalyticsService::LogSocial(const std::string& network, const std::string& action, const std::string& target,
                                       const Parameters& parameters) {
    Try("Couldn't log social: " + action, [&](MobileAnalytics& analytics) {
        analytics.LogEvent("social",
                           Together(parameters, {{"network", network}, {"action", action}, {"target", target}}));
    });
}

void MobileAnalyticsService::LogProgression(const std::string& info, const Parameters& parameters) {
    // The empty label makes EventName fall back on the category: info "level1" is logged as
    // "level1_PROGRESSION".
    LogEvent("PROGRESSION", info, "", 0, parameters);
}

void MobileAnalyticsService::LogTiming(const std::string& category, int64_t milliseconds, const std::string& name,
                                       const std::string& label, const Parameters& parameters) {
    Try("Couldn't log timing: " + category + "-" + name + "-" + label, [&](MobileAnalytics& analytics) {
        // Here the category alone is the event's name, without the replacing and cutting of
        // EventName.
        analytics.LogEvent(category.empty() ? "TIMING" : category,
                           Together(parameters, {{"interval", milliseconds}, {"name", name}, {"label", label}}));
    });
}

void MobileAnalyticsService::UpdateUser(const std::string& attribute, const std::string& value) {
    Try("Couldn't update user: " + attribute + "-" + value,
        [&](MobileAnalytics& analytics) { analytics.SetUserProperty(attribute, value); });
}

void MobileAnalyticsService::UpdateUser(const std::string& attribute, const Parameters& value) {
    // The names are gathered first, since removing entries while the loop walks the map could
    // invalidate the walk. The text "null" counts as no value, too.
    List<std::string> missing;
    for (const auto& [name, text] : value)
        if (text.empty() || text == "null") missing.push_back(name);
    // This changes the caller's own map, so whoever reads it afterwards no longer finds these
    // entries.
    for (const std::string& name : missing) value.Remove(name);
    Try("Couldn't update user: " + attribute,
        [&](MobileAnalytics& analytics) { analytics.SetUserProperty(attribute, ToJson(value).Dump()); });
}

void MobileAnalyticsService::UpdateUser(const std::string& attribute, const List<Parameters>& value) {
    // Unlike the single map, the maps in a list keep their empty entries.
    Try("Couldn't update user: " + attribute,
        [&](MobileAnalytics& analytics) { analytics.SetUserProperty(attribute, ToJson(value).Dump()); });
}

void MobileAnalyticsService::UpdateABTests(const Parameters& segments) {
    // Each test has its own Try, so that one refused property doesn't keep the others from being
    // set.
    for (const auto& [test, segment] : segments)
        Try("Couldn't update AB test " + test + "." + segment, [&](MobileAnalytics& analytics) {
            analytics.SetUserProperty(engine::text::Utf16Part(test, 0, kLongestProperty), segment);
        });
}

}  // namespace game
