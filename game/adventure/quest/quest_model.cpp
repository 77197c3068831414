/*
 * Builds the quest from the loaded adventure's goals and keeps the player's progress through it.
 * PopulateQuests does this in one go: it makes the steps, links them to the quest, grants it and
 * then catches up with goals that are already complete. The views learn of changes through keys in
 * Globals, while they read the details from this model. StartUI and Quit enclose a run, and the
 * flag they set decides whether a root that loads late may stay.
 */
#include "game/adventure/quest/quest_model.h"

#include <algorithm>

#include "engine/core/log.h"
#include "game/adventure/adv_analytics_service.h"
#include "game/adventure/adv_model.h"
#include "game/adventure/adventure.h"
#include "game/core/modules/loading_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/store/vars.h"

namespace game {

using engine::Log;
using enum ObjectiveState;

namespace {

void Show(std::string_view key, bool visible) { Globals::Instance().Set(key, visible); }
bool IsShown(std::string_view key) { return Globals::Instance().Get<bool>(key); }

}  // namespace

bool QuestModel::questStatusVisible() const { return IsShown(Vars::Quest::UI::STATUS_VISIBLE); }
void QuestModel::SetQuestStatusVisible(bool visible) { Show(Vars::Quest::UI::STATUS_VISIBLE, visible); }
bool QuestModel::questIconVisible() const { return IsShown(Vars::Quest::UI::ICON_VISIBLE); }
void QuestModel::SetQuestIconVisible(bool visible) { Show(Vars::Quest::UI::ICON_VISIBLE, visible); }

// Only the model's own collections are emptied. The store holds the granted quest under CURRENT
// until Quit deletes it.
void QuestModel::Clear() {
    active.clear();
    Quests.clear();
    QuestSteps.clear();
    QuestList.clear();
    selectedQuest = nullptr;
}

void QuestModel::PopulateQuests() {
    AdvModel& adventure = AdvModel::Instance();
    std::shared_ptr<QuestVO> quest;
    // The first row of the sheet wins. Without rows a quest is made up, with the first goal's name
    // as its id, or the adventure's id if there are no goals.
    if (!QuestList.empty()) {
        quest = QuestList.front();
    } else {
        if (adventure.activity && adventure.activity->id() != "adventureTest")
            Log::Error("Quest doesn't have an id in activity '{}'", adventure.id);
        quest = std::make_shared<QuestVO>(adventure.goals.empty() ? adventure.id : GetGoalName(*adventure.goals[0]));
        quest->title = quest->id();
        quest->description = "This Quest was generated from goals not currently associated with a quest.";
    }
    quest->SetStatePrefix(adventure.ActiveMod());
    for (const auto& goal : adventure.goals) {
        // Of two goals with one id nobody could ever do the second.
        if (std::ranges::any_of(QuestSteps, [&](const auto& other) { return other->id() == goal->id(); })) continue;
        const auto& step = QuestSteps.emplace_back(std::make_shared<QuestStepVO>(goal->id()));
        step->descriptionStr = GetGoalName(*goal);
        // ResolveData finds the quest by this id, so it must be set before ResolveAllData.
        step->questId = quest->id();
    }
    // The order matters: a step joins its quest only if that is in `Quests` already, and the quest
    // should have its steps when it is granted. ResolveData appends, so running it again on the
    // same quest would list its steps twice.
    AddQuestVO(quest);
    ResolveAllData();
    grantQuest(quest->id());

    const auto& state = adventure.activityState;
    showGoalStatusAsGreyUntilAGoalisComplete = state && state->IsNewUserAdv();
    if (state) {
        // ClearState walks `active`, so it has to come after grantQuest. The loop below then
        // completes the steps of complete goals again.
        if (adventure.dataProvider->Get<bool>(Adventure::Activities::reset_on_start)) ClearState();
        state->SetGoalsTotal(int(adventure.goals.size()));
    }
    // The save may know more of the goals than of the quest.
    for (const auto& goal : adventure.goals) {
        if (!goal->isComplete()) continue;
        showGoalStatusAsGreyUntilAGoalisComplete = false;
        auto step = getActiveQuestStep(goal->id());
        // Rewarded steps are passed over, so a step that the save already knows as done is not
        // advanced a second time.
        if (step && step->progress && step->progress->state() != Rewarded) step->completeAndAdvance();
    }
}

// Either record is enough: the goal's own mark or the state of its step. A goal without a step
// counts by its mark alone.
bool QuestModel::IsDone(const GoalVO& goal) const {
    if (goal.isComplete()) return true;
    const auto step = getActiveQuestStep(goal.id());
    return step && step->progress && IsFinished(step->progress->state());
}

void QuestModel::AddQuestVO(const std::shared_ptr<QuestVO>& quest) { Quests[quest->id()] = quest; }

void QuestModel::ResolveAllData() {
    for (const auto& step : QuestSteps) step->ResolveData();
}

void QuestModel::TakeTexts(const List<std::shared_ptr<QuestVO>>& rows) {
    for (const auto& row : rows) {
        // Rows are matched by id, and those without a counterpart are ignored. A made-up quest is
        // not in `QuestList`, so its title stays, but its steps get their new names below.
        const auto quest = std::ranges::find(QuestList, row->id(), [](const auto& mine) { return mine->id(); });
        if (quest == QuestList.end()) continue;
        (*quest)->title_native = row->title_native;
        (*quest)->use_native_title = row->use_native_title;
        (*quest)->ResolveData();
    }
    for (const auto& step : QuestSteps)
        if (const auto goal = AdvModel::Instance().getGoalByID(step->id())) step->descriptionStr = GetGoalName(*goal);
}

void QuestModel::grantQuest(const std::string& questId) {
    const auto* quest = Quests.Find(questId);
    if (!quest || active.Has(questId)) return;
    const auto given = std::make_shared<ActiveQuest>(*quest);
    active[questId] = given;
    const ObjectiveState state = given->progress.state();
    // A quest that is new to the player or was left under way is announced as New again.
    if (state == NotAquired || state == InProgress) given->progress.SetState(New);
    if (!given->stepProgress.empty()) {
        ObjectiveProgress& first = given->stepProgress.front();
        if (first.state() == NotAquired) first.SetState(New);
        // An unrewarded first step makes the whole quest New, whatever was saved for it. With a
        // first step at Rewarded and the quest at Updated, for example, Updated stays.
        if (first.state() != Rewarded) given->progress.SetState(New);
    }
    selectedQuest = given;
    // The store is told last, because the icon bar redraws on this key and reads `active` while
    // doing so.
    Globals::Instance().Set(Vars::Quest::CURRENT, given);
}

// The result is a fresh wrapper around the shared step, made at each call, so callers should not
// compare or keep it as the step's identity.
std::optional<ActiveQuestStep> QuestModel::getActiveQuestStep(std::string_view goalId) const {
    const auto step = std::ranges::find(QuestSteps, goalId, [](const auto& vo) { return std::string_view(vo->id()); });
    return step == QuestSteps.end() ? std::nullopt : std::optional(ActiveQuestStep(*step));
}

// All steps are closed first and then the first one is opened, so three steps end up as New,
// NotAquired, NotAquired.
void QuestModel::ClearState() {
    for (const auto& [questId, quest] : active)
        for (ObjectiveProgress& step : quest->stepProgress) step.SetState(NotAquired);
    for (const auto& quest : QuestList) ActiveQuest(quest).progress.SetState(New);
    for (const auto& [questId, quest] : active)
        if (!quest->stepProgress.empty()) quest->stepProgress.front().SetState(New);
}

// Tries the wanted language, then the other one, then the id. With native goals on, an empty
// native name and the foreign name "Find the key", the result is "Find the key" and one warning.
std::string QuestModel::GetGoalName(const GoalVO& goal) const {
    const bool isNative = AdvModel::Instance().configValues.use_native_goals;
    const std::string& name = isNative ? goal.name_native : goal.name_foreign;
    if (!name.empty()) return name;
    if (isNative)
        Log::Warning("Goal does not have a native name: {}", goal.id());
    else
        Log::Warning("Goal does not have a foreign name: {}", goal.id());
    const std::string& other = isNative ? goal.name_foreign : goal.name_native;
    if (!other.empty()) return other;
    Log::Warning("Goal does not have any names set: {}", goal.id());
    return goal.id();
}

void QuestModel::GoToActivity(const std::string& goalId) {
    AdvModel& adventure = AdvModel::Instance();
    IAdvAnalyticsService& analytics = AdvAnalyticsService::Instance();
    // The click is logged before the goal starts. Goal "g1" in adventure "a2" gives the label
    // "g1_a2".
    analytics.LogEvent("GOAL", "CLICK_IN", goalId + "_" + adventure.id, 1, {{AdvAnalyticsConst::GOAL_ID, goalId}});
    analytics.LogScreen("go_button");
    adventure.StartGoal(goalId);
}

void QuestModel::StartUI() {
    // Views that the adventure before didn't wait for have come by now, and have gone again.
    isUIWanted_ = true;
    ModuleManagerService& modules = ModuleManagerService::Instance();
    // The flag above must be up before loading begins, since a root that starts while it is down
    // is destroyed.
    modules.LoadModule("QuestUI");
    modules.Focus(AdvModel::Instance().moduleName);
}

void QuestModel::Start() {
    LoadingService::Instance().Hide();
    ModuleManagerService::Instance().TurnOffNonMainUICameras();
    Log::Info("Starting Quest Pack Viewer");
}

void QuestModel::Start(engine::Object& root) {
    Start();
    context_ = &root;
    // Quit may have come while the module was loading; then the root that arrives is not wanted
    // any more.
    if (!isUIWanted_) engine::Destroy(&root);
}

void QuestModel::Quit() {
    Log::Info("Quitting {}", moduleName);
    Clear();
    Globals::Instance().Delete(Vars::Quest::CURRENT);
    // This turns away a root that is still to come, while the line below removes the one that is
    // already there.
    isUIWanted_ = false;
    engine::Destroy(context_.Get());
}

}  // namespace game
