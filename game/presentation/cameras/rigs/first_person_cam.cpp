#include "game/presentation/cameras/rigs/first_person_cam.h"

#include "engine/physics/collider.h"

namespace game {

void FirstPersonCam::Frame() {
    const engine::Object* target = Followed();
    if (!target) return;
    MoveTo(target->Position() + target->Rotation() * offset, lookSpring);
    // Who only stood on the middle of the picture would lose their head.
    const auto* hull = target->Get<engine::CapsuleCollider>();
    const engine::Vec3 middle = hull ? target->ToWorld(hull->center) : target->Position();
    TurnTo(engine::Quat::Look(middle - object().Position()), rotationSpring);
    KeepZoom(lookSpring);
}

}  // namespace game
