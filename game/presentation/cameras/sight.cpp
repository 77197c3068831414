/*
 * Decides what a ray from the camera sees. Along gathers the hits and drops areas that aren't
 * drawn; First walks through them, nearest first, and looks past people whom the ray misses or the
 * caller lets pass.
 */
#include "game/presentation/cameras/sight.h"

#include <cmath>

#include "engine/widgets/touch/touch_events.h"
#include "game/adventure/adv_model.h"
#include "game/adventure/records/actor_vo.h"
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

float Sight::Beside(const engine::Ray& ray, const engine::Object& person) {
    const engine::Vec3 to = person.Position() - ray.origin;
    const engine::Vec2 way = engine::Vec2{ray.direction.x, ray.direction.z}.Normalized();
    // The cross product with a way of length 1 is the distance from the line. Looking along z,
    // somebody 3 to the side and 5 ahead gives 3.
    return std::abs(to.x * way.y - to.z * way.x);
}

std::optional<engine::RayHit> Sight::First(const engine::Ray& ray,
                                           const std::function<bool(const ActorView& person)>& passes) {
    // People's hulls are wider than they are.
    constexpr float kHips = 0.8f, kHalfStance = 0.17f;
    const auto isMet = [&](const engine::RayHit& hit, const engine::Object& person) {
        // Above the hips the hull counts as it is. Below, a ray 0.1 from the middle meets the
        // person, one 0.3 away goes by.
        return hit.point.y - person.Position().y > kHips || Beside(ray, person) < kHalfStance;
    };
    for (engine::RayHit& hit : Along(ray)) {
        const auto* person = hit.collider->object().GetAbove<ActorView>();
        // A hit that belongs to nobody ends the search. `passes` may be empty, and calling it then
        // would throw, so it is tested first.
        if (!person || (isMet(hit, person->object()) && !(passes && passes(*person)))) return std::move(hit);
    }
    return std::nullopt;
}

bool Sight::GoesAlong(const ActorView& person) {
    const auto actor = AdvModel::Instance().getActorByID(person.actorID);
    return actor && actor->follow;
}

// WhereTo unpacks these by position, so the order has to stay: the tap, left, right, below, above.
std::array<engine::Vec2, 5> Sight::UnderFinger(engine::Vec2 tap) {
    const float finger = engine::TouchEvents::DragThreshold();
    return {tap, tap - engine::Vec2{finger, 0}, tap + engine::Vec2{finger, 0}, tap - engine::Vec2{0, finger},
            tap + engine::Vec2{0, finger}};
}

}  // namespace game
