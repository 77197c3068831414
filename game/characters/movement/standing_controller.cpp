#include "game/characters/movement/standing_controller.h"

namespace game {

void StandingController::Start() {
    crossbar_ = Get<ActorControllerCrossbar>();
    const auto [movement, animator] = crossbar_->RegisterController(this);
    movement->useGravity = false;
    movement->navMeshObstacle = true;
    // The rest of a step or a turn that still shows would take it off its place.
    movement->animationMovementEnabled = false;
    SetUp(*movement);
    // It may have been given animations already.
    animator->Merge(*animatorContext_);
    animator->enableCustomAnimations = true;
    animatorContext_ = animator;
}

void StandingController::SetAmbientAnim(std::shared_ptr<const engine::AnimationClip> clip) {
    animatorContext_->customAnimAmbient = clip != nullptr;
    if (clip) animatorContext_->customAnimAmbientClip = std::move(clip);
}

}  // namespace game
