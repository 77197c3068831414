#pragma once

#include <optional>

#include "engine/core/math.h"

namespace engine {

/// Where a ray enters a solid around the origin. The ray's direction has the length 1; a start inside gives none.
struct Entry {
    float distance = 0;
    Vec3 normal;
};
std::optional<Entry> EnterBox(const Ray& ray, Vec3 size);
std::optional<Entry> EnterSphere(const Ray& ray, float radius);
/// Along y, round ends included in the height.
std::optional<Entry> EnterCapsule(const Ray& ray, float radius, float height);

}  // namespace engine
