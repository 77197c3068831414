#include "game/ui/pictures/rotate_set_degrees.h"

namespace game {

namespace {
engine::Vec3 WithinATurn(engine::Vec3 angles) {
    return {std::fmod(angles.x, 360.0f), std::fmod(angles.y, 360.0f), std::fmod(angles.z, 360.0f)};
}
}  // namespace

void RotateSetDegrees::Enabled() { timeToRotate_ = engine::Clock::Instance().GameTime() + rotSpeed; }

void RotateSetDegrees::Frame() {
    const double now = engine::Clock::Instance().GameTime();
    if (now < timeToRotate_) return;
    // Past 90 degrees round x the same turn reads back as other angles: the steps are counted on here.
    if (object().LocalRotation() != turned_) angles_ = object().LocalEuler();
    angles_ = WithinATurn(angles_ + rotateDegStep);
    object().SetLocalEuler(angles_);
    turned_ = object().LocalRotation();
    timeToRotate_ = now + rotSpeed;
}

}  // namespace game
