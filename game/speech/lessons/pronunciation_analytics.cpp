/*
 * Builds the lesson's analytics events from the globals at the moment of the call, so the lesson's
 * keys must still be there. Both exits send two records, an event and an adventure completion.
 */
#include "game/speech/lessons/pronunciation_analytics.h"

#include "game/core/store/globals.h"
#include "game/services/all_analytics_services.h"
#include "game/services/social_network_service.h"
#include "game/speech/lessons/pronunciation_vars.h"

namespace game::pronunciation {

using Vars = PronunciationVars;

// Activity "7" gives "pronun_7"; LogExit puts another prefix before it, which makes
// "pronunciation_pronun_7".
std::string PronunciationAnalytics::id() {
    return "pronun_" + Globals::Instance().Get<std::string>(Vars::ACTIVITY_ID);
}

IAnalyticsService::Parameters PronunciationAnalytics::Where() {
    return {{"ACTIVITY_ID", id()}, {"QUESTION_ID", Globals::Instance().Get<std::string>(Vars::TEXT)}};
}

void PronunciationAnalytics::Log(const std::string& action, const IAnalyticsService::Parameters& parameters) {
    AllAnalyticsServices::Instance().LogEvent("ADVENTURE", action, id(), 0, parameters);
}

void PronunciationAnalytics::LogExit(bool completed) {
    SocialNetworkService::Instance().LogAdventureCompletion(id(), "pronunciation_" + id(), "pronunciation", completed);
}

void PronunciationAnalytics::ExitComplete() {
    Log("COMPLETE_EXIT");
    LogExit(true);
}

void PronunciationAnalytics::ExitEarly() {
    IAnalyticsService::Parameters parameters = Where();
    // Tells in which state of the lesson the player left.
    parameters["GOAL_ID"] = Globals::Instance().Get<std::string>(Vars::OVERALL_STATE);
    Log("EARLY_EXIT", parameters);
    LogExit(false);
}

void PronunciationAnalytics::RecordingError(const std::string& error) {
    // The error text takes the place that the lesson's id has in other events; the id goes along
    // in the parameters.
    AllAnalyticsServices::Instance().LogEvent("VOICE", "ERROR", error, 0, Where());
}

}  // namespace game::pronunciation
