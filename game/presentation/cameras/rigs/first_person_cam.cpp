#include "game/presentation/cameras/rigs/first_person_cam.h"

namespace game {

void FirstPersonCam::Frame() {
    const engine::Object* target = Followed();
    if (!target) return;
    MoveTo(target->Position() + target->Rotation() * offset, lookSpring);
    TurnTo(engine::Quat::Look(target->Position() - object().Position()), rotationSpring);
}

}  // namespace game
