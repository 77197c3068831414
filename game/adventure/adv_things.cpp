#include "game/adventure/actions/script_action_inventory.h"
#include "game/adventure/actions/script_action_item_pickup_trigger.h"
#include "game/adventure/actions/script_action_spawn_item.h"
#include "game/adventure/adv_globals.h"
#include "game/adventure/adv_model.h"
#include "game/adventure/quest/quest_model.h"
#include "game/learning/expressions/global_var_service.h"
#include "game/learning/resources/resource_model.h"

namespace game {

namespace {

/// The element's action if it is one of these. Makes no other.
template <class Action>
std::shared_ptr<Action> ActionAs(ScriptElementVO& element) {
    return element.actionStr == Action::ActionKey ? std::dynamic_pointer_cast<Action>(element.action()) : nullptr;
}

/// Whether the last thing that the scripts did with it was to put it there, not to take it away.
bool IsGivenOut(const AdvModel& model, const std::shared_ptr<ScriptItemVO>& thing) {
    bool isGivenOut = false;
    for (const auto& goal : model.goals) {
        const bool isDone = goal != model.activeGoal() && QuestModel::Instance().IsDone(*goal);
        for (const auto& element : goal->scriptElements) {
            if (!isDone && !element->isComplete()) continue;
            if (const auto spawn = ActionAs<ScriptActionSpawnItem>(*element); spawn && spawn->Thing() == thing)
                isGivenOut = true;
            if (const auto pickup = ActionAs<ScriptActionItemPickupTrigger>(*element);
                pickup && pickup->TakenThing() == thing)
                isGivenOut = false;
        }
    }
    return isGivenOut;
}

void TakeWhatIsAskedFor(const GoalVO& goal) {
    for (const auto& element : goal.scriptElements)
        if (const auto request = ActionAs<ScriptActionInventory>(*element); request && request->Thing())
            request->Thing()->SetCurrentCount(0);
}

}  // namespace

void AdvModel::TellWhatIsGot() const {
    for (const auto& element : scriptElements) {
        const auto request = ActionAs<ScriptActionInventory>(*element);
        const auto goal = element->goal.lock();
        if (!request || !request->Thing() || !goal) continue;
        const ResourceVO& thing = *request->Thing();
        GlobalVarService::Instance().Set(
            std::string(AdvGlobals::ThingGot) + thing.id(),
            thing.currentCount() > 0 || element->isComplete() || QuestModel::Instance().IsDone(*goal));
    }
}

void AdvModel::HandOutThings() {
    for (const auto& thing : scriptItems) {
        // What lies about is looked for, and each search puts it there itself.
        if (!getActorByID(thing->spawnLocation)) continue;
        const bool isHeld = IsGivenOut(*this, thing);
        if (isHeld && !thing->sceneObject) {
            ScriptActionSpawnItem::Place(thing, {}).Drop();
        } else if (!isHeld) {
            engine::Destroy(thing->sceneObject.Get());
            thing->sceneObject = nullptr;
        }
    }
}

bool AdvModel::EndReplay(GoalVO& goal) {
    if (goal.isComplete() || !QuestModel::Instance().IsDone(goal)) return false;
    goal.SetIsComplete(true);
    goal.SetCurrentScriptElementIndex(int(goal.scriptElements.size()) - 1);
    TakeWhatIsAskedFor(goal);
    return true;
}

void AdvModel::EmptyBag() const {
    for (const auto& goal : goals) TakeWhatIsAskedFor(*goal);
    for (const auto& thing : scriptItems)
        if (const auto found = ResourceModel::Instance().getResourceByID(thing->id())) found->SetCurrentCount(0);
}

}  // namespace game
