/*
 * Connects a milestone to the resources and expressions that it names only by text. Resources are
 * looked up by id at each call, and the condition and the actions go to the expression engine, so
 * nothing is cached here.
 */
#include "game/learning/activities/progression_vo.h"

#include "engine/core/format.h"
#include "game/learning/expressions/expression_engine.h"
#include "game/learning/resources/resource_model.h"

namespace game {

std::shared_ptr<ResourceVO> ProgressionVO::targetResource() const {
    return ResourceModel::Instance().getResourceByID(targetResourceValue);
}
std::shared_ptr<ResourceVO> ProgressionVO::sourceResource() const {
    return ResourceModel::Instance().getResourceByID(sourceResourceValue);
}

// Without criteria the milestone is valid. An evaluation that yields no result counts as not
// valid, the same as a false one.
bool ProgressionVO::isValid() const {
    if (validCriteria.empty()) return true;
    const auto result = ExpressionEngine::Instance().tryEvaluate(validCriteria, ExpressionOptions::ANY);
    return result && result->boolResult;
}

void ProgressionVO::performOnCompleteActions() const {
    ExpressionEngine::Instance().tryEvaluate(onCompleteActions, ExpressionOptions::ANY);
}

std::string ProgressionVO::ToString() const {
    // A resource that isn't found appears as an empty text, so a milestone with an unknown id can
    // still be printed.
    const auto nameOf = [](const auto& resource) { return resource ? resource->ToString() : ""; };
    return engine::Format(
        "[Progression id = {}, targetResource = {}, targetThreshold = {}, sourceResource = {}, sourceThreshold = {}, "
        "validCriteria = {}, onCompleteActions = {}]",
        id(), nameOf(targetResource()), targetThreshold, nameOf(sourceResource()), sourceThreshold, validCriteria,
        onCompleteActions);
}

}  // namespace game
