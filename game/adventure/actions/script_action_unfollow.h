/*
 * Script action that takes its actor from the arguments and hands the work to the adventure model.
 */
#pragma once

#include "game/adventure/actions/script_action_base.h"
#include "game/adventure/actions/script_action_param.h"

namespace game {

/// "unfollow": the actor stays where it is.
class ScriptActionUnfollow : public ScriptActionBase {
public:
    static constexpr std::string_view ActionKey = "unfollow";

    explicit ScriptActionUnfollow(const ScriptActionArguments& arguments) : theActor(arguments.actor) {}

    // Execute doesn't look for null, so a missing actor has to be turned down here.
    bool ValidateParams() override { return theActor != nullptr; }
    bool Execute() override;

private:
    std::shared_ptr<ActorVO> theActor;
};

}  // namespace game
