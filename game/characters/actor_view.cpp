/*
 * Moves one body of an actor by choosing which controller the crossbar runs. Orders come from the
 * actor's record: events about it lead to UpdateMovement, which turns it into a command in
 * moveCMD_ and a controller. Frame then carries the command on, from walking to the final position
 * to arrival, and interrupts it while the actor speaks. An actor may have a male and a female
 * body, and ChangeGender hands the state of one to the other. Start must find the controllers
 * first, and the events about the actor are heard from the end of the first frame on.
 */
#include "game/characters/actor_view.h"

#include "engine/navigation/nav_agent.h"
#include "engine/navigation/navigation.h"
#include "game/adventure/actions/questions/script_action_prompt_correction.h"
#include "game/adventure/actions/script_action_inventory.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/characters/avatar/looks/hide_skinned_meshes.h"
#include "game/characters/movement/actor_movement.h"
#include "game/characters/movement/engaged_in_place.h"
#include "game/characters/movement/keyboard_controllers.h"
#include "game/characters/movement/keyboard_walk.h"
#include "game/characters/movement/movement_disabled.h"
#include "game/characters/movement/nav_follow.h"
#include "game/characters/movement/nav_hybrid.h"
#include "game/characters/movement/nav_move_to_final_position.h"
#include "game/learning/game_config_model.h"
#include "game/spots/art_code_contract_library.h"
#include "game/spots/art_labels.h"

