/*
 * Gives one step of a goal's script its behaviour: whether it may run, which action it stands for,
 * how its answer is scored and what follows when it is done. ResolveData turns the goal and actor
 * ids into objects, while action() builds the action from its name and the five parameter texts.
 * The marker for the score lies in the save under the step's persistence id, beside its other
 * state, and not in this object.
 */
#include "game/adventure/records/script_element_vo.h"

#include "game/adventure/actions/script_action_factory.h"
#include "game/adventure/adv_model.h"

namespace game {

const std::shared_ptr<ScriptActionBase>& ScriptElementVO::action() {
    if (!action_)
        action_ = ScriptActionFactory::Create(
            Shared(), actionStr,
            {actionParam1Str, actionParam2Str, actionParam3Str, actionParam4Str, actionParam5Str});
    return action_;
}

bool ScriptElementVO::actionIsInput() const {
    const ScriptActionType* type = ScriptActionFactory::GetTypeFromActionName(actionStr);
    return type && type->isInput;
}

bool ScriptElementVO::isValid() const {
    if (actionConditional.empty()) return true;
    const auto result = Evaluate("conditional_expr", actionConditional);
    // A question is asked all the same: what follows it may wait for a right answer.
    return result ? result->boolResult : actionIsInput();
}

void ScriptElementVO::DoAccuracyScore(bool pass) {
    const auto& activity = AdvModel::Instance().activityState;
    if (!activity || !activity->IsAccActive()) return;
    const std::string marker = scalar.GetPersistenceId() + "_acc";
    // A step counts once: with the persistence id "a" the key "a_acc" is set after the first
    // answer, so a wrong try followed by a right one stays one wrong.
    if (PersistenceModel::main().getBool(marker)) return;
    if (pass)
        activity->IncTotalCorrect();
    else
        activity->IncTotalWrong();
    PersistenceModel::main().setBool(marker, true);
}

void ScriptElementVO::ClearAccuracyScore() {
    const auto& activity = AdvModel::Instance().activityState;
    if (activity && activity->IsAccActive())
        PersistenceModel::main().setBool(scalar.GetPersistenceId() + "_acc", false);
}

void ScriptElementVO::performOnCompleteActions() {
    if (onCompleteActionExpr.empty()) return;
    AdvModel::Instance().FillBag([this] { Evaluate("on_complete_actions", onCompleteActionExpr); });
}

void ScriptElementVO::ResolveData() {
    const AdvModel& model = AdvModel::Instance();
    goal = model.getGoalByID(goalStr);
    actor = model.getActorByID(actorStr);
    // FACE replaces DEFAULT only if the actor was found, so a camera type set in the sheet is
    // kept.
    if (actor && cameraType == CamType::DEFAULT) cameraType = CamType::FACE;
}

std::string ScriptElementVO::ToString() const {
    return engine::Format("[ScriptElementVO goal={}, actor = {}, action = {}]", goalStr, actorStr, actionStr);
}

}  // namespace game
