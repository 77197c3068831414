#pragma once

#include "game/adventure/records/goal_vo.h"
#include "game/characters/animation/actor_animate_params.h"

namespace game {

class EngagedInPlace;
class MovementDisabled;

/// Plays the movements that the adventure gives an actor: one that it repeats at its spot until a goal needs it, and
/// others once, whose end it reports with `AdvEvent::ACTOR_ANIMATION_COMPLETE`. Each body of an actor has one;
/// `actorID` is set right after it was added.
class ActorAnimationView : public engine::Component {
public:
    std::string actorID;

    /// `properties` are those of its spot, or none.
    void startTriggeredAnim(std::shared_ptr<const engine::AnimationClip> clip, const AnimationProperties* properties);
    /// Repeated for as long as the actor stands where the record says and its condition holds; see `OnDisengaged`.
    void startAmbientAnim(std::shared_ptr<const engine::AnimationClip> clip, std::shared_ptr<ActorVO> actor,
                          std::shared_ptr<AmbientAnimationVO> record);

protected:
    void Start() override;
    void Frame() override;
    void Disabled() override;

private:
    // What it hears.
    void OnAnimate(const engine::Value& payload);
    void OnEngaged();
    /// Whatever the condition asks for may have come about in any goal.
    void OnDisengaged(const engine::Value& payload);

    void attemptResumeAmbientAnim();
    bool IsInCastOf(const GoalVO& goal) const;
    void TellTriggeredAnimationDone();

    engine::Ref<EngagedInPlace> engagedInPlace_;
    engine::Ref<MovementDisabled> movementDisabled_;

    std::shared_ptr<AmbientAnimationVO> ambientAnimVO_;
    std::shared_ptr<const engine::AnimationClip> ambientClip_;
    std::shared_ptr<ActorVO> ambientActor_;
    bool waitingForTriggeredAnimation_ = false;
};

}  // namespace game
