/*
 * Keeps a script step open until the player triggers one particular thing. Execute subscribes,
 * publishes what is sought and then either has the thing placed, counts it as found at once, or
 * waits for the event. OnPlaced, onItemTriggered and Abort all pass through EndWait, which takes
 * back the listeners and the goal's currentItemTrigger that Execute set.
 */
#include "game/adventure/actions/script_action_item_pickup_trigger.h"

#include "engine/core/log.h"
#include "game/adventure/actions/script_action_spawn_item.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/adventure/quest/quest_model.h"
#include "game/core/store/text_ids.h"
#include "game/presentation/displays/hint_view.h"
#include "game/presentation/displays/place/script_item_view.h"
#include "game/presentation/displays/search_view.h"

namespace game {

using engine::Bind;

bool ScriptActionItemPickupTrigger::IsSearchOn() {
    // A goal that was left still has its last step.
    const AdvModel& model = AdvModel::Instance();
    const auto& element = model.activeScriptElement();
    return model.activeGoal() && element && element->actionStr == ActionKey;
}

bool ScriptActionItemPickupTrigger::Execute() {
    Listen(AdvEvent::SCRIPT_ITEM_TRIGGERED, Bind<&ScriptActionItemPickupTrigger::onItemTriggered>(Shared()));
    Listen(AdvEvent::TRANSLATED, Bind<&ScriptActionItemPickupTrigger::ShowSought>(Shared()));
    if (const auto& goal = AdvModel::Instance().activeGoal()) goal->currentItemTrigger = item;
    ShowSought();
    Dispatcher::Instance().Dispatch(AdvEvent::CHANGE_FOCUS, std::make_shared<FocusParams>());
    // Without an object the thing is placed first, and OnPlaced decides. An object without a
    // ScriptItemView, as PutInHand leaves it, counts as found at once; one with a view does so
    // only if the player already stands there.
    if (!item->sceneObject)
        ScriptActionSpawnItem::Place(item, DuringThisRun(Bind<&ScriptActionItemPickupTrigger::OnPlaced>(Shared())))
            .Drop();
    else if (const auto* view = item->sceneObject->Get<ScriptItemView>(); !view || view->isPlayerThere)
        onItemTriggered(item->id());
    return true;
}

void ScriptActionItemPickupTrigger::OnPlaced() {
    if (item->sceneObject && item->sceneObject->Get<ScriptItemView>()) return;
    // Nobody could ever walk into it: it isn't there, or somebody holds it.
    EndWait();
    Finish();
}

// An empty ID is logged but still ends the wait, so the script can't hang on it; another thing's
// ID is ignored.
void ScriptActionItemPickupTrigger::onItemTriggered(const std::string& itemID) {
    if (itemID.empty())
        engine::Log::Error("ScriptActionItemPickupTrigger: Error: Item was triggered, but ID was null or empty.");
    else if (itemID != item->id())
        return;
    EndWait();
    Finish();
}

// Runs again on TRANSLATED, so that the goal's name follows the language.
void ScriptActionItemPickupTrigger::ShowSought() {
    if (const auto& goal = AdvModel::Instance().activeGoal())
        Globals::Instance().Set(SearchView::SOUGHT, QuestModel::Instance().GetGoalName(*goal));
}

void ScriptActionItemPickupTrigger::EndWait() {
    StopListening(AdvEvent::SCRIPT_ITEM_TRIGGERED, Bind<&ScriptActionItemPickupTrigger::onItemTriggered>(Shared()));
    StopListening(AdvEvent::TRANSLATED, Bind<&ScriptActionItemPickupTrigger::ShowSought>(Shared()));
    // Clearing sceneObject makes a later Execute place the thing anew.
    if (removeOnPickup) {
        engine::Destroy(item->sceneObject.Get());
        item->sceneObject = nullptr;
    }
    Globals::Instance().Set(SearchView::SOUGHT, std::string());
    HintView::End(TextIds::nobodyKnows);
    if (const auto& goal = AdvModel::Instance().activeGoal()) goal->currentItemTrigger.reset();
}

void ScriptActionItemPickupTrigger::Abort() {
    ScriptActionBase::Abort();
    EndWait();
}

}  // namespace game
