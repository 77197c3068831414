#pragma once

#include "game/characters/movement/actor_controller_crossbar.h"
#include "game/characters/movement/i_actor_behavior.h"

namespace game {

/// What the controllers share whose actor stays where it is, in the way of others, and may repeat an animation there.
class StandingController : public engine::Component, public IActorBehavior {
public:
    /// Repeats an animation; none ends it.
    void SetAmbientAnim(std::shared_ptr<const engine::AnimationClip> clip);

    std::shared_ptr<AnimatorContext> GetAnimatorContext() const override { return animatorContext_; }

protected:
    void Start() override;
    virtual void SetUp(MovementContext& context) = 0;

    engine::Ref<ActorControllerCrossbar> crossbar_;
    /// Never none.
    std::shared_ptr<AnimatorContext> animatorContext_ = std::make_shared<AnimatorContext>();
};

}  // namespace game
