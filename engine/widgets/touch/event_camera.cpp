/*
 * Keeps the list of event cameras that are switched on, in the order in which they came, and
 * answers from it which is the main one and which cameras take touches.
 */
#include "engine/widgets/touch/event_camera.h"

#include "engine/widgets/touch/touch_events.h"

namespace engine {

namespace {
std::vector<EventCamera*>& On() {
    static std::vector<EventCamera*> cameras;
    return cameras;
}
}  // namespace

void EventCamera::Enabled() {
    // The list holds plain pointers, so Disabled must take each out again.
    On().push_back(this);
    TouchEvents::Instance();
}
void EventCamera::Disabled() { std::erase(On(), this); }

Camera* EventCamera::GetCamera() const {
    Camera* camera = Get<Camera>();
    return camera && camera->IsOn() ? camera : nullptr;
}

EventCamera* EventCamera::Main() {
    const auto main = std::ranges::find_if(On(), &EventCamera::main);
    // This one's camera may be off, in which case GetCamera gives none.
    return main != On().end() ? *main : On().empty() ? nullptr : On().front();
}

std::vector<Camera*> EventCamera::Cameras() {
    std::vector<Camera*> cameras;
    for (const EventCamera* camera : On())
        if (Camera* sees = camera->GetCamera()) cameras.push_back(sees);
    // Stable, so at equal depth the one that came on earlier goes first.
    std::ranges::stable_sort(cameras, std::greater(), &Camera::depth);
    return cameras;
}

}  // namespace engine
