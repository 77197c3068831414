/*
 * Answers whether a camera may look or fly along a straight way. Walls are found by rays, through
 * `Hits`; people are left out there and measured by their distance on the ground instead. `CanFly`
 * joins both tests. Nothing is kept between calls.
 */
#include "game/presentation/cameras/camera_way.h"

#include <algorithm>

#include "game/adventure/adv_model.h"
#include "game/core/common_layers.h"
#include "game/presentation/cameras/sight.h"

namespace game {

using engine::Vec3;

namespace {

constexpr float kTall = 2;
/// Of a camera from somebody's middle.
constexpr float kRoomForHead = 0.3f;
constexpr float kRoomForPost = 0.2f;
/// A post that passes before a face is met in one of these.
constexpr int kGlances = 32;
constexpr float kLongestFlight = 14;
constexpr float kFasterThanAnybody = 2;
/// In degrees.
constexpr float kWhirl = 45;

// Height is left out. For a way from (0, 0) to (4, 0), a point at (1, 3) is 3 away; one at (6, 3)
// is measured from the way's end, about 3.6. A way without length counts as its start.
float DistanceOnGround(Vec3 point, Vec3 from, Vec3 to) {
    const engine::Vec2 start{from.x, from.z}, way{to.x - from.x, to.z - from.z}, place{point.x, point.z};
    const float square = Dot(way, way);
    const float part = square > 0 ? engine::Clamp01(Dot(place - start, way) / square) : 0;
    return (place - (start + way * part)).Length();
}

}  // namespace

std::vector<engine::RayHit> CameraWay::Hits(const engine::Ray& ray, float length) {
    std::vector<engine::RayHit> hits = engine::Physics::Instance().RaycastAll(
        ray, length, ~uint32_t(Layers::Instance().Actor_mask | 1 << Sight::DrawnLayer()));
    // Taps meet neither the player's body, nor barriers.
    std::erase_if(hits, [](const engine::RayHit& hit) {
        // Of the triggers only a `DrawnShape` blocks the way; the others merely mark an area.
        return hit.collider->isTrigger ? !dynamic_cast<const DrawnShape*>(hit.collider.Get())
                                       : hit.collider->object().Layer() == engine::Layers::kIgnoreRaycast;
    });
    return hits;
}

bool CameraWay::CrossesWall(Vec3 from, Vec3 to) {
    const Vec3 way = to - from;
    return !Hits({from, way.Normalized()}, way.Length()).empty();
}

bool CameraWay::PassesSomebody(Vec3 from, Vec3 to, float nearest, const engine::Object* exceptFor) {
    return std::ranges::any_of(AdvModel::Instance().actors, [&](const auto& actor) {
        const engine::Object* body = actor->sceneObject.Get();
        if (!body || body == exceptFor || !body->IsActive()) return false;
        const Vec3 feet = body->Position();
        // Compares the heights of the whole way, not those beside the person: one that sinks from
        // 5 to 1 metres counts even where it is still high above them.
        return std::max(from.y, to.y) > feet.y && std::min(from.y, to.y) < feet.y + kTall &&
               DistanceOnGround(feet, from, to) < nearest;
    });
}

bool CameraWay::CanFly(Vec3 from, Vec3 to) {
    // A post right beside the way would fill the picture.
    const Vec3 aside = Cross(Vec3::Up(), to - from).Normalized() * kRoomForPost;
    // The length comes first, as it spares the rays. The same way is then tried 0.2 metres to
    // either side.
    return Distance(from, to) < kLongestFlight && !CrossesWall(from, to) && !CrossesWall(from + aside, to + aside) &&
           !CrossesWall(from - aside, to - aside) && !PassesSomebody(from, to, kRoomForHead);
}

bool CameraWay::LosesSight(Vec3 from, Vec3 to, Vec3 shown) {
    for (int glance = 0; glance < kGlances; ++glance) {
        // The start is looked at, the end is not. On a flight of 14 metres the glances are about
        // 0.44 metres apart. Solids don't count here; they are for `CrossesWall`.
        const Vec3 eye = Lerp(from, to, float(glance) / kGlances), way = shown - eye;
        for (const engine::RayHit& hit : Hits({eye, way.Normalized()}, way.Length()))
            if (hit.collider->isTrigger) return true;
    }
    return false;
}

// Turned round so that a distance that isn't a number is a jump too.
bool CameraWay::IsJump(Vec3 before, Vec3 now) { return !(Distance(before, now) < kFasterThanAnybody); }

bool CameraWay::Whirls(Vec3 ahead, Vec3 then) { return AngleBetween(ahead, then) > kWhirl; }

}  // namespace game
