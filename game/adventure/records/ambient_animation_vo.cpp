/*
 * Ties an ambient animation to its goal, actor and successor, and evaluates its two expressions.
 * ResolveData looks the ids up in AdvModel, so the model's lists must be filled before it runs.
 */
#include "game/adventure/records/ambient_animation_vo.h"

#include "game/adventure/adv_model.h"

namespace game {

void AmbientAnimationVO::ResolveData() {
    const AdvModel& model = AdvModel::Instance();
    goal = model.getGoalByID(goalStr);
    actor = model.getActorByID(actorStr);
    // Held weakly, so two animations that name each other as next don't keep each other alive.
    nextAnim = model.getAmbientAnimationByID(nextAnimStr);
}

// An empty condition holds; one that can't be evaluated doesn't.
bool AmbientAnimationVO::isValid() const {
    if (conditional.empty()) return true;
    const auto result = Evaluate("conditional_expr", conditional);
    return result && result->boolResult;
}

void AmbientAnimationVO::performOnLoopActions() {
    if (!onLoopActionExpr.empty()) Evaluate("on_loop_actions", onLoopActionExpr);
}

std::string AmbientAnimationVO::ToString() const {
    return engine::Format("[AmbientAnimationVO goal={}, actor = {}, animation = {}]", goalStr, actorStr, animation);
}

}  // namespace game
