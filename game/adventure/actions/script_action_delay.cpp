/*
 * Zero ends the element within the call; a longer delay leaves a timer that counts only while the
 * same run goes on.
 */
#include "game/adventure/actions/script_action_delay.h"

#include "game/core/events/event_timer_service.h"

namespace game {

bool ScriptActionDelay::Execute() {
    if (delayTime > 0)
        EventTimerService::RunOnce(DuringThisRun(engine::Bind<&ScriptActionBase::Finish>(shared_from_this())),
                                   delayTime);
    else
        Finish();
    return true;
}

}  // namespace game
