/*
 * Keeps the state of a quest and of its steps under keys made from the quest's persistence id.
 * Steps are done in order: completeAndAdvance marks one as rewarded, and ActivateNextStep then
 * opens the first that isn't finished, or marks the whole quest as rewarded.
 */
#include "game/adventure/quest/active_quest.h"

#include <algorithm>

#include "engine/core/log.h"
#include "game/core/store/globals.h"
#include "game/core/store/vars.h"
#include "game/adventure/quest/quest_model.h"

namespace game {

using enum ObjectiveState;

namespace {

/// There is something that the player hasn't seen yet.
bool IsNews(ObjectiveState state) { return state == New || state == Updated; }

}  // namespace

bool ObjectiveProgress::ProgressViewed() {
    if (!IsNews(state())) return false;
    SetState(InProgress);
    return true;
}

void QuestProgress::updateProgress(int value) {
    if (value <= currentValue) return;
    currentValue = value;
    // With a target of 3, a value of 2 gives Updated and 3 gives FinishedNotRewarded. Before the
    // quest is given only the count changes.
    if (state != NotAquired && !IsFinished(state)) state = value == targetValue ? FinishedNotRewarded : Updated;
}

void QuestProgress::ProgressViewed() {
    if (IsNews(state)) state = InProgress;
}

ActiveQuest::ActiveQuest(std::shared_ptr<QuestVO> quest)
    : VO(std::move(quest)), progress(VO->GetPersistenceId() + "_state") {
    // The key holds the step's index, so reordering the steps gives their saved states to others.
    for (size_t i = 0; i < VO->steps.size(); ++i)
        stepProgress.emplace_back(engine::Format("{}_{}_stepstate", VO->GetPersistenceId(), i));
}

bool ActiveQuest::AllGaolsComplete() const {
    return std::ranges::all_of(stepProgress, [](const auto& step) { return IsFinished(step.state()); });
}

bool ActiveQuest::ActivateNextStep() {
    const auto next = std::ranges::find_if(stepProgress, [](const auto& step) { return !IsFinished(step.state()); });
    if (next == stepProgress.end()) {
        progress.SetState(Rewarded);
        return false;
    }
    // A step that is already open isn't announced again.
    if (next->state() == NotAquired) {
        next->SetState(New);
        progress.SetState(Updated);
        Globals::Instance().Set(Vars::Quest::CURRENT, VO);
    }
    QuestModel& model = QuestModel::Instance();
    if (model.autoPopStatusOnNewGoal) {
        model.SetQuestStatusVisible(true);
        model.SetQuestIconVisible(false);
    }
    return true;
}

ActiveQuestStep::ActiveQuestStep(std::shared_ptr<QuestStepVO> step) {
    const auto* found = step ? QuestModel::Instance().active.Find(step->questId) : nullptr;
    // A step that isn't in the quest gets the size of the list as its place, which the check below
    // turns away.
    const auto place = found ? size_t(std::ranges::find((*found)->VO->steps, step) - (*found)->VO->steps.begin()) : 0;
    if (!found || place >= (*found)->stepProgress.size()) {
        engine::Log::Warning("Could not figure out active quest");
        return;
    }
    quest = *found;
    progress = quest->stepProgress[place];
    stepVO = std::move(step);
}

bool ActiveQuestStep::completeAndAdvance() {
    // What belongs to no quest can't end one.
    if (!quest) return true;
    // Must come first, or ActivateNextStep would find this same step again.
    progress->SetState(Rewarded);
    return quest->ActivateNextStep();
}

}  // namespace game
