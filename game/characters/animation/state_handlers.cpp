/*
 * Ties the animator state of a triggered animation to the actor that `BodyOf` gives for the
 * animator. While the state plays, each update hands its info to the actor's `ActorAnimation`.
 * When it is left, the done flag of `EngagedInPlace` is set, unless a triggered animation is still
 * current, next or asked for.
 */
#include "game/characters/animation/state_handlers.h"

#include "engine/core/log.h"
#include "game/characters/animation/actor_animation.h"
#include "game/characters/animation/actor_hash_ids.h"
#include "game/characters/movement/engaged_in_place.h"

namespace game {

void CustomTriggeredAnimHandler::Updated(engine::Animator& animator, const engine::AnimatorStateInfo& stateInfo) {
    const engine::Object* body = ActorAnimation::BodyOf(animator);
    ActorAnimation* animation = body ? body->Get<ActorAnimation>() : nullptr;
    if (!animation) return engine::Log::Warning("The scene object of the animating actor was not found");
    animation->OnAnimationFrame(stateInfo);
}

void CustomTriggeredAnimHandler::Left(engine::Animator& animator, const engine::AnimatorStateInfo&) {
    // Another one took its place, or is about to: it is that one's end that somebody waits for.
    const auto plays = [](const engine::AnimatorStateInfo& state) {
        return state.fullPath == ActorHashIDs::customTriggerState;
    };
    // The trigger is tested as well, since an animation that was asked for need not be the current
    // or the next state yet.
    if (plays(animator.State()) || plays(animator.NextState()) || animator.GetBool(ActorHashIDs::customAnimTrigger))
        return;
    const engine::Object* body = ActorAnimation::BodyOf(animator);
    EngagedInPlace* engaged = body ? body->Get<EngagedInPlace>() : nullptr;
    if (!engaged)
        return engine::Log::Warning("The scene object of the actor completing the triggered animation was not found");
    engaged->TriggeredAnimationDone = true;
}

}  // namespace game
