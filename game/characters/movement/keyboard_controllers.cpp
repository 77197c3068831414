#include "game/characters/movement/keyboard_controllers.h"

#include "engine/device/input.h"

namespace game {

using engine::Key;

namespace {
bool IsHeld(Key key) { return engine::Input::Instance().IsHeld(key); }
/// 1, -1, or 0 for both and none.
float Way(Key forth, Key back) { return float(IsHeld(forth)) - float(IsHeld(back)); }
}  // namespace

void KeyboardController::Start() {
    crossbar_ = Get<ActorControllerCrossbar>();
    mover_ = Get<ActorMovement>();
    const auto contexts = crossbar_->RegisterController(this);
    animatorContext_ = contexts.animatorContext;
    moverContext_ = contexts.movementContext;
}

bool KeyboardController::IsRunning() { return IsHeld(Key::Shift); }

void KeyboardController::MoveBody() {
    const float speed = IsRunning() ? runSpeed : walkSpeed;
    // What is asked holds until something else is.
    crossbar_->MoveAlongGround(this, {});
    if (IsHeld(Key::W)) crossbar_->MoveForward(this, speed);
    if (IsHeld(Key::S)) crossbar_->MoveForward(this, -speed);
    if (IsHeld(Key::A)) crossbar_->MoveRight(this, -speed);
    if (IsHeld(Key::D)) crossbar_->MoveRight(this, speed);
    crossbar_->RotateRight(this, 0);
    if (IsHeld(Key::Left)) crossbar_->RotateRight(this, -turnSpeed);
    if (IsHeld(Key::Right)) crossbar_->RotateRight(this, turnSpeed);
}

void KeyboardController::Animate(float speed, float turn) {
    animatorContext_->moveY = speed * Way(Key::W, Key::S);
    animatorContext_->moveX = speed * Way(Key::D, Key::A);
    animatorContext_->spin = turn * Way(Key::Right, Key::Left);
}

void KeyboardController::Jump() {
    if (engine::Input::Instance().WentDown(Key::Space) && mover_->grounded())
        crossbar_->MoveByVelocity(this, object().Up() * jump);
}

KeyboardAnimator::KeyboardAnimator() {
    walkSpeed = 1;
    runSpeed = 2;
}

void KeyboardAnimator::Frame() {
    Animate(IsRunning() ? runSpeed : walkSpeed, turnSpeed);
    Jump();
}

void KeyboardRaw::Frame() {
    MoveBody();
    Jump();
}

void KeyboardHybrid::Start() {
    KeyboardController::Start();
    moverContext_->animationMovementEnabled = false;
}

void KeyboardHybrid::Frame() {
    MoveBody();
    Animate(IsRunning() ? animationRunSpeed : animationWalkSpeed, animationTurnSpeed);
    Jump();
}

}  // namespace game
