#include "game/presentation/cameras/collision_prevention.h"

#include "engine/core/clock.h"
#include "game/core/common_tags.h"
#include "game/presentation/cameras/backdrop/camera_way.h"
#include "game/presentation/cameras/cam_control.h"
#include "game/presentation/cameras/rigs/orbital_cam.h"

namespace game {

using engine::Vec3;

namespace {

constexpr Vec3 kHead{0, 1.6f, 0};
/// What is thinner on both sides doesn't hide who walks past.
constexpr float kPost = 0.45f;
/// So far must the camera be from a post that it looks past.
constexpr float kRoomBehindPost = 0.8f;
constexpr float kRoomAside = 0.25f;
/// Right before a tree's crown, its leaves would hang into the picture.
constexpr float kRoomBeforeCrown = 0.9f;
/// A post that is so many degrees aside would stand large in the picture.
constexpr float kBesideView = 4;
/// While the view turns it looks where it will be in so many seconds, every few degrees.
constexpr float kForesight = 0.6f, kStep = 15, kWidest = 60;
/// A wall that is so many degrees away may stand nearer by this much for each.
constexpr float kRoomByAngle = 0.08f;

bool IsPost(const engine::Ray& ray, float distance) {
    const Vec3 aside = Cross(Vec3::Up(), ray.direction).Normalized() * kPost;
    const Vec3 behind = ray.At(distance + kPost);
    return !CameraWay::CrossesWall(ray.origin + aside, behind + aside) &&
           !CameraWay::CrossesWall(ray.origin - aside, behind - aside);
}

}  // namespace

void CollisionPrevention::Start() {
    cam_ = object().GetBelow<engine::Camera>();
    const auto* control = Get<CamControl>();
    player_ = control ? control->actor : nullptr;
}

void CollisionPrevention::Enabled() { distance_ = INFINITY; }

void CollisionPrevention::LateFrame() {
    if (const auto* control = Get<CamControl>(); control && control->IsWaiting()) return;
    const engine::Object* body = player_ ? player_->sceneObject.Get() : nullptr;
    if (!cam_ || !body) return;
    const Vec3 head = Head(*body), way = object().Position() - head;
    const float wanted = way.Length();
    float free = FreeDistance(head, wanted);
    if (speed > 0) {
        const float step = speed * engine::Clock::Instance().Frame();
        if (distance_ < INFINITY)
            free = std::min(free, std::clamp(RoomAhead(head, way), distance_ - step, distance_ + step / 2));
        distance_ = free;
    }
    if (free < wanted) object().SetPosition(head + way.Normalized() * free);
}

Vec3 CollisionPrevention::Head(const engine::Object& body) const {
    const Vec3 head = body.Position() + kHead;
    const auto* orbit = speed > 0 ? Get<OrbitalCam>() : nullptr;
    const auto center = orbit ? orbit->Center() : std::nullopt;
    if (!center) return head;
    const Vec3 aside{center->x - head.x, 0, center->z - head.z};
    const float room = FreeAlong({head, aside.Normalized()}, aside.Length() + kRoomAside, false) - kRoomAside;
    return head + aside.Normalized() * std::max(room, 0.0f);
}

float CollisionPrevention::FreeDistance(Vec3 head, float wanted) const {
    float free = wanted;
    for (const float x : {0.0f, 0.5f, 1.0f})
        for (const float y : {0.0f, 0.5f, 1.0f})
            free = FreeAlong({head, (cam_->ViewportToWorld({x, y, cam_->near}) - head).Normalized()}, free, speed > 0);
    return free;
}

float CollisionPrevention::FreeAlong(const engine::Ray& ray, float wanted, bool pastPosts) const {
    for (const engine::RayHit& hit : CameraWay::Hits(ray, wanted)) {
        if (hit.collider->object().Tag() == CommonTags::Player) continue;
        if (pastPosts && hit.distance < wanted - kRoomBehindPost && IsPost(ray, hit.distance)) continue;
        return hit.collider->isTrigger ? std::max(hit.distance - kRoomBeforeCrown, 0.0f) : hit.distance;
    }
    return wanted;
}

float CollisionPrevention::RoomAhead(Vec3 head, Vec3 way) {
    const float wanted = way.Length(), heading = std::atan2(way.x, way.z) * engine::kRadiansToDegrees;
    const float frame = engine::Clock::Instance().Frame();
    const float turn = std::remainder(heading - std::exchange(heading_, heading), 360.0f);
    const float coming = frame > 0 ? std::clamp(turn / frame * kForesight, -kWidest, kWidest) : 0;

    float room = wanted;
    const auto look = [&](float angle, bool pastPosts) {
        const engine::Ray ray{head, engine::Quat::FromEuler({0, angle, 0}) * way.Normalized()};
        room = std::min(room, FreeAlong(ray, wanted, pastPosts) + std::abs(angle) * kRoomByAngle);
    };
    for (const float angle : {-kBesideView, 0.0f, kBesideView}) look(angle, false);
    for (float angle = kStep; angle < std::abs(coming); angle += kStep) look(std::copysign(angle, coming), true);
    return room;
}

}  // namespace game
