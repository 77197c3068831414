/*
 * Hands the current context to the animator late in each frame and, when a custom animation is
 * asked for, first builds an override controller with its clip so that the state finds it in its
 * slot. While a one-off animation plays, `OnAnimationFrame` compares its normalized time with its
 * length and fades back to locomotion before the end. The context is shared with the controller
 * that owns it, and is written to here as well: the trigger is cleared, an unknown transition time
 * filled in and the waited frames counted.
 */
#include "game/characters/animation/actor_animation.h"

#include <unordered_map>

#include "engine/core/clock.h"
#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "game/characters/actor_view.h"
#include "game/characters/animation/actor_hash_ids.h"
#include "game/core/console/log_utils.h"

namespace game {

using engine::Log;
using Ids = ActorHashIDs;

namespace {
// Leads from an animator back to the body it was found below. Entries whose animator is gone stay
// until the next `Start` of any body sweeps them out.
struct ActorBodiesByAnimator {
    std::unordered_map<engine::Ref<engine::Animator>, engine::Ref<engine::Object>> bodies;
};

/// How long an animation may wait to be told how long it lasts.
constexpr int kMostInvalidatedFrames = 10;
}  // namespace

void ActorAnimation::Start() {
    anim_ = object().GetBelow<engine::Animator>();
    if (!anim_) return;
    auto& bodies = engine::Single<ActorBodiesByAnimator>().bodies;
    std::erase_if(bodies, [](const auto& entry) { return !entry.first; });
    bodies.emplace(anim_, object());
    // Kept because each override is built from this one, not from the override before it.
    originalAnimatorController_ = anim_->Controller();
    CreateOverrideController();
    Ids::GenerateNames();
}

engine::Object* ActorAnimation::BodyOf(engine::Animator& animator) {
    const auto& bodies = engine::Single<ActorBodiesByAnimator>().bodies;
    const auto found = bodies.find(animator);
    return found == bodies.end() ? nullptr : found->second.Get();
}

void ActorAnimation::CreateOverrideController() {
    // Each has both clips: one that had only the newer of them would lose the other, which counts as put in.
    anim_->SetController(originalAnimatorController_, {{"CustomTriggeredAnim", lastCustomAnimTriggerClip_},
                                                       {"CustomAmbientAnim", lastCustomAnimAmbientClip_}});
}

// Compares pointers, not contents: a change inside the same context is shown with the next late
// frame. The new context must not be null, since `SetVariables` reads it unchecked.
void ActorAnimation::SetContext(std::shared_ptr<AnimatorContext> animatorContext) {
    if (context == animatorContext) return;
    context = std::move(animatorContext);
    SetVariables();
}

void ActorAnimation::SetVariables() {
    // While the animator is off, nothing in the context is used up: a trigger set meanwhile stays
    // set and is played once the animator is on again.
    if (!anim_ || !anim_->IsOn()) return;
    anim_->SetBool(Ids::raiseHandBool, context->raiseHand);
    anim_->SetBool(Ids::jumpBool, context->jump);
    anim_->SetBool(Ids::groundedBool, context->grounded);
    anim_->SetBool(Ids::flyBool, context->fly);
    anim_->SetBool(Ids::sitOnGroundBool, context->sitOnGround);
    anim_->SetBool(Ids::sitOnChairBool, context->sitOnChair);
    const float seconds = engine::Clock::Instance().Frame();
    anim_->SetFloat(Ids::moveXFloat, context->moveX, context->speedDampTime, seconds);
    anim_->SetFloat(Ids::moveYFloat, context->moveY, context->speedDampTime, seconds);
    anim_->SetFloat(Ids::spinFloat, context->spin, context->angularSpeedDampTime, seconds);

    if (!context->enableCustomAnimations) return;
    if (context->customAnimTrigger) {
        // The clip goes in before the trigger is set, or the state would be entered with the
        // previous one. Clearing the flag afterwards makes one request play once, although the
        // context is handed on every frame.
        CheckForNewCustomAnims();
        anim_->SetTrigger(Ids::customAnimTrigger);
        context->customAnimTrigger = false;
    }
    // Only a change of the flag looks for a new clip here. If the ambient clip is exchanged while
    // the flag stays true, `CheckForNewCustomAnims` has to be called for it.
    if (anim_->GetBool(Ids::customAnimAmbientBool) != context->customAnimAmbient) {
        CheckForNewCustomAnims();
        anim_->SetBool(Ids::customAnimAmbientBool, context->customAnimAmbient);
    }
}

void ActorAnimation::CheckForNewCustomAnims() {
    // A context without a clip leaves the slot to the one that may still be playing there.
    const auto take = [](const auto& clip, auto& last) {
        if (!clip || clip == last) return false;
        last = clip;
        return true;
    };
    // Comes before the early return, so that `OnAnimationFrame` needn't wait for this value even
    // if neither clip is new.
    if (context->transitionToIdleDuration < 0) context->transitionToIdleDuration = defaultTransitionDurationToIdle;
    // Two statements on purpose: joined by `||`, a new triggered clip would keep the ambient one
    // from being taken.
    const bool isNewTriggered = take(context->customAnimTriggerClip, lastCustomAnimTriggerClip_);
    const bool isNewAmbient = take(context->customAnimAmbientClip, lastCustomAnimAmbientClip_);
    if (!isNewTriggered && !isNewAmbient) return;
    CreateOverrideController();
    anim_->Update(0);
}

void ActorAnimation::OnAnimationFrame(const engine::AnimatorStateInfo& stateInfo) {
    const float idle = context->transitionToIdleDuration, duration = context->customAnimTriggerDuration;
    int& waited = context->invalidatedFrameCounter;
    // Calls one to ten with an unknown time only count up; from the eleventh on, the branch below
    // gives up waiting and leads back to locomotion, unless a transition is already under way.
    if ((idle < 0 || duration == 0) && waited < kMostInvalidatedFrames) {
        Log::Info("ANIM FRAME: Invalidated by new incoming animation.  waiting for next frame...");
        ++waited;
        return;
    }
    if (waited >= kMostInvalidatedFrames) {
        if (anim_->IsInTransition()) return Log::Info("anim: waiting for idle...");
        Log::Warning("Timed out waiting for new incoming animation data.  Progressing...");
        anim_->CrossFade(Ids::locomotionState, 0.1f);
        return;
    }
    waited = 0;
    // With a duration of 2 and an idle time of 0.22, the fade starts at 2 * t >= 1.78, so at t =
    // 0.89, and gets 0.22 / 2 = 0.11, its share of the clip. The transition check keeps later
    // frames from starting it again, and a duration above 0 keeps the division valid.
    if (duration > 0 && !anim_->IsInTransition() && duration * stateInfo.normalizedTime >= duration - idle)
        anim_->CrossFade(Ids::locomotionState, idle / duration);
}

float ActorAnimation::GetFootStep() const { return anim_ ? anim_->GetFloat(Ids::footStepFloat) : 0; }

void ActorAnimation::LogAnimatorState() const {
    const auto* view = Get<ActorView>();
    if (!anim_ || !view || view->actorID != "COMPANION") return;
    std::string text = engine::Format("{} Animator: (speed {}) is currently on {}", view->actorID, anim_->speed,
                                      Ids::GetNameByHash(anim_->State().fullPath));
    if (anim_->IsInTransition())
        text += engine::Format(", transitioning: {} (normalized time {})", Ids::GetNameByHash(anim_->TransitionName()),
                               anim_->TransitionTime());
    LogExtensions::LogOnce(text);
}

}  // namespace game
