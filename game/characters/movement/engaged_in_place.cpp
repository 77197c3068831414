/*
 * Turns a standing actor by requests to the crossbar and hands it animations through the animator
 * context, where the trigger and its durations wait for the animation's driver.
 */
#include "game/characters/movement/engaged_in_place.h"

#include "engine/physics/physics.h"

namespace game {

void EngagedInPlace::LookAt(engine::Vec3 position) {
    if (!crossbar_) return;
    const engine::Vec3 up = -engine::Physics::Instance().gravity.Normalized();
    // Only the level part of the way counts, so the actor doesn't tilt: with up at (0, 1, 0), a
    // way of (3, 2, 4) becomes (3, 0, 4).
    const engine::Vec3 way = position - object().Position();
    crossbar_->SetRotation(this, engine::Quat::Look(way - up * Dot(way, up), up));
}

void EngagedInPlace::SetTriggeredAnim(std::shared_ptr<const engine::AnimationClip> clip,
                                      const AnimationProperties* props) {
    AnimatorContext& context = *animatorContext_;
    context.invalidatedFrameCounter = 0;
    // Compared by name, and before the next line replaces the old clip.
    const bool isSame = context.customAnimTriggerClip && clip && context.customAnimTriggerClip->name == clip->name;
    context.customAnimTriggerClip = std::move(clip);
    context.customAnimTrigger = true;
    if (props) {
        if (props->transitionToIdleDuration > 0.001f)
            context.transitionToIdleDuration = props->transitionToIdleDuration;
        if (props->animationLength > 0) context.customAnimTriggerDuration = props->animationLength;
    } else if (!isSame) {
        // The animation's driver puts its own in place.
        context.transitionToIdleDuration = -1;
    }
    TriggeredAnimationDone = false;
}

}  // namespace game
