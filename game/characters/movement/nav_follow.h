#pragma once

#include "engine/physics/rigid_body.h"
#include "game/adventure/records/actor_vo.h"
#include "game/characters/movement/nav_controller.h"

namespace game {

/// Keeps a body at somebody's side: beside them while they stand, a little ahead while they walk.
class NavFollow : public NavController {
public:
    /// The fastest that it goes, as the animation's speed; 0 for no limit.
    float speedLimit = 0;

    /// None ends it.
    void Follow(std::shared_ptr<ActorVO> target);

protected:
    void Start() override;
    void Frame() override;

private:
    engine::Vec3 GetTargetLocation() const;
    void TakeBody();

    std::weak_ptr<ActorVO> targetActor_;
    engine::Ref<engine::Object> targetBody_;
    engine::Ref<engine::RigidBody> targetPhysicsBody_;
    /// The animation's speed.
    float pace_ = 0;
};

}  // namespace game