namespace game {

using engine::Bind;
using engine::Log;
using engine::Object;
using engine::Quat;
using engine::Vec3;

namespace {

/// The spot where an actor stands in a goal, or none.
const Object* SpotOf(std::string_view id) {
    const ArtCodeContract* spot = ArtCodeContractLibrary::Instance().FindOne(ArtLabels::ActorPosition, id);
    return spot ? &spot->object() : nullptr;
}
const Object* SpotIn(const GoalVO& goal, const ActorVO& actor) {
    const GoalVO::CastMember* member = goal.FindCast(actor);
    return member ? SpotOf(member->spot) : nullptr;
}

/// A line, a correction, a question, or a request for a thing.
bool IsSpoken(const ScriptElementVO& element) {
    const std::string& action = element.actionStr;
    return element.actionIsInput() || action == ScriptActionPrompt::ActionKey ||
           action == ScriptActionPromptCorrection::ActionKey || action == ScriptActionInventory::ActionKey;
}

// Compares the exact type, so a component of a derived class is no twin.
engine::Component* Twin(const engine::Component& component, const Object& otherBody) {
    for (engine::Component* other : otherBody.Components())
        if (&other->Type() == &component.Type()) return other;
    return nullptr;
}

/// What the controllers of one body know goes over to those of another, which takes its place.
void TransferStateToNewGender(const Object& oldBody, Object& newBody) {
    const auto* oldCrossbar = oldBody.Get<ActorControllerCrossbar>();
    // A controller belongs to its body, so the pointer can't be carried over; the new body's
    // component of the same type name is taken instead, or none if it has no such component.
    const auto named = std::ranges::find(newBody.Components(), oldCrossbar->GetControllerName(),
                                         [](const engine::Component* component) { return component->Type().name; });
    newBody.Get<ActorControllerCrossbar>()->SetController(named == newBody.Components().end() ? nullptr : *named);
    newBody.SetPosition(oldBody.Position());
    newBody.SetRotation(oldBody.Rotation());
    if (auto* hiding = newBody.Get<HideSkinnedMeshes>()) hiding->Reset();
    for (IActorBehavior* behavior : newBody.GetAll<IActorBehavior>()) {
        const auto* old = dynamic_cast<IActorBehavior*>(Twin(dynamic_cast<engine::Component&>(*behavior), oldBody));
        // A behavior that the old body lacks keeps its own state.
        if (!old) continue;
        behavior->MergeAnimatorContext(old->GetAnimatorContext());
        behavior->MergeMovementContext(old->GetMovementContext());
    }
    for (INav* nav : newBody.GetAll<INav>())
        if (auto* old = dynamic_cast<INav*>(Twin(dynamic_cast<engine::Component&>(*nav), oldBody)))
            nav->MergeNavCommon(old->navInfo());
}

}  // namespace

// Its life

void ActorView::Start() {
    crossbar_ = Get<ActorControllerCrossbar>();
    nav_ = Get<NavHybrid>();
    engage_ = Get<NavMoveToFinalPosition>();
    follow_ = Get<NavFollow>();
    engagedInPlace_ = Get<EngagedInPlace>();
    movementDisabled_ = Get<MovementDisabled>();
    // NavFollow is left out of this check: a body may lack it, and startFollowing then does
    // nothing.
    if (!crossbar_ || !nav_ || !engage_ || !engagedInPlace_ || !movementDisabled_) {
        Log::Error("{} can't be sent anywhere: the body {} lacks a controller", actorID, Name());
        return SetEnabled(false);
    }
    nav_->speedLimit = 1;
    Globals::Instance().AddListener("runtime.touchtag.enabled", Bind<&ActorView::OnTouchTagEnable>(this), true);
}

void ActorView::PhysicsStep() {
    // Until the first frame, when it takes its orders.
    if (!isListening_) crossbar_->SetController(movementDisabled_.Get());
}

void ActorView::Frame() {
    // Speech comes first, so that a walk is halted before the steps below can move it on. When the
    // speech is over, UpdateMovement reads the orders from the record anew. The steps are separate
    // tests of moveCMD_ and no else chain, because one step may change the command for the next.
    StopToSpeak();
    if (moveCMD_ == MoveCMD::SPEAK && !IsSpeaking())
        if (const auto actor = AdvModel::Instance().getActorByID(actorID)) UpdateMovement(*actor);
    // Whoever hears what is told here may give another command at once.
    if (moveCMD_ == MoveCMD::FOLLOW) LeaveLeader();
    if (moveCMD_ == MoveCMD::FOLLOW_OVERRIDE) {
        // The command stays FOLLOW_OVERRIDE after the arrival, so the wait for the player to leave
        // goes on. HasArrived is then false, as the crossbar no longer runs engage_, and the
        // switch happens once.
        if (HasArrived()) SwitchToMovementDisabled();
        ReturnToLeader();
    }
    if (moveCMD_ == MoveCMD::NAVIGATE) {
        TellProgress();
        if (HasArrived()) {
            // The switch must come before Arrive, whose listeners may give a new command at once;
            // afterwards it would replace that command's controller.
            SwitchToMovementDisabled();
            Arrive();
        }
        EnterGoalEarly();
    }
    // MOVE has no facing to take up, so the end of the walk is already the arrival.
    if (moveCMD_ == MoveCMD::MOVE && nav_->navInfo().complete()) Arrive();
    if (!isListening_) BeginListening();
}

void ActorView::BeginListening() {
    isListening_ = true;
    if (actorID == AdvModel::Instance().playerActorId) {
        // Nobody gets onto a table by a tap either.
        object().Add<KeyboardHybrid>().jump = 0;
        object().Add<KeyboardWalk>();
    }
    auto& dispatcher = Dispatcher::Instance();
    dispatcher.AddListener(AdvEvent::LOOK_AT, Bind<&ActorView::onLookAt>(this));
    dispatcher.AddListener(AdvEvent::MODEL_ACTOR_CHANGED, Bind<&ActorView::StopToSpeak>(this));
    dispatcher.AddListener(ActorEvents::GENDER_CHANGED, Bind<&ActorView::OnNewGenderChanged>(this));
    for (const std::string_view event : {ActorEvents::FOLLOW_CHANGED, ActorEvents::NAV_CHANGED,
                                         ActorEvents::MOVE_CHANGED, ActorEvents::ENGAGED_CHANGED})
        dispatcher.AddListener(event, Bind<&ActorView::OnMoveParamsChanged>(this));
    // Changes made before the listeners were added went unheard, so the record is applied once
    // here. The body is settled first, then its movement.
    if (const auto actor = AdvModel::Instance().getActorByID(actorID)) {
        ChangeGender(*actor);
        UpdateMovement(*actor);
    }
}

// What it hears

void ActorView::onLookAt(const std::shared_ptr<FollowParams>& params) {
    if (!params->actor || !params->actorFollowTarget)
        Log::Error("ActorMediator: Error: Look at data missing");
    else if (params->actor->id() == actorID)
        LookAt(*params->actorFollowTarget);
}

void ActorView::OnNewGenderChanged(const std::shared_ptr<ActorVO>& actor) {
    if (actor->id() != actorID) return;
    ChangeGender(*actor);
    // The new body goes on from where it is now.
    UpdateMovement(*actor);
}

void ActorView::OnMoveParamsChanged(const std::shared_ptr<ActorVO>& actor) {
    if (actor->id() == actorID) UpdateMovement(*actor);
}

void ActorView::OnTouchTagEnable(bool enabled) {
    if (enabled && actorID == "PLAYER") NoInteraction();
}

// What it does

void ActorView::UpdateMovement(const ActorVO& actor) {
    nav_->SetRunDistance(actor.runDistance);
    nav_->speedLimit = actor.maxSpeed;
    const auto leader = actor.leader.lock();
    // Whoever comes along holds nobody up.
    for (auto* standing : object().GetAll<engine::InTheWay>())
        standing->makesWayFor = actor.follow && !actor.engaged && leader ? leader->sceneObject : nullptr;
    // What the record says beyond that comes on top.
    NavigateTo(actor.moveTarget);
    if (actor.moveTo) return;
    if (actor.navigate) {
        if (const Object* spot = SpotOf(actor.currentPosition))
            NavigateTo(spot->Position(), ActorMovement::FacingOf(*spot));
        else
            Log::Error("Could not find position: {}", actor.currentPosition);
    } else if (actor.engaged) {
        GoalEngaged();
    } else if (actor.follow && leader) {
        startFollowing(leader);
    } else {
        NoInteraction();
    }
}

void ActorView::NavigateTo(Vec3 position) {
    stopFollowing();
    moveCMD_ = MoveCMD::MOVE;
    // Keeps HasArrived from handing over to the final position, which needs a facing that this
    // command lacks.
    isOnTheWay_ = false;
    crossbar_->SetController(nav_.Get());
    nav_->navInfo().NavigateTo(position);
}

void ActorView::NavigateTo(Vec3 position, const Quat& rotation) {
    stopFollowing();
    // Lets the new walk report its early entry into the goal once more.
    sentGoalEarlyEngage_ = false;
    moveCMD_ = MoveCMD::NAVIGATE;
    navigateToInternal(position, rotation);
}

void ActorView::OverrideNavTarget(Vec3 position, const Quat& rotation) {
    // follow_ is not told of this, so it keeps its leader and ReturnToLeader need only switch back
    // to it.
    navigateToInternal(position, rotation);
    moveCMD_ = MoveCMD::FOLLOW_OVERRIDE;
}

void ActorView::navigateToInternal(Vec3 position, const Quat& rotation) {
    isOnTheWay_ = true;
    wayLength_ = 0;
    toldPercent_ = 0;
    crossbar_->SetController(nav_.Get());
    nav_->navInfo().NavigateTo(position, rotation);
    // Both controllers get the target now: nav_ walks there, and engage_ takes over for the last
    // bit once nav_ is complete.
    engage_->navInfo().NavigateTo(position, rotation);
    engage_->Engage();
}

void ActorView::NoInteraction() {
    moveCMD_ = MoveCMD::NONE;
    SwitchToMovementDisabled();
}

void ActorView::GoalEngaged() {
    moveCMD_ = MoveCMD::ENGAGED;
    SwitchToEngagedInPlace();
}

void ActorView::Lead(engine::Component& controller) {
    // No step of Frame acts on LED, so after the first frame the given controller runs on, even
    // while the actor speaks, until another command comes.
    moveCMD_ = MoveCMD::LED;
    isOnTheWay_ = false;
    crossbar_->SetController(&controller);
}

void ActorView::Arrive() {
    // Cleared before the event goes out, since a listener may give the next command inside the
    // call, which would be lost if this came after.
    moveCMD_ = MoveCMD::NONE;
    Dispatcher::Instance().Dispatch(AdvEvent::NAVIGATION_COMPLETE, actorID);
}

void ActorView::LookAt(const ActorVO& actor) {
    if (actor.sceneObject) engagedInPlace_->LookAt(actor.sceneObject->Position());
}

void ActorView::startFollowing(std::shared_ptr<ActorVO> leader) {
    if (!follow_) return;
    follow_->Follow(std::move(leader));
    isOnTheWay_ = false;
    moveCMD_ = MoveCMD::FOLLOW;
    crossbar_->SetController(follow_.Get());
}

void ActorView::stopFollowing() {
    if (moveCMD_ == MoveCMD::FOLLOW) moveCMD_ = MoveCMD::NONE;
    // Switches only if follow_ is running, so a controller that another command has chosen stays.
    if (follow_ && crossbar_->IsController(follow_.Get())) crossbar_->SetController(engagedInPlace_.Get());
}

void ActorView::ChangeGender(ActorVO& actor) {
    // The setting chooses the body. An actor without an object for it keeps the one it has.
    const auto& wanted = GameConfigModel::Instance().isMale() ? actor.maleObject : actor.femaleObject;
    if (wanted && !(wanted == actor.sceneObject)) {
        if (actor.sceneObject) TransferStateToNewGender(*actor.sceneObject, *wanted);
        wanted->SetActive(true);
        actor.sceneObject = wanted;
    }
    // Run by the view of the body that was replaced, this turns that body off; the record's
    // sceneObject decides which one stays.
    object().SetActive(actor.sceneObject == &object());
}

bool ActorView::IsSpeaking() const {
    const AdvModel& adventure = AdvModel::Instance();
    const auto& speaker = adventure.activeActor();
    if (!adventure.activeGoal() || !speaker || speaker->id() != actorID) return false;
    // Between two elements of a script nobody stops or goes on.
    const auto& element = adventure.activeScriptElement();
    // With no element the answer is whatever held before: one halted in SPEAK stays halted, and
    // one that walks walks on.
    return element ? IsSpoken(*element) : moveCMD_ == MoveCMD::SPEAK;
}

void ActorView::StopToSpeak() {
    const AdvModel& adventure = AdvModel::Instance();
    const auto self = adventure.getActorByID(actorID), player = adventure.getActorByID(adventure.playerActorId);
    // A script may send off whoever takes part in a talk.
    const bool isSent = moveCMD_ == MoveCMD::NAVIGATE && self && self != player && !self->engaged;
    if ((!isSent && moveCMD_ != MoveCMD::FOLLOW && moveCMD_ != MoveCMD::FOLLOW_OVERRIDE) || !IsSpeaking()) return;
    // SPEAK marks the halt, so that Frame knows to give the orders back when IsSpeaking turns
    // false.
    moveCMD_ = MoveCMD::SPEAK;
    SwitchToEngagedInPlace();
    auto* movement = Get<ActorMovement>();
    if (!movement || !player || !player->sceneObject) return;
    Vec3 way = player->sceneObject->Position() - object().Position();
    // Only the direction along the ground counts, so the speaker doesn't tilt towards a player who
    // stands higher or lower. If nothing is left of it, there is no direction to look in and the
    // facing stays.
    way.y = 0;
    if (way.Length() > 0) movement->Place(object().Position(), Quat::Look(way));
}

// The steps of a frame

void ActorView::LeaveLeader() {
    const AdvModel& adventure = AdvModel::Instance();
    const auto self = adventure.getActorByID(actorID), player = adventure.getActorByID(adventure.playerActorId);
    if (!self || !player || !player->sceneObject) return;
    const Object* ownSpot = nullptr;
    // Starts at the configured limit and shrinks with each hit, so the nearest goal wins. With a
    // limit of 3 and distances of 4, 2 and 2.5, the first is too far, the second is taken and the
    // third is no nearer.
    float nearest = adventure.configValues.goal_reposition_follower_distance;
    for (const auto& goal : adventure.goals) {
        const Object *playerSpot = SpotIn(*goal, *player), *spot = SpotIn(*goal, *self);
        if (!playerSpot || !spot) continue;
        const float distance = Distance(player->sceneObject->Position(), playerSpot->Position());
        if (distance >= nearest) continue;
        nearest = distance;
        ownSpot = spot;
        navOverrideGoalPosition_ = playerSpot->Position();
    }
    // Through a wall it may be near, too.
    if (ownSpot && engine::Navigation::Instance().IsReachable(object().Position(), ownSpot->Position()))
        OverrideNavTarget(ownSpot->Position(), ActorMovement::FacingOf(*ownSpot));
}

void ActorView::ReturnToLeader() {
    const AdvModel& adventure = AdvModel::Instance();
    const auto player = adventure.getActorByID(adventure.playerActorId);
    if (!player || !player->sceneObject) return;
    const float distance = Distance(player->sceneObject->Position(), navOverrideGoalPosition_);
    // Measured from the spot that LeaveLeader noted, with the same limit: below it the follower
    // leaves, above it it returns, and at exactly the limit nothing changes.
    if (distance <= adventure.configValues.goal_reposition_follower_distance) return;
    moveCMD_ = MoveCMD::FOLLOW;
    crossbar_->SetController(follow_.Get());
}

// Arrival takes two stages. The end of the walk starts the final positioning and still answers
// false; true comes once engage_ is running and complete.
bool ActorView::HasArrived() {
    if (isOnTheWay_ && nav_->navInfo().complete()) {
        SwitchToMoveToFinalPosition();
        return false;
    }
    return crossbar_->IsController(engage_.Get()) && engage_->complete();
}

void ActorView::TellProgress() {
    // While the path is pending its distance says nothing about the way yet.
    if (!isOnTheWay_ || nav_->navInfo().isPending()) return;
    const float left = nav_->navInfo().distance();
    // The longest distance seen counts as the whole way. After 8, a rest of 6 gives 25 percent; if
    // a detour raises the rest to 10, that gives 0 and is not told, and a rest of 5 then gives 50.
    wayLength_ = std::max(wayLength_, left);
    const int percent = wayLength_ > 0 ? int(100 * (1 - left / wayLength_)) : 0;
    if (percent <= toldPercent_) return;
    // Noted before the event, as a listener may start a new walk that sets it back to 0.
    toldPercent_ = percent;
    Dispatcher::Instance().Dispatch(AdvEvent::ACTOR_NAVIGATION_PROGRESS, Progress(float(percent)));
}

void ActorView::EnterGoalEarly() {
    AdvModel& adventure = AdvModel::Instance();
    NavCommon& way = nav_->navInfo();
    if (sentGoalEarlyEngage_ || way.isPending() || way.distance() >= adventure.configValues.goal_engage_distance)
        return;
    // Set before the call, which may send the actor on: NavigateTo clears the flag for the new
    // walk, and setting it afterwards would suppress that walk's entry.
    sentGoalEarlyEngage_ = true;
    adventure.ActorGoalEntered(actorID);
}

std::shared_ptr<NavigateParams> ActorView::Progress(float percent) const {
    auto progress = std::make_shared<NavigateParams>();
    progress->actorID = actorID;
    progress->progress = percent;
    return progress;
}

void ActorView::SwitchToMoveToFinalPosition() {
    isOnTheWay_ = false;
    engage_->Engage();
    crossbar_->SetController(engage_.Get());
    // The view's own dispatcher hears of the end of each such walk, also of a follower's way to
    // its spot; the global event is kept for NAVIGATE.
    dispatcher_.Dispatch(NAVIGATE_PROGRESS_EVENT, Progress(100));
    if (moveCMD_ == MoveCMD::NAVIGATE)
        Dispatcher::Instance().Dispatch(AdvEvent::ACTOR_NAVIGATION_PROGRESS, Progress(100));
}

void ActorView::SwitchToMovementDisabled() {
    isOnTheWay_ = false;
    auto& globals = Globals::Instance();
    const std::string table =
        engine::Format("sheet.adventure_activities.{}.data.AmbientAnimations", AdvModel::Instance().id);
    // An actor named in a row of the adventure's ambient animations gets the disabled controller,
    // and others engagedInPlace_. For the adventure "cafe" the table is
    // "sheet.adventure_activities.cafe.data.AmbientAnimations".
    for (const std::string& row : *globals.Get<Set<std::string>>(table))
        if (globals.Get<std::string>(engine::Format("{}.{}.actor@Actors", table, row)) == actorID)
            return crossbar_->SetController(movementDisabled_.Get());
    crossbar_->SetController(engagedInPlace_.Get());
}

// Unlike SwitchToMovementDisabled it does not ask the table, so actors with ambient animations are
// engaged in place here too.
void ActorView::SwitchToEngagedInPlace() {
    isOnTheWay_ = false;
    crossbar_->SetController(engagedInPlace_.Get());
}

}  // namespace game
