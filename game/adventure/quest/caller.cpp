/*
 * Walks the current goal's cast in order, passing over empty actors and the player's own; without
 * a goal there is nobody.
 */
#include "game/adventure/quest/caller.h"

#include "game/adventure/adv_model.h"
#include "game/adventure/records/goal_vo.h"

namespace game {

std::shared_ptr<ActorVO> Caller() {
    const AdvModel& model = AdvModel::Instance();
    if (!model.currentGoal) return nullptr;
    for (const auto& [actor, _] : model.currentGoal->cast)
        if (actor && actor->id() != model.playerActorId) return actor;
    return nullptr;
}

}  // namespace game
