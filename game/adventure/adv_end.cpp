/*
 * Ends a run of an adventure. ShowEndAdventureUI is the way of a finished run: GiveReward commits
 * the stars, stores the results and opens the page, and then the statistics go out. QuitAdventure
 * leaves a run, finished or not: it saves, reports, clears up and removes the module last. The
 * complete flag links the two, so an exit sends statistics only when the results haven't done so.
 * CleanGlobals follows on a timer and has to tell the run that was quit from one that has started
 * since.
 */
#include <cmath>

#include "game/adventure/actions/questions/script_action_input_base.h"
#include "game/adventure/adv_analytics_service.h"
#include "game/adventure/adv_model.h"
#include "game/adventure/adventure.h"
#include "game/characters/avatar/looks/avatar_texture_library.h"
#include "game/content/bundles/audio_manager.h"
#include "game/core/env_model.h"
#include "game/core/events/event_timer_service.h"
#include "game/core/events/timing_service.h"
#include "game/core/i_analytics_service.h"
#include "game/core/modules/loading_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/store/globals_lookup_x.h"
#include "game/core/store/provided.h"
#include "game/core/store/vars.h"
#include "game/services/qa_model.h"
#include "game/learning/expressions/expression_engine.h"
#include "game/adventure/quest/quest_model.h"
#include "game/map/map_model.h"
#include "game/menus/manager_config_model.h"
#include "game/presentation/cameras/backdrop/background_scene_model.h"
#include "game/presentation/displays/results/adventure_reward_popup_view.h"
#include "game/services/dashboard.h"
#include "game/services/messaging_service.h"
#include "game/services/social_network_service.h"
#include "game/ui/popups/popup_factory_service.h"

