#pragma once

#include "engine/core/math.h"

namespace game {

/// A point on a ball: `polar` degrees from straight above, `azimuth` degrees about up from the right towards ahead.
inline engine::Vec3 OnSphere(float radius, float polar, float azimuth) {
    const float theta = polar * engine::kDegreesToRadians, phi = azimuth * engine::kDegreesToRadians;
    return engine::Vec3(std::cos(phi) * std::sin(theta), std::cos(theta), std::sin(phi) * std::sin(theta)) * radius;
}

/// Within `most` degrees of 0. What has gone half round and further comes in from the other side.
inline float LimitedAngle(float angle, float most) {
    if (angle >= 180) return -most;
    if (angle <= -180) return most;
    return std::clamp(angle, -most, most);
}

/// Within -180..180, for an angle less than a whole turn outside.
inline float WrappedAngle(float angle) {
    if (angle > 180) angle -= 360;
    if (angle < -180) angle += 360;
    return angle;
}

}  // namespace game
