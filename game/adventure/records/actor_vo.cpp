/*
 * Tells an actor's gender and keeps what an adventure saves of the actor. SaveState, SaveLeader
 * and ClearState all write to the one ActorSaveState that state() makes when it is first needed.
 */
#include "game/adventure/records/actor_vo.h"

#include "engine/text/text.h"
#include "game/adventure/adv_model.h"
#include "game/characters/actor_save_state.h"
#include "game/learning/game_config_model.h"

namespace game {

// For the player the gender cell is ignored. For others "M" and "Male" count in any case; anything
// else, an empty cell too, gives false.
bool ActorVO::isMale() const {
    if (id() == AdvModel::Instance().playerActorId) return GameConfigModel::Instance().isMale();
    const std::string lower = engine::text::Lower(gender);
    return lower == "m" || lower == "male";
}

ActorSaveState& ActorVO::state(const std::string& advId) {
    if (!state_) state_ = std::make_shared<ActorSaveState>(advId, id());
    return *state_;
}

void ActorVO::SaveState(const std::string& advId) {
    if (!isPlaced || !sceneObject) return;
    ClearState(advId);
    // Written after the clearing, which would wipe it. An actor on the start spot gets no position
    // unless save3DPosition is set.
    if (save3DPosition || currentPosition != position)
        state(advId).saveState(sceneObject->Position(), engine::Quat::Look(sceneObject->Forward()));
    SaveLeader(advId);
}

void ActorVO::SaveLeader(const std::string& advId) {
    // A leader whose record is gone counts as none.
    const auto followed = follow ? leader.lock() : nullptr;
    state(advId).SetFollowTarget(followed ? followed->id() : "");
    state(advId).SetHasFollowTarget(followed != nullptr);
}

void ActorVO::ClearState(const std::string& advId) { state(advId).Clear(); }

std::string ActorVO::ToString() const { return engine::Format("[Actor id={}]", id()); }

}  // namespace game