namespace game {

using engine::Json;
using engine::Log;
using Questions = ScriptActionInputBase;

namespace {

/// What the results are kept under for the page that shows them.
struct Result {
    // CleanGlobals deletes everything under this root, so a new key has to begin with it to be
    // cleared with the rest.
    static constexpr std::string_view root = "temp.endAdventure.";
    static constexpr std::string_view is_assesment = "temp.endAdventure.is_assesment";
    static constexpr std::string_view grand_total = "temp.endAdventure.grand_total";
    static constexpr std::string_view ratio_perc = "temp.endAdventure.ratio_perc";
    static constexpr std::string_view score = "temp.endAdventure.score";
    static constexpr std::string_view stars = "temp.endAdventure.stars";
};

/// Seconds that the timer has run; none when it isn't running.
std::optional<double> StopTimer(const std::string& name) {
    TimingService& timing = TimingService::Instance();
    // Tested first so that a timer that was stopped earlier isn't counted a second time.
    if (!timing.IsRunning(name)) return std::nullopt;
    timing.Stop(name);
    return timing.GetElapsedTime(name);
}

/// In percent, rounded down.
int Accuracy(const ActivityState& state) {
    const int questions = state.GetNumberOfQuestions();
    // No questions count as 100, which also avoids dividing by 0. One wrong answer out of 3 gives
    // 100 - 33.3 = 66.7, so 66. The 100.0 keeps the division from dropping its fraction too early.
    return questions == 0 ? 100 : int(std::floor(100 - state.GetTotalWrong() * 100.0 / questions));
}

// One array for each question, holding the wrong answers given to it.
Json IncorrectAnswers() {
    engine::JsonObject answers;
    const auto all = Globals::Instance().Get<Questions::IncorrectAnswers>(Questions::INCORRECT_ANSWERS);
    for (const auto& [question, given] : *all)
        answers.At(question) = Json::Array(given.begin(), given.end());
    return answers;
}

}  // namespace

void AdvModel::ShowEndAdventureUI() {
    // A run is paid once.
    if (resultsPage_) return Log::Warning("The results of {} are shown already", id);
    StayHere();
    Globals& globals = Globals::Instance();
    const bool isAssessment = IsAssessment();
    globals.Set(Result::is_assesment, isAssessment);
    if (isAssessment) globals.Set(Result::grand_total, activity->unique_word_count);
    // The count has to include this run already, so that 1 means the first completion. Without an
    // activity state there is neither a reward nor a page, but the run still ends.
    if (activityState) GiveReward(activityState->GetAdvCompleteCount() == 1);
    QuestModel::Instance().SetQuestIconVisible(false);
    SetFreeNavEnabled(false);
    // Set before GatherStats reads it. ReportExit looks at it later and then doesn't send the
    // statistics again.
    complete = true;
    Dashboard::SendAdventureStats(GatherStats());
}

// Raises the wrong answers to the number of questions and then ends the run in the usual way. With
// 4 questions and 4 wrong, the accuracy is 100 - 400 / 4 = 0.
void AdvModel::QA_FailAdventure() {
    while (activityState->GetTotalWrong() < activityState->GetNumberOfQuestions()) activityState->IncTotalWrong();
    ShowEndAdventureUI();
}

void AdvModel::GiveReward(bool isFirstTime) {
    Globals& globals = Globals::Instance();
    const int questions = activityState->GetNumberOfQuestions();
    const bool isTutorial = activityState->IsNewUserAdv();
    const bool hasAccuracy = activityState->IsAccActive();

    const bool hasStars = activityState->IsModActive();
    // Committed at one place only; the stars, the speed stars and the trophy on the page all come
    // from this result.
    const auto won = hasStars ? activityState->CommitRewards() : ActivityState::Stars();
    const int stars = won.acc;
    if (hasStars) {
        // Stays 0 when accuracy doesn't count, and SetStars then leaves a stored percentage of 0
        // or more alone.
        int percent = 0;
        if (hasAccuracy) {
            percent = Accuracy(*activityState);
            // With 2 right out of 3 and 1 wrong this reads 2/3 = 66%.
            globals.Set(Result::ratio_perc,
                        engine::Format("{}/{} = {}%", activityState->GetTotalCorrect(), questions, percent));
            globals.Set(Result::score, percent);
            globals.Set(Result::stars, stars);
            activityState->SetAccuracyPerc(percent);
        }
        SetStars(stars, percent);
        // A time is recorded only from the second completion on, and only while speed counts.
        if (!isFirstTime && activityState->IsSpeedActive())
            activityState->SetRecordedTime(activityState->GetTimeSpent());
    }

    AdventureRewardPopupParameters page;
    // Who plays for time alone earns no stars that could be required.
    const bool isJudged = questions != 0 && (hasAccuracy || !activityState->IsSpeedActive());
    // An adventure without questions can't be failed. If 2 stars are required, 1 star fails and 2
    // pass.
    page.failed = isJudged && stars < globals.Get<int>("sheet.config.required_stars_to_pass.value");
    page.isTutorial = isTutorial;
    // The tutorial keeps the page's default. Otherwise the activity's own count is used, and the
    // length of its word list only when that count isn't above 0.
    if (!isTutorial)
        page.newWordsNum =
            activity->unique_word_count > 0 ? activity->unique_word_count : int(activity->words_learned.size());
    page.conversationsNum = int(goals.size());
    // At the first completion it is enough that there were questions; later, accuracy has to be
    // active.
    page.showAccuracy = isFirstTime ? questions != 0 : hasAccuracy;
    page.showMods = activity->AllowMods();
    if (globals.Get<bool>("sheet.config.use_activity_icon_for_screens.value"))
        page.iconURL = dataProvider->Get<std::string>(Adventure::Activities::icon);
    page.accuracyStarsCount = stars;
    page.showSpeed = activityState->IsSpeedActive();
    page.speedElapsedTime = ActivityState::GetTimeFormat(activityState->GetTimeSpent());
    page.speedStarsCount = won.spd;
    page.showTrophy = won.duo > 0;
    page.trophyLevel = won.duo;

    const auto& quest = QuestModel::Instance().selectedQuest;
    // Runs only for a passed run, and before the page is created, so whatever the quest grants
    // comes first.
    if (!page.failed && quest)
        ExpressionEngine::Instance().tryEvaluate(quest->VO->onFinishActionsList, ExpressionOptions::GRANT_RESOURCES);
    const engine::Object* popup = PopupFactoryService::Instance().createAndAddPopup(
        page.failed ? "AdventureFailPage" : "AdventureRewardPage", Share(page), true);
    // Also the mark by which ShowEndAdventureUI knows that the run has been paid, and the handle
    // by which CleanGlobals closes the page. Null if no popup was created.
    resultsPage_ = popup ? popup->Get<AdventureRewardPopupView>() : nullptr;
    // Who fails for the first time gets the page's own time.
    if (resultsPage_ && !(page.failed && isFirstTime))
        resultsPage_->lifetime =
            isTutorial ? configValues.reward_popup_timeout_tutorial : configValues.reward_popup_timeout_normal;
    AdvAnalyticsService::Instance().LogEvent("ADVENTURE", "PLAY_COMPLETE", id, stars);
}

void AdvModel::SetStars(int stars, int percentCorrect) {
    // Keeps the best result. With 80 stored, 70 or 80 changes nothing, while 90 replaces both
    // values. The percentage alone decides, so the stars always belong to the percentage beside
    // them.
    if (!dataProvider || dataProvider->Get<int>(Adventure::Activities::perc) >= percentCorrect) return;
    dataProvider->Set(Adventure::Activities::stars, stars);
    dataProvider->Set(Adventure::Activities::perc, engine::Format("{}", percentCorrect));
}

// Meant for one call in a run, because it uses up what it reads: it stops the timer and drops the
// wrong answers. A second call would report a time of 0. The complete flag has to be set
// beforehand.
Json AdvModel::GatherStats() {
    Globals& globals = Globals::Instance();
    const Json stats = engine::JsonObject{
        {"id", id},
        {"type", IsAssessment() ? "assessment" : "adventure"},
        {"completed", complete},
        {"time", StopTimer("Active Adventure Time").value_or(0)},
        {"score", globals.Get<int>(Result::score)},
        {"stars", globals.Get<int>(Result::stars)},
        {"incorrect_answers", IncorrectAnswers()},
    };
    // The statistics hold copies by now, so the next run starts without these answers.
    globals.Set(Questions::INCORRECT_ANSWERS, nullptr);
    return stats;
}

void AdvModel::RestartAdventure() { QuitAdventure(true); }
void AdvModel::QuitAdventure() { QuitAdventure(false); }

void AdvModel::QuitAdventure(bool restart) {
    // The module is removed at the very end of this method, so quitting a second time stops here.
    if (!ModuleManagerService::Instance().Contains(moduleName)) return;
    // Whatever goes wrong on the way out, the player gets back to the map.
    const auto step = [](auto&& call) { engine::Guarded("quitting the adventure", call); };

    Log::Info("Quitting {}", moduleName);
    step([&] { EnableTouchTags(false); });
    IsCurrentLevelLoaded = false;
    Globals::Instance().Set(Vars::Adventure::IN_ADVENTURE, false);
    // Comes before the goals are left and the id is cleared, so positions and time are stored
    // while the run is still whole.
    step([&] { SaveRun(); });
    // Has to come before LeaveGoals, because the parameters of the report name the active goal.
    step([&] { ReportExit(); });
    step([&] { ClearAudio(); });
    step([&] { LeaveGoals(); });
    // No timing is sent if the timer wasn't running. Fractions of a millisecond are cut off:
    // 12.3456 seconds go out as 12345.
    if (const auto seconds = StopTimer("Adventure Play"))
        AdvAnalyticsService::Instance().LogTiming("ADVENTURE", int64_t(*seconds * 1000),
                                                  complete ? "COMPLETE_EXIT" : "EARLY_EXIT", id);
    // The sheet's actions are registered under this name and can't be called through it from here
    // on.
    ExpressionEngine::Instance().UnregisterDomain(moduleName);
    AudioManager::Instance().Clean();
    step([&] {
        BackgroundSceneModel& background = BackgroundSceneModel::Instance();
        background.UnloadImage();
        background.backgroundSceneLoaded = true;
        background.UnloadScene();
    });
    LoadingService::Instance().Hide();
    step([&] { QuestModel::Instance().Quit(); });
    AvatarTextureLibrary::Clear();
    step([&] {
        ManagerConfigModel& menus = ManagerConfigModel::Instance();
        menus.enableSkillSelection = true;
        menus.enableExitButton = false;
        menus.enableChangeCourseButton = true;
        // The switch shows how it stands when it goes off.
        QAModel::Instance().SetQaUIVisible(false);
        menus.enableQAUIButton = false;
        menus.enableTutorialButtonViews = false;
    });
    if (restart && dataProvider) {
        // Stored with the activity, so the mark outlasts this module and is there at the next
        // start.
        dataProvider->Set(Adventure::Activities::reset_on_start, true);
        MapModel& map = MapModel::Instance();
        // The launch waits until the map has the focus, when this run has been taken down. The
        // callback holds its own copy of the id, which is cleared below.
        map.QueueActionForFocus(
            engine::Callback<void()>::Of([&map, adventure = id] { map.LaunchAdventure(adventure); }));
    }
    // Runs after this method has returned. The id and the launch number are copied, because the
    // one is cleared below and the other may belong to a newer run by then.
    EventTimerService::RunOnce(
        engine::Callback<void()>::Of([this, adventure = id, launch = launch_] { CleanGlobals(adventure, launch); }),
        0.01);
    // Only after the reports and the callbacks above have used it. CleanGlobals compares against
    // it to see whether the same adventure is running again.
    id.clear();
    ModuleManagerService::Instance().Remove(moduleName);
}

// A finished tutorial and a regular adventure each report to messaging and the social network in
// their own way. A tutorial that was left early does neither and sends only the statistics and the
// exit event.
void AdvModel::ReportExit() {
    auto parameters = Points();
    const bool isTutorial = activityState && activityState->IsNewUserAdv();
    if (isTutorial && complete) {
        MessagingService& messages = MessagingService::Instance();
        // Without a messaging token the device token is neither read nor reported. The completion
        // and the topic below don't depend on it.
        if (!messages.GetMessagingToken(true).empty()) {
            const std::string token = EnvModel::Instance().PushNotificationDeviceToken();
            parameters["DEVICE_TOKEN"] = token;
            Provided<IAnalyticsService>::Instance().UpdateUser("DEVICE_TOKEN", token);
        }
        SocialNetworkService::Instance().LogTutorialCompletion(complete);
        messages.SubscribeToTopic(MessagingTopics::TUTORIAL, false);
    }
    if (!isTutorial && activity) {
        const bool isAssessment = activity->is_assesment;
        MessagingService::Instance().SubscribeToTopic(
            isAssessment ? MessagingTopics::ASSESSMENT : MessagingTopics::ADVENTURE, false);
        SocialNetworkService::Instance().LogAdventureCompletion(id, activity->name,
                                                                isAssessment ? "assessment" : "adventure", complete);
    }
    if (!complete) Dashboard::SendAdventureStats(GatherStats());
    AdvAnalyticsService::Instance().LogEvent("ADVENTURE", complete ? "COMPLETE_EXIT" : "EARLY_EXIT", id, 0, parameters);
}

// The arguments describe the run that was quit, while the fields may already belong to the next
// one.
void AdvModel::CleanGlobals(const std::string& adventure, int launch) {
    // Closed first, because the page's values are deleted below.
    if (resultsPage_ && resultsPage_->Showing()) resultsPage_->Close();
    // An adventure that has started since has keys of its own there.
    const bool isOver = launch == launch_;
    if (isOver) {
        GlobalsLookupX::DeleteTree(Vars::Adventure::Current::ROOT);
        GlobalsLookupX::DeleteTree(Result::root);
    }
    // Say park was quit at launch 3. If launch_ is still 3, its data goes. If town has started
    // since, park's data goes as well, because the ids differ. If park itself has started again,
    // the data is in use and stays.
    if (isOver || adventure != id)
        GlobalsLookupX::DeleteTree(engine::Format("sheet.adventure_activities.{}.data", adventure));
}

// Goals and bag are reset in any case. The rest needs the activity state, whose prefix leads to
// what SaveActorPositions stored for the actors.
void AdvModel::ClearState() {
    for (const auto& goal : goals) goal->reset(true);
    EmptyBag();
    if (!activityState) return;
    activityState->SetGoalsCompleted(0);
    activityState->clearModState();
    for (const auto& actor : actors) actor->ClearState(activityState->GetPersistencePrefix());
}

void AdvModel::SaveRun() {
    // When this is off, neither positions nor time are written, and what was stored earlier stays.
    if (!saveOnExit) return;
    SaveActorPositions();
    if (activityState) activityState->SaveTimeSpent();
}

void AdvModel::SaveActorPositions() {
    if (!activityState) return;
    // Uses the same prefix as ClearState, so a change here has to be made there too.
    for (const auto& actor : actors) actor->SaveState(activityState->GetPersistencePrefix());
}

}  // namespace game
