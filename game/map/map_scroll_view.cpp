/*
 * Turns vertical drags into movement of the dolly along its own forward axis, followed by a slide
 * that slows evenly to a stop. Drag events set speed and direction, and the frame update uses them
 * only once the finger is up. The view started last is kept in one shared slot, through which the
 * forwarders reach it.
 */
#include "game/map/map_scroll_view.h"

#include <cmath>

#include "engine/core/clock.h"
#include "engine/core/instances.h"
#include "engine/widgets/touch/touch_events.h"
#include "game/core/events/dispatcher.h"
#include "game/core/modules/module_manager_service.h"

namespace game {

namespace {
struct LastStarted {
    engine::Ref<MapScrollView> view;
};
}  // namespace

MapScrollView* MapScrollView::Scroller() { return engine::Single<LastStarted>().view.Get(); }

void MapScrollView::Start() {
    engine::Single<LastStarted>().view = this;
    GetCameraEvents();
    Dispatcher::Instance().AddListener(ModuleEvents::MODULE_FOCUSED,
                                       engine::Bind<&MapScrollView::GetCameraEvents>(this));
}

void MapScrollView::GetCameraEvents() { engine::TouchEvents::Instance().fallback = &object(); }

// Sideways movement is ignored. The sign goes into `direction` and the size into `speed`, so the
// slide can test for its end with a plain `speed > 0`.
void MapScrollView::OnDrag(engine::Vec2 delta) {
    dragging = true;
    const float way = sensitivity * delta.y;
    direction = way > 0;
    speed = std::abs(way);
    Move(way);
}

void MapScrollView::OnDragEnd() {
    dragging = false;
    // With a sensitivity of 0.01, a last drag of 20 pixels gives a speed of 0.2; over 0.5 seconds
    // that is a deceleration of 0.4 a second. Without a slide time it is infinite, and the next
    // frame stops the map.
    deceleration = slideTime > 0 ? speed / slideTime : INFINITY;
}

void MapScrollView::Frame() {
    if (dragging || speed <= 0) return;
    deceleration = std::abs(deceleration);
    speed -= deceleration * engine::Clock::Instance().Frame();
    if (speed > 0)
        Move(direction ? speed : -speed);
    else
        speed = 0;
}

void MapScrollView::Move(float way) {
    if (dolly) dolly->SetLocalPosition(dolly->LocalPosition() + dolly->LocalRotation() * engine::Vec3(0, 0, way));
}

void MapScrollForwarder::OnDrag(engine::Vec2 delta) {
    if (MapScrollView* scroller = MapScrollView::Scroller()) scroller->OnDrag(delta);
}
void MapScrollForwarder::OnDragEnd() {
    if (MapScrollView* scroller = MapScrollView::Scroller()) scroller->OnDragEnd();
}

}  // namespace game
