/*
 * Switches its whole object off, not only the colliders, when a goal whose boundary equals its id
 * is completed.
 */
#include "game/presentation/displays/place/cage_view.h"

#include "game/adventure/adv_event.h"
#include "game/core/events/dispatcher.h"

namespace game {

void CageView::Start() {
    Dispatcher::Instance().AddListener(AdvEvent::MODEL_GOAL_COMPLETED, engine::Bind<&CageView::OnGoalCompleted>(this));
}

void CageView::OnGoalCompleted(const std::shared_ptr<GoalVO>& goal) {
    if (goal && goal->boundary == id) DisableColliders();
}

}  // namespace game
