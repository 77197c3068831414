/*
 * Ends the loading of an adventure, well or badly. LoadAdventure takes the loading screen away,
 * shows the quest icon if the configuration wants it and reports the loading time, then starts the
 * clocks for play. A failed loading ends in KillAdventureOnLoadingFailed, which quits, logs the
 * cause and tells the player.
 */
#include "engine/scene/world.h"
#include "engine/text/text.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/adventure/quest/quest_model.h"
#include "game/core/env_model.h"
#include "game/core/events/dispatcher.h"
#include "game/core/events/timing_service.h"
#include "game/core/i_analytics_service.h"
#include "game/core/modules/loading_service.h"
#include "game/core/store/provided.h"
#include "game/core/store/text_ids.h"
#include "game/learning/game_config_model.h"
#include "game/ui/popups/popup_factory_service.h"

namespace game {

void AdvModel::LoadAdventure() {
    GameConfigModel::Instance().StopMusic();
    Dispatcher::Instance().Dispatch(AdvEvent::MODEL_LOAD_COMPLETE);
    LoadingService::Instance().Hide();
    QuestModel& quests = QuestModel::Instance();
    quests.SetQuestIconVisible(false);
    // The setting is put in upper case first, so the configuration may write it in small letters
    // too.
    quests.autoPopStatusOnNewGoal = engine::text::Upper(configValues.questMode) != QuestMode::NEVER;
    if (quests.autoPopStatusOnNewGoal) quests.SetQuestIconVisible(true);

    IAnalyticsService& analytics = Provided<IAnalyticsService>::Instance();
    TimingService& timing = TimingService::Instance();
    analytics.LogEvent("ADVENTURE", "LOAD_COMPLETE", id, 0);
    const double seconds = timing.GetElapsedTime("Adventure Full Load") + timing.GetElapsedTime("Adventure Configs");
    // Both stages are added in seconds and sent in milliseconds: 12.5 and 1.5 make 14000.
    analytics.LogTiming("ADVENTURE", int64_t(seconds * 1000), "LOAD_COMPLETE", "");
    analytics.LogScreen("play");
    timing.Restart("Adventure Play");
    timing.Restart("Active Adventure Time");
}

void AdvModel::KillAdventureOnLoadingFailed() {
    saveOnExit = false;
    QuitAdventure(false);
    // Where no error text was left behind, the module's name stands in for it.
    Provided<IAnalyticsService>::Instance().LogException(loadError.empty() ? moduleName : loadError, true);
    PopupFactoryService::Instance().Tell("AdvConfirmWindow", TextIds::loadFailed, false);
}

void AdvModel::FailLoading(std::exception_ptr error, const std::string& what) {
    engine::Log::Exception(error, what);
    KillAdventureOnLoadingFailed();
}

void AdvModel::QA_StartTestAdventure() {
    EnvModel::Instance().isAdventureTest = true;
    engine::World::Instance().LoadAdditive("Loader").Drop();
}

}  // namespace game
