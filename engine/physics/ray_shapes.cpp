/*
 * Computes where a ray first enters a box, a sphere or a capsule centred on the origin, and the
 * surface normal there. The box is treated as three pairs of planes, the capsule as two spheres
 * joined by an open tube. The functions keep no state, and distances come out right only for
 * directions of length 1.
 */
#include "engine/physics/ray_shapes.h"

#include <utility>

namespace engine {

std::optional<Entry> EnterBox(const Ray& ray, Vec3 size) {
    const float starts[] = {ray.origin.x, ray.origin.y, ray.origin.z};
    const float ways[] = {ray.direction.x, ray.direction.y, ray.direction.z};
    const float halves[] = {size.x / 2, size.y / 2, size.z / 2};
    Entry entry{-INFINITY, {}};
    float exit = INFINITY;
    for (int axis = 0; axis < 3; ++axis) {
        // Parallel to this pair of planes, the ray is either between them all along or never.
        if (ways[axis] == 0) {
            if (std::abs(starts[axis]) > halves[axis]) return std::nullopt;
            continue;
        }
        const float side = ways[axis] > 0 ? -1.0f : 1.0f;
        // Size 2, start x = -5, direction +x: in at (-1 + 5) / 1 = 4, out at 6, normal -x.
        const float in = (side * halves[axis] - starts[axis]) / ways[axis];
        if (in > entry.distance) entry = {in, {axis == 0 ? side : 0, axis == 1 ? side : 0, axis == 2 ? side : 0}};
        exit = std::min(exit, (-side * halves[axis] - starts[axis]) / ways[axis]);
    }
    // Negative when the start is inside or the box lies behind; past the exit when the ray leaves
    // one pair of planes before entering another.
    if (entry.distance < 0 || entry.distance > exit) return std::nullopt;
    return entry;
}

std::optional<Entry> EnterSphere(const Ray& ray, float radius) {
    // From the point nearest to the centre back to the surface, which stays exact far away.
    const float nearest = -Dot(ray.origin, ray.direction);
    const float rest = radius * radius - ray.At(nearest).SquaredLength();
    if (rest < 0) return std::nullopt;
    const float distance = nearest - std::sqrt(rest);
    if (distance < 0) return std::nullopt;
    return Entry{distance, ray.At(distance).Normalized()};
}

std::optional<Entry> EnterCapsule(const Ray& ray, float radius, float height) {
    // Half the straight part; a height below two radii leaves a plain sphere.
    const float half = std::max(0.0f, height / 2 - radius);
    const auto onAxis = [&](Vec3 p) { return Vec3(0, std::clamp(p.y, -half, half), 0); };
    // The end spheres can't tell this by themselves: at height 4 and radius 0.5, a ray going up
    // from the centre would enter the upper one at 1.
    if (Distance(ray.origin, onAxis(ray.origin)) < radius) return std::nullopt;

    std::optional<Entry> first;
    const auto take = [&](const std::optional<Entry>& entry) {
        if (entry && (!first || entry->distance < first->distance)) first = entry;
    };
    for (const float end : {-half, half}) take(EnterSphere({ray.origin - Vec3(0, end, 0), ray.direction}, radius));
    const Vec3 across{ray.direction.x, 0, ray.direction.z};
    if (const float speed = across.Length(); speed > 1e-6f) {
        const float nearest = -Dot(ray.origin, across) / (speed * speed);
        const Vec3 there = ray.At(nearest);
        const float rest = radius * radius - there.x * there.x - there.z * there.z;
        const float distance = nearest - std::sqrt(std::max(0.0f, rest)) / speed;
        const Vec3 point = ray.At(distance);
        // The tube counts only between the sphere centres; beyond them the ends decide.
        if (rest >= 0 && distance >= 0 && std::abs(point.y) <= half)
            take(Entry{distance, (point - onAxis(point)).Normalized()});
    }
    return first;
}

}  // namespace engine
