/*
 * Hands the follower and its target to the model and finishes without waiting for anybody to move.
 */
#include "game/adventure/actions/script_action_follow.h"

#include "engine/core/log.h"
#include "game/adventure/adv_model.h"

namespace game {

bool ScriptActionFollow::Execute() {
    AdvModel& model = AdvModel::Instance();
    if (!followTarget) {
        engine::Log::Info("ScriptActionFollow: using Player as follow target -- actor {} will follow Player.",
                          theActor->name);
        // Looked up when the action runs, not when it is made, and kept for later runs.
        followTarget = model.getActorByID(model.playerActorId);
    }
    model.Follow({.actor = theActor, .actorFollowTarget = followTarget});
    Finish();
    return true;
}

}  // namespace game
