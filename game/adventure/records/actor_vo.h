#pragma once

#include "engine/scene/object.h"
#include "game/adventure/records/adv_base_vo.h"

namespace game {

class ActorSaveState;
struct ITestActorVO;

/// Somebody who takes part in an adventure, the player included.
class ActorVO : public Adv::BaseVO {
public:
    /// The spot where the actor starts.
    std::string position;
    std::string name;
    std::string gender;
    /// The look; for the player the man's.
    std::string appearance;
    /// The player's look as a woman; empty for somebody with one body.
    std::string appearanceAlternative;
    /// Saved exactly, even on the start spot.
    bool save3DPosition = false;

    /// The spot where the actor stands or walks to.
    std::string currentPosition;
    std::weak_ptr<ActorVO> leader;
    /// Follows the leader.
    bool follow = false;
    /// Walks to `currentPosition`.
    bool navigate = false;
    /// Walks to `moveTarget`.
    bool moveTo = false;
    engine::Vec3 moveTarget;
    /// Takes part in the goal that is played.
    bool engaged = false;
    /// From how far away the actor runs.
    float runDistance = 0;
    float maxSpeed = 0;
    /// The body in use.
    engine::Ref<engine::Object> sceneObject;
    /// The same one twice for somebody with one body.
    engine::Ref<engine::Object> maleObject, femaleObject;
    /// The body was put where it belongs, with what was saved of it. Until then there is nothing to save.
    bool isPlaced = false;

    /// A new one, for an adventure that is put together in code; see `test_builders.h`.
    static ITestActorVO ID(std::string id);

    /// As the sheet says; for the player, as they have chosen.
    bool isMale() const;

    void ResolveData() override { currentPosition = position; }
    /// Made at the first call, whose key it keeps.
    ActorSaveState& state(const std::string& advId);
    /// Does nothing until the actor is placed.
    void SaveState(const std::string& advId);
    /// Of the state only who is followed: it is wanted also by who leaves before the first goal is done.
    void SaveLeader(const std::string& advId);
    void ClearState(const std::string& advId);
    std::string ToString() const override;

    static constexpr auto Fields();

private:
    std::shared_ptr<ActorSaveState> state_;
};

}  // namespace game
