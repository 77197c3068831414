/*
 * Passes static calls on to one shared `EventTimer`, a component on an engine object that is made
 * along with its `TimerObject`.
 */
#include "game/core/events/event_timer_service.h"

#include "engine/core/instances.h"
#include "game/core/events/event_timer.h"
#include "game/core/modules/preserve.h"

namespace game {

namespace {
struct TimerObject {
    TimerObject() {
        engine::Object& object = engine::Object::New("EventTimerService");
        object.Add<Preserve>();
        timer = engine::Hold(&object.Add<EventTimer>());
    }
    // `Timer()` dereferences this without a check, so the component must exist whenever the
    // service is called.
    engine::Hold<EventTimer> timer;
};
}  // namespace

EventTimer& EventTimerService::Timer() { return *engine::Single<TimerObject>().timer; }

void EventTimerService::Add(Callback callback, double interval, double delay) {
    Timer().Add(std::move(callback), interval, delay);
}
void EventTimerService::RunOnce(Callback callback, double delay) { Timer().RunOnce(std::move(callback), delay); }
void EventTimerService::Remove(const Callback& callback) { Timer().Remove(callback); }
void EventTimerService::RunManually(const Callback& callback) { Timer().RunManually(callback); }
void EventTimerService::Clear() { Timer().Clear(); }

}  // namespace game
