/*
 * Sends the adventure's events, timings and screens to the common analytics service, after
 * GetAdvParams has joined the caller's parameters with those of the running adventure. Callers get
 * the reporting object from Instance, and SetInstance can put another in its place. The voice
 * reports take the same way through LogEvent, so they carry the same parameters. The model is read
 * at the moment of the call, so a report about a goal has to go out while that goal is still the
 * active one.
 */
#include "game/adventure/adv_analytics_service.h"

#include "engine/core/instances.h"
#include "engine/text/number.h"
#include "game/adventure/adv_model.h"
#include "game/core/store/provided.h"
#include "game/speech/adv_voice_recorder.h"

namespace game {

namespace {

// Instance and SetInstance share this one holder. It starts out with the standard service, so
// reports work before another one has been set.
struct Reporter {
    std::shared_ptr<IAdvAnalyticsService> service = std::make_shared<AdvAnalyticsService>();
};

IAnalyticsService& Analytics() { return Provided<IAnalyticsService>::Instance(); }

}  // namespace

// Fetch it for each report rather than keeping the reference: SetInstance drops the holder's share
// in the old service.
IAdvAnalyticsService& AdvAnalyticsService::Instance() { return *engine::Single<Reporter>().service; }
void AdvAnalyticsService::SetInstance(std::shared_ptr<IAdvAnalyticsService> service) {
    engine::Single<Reporter>().service = std::move(service);
}

void AdvAnalyticsService::LogEvent(const std::string& category, const std::string& action, const std::string& label,
                                   int64_t value, const Parameters& additionalParams) {
    Analytics().LogEvent(category, action, label, value, GetAdvParams(additionalParams));
}

void AdvAnalyticsService::LogTiming(const std::string& category, int64_t milliseconds, const std::string& name,
                                    const std::string& label, const Parameters& p) {
    Analytics().LogTiming(category, milliseconds, name, label, GetAdvParams(p));
}

void AdvAnalyticsService::LogScreen(const std::string& title, const Parameters& p) {
    const AdvModel& model = AdvModel::Instance();
    Analytics().LogScreen(engine::Format("adv_{}_{}_{}", model.id, model.ActiveMod(), title), GetAdvParams(p));
}

AdvAnalyticsService::Parameters AdvAnalyticsService::GetAdvParams(const Parameters& extra) {
    const AdvModel& model = AdvModel::Instance();
    const std::string mode = model.ActiveMod();
    Parameters parameters{{"ACTIVITY_ID", model.id}, {"MOD_ID", mode}};
    // Without an active goal the three goal parameters are left out, not sent empty.
    if (const auto& goal = model.activeGoal()) {
        parameters[AdvAnalyticsConst::GOAL_ID] = goal->id();
        // Activity park, mode easy and goal meet_max give park_easy_meet_max.
        parameters[AdvAnalyticsConst::UNIQUE_GOAL_ID] = engine::Format("{}_{}_{}", model.id, mode, goal->id());
        // The model counts from 0 and the report from 1, so the first element goes out as 1.
        parameters[AdvAnalyticsConst::SCRIPT_ELEMENT_INDEX_1_BASED] =
            engine::text::FromNumber(goal->currentScriptElementIndex() + 1);
    }
    // Comes last so that a caller's value replaces one from above with the same name.
    for (const auto& [name, value] : extra) parameters[name] = value;
    return parameters;
}

AdvVoiceAnalytics& AdvVoiceAnalytics::Instance() { return engine::Single<AdvVoiceAnalytics>(); }

std::string AdvVoiceAnalytics::id() const {
    return Globals::Instance().Get<std::string>("runtime.pronunciation.activity");
}

void AdvVoiceAnalytics::RecordingStart() { Report("RECORDING_START", 0); }
void AdvVoiceAnalytics::RecordingError() { Report("RECORDING_ERROR", AdvVoiceRecorder::Instance().clipLength); }
void AdvVoiceAnalytics::RecordingCorrect() { Report("RECORDING_CORRECT", AdvVoiceRecorder::Instance().clipLength); }
void AdvVoiceAnalytics::RecordingWrong() { Report("RECORDING_WRONG", AdvVoiceRecorder::Instance().clipLength); }

void AdvVoiceAnalytics::Report(const std::string& action, int64_t value) {
    AdvAnalyticsService::Instance().LogEvent("ADVENTURE", action, AdvModel::Instance().id, value);
}

}  // namespace game
