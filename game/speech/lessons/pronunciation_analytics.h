/*
 * Offers one call for each milestone of a lesson, from loading to leaving. Plain milestones differ
 * only in the action they pass to a shared private helper; exits and recording errors are built
 * separately because they carry more than the action.
 */
#pragma once

#include "engine/core/instances.h"
#include "game/core/i_analytics_service.h"

namespace game::pronunciation {

/// Reports the course of a lesson.
class PronunciationAnalytics {
public:
    static PronunciationAnalytics& Instance() { return engine::Single<PronunciationAnalytics>(); }

    void LoadStart() { Log("LOAD_START"); }
    void LoadComplete() { Log("LOAD_COMPLETE"); }
    void PlayStart() { Log("PLAY_START"); }
    void PlayComplete() { Log("PLAY_COMPLETE"); }
    void ExitComplete();
    void ExitEarly();
    void RecordingError(const std::string& error);

private:
    static std::string id();
    static IAnalyticsService::Parameters Where();
    static void Log(const std::string& action, const IAnalyticsService::Parameters& parameters = {});
    static void LogExit(bool completed);
};

}  // namespace game::pronunciation
