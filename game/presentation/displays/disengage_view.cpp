/*
 * Shows the children of its object while a goal is active and hides them otherwise. A click only
 * asks the model to leave the goal; the view changes when the events come back through the
 * dispatcher.
 */
#include "game/presentation/displays/disengage_view.h"

#include "engine/widgets/touch/activation.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/core/events/dispatcher.h"

namespace game {

using engine::Bind;

void DisengageView::Start() {
    if (button) button->onClick.Add(Bind<&DisengageView::OnClick>(this));
    Dispatcher& events = Dispatcher::Instance();
    events.AddListener(AdvEvent::GOAL_DISENGAGED, Bind<&DisengageView::OnDisengaged>(this));
    events.AddListener(AdvEvent::MODEL_GOAL_CHANGED, Bind<&DisengageView::OnGoalChanged>(this));
    // The events tell only of changes, so the state at the start is read from the model here.
    OnGoalChanged();
}

void DisengageView::OnClick() { AdvModel::Instance().DisengageGoal(); }
void DisengageView::OnGoalChanged() { SetVisible(AdvModel::Instance().activeGoal() != nullptr); }

void DisengageView::SetVisible(bool visible) {
    // Switches the children and leaves the object itself alone, as this component sits on it.
    for (engine::Object* part : object().Children()) engine::widgets::SetActive(*part, visible);
}

}  // namespace game
