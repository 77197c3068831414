/*
 * Declares a step for two actors: the script element's own, who turns, and the first parameter's,
 * who is looked at.
 */
#pragma once

#include "game/adventure/actions/script_action_base.h"
#include "game/adventure/actions/script_action_param.h"

namespace game {

/// "look_at": the actor turns to somebody.
class ScriptActionLookAt : public ScriptActionBase {
public:
    static constexpr std::string_view ActionKey = "look_at";

    explicit ScriptActionLookAt(const ScriptActionArguments& arguments)
        : theActor(arguments.actor), lookTarget(arguments.params[0].Actor) {}

    // Either may be none in the arguments, and Execute passes both on unchecked.
    bool ValidateParams() override { return theActor && lookTarget; }
    bool Execute() override;

private:
    std::shared_ptr<ActorVO> theActor;
    std::shared_ptr<ActorVO> lookTarget;
};

}  // namespace game
