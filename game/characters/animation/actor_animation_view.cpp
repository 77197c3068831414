/*
 * Passes the animation requests for its actor on to the movement controllers of the same body,
 * which do the playing. The last ambient request is remembered, so that it can be withdrawn when a
 * goal with this actor in its cast becomes active and tried again when a goal is disengaged. A
 * one-off sets a waiting flag, which `Frame` checks against `EngagedInPlace` until the end can be
 * reported. Requests arrive on the global dispatcher for all actors, hence the comparison with
 * `actorID`.
 */
#include "game/characters/animation/actor_animation_view.h"

#include "engine/core/log.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/characters/movement/engaged_in_place.h"
#include "game/characters/movement/movement_disabled.h"
#include "game/core/events/dispatcher.h"

namespace game {

using engine::Bind;

void ActorAnimationView::Start() {
    engagedInPlace_ = Get<EngagedInPlace>();
    movementDisabled_ = Get<MovementDisabled>();
    auto& dispatcher = Dispatcher::Instance();
    dispatcher.AddListener(AdvEvent::ACTOR_ANIMATE, Bind<&ActorAnimationView::OnAnimate>(this));
    dispatcher.AddListener(AdvEvent::MODEL_GOAL_CHANGED, Bind<&ActorAnimationView::OnEngaged>(this));
    dispatcher.AddListener(AdvEvent::GOAL_DISENGAGED, Bind<&ActorAnimationView::OnDisengaged>(this));
}

void ActorAnimationView::OnAnimate(const engine::Value& payload) {
    const auto params = payload.Object<ActorAnimateParams>();
    if (!params) return engine::Log::Error("ACTOR_ANIMATE params is not ActorAnimateParams");
    if (!params->actor || params->actor->id() != actorID) return;
    switch (params->type) {
        case ActorAnimateType::AMBIENT: return startAmbientAnim(params->clip, params->actor, params->ambientAnimVO);
        case ActorAnimateType::TRIGGERED: return startTriggeredAnim(params->clip, params->properties.Get());
    }
}

// Without an `EngagedInPlace` nothing is played and no end is reported. That is also why `Frame`
// may use the controller unchecked while the flag is set. There is one flag, not a count: a second
// animation started before the first has ended shares a single report with it.
void ActorAnimationView::startTriggeredAnim(std::shared_ptr<const engine::AnimationClip> clip,
                                            const AnimationProperties* properties) {
    if (!engagedInPlace_) return;
    waitingForTriggeredAnimation_ = true;
    engagedInPlace_->SetTriggeredAnim(std::move(clip), properties);
}

// A request without a record replaces what is remembered, so nothing is resumed later, but it
// leaves alone what the controllers have now.
void ActorAnimationView::startAmbientAnim(std::shared_ptr<const engine::AnimationClip> clip,
                                          std::shared_ptr<ActorVO> actor, std::shared_ptr<AmbientAnimationVO> record) {
    ambientClip_ = std::move(clip);
    ambientActor_ = std::move(actor);
    ambientAnimVO_ = std::move(record);
    if (ambientAnimVO_ && ambientActor_) attemptResumeAmbientAnim();
}

void ActorAnimationView::attemptResumeAmbientAnim() {
    const std::string& location = ambientAnimVO_->actorLocation;
    // An empty location fits everywhere; "desk" fits only while the actor's current position is
    // "desk".
    const bool isInPlace = location.empty() || location == ambientActor_->currentPosition;
    const bool plays = isInPlace && ambientAnimVO_->isValid();
    if (!plays)
        engine::Log::Info("Not resuming ambient animation {} for actor {} because actor isn't in the right place or "
                          "conditional failed",
                          ambientClip_ ? ambientClip_->name : "", ambientActor_->name);
    // Both controllers get the same answer, so it doesn't matter which of them has the body. Null
    // withdraws an earlier clip, for instance after the actor has moved away.
    if (engagedInPlace_) engagedInPlace_->SetAmbientAnim(plays ? ambientClip_ : nullptr);
    if (movementDisabled_) movementDisabled_->SetAmbientAnim(plays ? ambientClip_ : nullptr);
}

bool ActorAnimationView::IsInCastOf(const GoalVO& goal) const {
    return std::ranges::any_of(goal.cast,
                               [&](const GoalVO::CastMember& member) { return member.actor->id() == actorID; });
}

// Takes the clip only from `EngagedInPlace`. The remembered request stays, which is what lets
// `OnDisengaged` bring it back.
void ActorAnimationView::OnEngaged() {
    const auto& goal = AdvModel::Instance().activeGoal();
    if (goal && IsInCastOf(*goal) && engagedInPlace_) engagedInPlace_->SetAmbientAnim(nullptr);
}

void ActorAnimationView::OnDisengaged(const engine::Value& payload) {
    const auto& played = AdvModel::Instance().activeGoal();
    // The goal in the payload may still be the active one and then doesn't count. If goal A ends
    // while B is active with this actor in its cast, the movement stays off; if A itself is still
    // active, it is tried again.
    const bool isNeeded = played && played != payload.Object<GoalVO>() && IsInCastOf(*played);
    if (!isNeeded && ambientAnimVO_ && ambientClip_) attemptResumeAmbientAnim();
}

void ActorAnimationView::Frame() {
    if (waitingForTriggeredAnimation_ && engagedInPlace_->TriggeredAnimationDone) TellTriggeredAnimationDone();
}

// The report is put off by a call with no delay, so that its listeners don't run in the middle of
// the body being switched off.
void ActorAnimationView::Disabled() {
    // The actor changed its body in the middle of an animation, whose end nobody would see any more.
    if (waitingForTriggeredAnimation_)
        CallLater(*this, Bind<&ActorAnimationView::TellTriggeredAnimationDone>(this), 0);
}

void ActorAnimationView::TellTriggeredAnimationDone() {
    // Both `Frame` and the delayed call can get here; whichever is first clears the flag, and the
    // other sends nothing.
    if (!std::exchange(waitingForTriggeredAnimation_, false)) return;
    auto done = std::make_shared<ActorAnimateParams>();
    done->type = ActorAnimateType::TRIGGERED;
    done->actor = AdvModel::Instance().getActorByID(actorID);
    Dispatcher::Instance().Dispatch(AdvEvent::ACTOR_ANIMATION_COMPLETE, done);
}

}  // namespace game
