/*
 * Moves the camera's rig, after others have placed it, to where no wall stands between it and the
 * player's head. The way from the head to the rig is measured first and the rig drawn in along it.
 * With a `speed`, changes are spread over frames, walls that a turn will bring are heeded early,
 * thin posts are passed, and the rig is pushed sideways off walls. The distance, the shift of the
 * head and the push are kept from frame to frame for this.
 */
#include "game/presentation/cameras/collision_prevention.h"

#include <array>

#include "engine/core/clock.h"
#include "game/core/common_tags.h"
#include "game/presentation/cameras/cam_control.h"
#include "game/presentation/cameras/camera_way.h"
#include "game/presentation/cameras/rigs/orbital_cam.h"
#include "game/presentation/cameras/see_through.h"

namespace game {

using engine::Vec3;

namespace {

constexpr Vec3 kHead{0, 1.6f, 0};
/// Of who is shown, from their middle to where nothing of them would be cut.
constexpr float kShoulders = 0.3f;
/// In such steps the point beside the head comes nearer to it, in metres.
constexpr float kStepAside = 0.1f;
/// So far ahead walls beside the camera are looked for.
constexpr float kAhead[] = {0, 1.2f, 2.4f};
/// How the view looks ahead while it turns, in degrees.
constexpr float kStep = 15, kWidest = 60;

/// What vanishes while it hides much needn't be avoided.
std::vector<engine::RayHit> Walls(const engine::Ray& ray, float length) {
    // The player's own body is dropped as well, or rays that start at the head could end there.
    std::vector<engine::RayHit> hits = CameraWay::Hits(ray, length);
    std::erase_if(hits, [](const engine::RayHit& hit) {
        const engine::Object& thing = hit.collider->object();
        return thing.Tag() == CommonTags::Player || SeeThrough::Of(thing);
    });
    return hits;
}

}  // namespace

// A post leaves room on both sides: so far aside, and from there along the ray until behind the
// hit. If one side is blocked it is a wall's end, and the camera has to stay before it.
bool CollisionPrevention::IsPost(const engine::Ray& ray, float distance) const {
    const Vec3 right = Cross(Vec3::Up(), ray.direction).Normalized();
    // Who looks past must stand on this side of what they walk along.
    return std::ranges::all_of(std::array{right, -right}, [&](Vec3 side) {
        return Walls({ray.origin, side}, post).empty() &&
               Walls({ray.origin + side * post, ray.direction}, distance + post).empty();
    });
}

void CollisionPrevention::Start() {
    cam_ = object().GetBelow<engine::Camera>();
    const auto* control = Get<CamControl>();
    player_ = control ? control->actor : nullptr;
}

// Infinite means that nothing is remembered: the next frame takes the free distance and the whole
// shift at once instead of gliding there.
void CollisionPrevention::Enabled() { distance_ = aside_ = INFINITY; }

void CollisionPrevention::LateFrame() {
    if (const auto* control = Get<CamControl>(); control && control->IsWaiting()) return;
    const engine::Object* body = player_ ? player_->sceneObject.Get() : nullptr;
    if (!cam_ || !body) return;
    // After a jump the old distance belongs to another place, and gliding from it would show the
    // wrong side of walls.
    if (CameraWay::IsJump(std::exchange(last_, body->Position()), body->Position())) Enabled();
    const Vec3 head = Head(*body), way = object().Position() - head;
    const float wanted = way.Length();
    float free = FreeDistance(head, wanted);
    if (speed > 0) {
        const float step = speed * engine::Clock::Instance().Frame();
        // It comes nearer at `speed` and goes back at half of it, but what is free now always
        // wins. With a step of 0.2 and a distance of 3, room for 2 gives 2.8, room for 5 gives
        // 3.1, and a wall at 2.5 gives 2.5 at once.
        if (distance_ < INFINITY)
            free = std::min(free, std::clamp(RoomAhead(head, way), distance_ - step, distance_ + step / 2));
        distance_ = free;
    }
    if (free < wanted) object().SetPosition(head + way.Normalized() * free);
    // Must follow the move above, since it starts from the rig's new position.
    if (speed > 0) KeepOffWalls(head, body->Position() + kHead);
}

// `center` is the point that the way was measured from, perhaps shifted aside; `head` is the
// player's real one, which has to stay in the picture.
void CollisionPrevention::KeepOffWalls(Vec3 center, Vec3 head) {
    const Vec3 place = object().Position(), right = Cross(Vec3::Up(), object().Forward()).Normalized();
    const Vec3 ahead = Cross(right, Vec3::Up());
    const auto room = [&](Vec3 way) {
        float least = roomBeside;
        for (const float metres : kAhead) {
            // Farther ahead the ray is longer by `more`, which is taken off again. If that is 0.3,
            // a wall 0.5 to the side counts as 0.2, so the push begins before the camera is beside
            // it.
            const float more = metres * roomByMetre;
            if (metres > 0 && metres + roomBeside > Dot(center - place, ahead)) break;
            // A wall behind the camera isn't beside it, however the view turns.
            for (const engine::RayHit& hit : Walls({place + ahead * metres, way}, roomBeside + more))
                if (-Dot(hit.normal, way) > 0.5f) least = std::min(least, hit.distance - more);
        }
        return least;
    };
    // Positive is to the right. With 0.2 free on the right and 0.6 on the left it aims for -0.4;
    // between two equal walls it aims for 0.
    const float push = room(right) - room(-right), step = speedAside * engine::Clock::Instance().Frame();
    push_ = std::clamp(push, push_ - step, push_ + step);
    // The player stays in the picture.
    const float half = std::tan(cam_->SeenAngle() / 2 * engine::kDegreesToRadians) * cam_->Aspect();
    // Half the picture's width at the head's depth, less the shoulders: 3 metres ahead with `half`
    // at 1 leaves 2.7. The limits below include 0, so they alone never force a push.
    const float most = std::max(Dot(head - place, ahead) * half - kShoulders, 0.0f), beside = Dot(head - place, right);
    push_ = std::clamp(push_, std::min(beside - most, 0.0f), std::max(beside + most, 0.0f));
    // Never through the wall on the other side.
    const Vec3 way = place + right * (push_ + std::copysign(roomAside, push_)) - center;
    // Looks `roomAside` farther than the new place. If a wall is in between, the push is dropped
    // at once, without gliding.
    if (FreeAlong({center, way.Normalized()}, way.Length(), true) < way.Length()) push_ = 0;
    object().SetPosition(place + right * push_);
}

// Where the distance is measured from. With an `OrbitalCam` that has a center, the point slides
// level from the head towards it, as far as the view back to the camera stays nearly as free as
// from the head itself.
Vec3 CollisionPrevention::Head(const engine::Object& body) {
    const Vec3 head = body.Position() + kHead;
    const auto* orbit = speed > 0 ? Get<OrbitalCam>() : nullptr;
    const auto center = orbit ? orbit->Center() : std::nullopt;
    if (!center) return head;
    const Vec3 way = Vec3{center->x - head.x, 0, center->z - head.z}, aside = way.Normalized();
    const auto room = [&](float part) {
        const Vec3 from = head + aside * part, back = object().Position() - from;
        return FreeAlong({from, back.Normalized()}, back.Length(), true);
    };
    // Behind the end of a wall that they walk along, there would be none.
    const float wanted = room(0) * enough;
    // Asks for `roomAside` more than the way and takes it off again: an open way can be used to
    // its end, a blocked one stops short of the wall.
    float most = FreeAlong({head, aside}, way.Length() + roomAside, false) - roomAside;
    while (most > 0 && room(most) < wanted) most -= kStepAside;
    // Outwards it glides; when `most` shrinks it is back within it in the same frame.
    aside_ = std::clamp(aside_ + speedAside * engine::Clock::Instance().Frame(), 0.0f, std::max(most, 0.0f));
    return head + aside * aside_;
}

// Nine rays go to the corners, edges and middle of the near plane, so that no corner of the
// picture cuts into a wall. Each is as long as the last one left free, so the result can only
// shrink.
float CollisionPrevention::FreeDistance(Vec3 head, float wanted) const {
    float free = wanted;
    for (const float x : {0.0f, 0.5f, 1.0f})
        for (const float y : {0.0f, 0.5f, 1.0f})
            free = FreeAlong({head, (cam_->ViewportToWorld({x, y, cam_->near}) - head).Normalized()}, free, speed > 0);
    return free;
}

// The hits come nearest first, so the first that isn't passed decides. A post is passed only if
// the camera has more than `roomBehindPost` behind it.
float CollisionPrevention::FreeAlong(const engine::Ray& ray, float wanted, bool pastPosts) const {
    for (const engine::RayHit& hit : Walls(ray, wanted)) {
        if (pastPosts && hit.distance < wanted - roomBehindPost && IsPost(ray, hit.distance)) continue;
        return hit.collider->isTrigger ? std::max(hit.distance - roomBeforeStop, 0.0f) : hit.distance;
    }
    return wanted;
}

float CollisionPrevention::RoomAhead(Vec3 head, Vec3 way) {
    const float wanted = way.Length(), heading = std::atan2(way.x, way.z) * engine::kRadiansToDegrees;
    const float frame = engine::Clock::Instance().Frame();
    // Takes the short way round: from 179 to -179 degrees is a turn of 2, not of -358.
    const float turn = std::remainder(heading - std::exchange(heading_, heading), 360.0f);
    // The turn per second times `foresight`. In a frame without time there is none, which also
    // avoids dividing by zero.
    const float coming = frame > 0 ? std::clamp(turn / frame * foresight, -kWidest, kWidest) : 0;

    float room = wanted;
    // If 50 degrees are coming, it looks at 0, 15, 30 and 45 to that side. The farther off the
    // angle, the more room is added, so a distant wall draws the camera in less.
    for (float angle = 0; angle <= std::abs(coming); angle += kStep) {
        const engine::Quat aside = engine::Quat::FromEuler({0, std::copysign(angle, coming), 0});
        room = std::min(room, FreeAlong({head, aside * way.Normalized()}, wanted, true) + angle * roomByAngle);
    }
    return room;
}

}  // namespace game
