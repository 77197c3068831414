/*
 * Turns reports into web hits and either sends them through the plugin or holds them until the
 * player consents. The Log and Update methods end in Report, which adds campaign fields and
 * numbered dimensions before it chooses between queue and plugin. StartSession must come first: it
 * keeps the tracking code, listens for consent and, once that is given, builds the plugin's
 * object. A later consent runs it again and hooks SendQueuedItems to the late frame update, which
 * empties the queue.
 */
#include "game/services/analytics/web_analytics_service.h"

#include "engine/core/instances.h"
#include "engine/device/device.h"
#include "engine/text/number.h"
#include "game/core/analytics_const.h"
#include "game/core/env_model.h"
#include "game/core/events/engine_callbacks.h"
#include "game/core/store/globals.h"
#include "game/core/store/vars.h"
#include "game/core/version_service.h"
#include "game/services/analytics/parameters_json.h"
#include "game/services/permissions.h"

namespace game {

using engine::Bind;

namespace {

constexpr std::string_view kGranted = Vars::Permissions::Persist::ANONYMIZED_DATA_GRANTED;

/// The parameters that the analytics know, by the number under which they do.
constexpr std::pair<std::string_view, int> kCustomDimensionKeys[] = {
    {"ACTIVITY_ID", 1}, {"SCRIPT_ELEMENT_INDEX_1_BASED", 2}, {"GOAL_ID", 3}, {"ANSWER_ID", 4}, {"QUESTION_ID", 5},
    {"POINTS", 6},      {"APP_VERSION", 7},                  {"AB_TESTS", 9}, {"MOD_ID", 10},  {"SOURCE", 11},
    {"AUTOBOT", 12},    {"RAM", 13},                         {"CLIENT_ID", 14}, {"SESSION_ID", 15},
    {"HIT_TIMESTAMP", 16}, {"DEVICE_TOKEN", 17}};

bool IsAllowed() { return Permissions::UserHasApproved(Permissions::PermissionTypes::ANONYMIZED_DATA); }

}  // namespace

WebAnalyticsService& WebAnalyticsService::Instance() { return engine::Single<WebAnalyticsService>(); }

void WebAnalyticsService::StartSession(const std::string&, const std::string& trackingCode) {
    // Kept before consent is checked, because OnPermissionsChanged needs it to start the session
    // later.
    trackingCode_ = trackingCode;
    const auto onChange = Bind<&WebAnalyticsService::OnPermissionsChanged>(this);
    // StartSession runs again with each consent, so without this check the listener would be added
    // again each time.
    if (!Globals::Instance().HasListener(kGranted, onChange)) Globals::Instance().AddListener(kGranted, onChange, false);
    // An object from an earlier session stays when consent is missing; Report and SendQueuedItems
    // ask for consent themselves before they use it.
    if (!IsAllowed()) return;
    // The former object goes before a new one is made, so a repeated start leaves one plugin. This
    // comes before the setting is checked, so with analytics switched off the old plugin goes as
    // well.
    if (pluginObject_) DestroyNow(pluginObject_.Get());
    if (!EnvModel::Instance().useAnalytics()) return;

    const engine::Device& device = engine::Device::Instance();
    // Created inactive, because the plugin's Start sends the launch hit as soon as the object is
    // active. All fields must be filled by then, or that hit would go out without them.
    engine::Object& object = engine::Object::NewInactive("WebAnalytics");
    object.KeepAcrossScenes();
    auto& plugin = object.Add<WebAnalyticsPlugin>();
    plugin.trackingCode = trackingCode;
    plugin.productName = device.productName;
    plugin.bundleIdentifier = device.applicationId;
    plugin.bundleVersion = VersionService::Instance().Version;
    plugin.userId = EnvModel::Instance().user_id();
    pluginObject_ = &object;
    object.SetActive(true);
}

void WebAnalyticsService::OnPermissionsChanged() {
    if (!IsAllowed()) return;
    // The copy keeps StartSession's parameter from referring to the very member it assigns to.
    StartSession("", std::string(trackingCode_));
    auto& lateFrame = EngineCallbacks::Instance().LateFrameUpdate;
    const auto drain = Bind<&WebAnalyticsService::SendQueuedItems>(this);
    // Consent may come again while the queue is still draining; a second callback would then send
    // two hits a frame.
    if (!lateFrame.Has(drain)) lateFrame.Add(drain);
}

// With three hits waiting, three frames send one each and the fourth takes the callback off again.
// The next consent puts it back.
void WebAnalyticsService::SendQueuedItems() {
    const WebAnalyticsPlugin* plugin = pluginInstance();
    // The callback stays registered here and the hits stay queued, so sending goes on by itself
    // once consent and plugin are both there.
    if (!IsAllowed() || !plugin) return;
    if (queue_.empty()) {
        EngineCallbacks::Instance().LateFrameUpdate.Remove(Bind<&WebAnalyticsService::SendQueuedItems>(this));
        return;
    }
    const WebHit hit = std::move(queue_.front());
    queue_.pop_front();
    plugin->Send(hit);
}

WebAnalyticsPlugin* WebAnalyticsService::pluginInstance() const {
    return pluginObject_ ? pluginObject_->Get<WebAnalyticsPlugin>() : nullptr;
}

void WebAnalyticsService::Report(WebHit hit, const Parameters& parameters) {
    // With the setting off a hit isn't queued either, so switching it on later doesn't bring it
    // back.
    if (!EnvModel::Instance().useAnalytics()) return;
    // The campaign's name stands for its id too.
    for (const auto& [field, key] : {std::pair{"campaign_id", "utm_campaign"}, std::pair{"campaign_name", "utm_campaign"},
                                     std::pair{"campaign_source", "utm_source"}, std::pair{"campaign_medium", "utm_medium"},
                                     std::pair{"campaign_content", "utm_content"}})
        hit.emplace_back(field, Globals::Instance().Get<std::string>(std::string("env.analytics.") + key));
    // Only names in the table get through: "GOAL_ID" is sent as "dimension3", while an unknown
    // name is left out without notice.
    for (const auto& [name, value] : parameters)
        for (const auto& [known, index] : kCustomDimensionKeys)
            if (name == known) hit.emplace_back(engine::Format("dimension{}", index), value);
    // Campaign and dimensions are already in the hit when it is queued, so it keeps the values
    // from the time of the report; the plugin adds its own fields only on sending. A hit reported
    // while the queue is draining goes straight out and overtakes the older ones. With consent but
    // no plugin it is dropped.
    if (!IsAllowed())
        queue_.push_back(std::move(hit));
    else if (const WebAnalyticsPlugin* plugin = pluginInstance())
        plugin->Send(hit);
}

void WebAnalyticsService::LogScreen(const std::string& title, const Parameters& parameters) {
    Report({{"hit", "screen"}, {"screen", title}}, parameters);
}

void WebAnalyticsService::LogEvent(const std::string& category, const std::string& action, const std::string& label,
                                   int64_t value, const Parameters& parameters) {
    Report({{"hit", "event"},
            {"category", category},
            {"action", action},
            {"label", label},
            {"value", engine::text::FromNumber(value)}},
           parameters);
}

void WebAnalyticsService::LogException(const std::string& description, bool isFatal, const Parameters& parameters) {
    Report({{"hit", "exception"}, {"description", description}, {"fatal", isFatal ? "1" : "0"}}, parameters);
}

void WebAnalyticsService::LogSocial(const std::string& network, const std::string& action, const std::string& target,
                                    const Parameters& parameters) {
    Report({{"hit", "social"}, {"network", network}, {"action", action}, {"target", target}}, parameters);
}

void WebAnalyticsService::LogTiming(const std::string& category, int64_t milliseconds, const std::string& name,
                                    const std::string& label, const Parameters& parameters) {
    Report({{"hit", "timing"},
            {"category", category},
            {"interval", engine::text::FromNumber(milliseconds)},
            {"name", name},
            {"label", label}},
           parameters);
}

void WebAnalyticsService::LogProgression(const std::string& info, const Parameters& parameters) {
    LogEvent("PROGRESSION", info, "", 0, parameters);
}
void WebAnalyticsService::UpdateUser(const std::string& attribute, const std::string& value) {
    // The label carries the value in any case; the parameter adds a dimension only if the
    // attribute is in the table, as "SOURCE" is.
    LogEvent(AnalyticsConst::USER_UPDATE, attribute, value, 0, {{attribute, value}});
}
void WebAnalyticsService::UpdateUser(const std::string& attribute, const Parameters& value) {
    // As the label is empty, only entries whose names are in the table reach the hit.
    LogEvent(AnalyticsConst::USER_UPDATE, attribute, "", 0, value);
}
void WebAnalyticsService::UpdateUser(const std::string& attribute, const List<Parameters>& value) {
    // A list doesn't fit into the parameters, so all of it travels as JSON in the label.
    LogEvent(AnalyticsConst::USER_UPDATE, attribute, ToJson(value).Dump());
}

void WebAnalyticsService::UpdateABTests(const Parameters& segments) {
    // Tests "color" with "red" and "size" with "big" give "-color.red-size.big-". Having a dash on
    // both sides of each pair lets a search for "-color.red-" find exactly that one. Without tests
    // the label is "-", and the event is still sent.
    std::string label = "-";
    for (const auto& [test, segment] : segments) label += test + "." + segment + "-";
    LogEvent(AnalyticsConst::USER_UPDATE, AnalyticsConst::AB_TESTS, label, 0, {{AnalyticsConst::AB_TESTS, label}});
}

}  // namespace game
