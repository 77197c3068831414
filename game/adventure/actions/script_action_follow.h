#pragma once

#include "game/adventure/actions/script_action_base.h"
#include "game/adventure/actions/script_action_param.h"

namespace game {

/// "follow": the actor goes where somebody goes, by default the player.
class ScriptActionFollow : public ScriptActionBase {
public:
    static constexpr std::string_view ActionKey = "follow";

    explicit ScriptActionFollow(const ScriptActionArguments& arguments)
        : theActor(arguments.actor), followTarget(arguments.params[0].Actor) {}

    bool ValidateParams() override { return theActor != nullptr; }
    bool Execute() override;

private:
    std::shared_ptr<ActorVO> theActor;
    std::shared_ptr<ActorVO> followTarget;
};

}  // namespace game
