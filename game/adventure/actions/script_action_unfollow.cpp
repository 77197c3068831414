/*
 * Ends the actor's following through the adventure model and finishes within the same call.
 */
#include "game/adventure/actions/script_action_unfollow.h"

#include "game/adventure/adv_model.h"

namespace game {

bool ScriptActionUnfollow::Execute() {
    AdvModel::Instance().Unfollow(theActor);
    Finish();
    return true;
}

}  // namespace game
