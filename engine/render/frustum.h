#pragma once

#include <array>

#include "engine/core/math.h"

namespace engine {

/// What a camera's projection shows, as half spaces.
class Frustum {
public:
    explicit Frustum(const Matrix& toClip) {
        for (size_t i = 0; i < planes_.size(); ++i) {
            const size_t axis = i / 2;
            const float sign = i % 2 ? -1.0f : 1.0f;
            const auto part = [&](int column) { return toClip.m[column][3] + sign * toClip.m[column][axis]; };
            planes_[i] = {part(0), part(1), part(2), part(3)};
        }
    }
    /// True for all that is inside, and for little that isn't.
    bool Touches(const Bounds& bounds) const {
        return std::ranges::all_of(planes_, [&](const Vec4& plane) {
            const Vec3 furthest{plane.x > 0 ? bounds.max.x : bounds.min.x, plane.y > 0 ? bounds.max.y : bounds.min.y,
                                plane.z > 0 ? bounds.max.z : bounds.min.z};
            return plane.x * furthest.x + plane.y * furthest.y + plane.z * furthest.z + plane.w >= 0;
        });
    }

private:
    std::array<Vec4, 6> planes_;
};

}  // namespace engine
