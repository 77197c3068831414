#include "game/presentation/cameras/sight.h"

#include "engine/widgets/touch/touch_events.h"
#include "game/characters/actor_view.h"

namespace game {

bool Sight::IsSeen(const engine::RayHit& hit) {
    return !hit.collider->isTrigger || dynamic_cast<const DrawnShape*>(hit.collider.Get());
}

std::vector<engine::RayHit> Sight::Along(const engine::Ray& ray, float length) {
    auto hits = engine::Physics::Instance().RaycastAll(ray, length, kMask);
    std::erase_if(hits, std::not_fn(IsSeen));
    return hits;
}

std::optional<engine::RayHit> Sight::First(const engine::Ray& ray, bool isPastPeople) {
    for (engine::RayHit& hit : Along(ray))
        if (!isPastPeople || !hit.collider->object().GetAbove<ActorView>()) return std::move(hit);
    return std::nullopt;
}

std::array<engine::Vec2, 5> Sight::UnderFinger(engine::Vec2 tap) {
    const float finger = engine::TouchEvents::DragThreshold();
    return {tap, tap - engine::Vec2{finger, 0}, tap + engine::Vec2{finger, 0}, tap - engine::Vec2{0, finger},
            tap + engine::Vec2{0, finger}};
}

}  // namespace game
