#pragma once

#include "game/adventure/actions/script_action_base.h"
#include "game/adventure/actions/script_action_param.h"

namespace game {

/// "item_pickup_trigger": waits until the player walks into a thing, which then may go. One that isn't there, because
/// the search was left meanwhile, is put there first. What somebody holds is handed over at once.
class ScriptActionItemPickupTrigger : public ScriptActionBase {
public:
    static constexpr std::string_view ActionKey = "item_pickup_trigger";

    explicit ScriptActionItemPickupTrigger(const ScriptActionArguments& arguments)
        : item(arguments.params[0].ScriptItem), removeOnPickup(arguments.params[2].Boolean) {}

    /// The player goes about to find a thing.
    static bool IsSearchOn();

    bool ValidateParams() override { return item != nullptr; }
    bool Execute() override;
    /// The thing goes as if it had been picked up.
    void Abort() override;
    /// What goes once it is picked up; none when nothing does.
    std::shared_ptr<ScriptItemVO> TakenThing() const { return removeOnPickup ? item : nullptr; }

private:
    void OnPlaced();
    void ShowSought();
    void onItemTriggered(const std::string& itemID);
    void EndWait();

    std::shared_ptr<ScriptItemVO> item;
    bool removeOnPickup;
};

}  // namespace game
