/*
 * Publishes the target as the current speaker, announces the turn and finishes at once, without
 * waiting for it.
 */
#include "game/adventure/actions/script_action_look_at.h"

#include "game/adventure/adv_event.h"

namespace game {

bool ScriptActionLookAt::Execute() {
    Globals::Instance().Set("runtime.adv.speaker", lookTarget);
    Dispatcher::Instance().Dispatch(AdvEvent::LOOK_AT, std::make_shared<FollowParams>(theActor, lookTarget));
    Finish();
    return true;
}

}  // namespace game
