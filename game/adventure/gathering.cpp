/*
 * Begin notes where each member of the cast has to stand, sends them off and starts a watch that
 * looks again every second. The goal is played through Proceed once the last one has arrived, or
 * after a teleport of all if somebody is too far away or time runs out. A teleport goes by events:
 * the screen fades out, the actors are placed, the screen fades in. The goal is held in goal_ only
 * until it is played or given up, and an empty goal_ tells late callbacks that there is nothing
 * left to do.
 */
#include "game/adventure/gathering.h"

#include "engine/navigation/navigation.h"
#include "game/adventure/adv_analytics_service.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/characters/movement/actor_movement.h"
#include "game/core/events/event_timer_service.h"
#include "game/learning/game_config_model.h"
#include "game/menus/manager_config_model.h"
#include "game/speech/adv_voice_recorder.h"
#include "game/spots/art_code_contract_library.h"
#include "game/spots/art_labels.h"

namespace game {

using engine::Bind;
using engine::Log;

namespace {

/// How far from a spot there must be ground for an actor to walk there.
constexpr float kGroundDistance = 1;
constexpr double kWatchInterval = 1;
/// Whoever is so near to a spot needs no way.
constexpr float kThere = 0.5f;

Dispatcher& Events() { return Dispatcher::Instance(); }

void SetEngaged(const std::shared_ptr<ActorVO>& actor, bool engaged) {
    // Set before the event, so that listeners already see the new state.
    actor->engaged = engaged;
    Events().Dispatch(ActorEvents::ENGAGED_CHANGED, actor);
}

bool HasGround(const std::string& spotId) {
    const engine::Object* spot = Gathering::FindSpot(spotId);
    return spot && engine::Navigation::Instance().Nearest(spot->Position(), kGroundDistance);
}

}  // namespace

const engine::Object* Gathering::FindSpot(const std::string& id) {
    const ArtCodeContract* spot =
        id.empty() ? nullptr : ArtCodeContractLibrary::Instance().FindOne(ArtLabels::ActorPosition, id);
    return spot ? &spot->object() : nullptr;
}

bool Gathering::CanWalk(const ActorVO& actor, const std::string& spotId) {
    const engine::Object *spot = FindSpot(spotId), *body = actor.sceneObject.Get();
    // Without a spot there is nowhere to go, and a missing body is left for ActorsTooFarOut to
    // report. Neither counts as a blocked way.
    if (!spot || !body) return true;
    auto& navigation = engine::Navigation::Instance();
    // A way is looked up only for a body that is away from the spot and has ground near it. One
    // without ground counts as able to walk.
    return Distance(body->Position(), spot->Position()) < kThere ||
           !navigation.Nearest(body->Position(), kGroundDistance) ||
           navigation.IsReachable(body->Position(), spot->Position());
}

void Gathering::LetGo(const GoalVO& goal) {
    ManagerConfigModel::Instance().enableTutorialButtonViews = false;
    for (const auto& member : goal.cast) SetEngaged(member.actor, false);
}

void Gathering::Begin(std::shared_ptr<GoalVO> goal) {
    goal_ = std::move(goal);
    const bool canWalk = std::ranges::all_of(goal_->cast, [&](const GoalVO::CastMember& one) {
        // Others whose spot has no ground are brought there alone.
        return CanWalk(*one.actor, one.spot) || (one.actor->id() != model_.playerActorId && !HasGround(one.spot));
    });
    // Else all are brought there at once.
    timeRemaining_ = canWalk ? model_.configValues.goal_engage_time_limit : 0;
    // This fills members_ and missing_, which the steps below read. The watch comes last because
    // its first look happens at once, and may already teleport the cast or begin the goal.
    GetActors();
    for (const auto& [actor, spotId] : goal_->cast) SetEngaged(actor, true);
    IssueNavigate();
    Events().AddListener(AdvEvent::NAVIGATION_COMPLETE, Bind<&Gathering::OnNavigationComplete>(this));
    Watchdog();
}

void Gathering::GetActors() {
    members_.clear();
    missing_.clear();
    for (const auto& [actor, spotId] : goal_->cast) {
        const engine::Object* spot = FindSpot(spotId);
        if (!spot && !spotId.empty())
            Log::Error("There is no place {} for {} in the goal {}", spotId, actor->id(), goal_->id());
        // Whoever has no place in the talk takes part from where they are.
        if (!spot) continue;
        const engine::Quat direction = ActorMovement::FacingOf(*spot);
        // The position is noted once, so a spot that moves later isn't followed.
        members_.push_back({actor, spot->Position(), direction, spotId});
        missing_.Add(actor->id());
    }
}

void Gathering::IssueNavigate() {
    List<TeleportParams> unreachable;
    for (const auto& [actor, position, direction, positionName] : members_) {
        // Only spots without ground are served by teleport here. Those actors stay in missing_ as
        // well, until an arrival is reported for them or the time runs out.
        if (HasGround(positionName))
            model_.Navigate({.actorID = actor->id(),
                             .position = position,
                             .direction = direction,
                             .destinationLocationLabel = positionName});
        else
            unreachable.push_back({actor->sceneObject, position, direction});
    }
    if (!unreachable.empty()) Teleport(unreachable);
}

void Gathering::Watchdog() {
    if (!goal_) return;
    bool isTooFar = false;
    try {
        isTooFar = ActorsTooFarOut();
    } catch (...) {
        // The cast is freed and the listeners are removed before the error goes on, so no
        // half-gathered goal is left behind.
        End();
        model_.DisengageGoal();
        throw;
    }
    // With a limit of 4 the looks find 4, 3, 2, 1 and 0 seconds left, so the teleport comes at the
    // fifth look, 4 seconds after the first. A limit of 0 teleports at the first.
    if (isTooFar || timeRemaining_ <= 0) return TeleportToGoal();
    if (missing_.empty()) return Proceed();
    timeRemaining_ -= float(kWatchInterval);
    EventTimerService::RunOnce(Bind<&Gathering::WatchDogEvent>(this), kWatchInterval);
    isWatched_ = true;
}

void Gathering::WatchDogEvent() {
    // The timer has fired, so Release has nothing to remove unless Watchdog sets it again.
    isWatched_ = false;
    // What else the timer has to do now doesn't suffer from it.
    engine::Guarded("engaging a goal", [this] { Watchdog(); });
}

bool Gathering::ActorsTooFarOut() const {
    for (const auto& member : members_) {
        const engine::Object* body = member.actor->sceneObject.Get();
        if (!body)
            throw std::runtime_error(engine::Format(
                "Engage Command: Actor {} state is corrupt or not set up correctly.) activity: {} mod: {} goal: {} "
                "gender: {}",
                member.actor->id(), model_.id, model_.ActiveMod(), goal_->id(),
                GameConfigModel::Instance().isMale() ? "male" : "female"));
        if (Distance(body->Position(), member.position) > model_.configValues.goal_engage_actor_teleport_distance)
            return true;
    }
    return false;
}

void Gathering::OnNavigationComplete(const std::string& actorId) {
    // Once the cast is teleported, nobody is waited for.
    if (missing_.Remove(actorId) && missing_.empty()) Proceed();
}

void Gathering::TeleportToGoal() {
    // No further look is scheduled from here on: the end of the fade in begins the goal.
    Events().AddListener(AdvEvent::TELEPORT_FADE_IN_COMPLETE, Bind<&Gathering::OnTeleportComplete>(this));
    List<TeleportParams> list;
    for (const auto& member : members_) {
        list.push_back({member.actor->sceneObject, member.position, member.direction});
        member.actor->moveTo = false;
        member.actor->navigate = false;
    }
    // With nobody missing, a late arrival can't begin the goal while the screen is still dark.
    missing_.clear();
    Teleport(list);
}

void Gathering::Teleport(const List<TeleportParams>& list) {
    const auto onFadedOut = Bind<&Gathering::OnTeleportFadeoutComplete>(this);
    // Those who wait for a fade that is under way go with it.
    if (!Events().HasListener(AdvEvent::TELEPORT_FADE_OUT_COMPLETE, onFadedOut)) {
        Events().AddListener(AdvEvent::TELEPORT_FADE_OUT_COMPLETE, onFadedOut);
        teleportList_.clear();
    }
    // An actor may be in the list twice, first for want of ground and then with the whole cast.
    // Both entries have the same place, so the second changes nothing.
    teleportList_.insert(teleportList_.end(), list.begin(), list.end());
    Events().Dispatch(AdvEvent::TELEPORT_FADE_OUT);
}

void Gathering::OnTeleportFadeoutComplete() {
    Events().RemoveListener(AdvEvent::TELEPORT_FADE_OUT_COMPLETE, Bind<&Gathering::OnTeleportFadeoutComplete>(this));
    // The list is taken out before the event is raised, so a teleport that a listener asks for
    // starts a fade and a list of its own.
    const auto list = std::exchange(teleportList_, {});
    Events().Dispatch(AdvEvent::TELEPORT_FADE_IN);
    for (const auto& [sceneObject, position, direction] : list) {
        auto* movement = sceneObject ? sceneObject->GetBelow<ActorMovement>() : nullptr;
        if (movement) movement->Place(position, direction);
    }
    // A search begins where everybody is now. For a talk the rest of its cast may still be on the way.
    if (goal_ && goal_->location.empty()) model_.SetActiveGoal(std::exchange(goal_, {}));
}

void Gathering::OnTeleportComplete() {
    Events().RemoveListener(AdvEvent::TELEPORT_FADE_IN_COMPLETE, Bind<&Gathering::OnTeleportComplete>(this));
    Proceed();
}

void Gathering::Proceed() {
    // Emptied first, so that an End called from any step below finds no goal to give up.
    const auto goal = std::exchange(goal_, {});
    Events().Dispatch(AdvEvent::FADE_OUT_AMBIENT);
    AdvVoiceRecorder::Instance().Reset();
    model_.SetActiveGoal(goal);
    Release();
    AdvAnalyticsService::Instance().LogEvent("GOAL", "PLAY_START", goal->id(), 0);
    AdvAnalyticsService::Instance().LogScreen(goal->id());
}

// Stops waiting for arrivals, but leaves the listeners for the fade alone, since a teleport may
// still be under way.
void Gathering::Release() {
    Events().RemoveListener(AdvEvent::NAVIGATION_COMPLETE, Bind<&Gathering::OnNavigationComplete>(this));
    if (std::exchange(isWatched_, false)) EventTimerService::Remove(Bind<&Gathering::WatchDogEvent>(this));
}

bool Gathering::End() {
    const auto goal = std::exchange(goal_, {});
    if (!goal) return false;
    Release();
    // The screen is still to fade in again, but nobody moves meanwhile.
    Events().RemoveListener(AdvEvent::TELEPORT_FADE_IN_COMPLETE, Bind<&Gathering::OnTeleportComplete>(this));
    // The listener for the end of the fade out stays. It will find an empty list and still raise
    // the fade in.
    teleportList_.clear();
    LetGo(*goal);
    ManagerConfigModel::Instance().enableGenderButton = true;
    return true;
}

void Gathering::ForgetTeleport() {
    // Whatever is left in the list is dropped by the next Teleport, which finds no listener and
    // starts anew.
    Events().RemoveListener(AdvEvent::TELEPORT_FADE_OUT_COMPLETE, Bind<&Gathering::OnTeleportFadeoutComplete>(this));
}

}  // namespace game
