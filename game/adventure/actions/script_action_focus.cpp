/*
 * Announces the new focus, where an actor goes before an item, and then holds the script for the
 * given time.
 */
#include "game/adventure/actions/script_action_focus.h"

#include "engine/core/log.h"
#include "game/adventure/adv_event.h"

namespace game {

bool ScriptActionFocus::Execute() {
    const auto focus = theActor ? FocusParams{.actor = theActor, .item = nullptr, .camType = CamType::FACE}
                                : FocusParams{.actor = nullptr, .item = theItem, .camType = CamType::OBJECT};
    Dispatcher::Instance().Dispatch(AdvEvent::CHANGE_FOCUS, std::make_shared<FocusParams>(focus));
    // `ValidateParams` has made sure that one of the two is set. Finishing here keeps the script
    // from waiting for a view that can't come.
    if (!(theActor ? theActor->sceneObject : theItem->sceneObject)) {
        engine::Log::Error("ScriptActionFocus: Could not find a scene object to wait on");
        Finish();
        return false;
    }
    if (focusTime < 1)
        Finish();
    else
        DelayAndFinish(float(focusTime));
    return true;
}

}  // namespace game
