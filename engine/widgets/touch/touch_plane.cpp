/*
 * Sends a ray from a screen point through a camera and meets it with the object's plane, z = 0 in
 * its own space.
 */
#include "engine/widgets/touch/touch_plane.h"

#include "engine/widgets/touch/event_camera.h"
#include "engine/widgets/touch/touch_events.h"

namespace engine {

Vec2 OnPlaneOf(const Object& object, Vec2 screenPoint) {
    const Camera* camera = TouchEvents::Instance().LastHit().camera.Get();
    if (!camera && EventCamera::Main()) camera = EventCamera::Main()->GetCamera();
    if (!camera) return {};
    const Ray ray = camera->ScreenRay(screenPoint);
    const Matrix toLocal = object.World().Inverse();
    const Vec3 from = toLocal.Point(ray.origin), way = toLocal.Direction(ray.direction);
    // From z = 10 with way.z = -2 it goes 5 ways; the check avoids dividing by nearly 0.
    return std::abs(way.z) < 1e-9f ? from.XY() : (from - way * (from.z / way.z)).XY();
}

}  // namespace engine
