/*
 * Sends an actor to a labelled spot and decides how long the script waits for it. ValidateParams
 * finds the spot, Execute gives the order, and a timer, OnProgress or OnSent may then end the
 * step. Finish and Abort both remove the listeners; the actor's walk isn't stopped by either.
 */
#include "game/adventure/actions/script_action_navigate.h"

#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/spots/art_code_contract_library.h"
#include "game/spots/art_labels.h"

namespace game {

using engine::Bind;

// A percentage above 100 is cut to 100, so 150 can still be reached. Zero or less means that the
// way isn't waited for.
ScriptActionNavigate::ScriptActionNavigate(const ScriptActionArguments& arguments)
    : theActor(arguments.actor), destinationLocationStr(arguments.params[0].String),
      followTime(arguments.params[1].Integer), followDistancePercentage(std::min(arguments.params[2].Integer, 100)),
      focusOnActor(arguments.params[3].Boolean) {}

// Also fills destinationLocation, which Execute dereferences, so it must have succeeded first.
bool ScriptActionNavigate::ValidateParams() {
    destinationLocation =
        ArtCodeContractLibrary::Instance().FindOne(ArtLabels::ActorPosition, destinationLocationStr);
    return theActor && destinationLocation;
}

bool ScriptActionNavigate::Execute() {
    Listen(AdvEvent::ACTOR_NAVIGATION_PROGRESS, Bind<&ScriptActionNavigate::OnProgress>(Shared()));
    if (focusOnActor)
        Dispatcher::Instance().Dispatch(AdvEvent::CHANGE_FOCUS,
                                        std::make_shared<FocusParams>(theActor, nullptr, CamType::FOLLOW));
    const engine::Object& spot = destinationLocation->object();
    AdvModel::Instance().Navigate({.actorID = theActor->id(),
                                   .position = spot.Position(),
                                   .direction = engine::Quat::Look(spot.Forward()),
                                   .destinationLocationLabel = destinationLocationStr});
    // Subscribed only after Navigate, so events sent during that call don't reach OnSent.
    for (const std::string_view event : {ActorEvents::NAV_CHANGED, ActorEvents::MOVE_CHANGED})
        Listen(event, Bind<&ScriptActionNavigate::OnSent>(Shared()));
    // With 3 seconds and 50 percent, whichever comes first ends the step; with 0 and 0 it ends
    // here.
    if (followTime > 0)
        DelayAndFinish(float(followTime));
    else if (followDistancePercentage <= 0)
        Finish();
    return true;
}

void ScriptActionNavigate::OnSent(const std::shared_ptr<ActorVO>& actor) {
    const bool isOnTheWay = actor->navigate && !actor->moveTo && actor->currentPosition == destinationLocationStr;
    if (IsRunning() && actor == theActor && followDistancePercentage > 0 && !isOnTheWay) Finish();
}

// With 50 percent, a progress of 48 is enough; with 100, it is 98.
void ScriptActionNavigate::OnProgress(const std::shared_ptr<NavigateParams>& progress) {
    if (IsRunning() && progress->actorID == theActor->id() && followDistancePercentage > 0 &&
        progress->progress >= float(followDistancePercentage - threshold))
        Finish();
}

void ScriptActionNavigate::Finish() {
    StopListening(AdvEvent::ACTOR_NAVIGATION_PROGRESS, Bind<&ScriptActionNavigate::OnProgress>(Shared()));
    for (const std::string_view event : {ActorEvents::NAV_CHANGED, ActorEvents::MOVE_CHANGED})
        StopListening(event, Bind<&ScriptActionNavigate::OnSent>(Shared()));
    if (!aborted) ScriptActionBase::Finish();
}
// The base goes first, because Finish reads aborted to skip the base's own Finish.
void ScriptActionNavigate::Abort() {
    ScriptActionBase::Abort();
    Finish();
}

}  // namespace game
