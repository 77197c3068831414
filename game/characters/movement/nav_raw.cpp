/*
 * Drives the body towards the steering point at a fixed speed, turning at a fixed rate.
 */
#include "game/characters/movement/nav_raw.h"

namespace game {

using engine::Vec3;

void NavRaw::Frame() {
    if (navInfo_.complete()) return;
    const Vec3 direction = navInfo_.direction(), up = object().Up();
    crossbar_->MoveAlongGround(this, direction * navSpeed);
    const float angle = navInfo_.angle();
    crossbar_->RotateRight(this, angle < 0 ? -turnSpeed : turnSpeed);
    // Near the direction it is set exactly, as full-rate turns could swing past it.
    if (std::abs(angle) < 5)
        crossbar_->SetRotation(this, engine::Quat::Look(direction - up * Dot(direction, up), up));
}

}  // namespace game
