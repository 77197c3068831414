/*
 * Carries out what follows at each turning point of an adventure: callers report it to
 * AdvGranularState, which passes it on to the controller or straight to AdvModel. InitToFree
 * readies the model once the sheet is in. A completed goal goes through
 * ConversationToGoalComplete, whose quest step decides whether play goes on or the end screen
 * comes up, and leaving that screen clears the state. The steps share AdvModel and QuestModel, so
 * their order matters.
 */
#include "game/adventure/adv_finite_controller.h"

#include "game/adventure/actions/script_action_factory.h"
#include "game/adventure/adv_analytics_service.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/adventure/adventure.h"
#include "game/adventure/qa_ui_interface_model.h"
#include "game/core/console/shell.h"
#include "game/core/events/dispatcher.h"
#include "game/core/persistence/persistence_model.h"
#include "game/learning/activities/objectives_model.h"
#include "game/adventure/quest/quest_model.h"
#include "game/map/map_model.h"

namespace game {

using engine::Log;

namespace {

constexpr int kLongestChain = 10'000;

/// Talks may be done out of turn, so it isn't always the one after the last. None when all are done.
std::shared_ptr<GoalVO> FirstOpenGoal(const std::shared_ptr<GoalVO>& first) {
    std::shared_ptr<GoalVO> open;
    int visited = 0;
    // The walk goes on after the open goal is found, so that a loop further along the chain is
    // reported too. With A done, B and C open, B is returned, and the same B comes back if C leads
    // round to A.
    for (auto goal = first; goal; goal = goal->nextGoal.lock()) {
        if (visited++ > kLongestChain) {
            Log::Error("Content contains infinite loop through goal.nextgoal");
            break;
        }
        if (!open && !QuestModel::Instance().IsDone(*goal)) open = goal;
    }
    return open;
}

}  // namespace

void AdvGranularState::StartCommandComplete() {
    AdvModel& model = AdvModel::Instance();
    model.StartSpreadsheetDownload(std::string(model.sheet));
}

void AdvGranularState::SpreadSheetLoaded() { control.InitToFree(); }

void AdvGranularState::RuleCheckComplete(bool passedCheck) {
    if (!passedCheck) {
        Log::Error("Rules check failed.");
        return AdvModel::Instance().KillAdventureOnLoadingFailed();
    }
    Log::Info("Rules check successful.");
    AdvModel::Instance().StartWorldSetup();
}

void AdvGranularState::WorldIsSetUp() { AdvModel::Instance().LoadAdventure(); }
void AdvGranularState::GoalCompleted() { control.ConversationToGoalComplete(); }
void AdvGranularState::CompleteExit(bool replay) { control.EndAdventureScreenToExit(replay); }

void AdvFiniteController::InitToFree() {
    AdvModel& model = AdvModel::Instance();
    if (model.activityState) {
        model.activityState->SetNumberOfQuestions(ScriptActionFactory::GetQuestionCount(model.scriptElements));
        if (model.dataProvider->Get<bool>(Adventure::Activities::reset_on_start)) model.ClearState();
    }
    QuestModel::Instance().PopulateQuests();
    // It has begun anew, and who launches it without a word goes on from there.
    if (model.activityState) model.dataProvider->Set(Adventure::Activities::reset_on_start, false);
    // The window may have been closed in the middle of one that was played once more.
    for (const auto& goal : model.goals)
        if (goal->currentScriptElementIndex() > 0) model.LeaveReplay(*goal);
    // Or over the results, and then the next run begins.
    if (!model.scriptElements.empty() && model.completedGoals().size() == model.goals.size()) {
        // With as many completed goals as there are goals, say 5 of 5, the last run is over.
        // Without clearing, ChooseFirstGoal would find no open goal. An adventure with no script
        // elements is left out, since 0 of 0 would match as well.
        model.ClearState();
        QuestModel::Instance().ClearState();
    }
    model.TellWhatHappened();
    QAUIInterfaceModel::Instance().SetModType(model.ActiveMod());
    ChooseFirstGoal();
    model.remainingTranslates = model.configValues.hint_count;
    Dispatcher::Instance().Dispatch(AdvEvent::MODEL_TRANSLATES_CHANGED);
    model.cheatsEnabled = model.configValues.dev_mode_enabled;
    model.playerActorId = model.configValues.player_actor;
    // Set last, so that whoever sees it finds the values above in place.
    model.spreadSheetLoaded = true;
}

// firstGoal stays the head of the chain, from which currentGoal is worked out again after a
// completed goal; currentGoal is null when all along the chain are done.
void AdvFiniteController::ChooseFirstGoal() {
    AdvModel& model = AdvModel::Instance();
    model.firstGoal = model.getGoalByID(model.configValues.first_goal);
    model.currentGoal = FirstOpenGoal(model.firstGoal);
    model.companionId = model.configValues.companion_actor;
}

// The goal stays the active one until all that belongs to its end has happened, the end screen included.
void AdvFiniteController::ConversationToGoalComplete() {
    AdvModel& model = AdvModel::Instance();
    const std::shared_ptr<GoalVO> goal = model.activeGoal();
    if (!goal) return Log::Error("A goal is complete that nobody plays");
    model.currentGoal = FirstOpenGoal(model.firstGoal);
    auto step = QuestModel::Instance().getActiveQuestStep(goal->id());
    goal->performOnCompleteActions();
    updateGoalCompleteCount();
    Dispatcher::Instance().Dispatch(AdvEvent::MODEL_GOAL_COMPLETED, goal);
    CheckAdvComplete(std::move(step));
    AdvAnalyticsService::Instance().LogEvent("GOAL", "PLAY_COMPLETE", goal->id(), 0);
    // DisengageGoal clears the active goal, so it waits until the step has been judged and the
    // completion logged; the exit it logs itself then follows PLAY_COMPLETE.
    model.DisengageGoal();
    Dispatcher::Instance().Dispatch(ObjectiveEvents::MODEL_ACTIVITY_CHANGED);
}

// The number is counted afresh, not raised by one, so calling this twice changes nothing.
void AdvFiniteController::updateGoalCompleteCount() {
    const AdvModel& model = AdvModel::Instance();
    if (!model.activityState) return;
    model.activityState->SetGoalsCompleted(int(model.completedGoals().size()));
    QuestModel::Instance().showGoalStatusAsGreyUntilAGoalisComplete = false;
}

// A goal without an active quest step lets play go on. With a step, completeAndAdvance acts and
// answers in one call, false bringing the end screen, so it must be called once per completion.
void AdvFiniteController::CheckAdvComplete(std::optional<ActiveQuestStep> step) {
    const bool goesOn = !step || step->completeAndAdvance();
    goesOn ? GoalCompleteToFree() : GoalCompleteToEndAdventureScreen();
}

// Who closes the window doesn't leave the adventure first.
void AdvFiniteController::GoalCompleteToFree() {
    AdvModel::Instance().SaveActorPositions();
}

void AdvFiniteController::GoalCompleteToEndAdventureScreen() {
    AdvModel& model = AdvModel::Instance();
    // Read before it is raised: the first time gives 0, stores 1 and queues the reward, the second
    // gives 1, stores 2 and queues nothing.
    const int completions = model.dataProvider->Get<int>(Adventure::Activities::complete_count);
    model.activityState->SetAdvCompleteCount(completions + 1);
    model.dataProvider->Set(Adventure::Activities::complete_count, completions + 1);
    model.activityState->SetComplete();
    if (completions == 0) {
        Shell::New()->Queue(model.dataProvider->Get<std::string>(Adventure::Activities::first_time_reward));
        using Action = engine::Callback<void()>;
        MapModel& map = MapModel::Instance();
        // The adventure's id is copied into both actions, since they run later, when this model
        // may hold another.
        map.QueueActionForFocus(Action::Of([&map, adventure = model.id] { map.FocusAdventure(adventure, false); }));
        map.QueueActionForFocus(Action::Of([&map, adventure = model.id] { map.Advance(adventure, false); }));
    }
    model.ShowEndAdventureUI();
}

void AdvFiniteController::EndAdventureScreenToExit(bool replay) {
    AdvModel& model = AdvModel::Instance();
    model.saveOnExit = false;
    model.ClearState();
    QuestModel::Instance().ClearState();
    Dispatcher::Instance().Dispatch(ObjectiveEvents::MODEL_ACTIVITY_CHANGED);
    model.QuitAdventure(replay);
    // Pushed last, after the state has been cleared and the adventure quit.
    PersistenceModel::main().RemotePush();
}

}  // namespace game
