#include "game/core/dispatcher.h"

#include "engine/core/format.h"
#include "engine/core/instances.h"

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

}  // namespace game
