/*
 * Fits a trigger box to the free space around an actor, casting a ray from the middle of the
 * wanted zone to each of its eight corners and stopping where a collider is hit; also gives the
 * MD5 of a text.
 */
#include "game/adventure/adv_utils.h"

#include "engine/files/files.h"
#include "engine/physics/physics.h"

namespace game {

using engine::Vec3;

void AdvUtils::AddEngageZone(engine::Object& actor, Vec3 size) {
    const Vec3 center = actor.ToWorld({0, size.y * 0.5f, size.z * 0.5f});
    // Its own origin is always in it.
    engine::Bounds zone;
    zone.Add(Vec3());
    // With size (1, 2, 3) and nothing in the way, x runs from -1 to 1, y from 0 to 2 and z from 0
    // to 3: size.x is half the width.
    for (const float x : {-size.x, size.x})
        for (const float y : {0.0f, size.y})
            for (const float z : {0.0f, size.z})
                zone.Add(actor.ToLocal(FindCornerLimit(center, actor.ToWorld({x, y, z}))));
    auto* box = actor.Get<engine::BoxCollider>();
    if (!box) box = &actor.Add<engine::BoxCollider>();
    box->center = zone.Center();
    box->size = zone.Size();
    box->isTrigger = true;
}

Vec3 AdvUtils::FindCornerLimit(Vec3 center, Vec3 corner) { return center + FarthestPoint(center, corner).offset; }

AdvUtils::Reach AdvUtils::FarthestPoint(Vec3 center, Vec3 corner) {
    const Vec3 way = corner - center;
    const auto hit = engine::Physics::Instance().Raycast({center, way}, way.Length(), engine::Physics::kDefaultMask,
                                                         engine::Physics::Triggers::Ignore);
    if (!hit) return {way, true};
    return {way.Normalized() * hit->distance, false};
}

std::string AdvUtils::Md5Sum(std::string_view text) { return engine::Files::Md5(text); }

}  // namespace game
