/*
 * Joins a step to its quest, looks up its text, and hands its requirements and finishing actions
 * to the expression engine.
 */
#include "game/adventure/quest/quest_step_vo.h"

#include <algorithm>

#include "game/core/store/globals.h"
#include "game/learning/expressions/expression_engine.h"
#include "game/adventure/quest/quest_model.h"

namespace game {

std::string QuestStepVO::description() const {
    // The suffix makes the text a link to a string; if nothing comes of it, the description is
    // empty.
    return getParsedLinkExprString(descriptionStr + "@string").value_or("");
}

bool QuestStepVO::requirementsMet() const {
    // A requirement holds if it yields an object or true. Without requirements the step is always
    // allowed.
    return std::ranges::all_of(requirements, [](const std::string& requirement) {
        const auto result = ExpressionEngine::Instance().evaluate(requirement, ExpressionOptions::ANY);
        return result.voResult || result.boolResult;
    });
}

void QuestStepVO::performOnFinishActions() const {
    ExpressionEngine::Instance().tryEvaluate(onFinishActionsList, ExpressionOptions::ANY);
}

void QuestStepVO::SetIsComplete(bool complete) {
    // An unchanged value is not written again, so the store's key is set only on a real change.
    if (isComplete() == complete) return;
    scalar.SetBoolValue(complete);
    Globals::Instance().Set("runtime.quest.current.completed", complete);
}

void QuestStepVO::ResolveData() {
    // Steps are listed in the order of these calls, and an unknown quest id is passed over
    // silently.
    if (const auto* quest = QuestModel::Instance().Quests.Find(questId)) (*quest)->steps.push_back(shared_from_this());
}

std::string QuestStepVO::ToString() const {
    return engine::Format("[QuestStep id={}, description = {}, requirements = {}, onFinishActionsList = {}]", id(),
                          description(), requirementsStr, onFinishActionsList);
}

}  // namespace game
