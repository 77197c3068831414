/*
 * Takes the player into a goal and out of it again. StartGoal begins a goal without a location
 * where the cast stands or after a teleport; for any other it keeps the goal in nextGoal_ and
 * sends the player off, and NavigationComplete leads from there to EngageGoal, which hands the
 * goal to gathering_ and locks the controls. DisengageGoal is the way back: it releases the goal's
 * actions and cast and returns the controls. Since arrival engages whatever nextGoal_ holds,
 * whoever calls off a walk must clear nextGoal_ first.
 */
#include "engine/physics/rigid_body.h"
#include "engine/scene/world.h"
#include "engine/widgets/touch/touch_area.h"
#include "game/adventure/actions/script_action_base.h"
#include "game/adventure/adv_analytics_service.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/characters/movement/actor_movement.h"
#include "game/core/events/event_timer_service.h"
#include "game/adventure/quest/quest_model.h"
#include "game/learning/resources/resource_model.h"
#include "game/menus/manager_config_model.h"
#include "game/presentation/displays/words/vocab_label_model.h"
#include "game/spots/art_labels.h"
#include "game/ui/effect_sounds.h"

namespace game {

using engine::Bind;
using engine::Log;

namespace {

/// Two who are further apart don't talk.
constexpr float kTalkingDistance = 6;
/// Two who set off so near to each other get in each other's way, unless one goes first by some seconds.
constexpr float kSideBySide = 3;
constexpr double kAfterYou = 0.9;

Dispatcher& Events() { return Dispatcher::Instance(); }

}  // namespace

void AdvModel::StartGoal(const std::string& goalId) {
    if (goalId.empty()) return Log::Error("Please pass a goal id string to GoalStartCommand");
    const auto goal = getGoalByID(goalId);
    if (!goal) return Log::Error("PCould not find goal with id: {}", goalId);
    // Once more, it begins at its start.
    if (goal != activeGoal_ && QuestModel::Instance().IsDone(*goal)) goal->reset(false);
    if (!std::exchange(sessionFirstGoalEngaged, true))
        AdvAnalyticsService::Instance().LogEvent("ADVENTURE", "PLAY_START", goalId, 0);
    if (goal->location.empty()) {
        GiveUpNextGoal();
        LeaveOtherGoals(*goal);
        // This has to follow LeaveOtherGoals, as DisengageGoal ends by showing the icon again.
        QuestModel::Instance().SetQuestIconVisible(false);
        // False means that nobody had to be moved, and the goal is active at once. Otherwise a
        // teleport was asked for, and gathering_ gets the goal to begin the search.
        if (!GatherForSearch(*goal)) return SetActiveGoal(goal);
        gathering_.BeginSearch(goal);
        return;
    }
    const GoalVO::CastMember* member = PlayersPart(*goal);
    if (!member) return Log::Error("Could not find {} in cast for {}", playerActorId, goal->location);
    const auto player = member->actor;
    if (!Gathering::FindSpot(member->spot))
        return Log::Error("Could not find ArtCodeContract goal player position for {}", goal->location);
    SetNextGoal(nullptr);
    SetNextGoal(goal);
    // Who goes to talk looks for words no longer, and would find no way on afterwards.
    if (Globals::Instance().Get<bool>("runtime.touchtag.enabled")) EnableTouchTags(false);
    // The goal is stored before the walk is announced, because NavigationComplete engages what it
    // finds in nextGoal_ and would find nothing.
    Navigate({.actorID = player->id(), .destinationLocationLabel = member->spot});
    // Who comes along sets off soon, so that the player needn't wait there.
    const auto companion = getActorByID(companionId);
    const engine::Object *self = player->sceneObject.Get(), *other = companion ? companion->sceneObject.Get() : nullptr;
    // At 2 apart the companion waits 0.9 seconds; at exactly 3 both set off at once, as they do
    // when either has no scene object.
    if (self && other && Distance(self->Position(), other->Position()) < kSideBySide)
        EventTimerService::RunOnce(Bind<&AdvModel::SendCompanion>(this), kAfterYou);
    else
        SendCompanion();
    // Nobody would arrive where no way leads, so the goal is engaged right here. That clears
    // nextGoal_, and a companion still waiting for the timer then stays put.
    if (!Gathering::CanWalk(*player, member->spot)) EngageGoal(goal);
}

// It may run from the timer, after the player has changed plans, so it reads nextGoal_ and the
// companion afresh and sends nobody if either is gone.
void AdvModel::SendCompanion() {
    // Who follows the player anyway knows the way.
    const auto companion = getActorByID(companionId);
    const GoalVO::CastMember* partner =
        nextGoal_ && companion && !companion->follow ? nextGoal_->FindCast(*companion) : nullptr;
    if (partner && Gathering::FindSpot(partner->spot))
        Navigate({.actorID = companion->id(), .destinationLocationLabel = partner->spot});
}

void AdvModel::GiveUpNextGoal() {
    if (!nextGoal_) return;
    // Cleared before NavigationComplete, which for the player would otherwise go on through
    // ActorGoalEntered and engage the goal just given up.
    SetNextGoal(nullptr);
    for (const std::string& one : {playerActorId, companionId})
        if (const auto actor = getActorByID(one); actor && actor->navigate) NavigationComplete(one);
}

// GiveUpNextGoal ends only walks towards a goal. A free walk begun by MoveTo has moveTo set and no
// next goal, so it is ended separately; nextGoal_ is empty by then and nothing gets engaged.
void AdvModel::StayHere() {
    GiveUpNextGoal();
    gathering_.End();
    if (const auto player = getActorByID(playerActorId); player && player->moveTo) NavigationComplete(playerActorId);
}

// Answers whether a teleport was asked for. If one of the cast is 7 away from the player,
// everybody with a spot and a scene object is moved; if all are within 6, only those who cannot
// walk to their spot.
bool AdvModel::GatherForSearch(const GoalVO& goal) {
    const auto player = getActorByID(playerActorId);
    const engine::Object* self = player ? player->sceneObject.Get() : nullptr;
    const bool areApart = self && std::ranges::any_of(goal.cast, [&](const GoalVO::CastMember& one) {
        const engine::Object* other = one.actor->sceneObject.Get();
        return other && Distance(other->Position(), self->Position()) > kTalkingDistance;
    });
    List<TeleportParams> list;
    for (const auto& [actor, spotId] : goal.cast)
        if (const engine::Object* spot = Gathering::FindSpot(spotId);
            spot && actor->sceneObject && (areApart || !Gathering::CanWalk(*actor, spotId)))
            list.push_back({actor->sceneObject, spot->Position(), ActorMovement::FacingOf(*spot)});
    if (list.empty()) return false;
    Teleport(list);
    return true;
}

void AdvModel::StartTestGoal(const std::string& goalId) {
    if (goalId.empty()) return Log::Error("Please pass a goal id string to TestStartGoalCommand");
    const auto goal = getGoalByID(goalId);
    if (!goal) return Log::Error("TestStartGoalCommand: Could not find goal with id: {}", goalId);
    const GoalVO::CastMember* member = PlayersPart(*goal);
    // Checked before anybody is moved, so that a goal which StartGoal would refuse for want of a
    // spot leaves the cast where it is.
    if (!goal->location.empty() && (!member || !Gathering::FindSpot(member->spot)))
        return Log::Error("TestStartGoalCommand: Could not find ArtCodeContract goal player position for {}",
                          goal->location);
    for (const auto& [actor, spotId] : goal->cast) {
        const engine::Object* spot = Gathering::FindSpot(actor->position);
        auto* body = spot && actor->sceneObject ? actor->sceneObject->GetBelow<engine::RigidBody>() : nullptr;
        if (!body) continue;
        body->object().SetPosition(spot->Position());
        body->object().SetRotation(spot->Rotation());
    }
    StartGoal(goalId);
}

// The walk itself isn't done here: the order is noted on the actor and announced. From then on
// currentPosition names the destination, even while the actor is still on the way.
void AdvModel::Navigate(const NavigateParams& params) {
    const auto actor = getActorByID(params.actorID);
    if (!actor) return Log::Error("Navigate data missing");
    actor->moveTo = false;
    actor->currentPosition = params.destinationLocationLabel;
    actor->navigate = true;
    Events().Dispatch(ActorEvents::NAV_CHANGED, actor);
    if (actor->id() == playerActorId) isPlayerMoving = true;
}

void AdvModel::MoveTo(const NavigateParams& params) {
    const auto actor = getActorByID(params.actorID);
    if (!actor) return Log::Error("Navigate data missing");
    const bool isPlayer = actor->id() == playerActorId;
    // For the player both the model's switch, which EngageGoal turns off, and the configuration
    // must allow it; otherwise the request is dropped without a word. Other actors aren't held
    // back.
    if (isPlayer && !(freeNavEnabled() && configValues.free_navigation_enabled)) return;
    actor->moveTarget = params.position;
    actor->moveTo = true;
    Events().Dispatch(ActorEvents::MOVE_CHANGED, actor);
    if (!isPlayer) return;
    isPlayerMoving = true;
    // Who walks elsewhere has dropped the goal; left in place, it would be engaged at the end of
    // this walk.
    SetNextGoal(nullptr);
}

void AdvModel::NavigationComplete(const std::string& actorId) {
    const auto actor = getActorByID(actorId);
    if (!actor) return;
    actor->moveTo = false;
    actor->navigate = false;
    Events().Dispatch(ActorEvents::NAV_CHANGED, actor);
    if (actorId != playerActorId) return;
    isPlayerMoving = false;
    ActorGoalEntered(actorId);
}

void AdvModel::ActorGoalEntered(const std::string& actorId) {
    if (actorId != playerActorId || !nextGoal_) return;
    EffectSounds::Instance().Play("found goal");
    EngageGoal(nextGoal_);
}

// A null target stops the following and clears the leader, whereas Unfollow leaves the leader in
// place.
void AdvModel::Follow(const FollowParams& params) {
    if (!params.actor) return Log::Error("Follower data missing");
    params.actor->leader = params.actorFollowTarget;
    params.actor->follow = params.actorFollowTarget != nullptr;
    if (activityState) params.actor->SaveLeader(activityState->GetPersistencePrefix());
    Events().Dispatch(ActorEvents::FOLLOW_CHANGED, params.actor);
}

void AdvModel::Unfollow(const std::shared_ptr<ActorVO>& actor) {
    if (!actor) return Log::Error("Follower data missing");
    actor->follow = false;
    if (activityState) actor->SaveLeader(activityState->GetPersistencePrefix());
    Events().Dispatch(ActorEvents::FOLLOW_CHANGED, actor);
}

// The goal comes by value because ActorGoalEntered passes nextGoal_ itself, which is cleared below
// while the goal is still needed.
void AdvModel::EngageGoal(std::shared_ptr<GoalVO> goal) {
    if (!goal) return Log::Error("Pass a goal to the engage command please");
    LeaveOtherGoals(*goal);
    ManagerConfigModel::Instance().enableTutorialButtonViews =
        QuestModel::Instance().showGoalStatusAsGreyUntilAGoalisComplete;
    SetNextGoal(nullptr);
    gathering_.Begin(std::move(goal));
    // This comes last, since LeaveOtherGoals may run DisengageGoal, which turns the controls on.
    DisableUserControls();
}

void AdvModel::Teleport(const List<TeleportParams>& list) { gathering_.Teleport(list); }

void AdvModel::LeaveOtherGoals(const GoalVO& goal) {
    gathering_.End();
    if (activeGoal_ && activeGoal_.get() != &goal) DisengageGoal();
}

void AdvModel::LeaveGoals() {
    if (nextGoal_) SetNextGoal(nullptr);
    isPlayerMoving = false;
    // While the cast is gathering there may be no active goal yet, but EngageGoal has taken the
    // controls away; DisengageGoal must run then too, to give them back.
    const bool wasEngaging = gathering_.End();
    if (activeGoal_ || wasEngaging) DisengageGoal();
    SetActiveScriptElement(nullptr);
    endingGoal_.reset();
    gathering_.ForgetTeleport();
    // Who quits from the end screen finds it on in the next adventure.
    SetFreeNavEnabled(true);
}

// The part for the goal is skipped when none is active; focus and controls return to the player in
// either case. The local pointer keeps the goal alive after SetActiveGoal(nullptr), as the event
// still carries it.
void AdvModel::DisengageGoal() {
    if (const auto goal = activeGoal_) {
        AdvAnalyticsService::Instance().LogEvent("GOAL", goal->isComplete() ? "COMPLETE_EXIT" : "EARLY_EXIT",
                                                 goal->id(), 0, Points());
        if (const auto element = activeScriptElement_) {
            element->action()->Abort();
            for (const auto& step : goal->scriptElements)
                if (const auto& action = step->actionSoFar()) action->LetGo();
        }
        Gathering::LetGo(*goal);
        SetActiveGoal(nullptr);
        if (LeaveReplay(*goal)) HandOutThings();
        TellWhatHappened();
        UpdateAmbientAnimations();
        Events().Dispatch(AdvEvent::FADE_IN_AMBIENT);
        LetClicksThrough();
        Events().Dispatch(AdvEvent::GOAL_DISENGAGED, goal);
        ManagerConfigModel::Instance().enableGenderButton = true;
    }
    const auto player = getActorByID(playerActorId);
    SetActiveActor(player);
    Events().Dispatch(AdvEvent::CHANGE_FOCUS, Share(FocusParams{player, {}, CamType::DEFAULT}));
    EnableUserControls(true);
}

IAnalyticsService::Parameters AdvModel::Points() {
    const int points = ResourceModel::Instance().getResourceValue("SOFT");
    return {{AdvAnalyticsConst::XP, engine::Format("{}", points)}};
}

void AdvModel::LetClicksThrough() {
    const engine::Object* blocker = engine::World::Instance().FindWithTag(Tags::ClickBlocker);
    if (!blocker) return Log::Error("Could not find ClickBlocker game object in UI hierarchy");
    if (auto* area = blocker->GetBelow<engine::TouchArea>()) area->SetEnabled(false);
}

// The gender button isn't among the switches of EnableUserControls, so DisengageGoal turns it on
// by itself.
void AdvModel::DisableUserControls() {
    QuestModel::Instance().SetQuestStatusVisible(false);
    ManagerConfigModel::Instance().enableGenderButton = false;
    EnableUserControls(false);
}

void AdvModel::EnableUserControls(bool enable) {
    QuestModel::Instance().SetQuestIconVisible(enable);
    SetShowGoalIndicators(enable);
    SetFreeNavEnabled(enable);
    VocabLabelModel::Instance().SetShowButton(enable);
    VocabLabelModel::Instance().SetShowLabels(enable);
}

}  // namespace game
