/*
 * Plays the first clip of a scene spot's animator on an actor, and may hold the script until it
 * ends. Execute finds the clip and sends the request; OnAnimationComplete or a time limit then
 * ends the wait. Finish and Abort both drop the listener.
 */
#include "game/adventure/actions/script_action_play_animation.h"

#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "game/adventure/adv_event.h"
#include "game/characters/animation/actor_animate_params.h"
#include "game/spots/art_code_contract_library.h"
#include "game/spots/art_labels.h"

namespace game {

using engine::Bind;

namespace {
/// Seconds that it may take until the movement begins.
constexpr float kLongestWait = 5;
}  // namespace

// When waiting, the limit is the clip's length plus 5 seconds, so a clip of 2 seconds holds the
// script for 7 at most. A missing animator, controller or clip is logged and finishes the step, so
// that the script isn't held up.
bool ScriptActionPlayAnimation::Execute() {
    const ArtCodeContract* spot =
        ArtCodeContractLibrary::Instance().FindOne(ArtLabels::GoalTriggeredAnimation, theAnimationID);
    const auto* animator = spot ? spot->object().Get<engine::Animator>() : nullptr;
    if (!animator || !animator->Controller()) {
        engine::Log::Error(
            "ScriptActionPlayAnimation: Could not find animator controller on Animator for animation id: {}",
            theAnimationID);
        Finish();
        return false;
    }
    const auto clips = animator->Clips();
    if (clips.empty()) {
        engine::Log::Warning("ScriptActionPlayAnimation: Could not find clip in controller: {}",
                             animator->Controller()->name);
        Finish();
        return false;
    }
    // Listening comes before the request, so an end that is reported during the dispatch isn't
    // missed.
    Listen(AdvEvent::ACTOR_ANIMATION_COMPLETE, Bind<&ScriptActionPlayAnimation::OnAnimationComplete>(Shared()));
    const ActorAnimateParams params{.type = ActorAnimateType::TRIGGERED,
                                    .actor = theActor,
                                    .clip = clips.front(),
                                    .ambientAnimVO = nullptr,
                                    .properties = spot->object().Get<AnimationProperties>()};
    Dispatcher::Instance().Dispatch(AdvEvent::ACTOR_ANIMATE, std::make_shared<ActorAnimateParams>(params));
    // Somebody without a body never ends it.
    if (!waitForCompletion || !theActor->sceneObject) Finish();
    // Nor does who is kept from it, by a way that they walk for example.
    if (IsRunning()) DelayAndFinish(clips.front()->length + kLongestWait);
    return true;
}

// Animations of other actors end here too, so the actor's ID is compared.
void ScriptActionPlayAnimation::OnAnimationComplete(const std::shared_ptr<ActorAnimateParams>& ended) {
    if (IsRunning() && waitForCompletion && ended->actor && ended->actor->id() == theActor->id()) Finish();
}

// Abort comes through here as well to remove the listener; aborted then keeps the base's Finish
// from running.
void ScriptActionPlayAnimation::Finish() {
    StopListening(AdvEvent::ACTOR_ANIMATION_COMPLETE, Bind<&ScriptActionPlayAnimation::OnAnimationComplete>(Shared()));
    if (!aborted) ScriptActionBase::Finish();
}
void ScriptActionPlayAnimation::Abort() {
    ScriptActionBase::Abort();
    Finish();
}

}  // namespace game
