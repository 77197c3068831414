#pragma once

#include "engine/core/task.h"
#include "game/adventure/actions/script_action_base.h"
#include "game/adventure/actions/script_action_param.h"

namespace game {

/// "spawn_item": puts a thing at its spot, or into the hand of the actor who is named there, in the place of an earlier
/// one. The camera may look at it for some seconds.
class ScriptActionSpawnItem : public ScriptActionBase {
public:
    static constexpr std::string_view ActionKey = "spawn_item";

    explicit ScriptActionSpawnItem(const ScriptActionArguments& arguments)
        : item(arguments.params[0].ScriptItem), focusOnItem(arguments.params[1].Boolean),
          focusTime(arguments.params[2].Integer) {}

    bool ValidateParams() override;
    bool Execute() override;
    /// What is put there; none when the script names no such thing.
    const std::shared_ptr<ScriptItemVO>& Thing() const { return item; }

    /// Puts it there as soon as its pack is on the device, and then calls back. What can't be had or placed is logged,
    /// and the item has no object then.
    static engine::Task<> Place(std::shared_ptr<ScriptItemVO> item, engine::Callback<void()> placed);

private:
    void OnPlaced();

    std::shared_ptr<ScriptItemVO> item;
    bool focusOnItem;
    int focusTime;
};

}  // namespace game
