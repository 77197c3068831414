#include "game/core/events/dispatcher.h"

#include "engine/core/format.h"
#include "engine/core/instances.h"
#include "game/core/events/event_timer_service.h"

namespace game {

Dispatcher& Dispatcher::Instance() { return engine::Single<Dispatcher>(); }

Dispatcher::Dispatcher() {
    // Never given twice, so that listeners left behind by one that went can't hear a later one.
    static uint64_t last = 0;
    key_ = engine::Format("events.{:X}.", ++last);
}

void Dispatcher::Dispatch(std::string_view event, engine::Value payload) {
    const std::string key = EventKey(event);
    Globals& globals = Globals::Instance();
    globals.Set(key, std::move(payload));
    globals.Delete(key);
}

void Dispatcher::DispatchWhenFree(const std::string& event) {
    if (!Globals::Instance().IsNotifying(EventKey(event))) return Dispatch(event);
    EventTimerService::RunOnce(engine::Callback<void()>::Of([this, event] { DispatchWhenFree(event); }), 0);
}

}  // namespace game
