#include <algorithm>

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

bool HasHappened(const ScriptElementVO& element) {
    const auto goal = element.goal.lock();
    return element.isComplete() || (goal && QuestModel::Instance().IsDone(*goal));
}

/// Whether the last thing that the scripts did with it was to put it there, not to take it away.
bool IsGivenOut(const AdvModel& model, const std::shared_ptr<ScriptItemVO>& thing) {
    bool isGivenOut = false;
    for (const auto& goal : model.goals) {
        for (const auto& element : goal->scriptElements) {
            if (!HasHappened(*element)) continue;
            if (const auto spawn = ActionAs<ScriptActionSpawnItem>(*element); spawn && spawn->Thing() == thing)
                isGivenOut = true;
            if (const auto pickup = ActionAs<ScriptActionItemPickupTrigger>(*element);
                pickup && pickup->TakenThing() == thing)
                isGivenOut = false;
        }
    }
    return isGivenOut;
}

/// Saved: how many of a thing in the bag the adventure has put there. The bag is the same in all play modes.
std::string GivenKey(const std::string& adventure, const ResourceVO& thing) {
    return engine::Format("{}_given_{}", adventure, thing.id());
}

void TakeBack(const std::string& adventure, ResourceVO& thing) {
    PersistenceModel& save = PersistenceModel::main();
    const std::string key = GivenKey(adventure, thing);
    const int given = std::min(save.getInt(key), thing.currentCount());
    save.setInt(key, 0);
    if (given > 0) thing.SetCurrentCount(thing.currentCount() - given);
}

void TakeWhatIsAskedFor(const std::string& adventure, const GoalVO& goal) {
    for (const auto& element : goal.scriptElements)
        if (const auto request = ActionAs<ScriptActionInventory>(*element); request && request->Thing())
            TakeBack(adventure, *request->Thing());
}

}  // namespace

void AdvModel::TellWhatHappened() const {
    GlobalVarService& variables = GlobalVarService::Instance();
    for (const auto& goal : goals)
        variables.Set(std::string(AdvGlobals::GoalDone) + goal->id(), QuestModel::Instance().IsDone(*goal));
    for (const auto& element : scriptElements) {
        const auto request = ActionAs<ScriptActionInventory>(*element);
        if (!request || !request->Thing()) continue;
        const ResourceVO& thing = *request->Thing();
        variables.Set(std::string(AdvGlobals::ThingGot) + thing.id(),
                      thing.currentCount() > 0 || HasHappened(*element));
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

void AdvModel::FillBag(const std::function<void()>& script) const {
    PersistenceModel& save = PersistenceModel::main();
    // The script may end the adventure.
    const std::string adventure = id;
    // What the player has of their own. It stays as it is, also when a script runs another one.
    List<std::pair<std::shared_ptr<ResourceVO>, int>> owned;
    for (const auto& thing : ResourceModel::Instance().resources)
        if (thing->isInventory)
            owned.emplace_back(thing, thing->currentCount() - save.getInt(GivenKey(adventure, *thing)));
    script();
    for (const auto& [thing, count] : owned)
        save.setInt(GivenKey(adventure, *thing), std::max(thing->currentCount() - std::max(count, 0), 0));
}

bool AdvModel::LeaveReplay(GoalVO& goal) const {
    if (goal.isComplete() || !QuestModel::Instance().IsDone(goal)) return false;
    goal.SetIsComplete(true);
    TakeWhatIsAskedFor(id, goal);
    return true;
}

void AdvModel::EmptyBag() const {
    for (const auto& goal : goals) TakeWhatIsAskedFor(id, *goal);
    for (const auto& thing : scriptItems)
        if (const auto found = ResourceModel::Instance().getResourceByID(thing->id())) TakeBack(id, *found);
}

}  // namespace game
