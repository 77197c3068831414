/*
 * Declares a step that has an actor play a spot's clip, with or without waiting for its end.
 */
#pragma once

#include "game/adventure/actions/script_action_base.h"
#include "game/adventure/actions/script_action_param.h"

namespace game {

// Named only in a shared_ptr here, so the full type isn't needed.
struct ActorAnimateParams;

/// "play_animation": somebody does, once, what a spot of the scene holds, such as waving.
class ScriptActionPlayAnimation : public ScriptActionBase {
public:
    static constexpr std::string_view ActionKey = "play_animation";

    explicit ScriptActionPlayAnimation(const ScriptActionArguments& arguments)
        : theAnimationID(arguments.params[0].String), theActor(arguments.params[1].Actor),
          waitForCompletion(arguments.params[2].Boolean) {}

    // Checks only that an ID is given; whether a spot has it shows in Execute.
    bool ValidateParams() override { return !theAnimationID.empty() && theActor; }
    bool Execute() override;
    void Abort() override;
    void Finish() override;

private:
    void OnAnimationComplete(const std::shared_ptr<ActorAnimateParams>& ended);

    std::string theAnimationID;
    std::shared_ptr<ActorVO> theActor;
    // When false, the script goes on as soon as the request is sent.
    bool waitForCompletion;
};

}  // namespace game
