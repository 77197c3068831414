#include <algorithm>

#include "game/adventure/actions/questions/script_action_input_base.h"
#include "game/adventure/actions/questions/script_action_prompt_correction.h"
#include "game/adventure/actions/script_action_factory.h"
#include "game/adventure/actions/script_action_follow.h"
#include "game/adventure/actions/script_action_inventory.h"
#include "game/adventure/actions/script_action_item_pickup_trigger.h"
#include "game/adventure/actions/script_action_spawn_item.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_finite_controller.h"
#include "game/adventure/adv_globals.h"
#include "game/adventure/adv_model.h"
#include "game/adventure/quest/quest_model.h"
#include "game/core/console/qrt_log.h"
#include "game/core/events/dispatcher.h"
#include "game/core/events/event_timer_service.h"
#include "game/learning/expressions/global_var_service.h"

namespace game {

using engine::Bind;
using engine::Log;

namespace {

void SetIndexChanged(bool changed) {
    GlobalVarService::Instance().Set(AdvGlobals::ScriptElementIndexChanged, changed);
}
bool HasIndexChanged() {
    const GlobalVar* variable = GlobalVarService::Instance().Get(AdvGlobals::ScriptElementIndexChanged);
    return variable && variable->boolVar;
}

/// The one that runs next, or runs; none when the goal has no such element.
std::shared_ptr<ScriptElementVO> CurrentElement(const GoalVO& goal) {
    const auto index = size_t(goal.currentScriptElementIndex());
    return index < goal.scriptElements.size() ? goal.scriptElements[index] : nullptr;
}

/// It asks for an answer, or for a thing.
bool IsQuestion(const ScriptElementVO& element) {
    return element.actionIsInput() || element.actionStr == ScriptActionInventory::ActionKey;
}

/// It has told the player that their answer wasn't heard.
bool IsAboutUnheard(const GoalVO& goal) {
    const auto index = size_t(goal.currentScriptElementIndex());
    return index > 0 && goal.scriptElements[index]->actionStr == ScriptActionPromptCorrection::ActionKey &&
           goal.scriptElements[index - 1]->actionIsInput() &&
           ScriptActionInputBase::IsUnheard(goal.scriptElements[index - 1]->actionData.value_or(0));
}

/// It can be said once more without anything else coming of it.
bool IsPlainLine(const ScriptElementVO& element) {
    return element.actionStr == ScriptActionPrompt::ActionKey && element.onCompleteActionExpr.empty();
}

/// It says who comes along to a search, or puts there what is looked for.
bool PreparesSearch(const ScriptElementVO& element) {
    return element.actionStr == ScriptActionFollow::ActionKey || element.actionStr == ScriptActionSpawnItem::ActionKey;
}

/// After a question that was passed over, which needs no correction.
bool IsQuestionNextOnPage(const GoalVO& goal) {
    for (auto i = size_t(goal.currentScriptElementIndex()) + 1; i < goal.scriptElements.size(); ++i) {
        const std::string& action = goal.scriptElements[i]->actionStr;
        const ScriptActionType* type = ScriptActionFactory::GetTypeFromActionName(action);
        if (type && type->usesUI && action != ScriptActionPromptCorrection::ActionKey) return type->isInput;
    }
    return false;
}

void SetIsCompletes(GoalVO& goal) {
    const auto done = size_t(goal.currentScriptElementIndex());
    for (size_t i = 0; i < goal.scriptElements.size(); ++i) goal.scriptElements[i]->SetIsComplete(i < done);
}

}  // namespace

void AdvModel::RunScriptElement() {
    const auto goal = activeGoal_;
    if (!goal) return;
    const auto element = CurrentElement(*goal);
    if (!element) {
        Log::Error("The goal {} has no script element {}", goal->id(), goal->currentScriptElementIndex());
        // Nothing would ever give the player the controls back.
        return EndGoalLater(false);
    }
    SetActiveScriptElement(element);
    SetActiveActor(element->actor ? element->actor : getActorByID(playerActorId));
    if (!element->isValid()) return CompleteScriptElement(true);
    element->action()->DoExecute(false);
    // It may have ended already, and the next one isn't to be skipped before it has begun.
    if (goal->skipGoal && activeGoal_ == goal && activeScriptElement_ == element) SkipCurrentElement();
}

void AdvModel::TakeUpThread() {
    const auto& elements = activeGoal_->scriptElements;
    const auto left = size_t(std::max(activeGoal_->currentScriptElementIndex(), 0));
    if (left == 0 || left >= elements.size()) return;
    size_t first = left;
    if (elements[left]->actionStr == ScriptActionPromptCorrection::ActionKey && elements[left - 1]->actionIsInput() &&
        elements[left]->isValid())
        --first;
    for (size_t i = 0; i < first; ++i) {
        if (!elements[i]->actionIsInput() || elements[i]->actionData || !elements[i]->isValid()) continue;
        auto* question = dynamic_cast<ScriptActionInputBase*>(elements[i]->action().get());
        // One that lacks something was never asked.
        if (question && question->ValidateParams()) question->Remember();
    }
    const bool isSearch = elements[first]->actionStr == ScriptActionItemPickupTrigger::ActionKey;
    if (isSearch || IsQuestion(*elements[first])) {
        size_t line = first;
        while (isSearch && line > 0 && PreparesSearch(*elements[line - 1])) --line;
        while (line > 0 && IsPlainLine(*elements[line - 1]) && !elements[line - 1]->isValid()) --line;
        if (line > 0 && IsPlainLine(*elements[line - 1])) first = line - 1;
    }
    if (first != left) ChangeScriptElement({.val = int(first), .absolute = true});
}

void AdvModel::RunNextElement() {
    if (!activeScriptElement_) RunScriptElement();
}

void AdvModel::CompleteScriptElement(bool wasSkipped) {
    const auto goal = activeGoal_;
    if (!goal) return LogFatalIssue("Could not find active goal!");
    const auto element = activeScriptElement_;
    if (!element) return LogFatalIssue("ScriptElementCompleteCommand: Could not find active script element!");
    element->SetIsComplete(true);
    // The page of the question before may have stayed for it.
    if (wasSkipped && element->actionIsInput() && !IsQuestionNextOnPage(*goal))
        engine::Guarded(element->actionStr, [&] {
            Dispatcher::Instance().Dispatch(AdvEvent::HIDE_CONVERSATION_UI);
            ClearSubtitle();
        });
    // Who closes the window now has this behind them, so its time counts too.
    if (activityState) activityState->SaveTimeSpent();
    SetActiveScriptElement(nullptr);

    SetIndexChanged(false);
    const bool isAssessment = IsAssessment();
    if (!wasSkipped && !isAssessment) element->performOnCompleteActions();
    // The expression has moved the script and runs the element there, or has left the goal.
    if (HasIndexChanged() || activeGoal_ != goal) return;

    // No expression brings a question back in an assessment, but this one has no answer yet.
    const int step = !wasSkipped && isAssessment && IsAboutUnheard(*goal) ? -1 : 1;
    if (goal->currentScriptElementIndex() + step >= int(goal->scriptElements.size())) {
        // The goal can't be left while it is being announced.
        if (isGoalChanging_) return EndGoalLater(true);
        return AdvFiniteController::main().state().GoalCompleted();
    }
    ChangeScriptElement({.val = step});
    EventTimerService::RunOnce(Bind<&AdvModel::RunNextElement>(this), 0);
}

void AdvModel::EndGoalLater(bool completed) {
    endingGoal_ = activeGoal_;
    isEndComplete_ = completed;
    EventTimerService::RunOnce(Bind<&AdvModel::EndGoal>(this), 0);
}

void AdvModel::EndGoal() {
    const auto goal = std::exchange(endingGoal_, {}).lock();
    if (!goal || goal != activeGoal_ || activeScriptElement_) return;
    if (isEndComplete_)
        AdvFiniteController::main().state().GoalCompleted();
    else
        DisengageGoal();
}

void AdvModel::ChangeScriptElement(const ChangeScriptElementParams& params) {
    if (!activeGoal_) return LogFatalIssue("Could not find active goal!");
    const int last = int(activeGoal_->scriptElements.size()) - 1;
    const int64_t index = params.absolute ? params.val : int64_t(activeGoal_->currentScriptElementIndex()) + params.val;
    activeGoal_->SetCurrentScriptElementIndex(int(std::clamp<int64_t>(index, 0, std::max(last, 0))));
    SetIsCompletes(*activeGoal_);
}

void AdvModel::SkipCurrentElement() {
    if (!activeGoal_) return LogFatalIssue("SkipCurrentScriptElementCommand: Could not find active goal");
    const auto element = CurrentElement(*activeGoal_);
    if (!element) return LogFatalIssue("SkipCurrentScriptElementCommand: Could not find active script element");
    // Between two elements there is nothing to skip.
    if (element != activeScriptElement_) return;
    element->action()->AbortAndFinish();
}

void AdvModel::SkipCurrentGoal() {
    if (!activeGoal_) return;
    activeGoal_->skipGoal = true;
    SkipCurrentElement();
}

void AdvModel::CHEAT_FinishGoal() {
    if (!activeGoal_ || !activeScriptElement_ || !cheatsEnabled) return;
    for (const auto& element : scriptElements) element->SetIsComplete(true);
    AdvFiniteController::main().state().GoalCompleted();
}

void AdvModel::LogFatalIssue(const std::string& message, const std::source_location& caller) {
    QRTLog::ShowFatalMessageToUser(message, engine::CurrentTrace(),
                                   {{"adv_mod_type", ActiveMod()}, {"adv_activity_id", id}}, caller);
}

List<std::shared_ptr<GoalVO>> AdvModel::completedGoals() const {
    List<std::shared_ptr<GoalVO>> completed;
    std::ranges::copy_if(goals, std::back_inserter(completed),
                         [](const auto& goal) { return QuestModel::Instance().IsDone(*goal); });
    return completed;
}

void AdvModel::ShowGoalID() {
    if (activeGoal_) Log::Info("{}_{}", activeGoal_->id(), activeGoal_->currentScriptElementIndex());
}

}  // namespace game
