/*
 * Numbers a shell's commands as they start and announces their ends. `JOB_START` is dispatched at
 * once, while the completion event waits in `EventTimerService`, so its listeners don't run inside
 * `Finish`.
 */
#include "game/core/events/jobs.h"

#include "engine/core/log.h"
#include "game/core/events/event_timer_service.h"

namespace game {

void Jobs::StartJob(const std::shared_ptr<ShellCommand>& job, bool foreground) {
    // Numbers begin at 1, which leaves 0 free to mean that there is no foreground job.
    const int number = nextJob_++;
    jobs_[job] = number;
    if (foreground) {
        if (fg != 0)
            engine::Log::Warning(
                "SHELL: Trying to make a job the foreground job, but there is already a foreground task.");
        fg = number;
    }
    dispatcher.Dispatch(ShellEvent::JOB_START, number);
}

void Jobs::Finish(const std::shared_ptr<ShellCommand>& job, engine::Value returnValue, bool error) {
    const auto found = jobs_.find(job);
    if (found == jobs_.end()) {
        engine::Log::Warning("SHELL: Trying to finish a job that we aren't tracking.");
        return;
    }
    results = std::make_shared<JobResults>(found->second, std::move(returnValue), error);
    jobs_.erase(found);

    const bool foreground = results->jobNum == fg;
    if (foreground) {
        fg = 0;
        // Takes over from `fg`, so that `IsBusy` stays true until the notice is given.
        ++notices_;
    }
    // Holds its own pointer to the results, since another `Finish` may replace `results` first.
    // `shared_from_this` requires that a `shared_ptr` owns this object.
    const auto announce = [self = shared_from_this(), foreground, completed = results] {
        if (foreground) --self->notices_;
        // The timer drops what is due behind a failure, and another script may wait for just that notice.
        engine::Guarded("a job's end", [&] {
            self->dispatcher.Dispatch(
                foreground ? ShellEvent::FOREGROUND_JOB_COMPLETE : ShellEvent::BACKGROUND_JOB_COMPLETE, completed);
        });
    };
    EventTimerService::RunOnce(EventTimerService::Callback::Of(announce), 0);
}

}  // namespace game
