/*
 * Carries work from any thread into the frame: Invoke and InvokeRoutine fill two queues under a
 * mutex, and InvokePending, called by Frame, empties and runs them.
 */
#include "game/content/downloads/task_dispatcher.h"

#include "engine/core/log.h"

namespace game {

void TaskDispatcher::Created() {
    if (instance_)
        Destroy(&object());
    else
        instance_ = this;
}

void TaskDispatcher::Invoke(std::function<void()> callback) {
    const std::lock_guard lock(mutex_);
    pendingActions_.push_back(std::move(callback));
}

void TaskDispatcher::InvokeRoutine(engine::Routine routine) {
    const std::lock_guard lock(mutex_);
    pendingRoutines_.push_back(std::move(routine));
}

void TaskDispatcher::InvokePending() {
    List<std::function<void()>> actions;
    List<engine::Routine> routines;
    {
        // Held only for the swap, so a callback may call Invoke without locking the mutex twice;
        // what it adds waits for the next call.
        const std::lock_guard lock(mutex_);
        actions.swap(pendingActions_);
        routines.swap(pendingRoutines_);
    }
    for (const auto& action : actions) engine::Guarded("a callback of another thread", action);
    for (const engine::Routine& routine : routines) Run(routine);
}

}  // namespace game
