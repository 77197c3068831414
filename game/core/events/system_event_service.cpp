/*
 * Turns the engine's pause notices into events of the shared dispatcher. `Begin` sets up the
 * capturer and ties its two lists to the methods below, which raise each event under two names,
 * the `SystemEvents` one first.
 */
#include "game/core/events/system_event_service.h"

#include "engine/core/instances.h"
#include "engine/scene/object.h"
#include "game/core/events/dispatcher.h"

namespace game {

SystemEventService& SystemEventService::Instance() { return engine::Single<SystemEventService>(); }

// Call it once: a second capturer would raise every event twice.
void SystemEventService::Begin() {
    engine::Object& object = engine::Object::New("SystemEventCapturer");
    SystemEventCapturer& capturer = object.Add<SystemEventCapturer>();
    object.KeepAcrossScenes();
    capturer.OnPause.Add(engine::Bind<&SystemEventService::OnPause>(this));
    capturer.OnResume.Add(engine::Bind<&SystemEventService::OnResume>(this));
}

void SystemEventService::OnPause() {
    Dispatcher::Instance().Dispatch(SystemEvents::PAUSE);
    Dispatcher::Instance().Dispatch("OnApplicationPause");
}

void SystemEventService::OnResume() {
    Dispatcher::Instance().Dispatch(SystemEvents::RESUME);
    Dispatcher::Instance().Dispatch("OnApplicationResume");
}

}  // namespace game
