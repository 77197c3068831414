#pragma once

#include "engine/animation/animator.h"

namespace game {

/// Tells the animator of an actor's body what the current movement controller wants to be seen, and puts the movements
/// that the adventure gives the actor into the animator's two free slots. Without an animator it does nothing.
class ActorAnimation : public engine::Component {
public:
    /// What the body shows. Its controller owns it and may change it at any time.
    struct AnimatorContext {
        /// Seconds in which the figure takes over another speed.
        float speedDampTime = 0.2f;
        float angularSpeedDampTime = 0.5f;
        bool raiseHand = false;
        bool jump = false;
        bool grounded = true;
        bool fly = false;
        bool sitOnGround = false;
        bool sitOnChair = false;
        /// Asks once for `customAnimTriggerClip`.
        bool customAnimTrigger = false;
        bool customAnimAmbient = false;
        /// Without it the other custom members do nothing.
        bool enableCustomAnimations = false;
        std::shared_ptr<const engine::AnimationClip> customAnimTriggerClip;
        std::shared_ptr<const engine::AnimationClip> customAnimAmbientClip;
        /// Seconds; 0 for not known.
        float customAnimTriggerDuration = 0;
        /// Seconds; below 0 for not known.
        float transitionToIdleDuration = 0.22f;
        /// Frames that an animation has waited for the two above.
        int invalidatedFrameCounter = 0;
        /// 1 is a walk and 2 a run.
        float moveX = 0;
        float moveY = 0;
        float spin = 0;
        float footStep = 0;

        void Merge(const AnimatorContext& other) { *this = other; }
    };

    /// After those of the frame that change the context.
    static constexpr int kLateOrder = 0;

    /// Never none.
    std::shared_ptr<AnimatorContext> context = std::make_shared<AnimatorContext>();
    float defaultTransitionDurationToIdle = 0.22f;

    /// Another context is shown at once.
    void SetContext(std::shared_ptr<AnimatorContext> animatorContext);
    /// Hands the context on to the animator.
    void SetVariables();
    /// Puts the context's clips into their slots; the body goes on with what it is doing.
    void CheckForNewCustomAnims();
    /// At each update of the animation that is played once: takes the body back to standing in time.
    void OnAnimationFrame(const engine::AnimatorStateInfo& stateInfo);

    float GetFootStep() const;
    void LogAnimatorState() const;

    engine::Animator* anim() const { return anim_.Get(); }
    /// The body that an animator belongs to; none when it is gone.
    static engine::Object* BodyOf(engine::Animator& animator);

    static constexpr auto Fields() {
        return ListFields(
            engine::Field("defaultTransitionDurationToIdle", &ActorAnimation::defaultTransitionDurationToIdle));
    }

protected:
    void Start() override;
    void LateFrame() override { SetVariables(); }

private:
    void CreateOverrideController();

    engine::Ref<engine::Animator> anim_;
    std::shared_ptr<const engine::AnimatorController> originalAnimatorController_;
    /// What is in the two slots.
    std::shared_ptr<const engine::AnimationClip> lastCustomAnimTriggerClip_, lastCustomAnimAmbientClip_;
};

}  // namespace game
