/*
 * Reads the held keys each frame and turns them into requests to the crossbar, into values of the
 * animator's context, or into both. The base registers itself at start and keeps the contexts it
 * gets back; the Frame of each derived class then combines the shared helpers for moving,
 * animating and jumping.
 */
#include "game/characters/movement/keyboard_controllers.h"

#include "engine/device/input.h"
#include "engine/widgets/touch/key_focus.h"

namespace game {

using engine::Key;

namespace {
bool IsHeld(Key key) { return engine::Input::Instance().IsHeld(key); }
/// On every keyboard the four that go lie together.
bool IsHeldAt(Key place) { return engine::Input::Instance().IsHeldAt(place); }
/// The arrows may be leading from button to button.
bool IsTurnHeld(Key key) { return IsHeld(key) && !engine::KeyFocus::HasFocus(); }
/// 1, -1, or 0 for both and none.
float Way(bool forth, bool back) { return float(forth) - float(back); }
}  // namespace

void KeyboardController::Start() {
    crossbar_ = Get<ActorControllerCrossbar>();
    mover_ = Get<ActorMovement>();
    const auto contexts = crossbar_->RegisterController(this);
    animatorContext_ = contexts.animatorContext;
    moverContext_ = contexts.movementContext;
}

bool KeyboardController::IsGoing() {
    return IsHeldAt(Key::W) || IsHeldAt(Key::S) || IsHeldAt(Key::A) || IsHeldAt(Key::D);
}
bool KeyboardController::IsRunning() { return IsHeld(Key::Shift); }

// Directions are never added up: with the default speeds, W and D together give 2 to the right,
// not a diagonal.
engine::Vec3 KeyboardController::Velocity() const {
    const float speed = IsRunning() ? runSpeed : walkSpeed;
    if (IsHeldAt(Key::D)) return object().Right() * speed;
    if (IsHeldAt(Key::A)) return object().Right() * -speed;
    if (IsHeldAt(Key::S)) return object().Forward() * -speed;
    return IsHeldAt(Key::W) ? object().Forward() * speed : engine::Vec3();
}

void KeyboardController::MoveBody() {
    // What is asked holds until something else is.
    crossbar_->MoveAlongGround(this, Velocity());
    // A turn holds until replaced, so without this zero the body would go on turning after the
    // arrow is let go.
    crossbar_->RotateRight(this, 0);
    if (IsTurnHeld(Key::Left)) crossbar_->RotateRight(this, -turnSpeed);
    if (IsTurnHeld(Key::Right)) crossbar_->RotateRight(this, turnSpeed);
}

// Unlike in Velocity, both axes count: W and D at a speed of 1 give moveY 1 and moveX 1.
void KeyboardController::Animate(float speed, float turn) {
    animatorContext_->moveY = speed * Way(IsHeldAt(Key::W), IsHeldAt(Key::S));
    animatorContext_->moveX = speed * Way(IsHeldAt(Key::D), IsHeldAt(Key::A));
    animatorContext_->spin = turn * Way(IsTurnHeld(Key::Right), IsTurnHeld(Key::Left));
}

void KeyboardController::Jump() {
    // Counts the press, not the holding, so a held Space doesn't jump again on landing.
    if (engine::Input::Instance().WentDown(Key::Space) && mover_->grounded())
        crossbar_->MoveByVelocity(this, object().Up() * jump);
}

KeyboardAnimator::KeyboardAnimator() {
    // These replace the base's speeds because Frame hands them to Animate as animation values and
    // never calls MoveBody.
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
    // Must come first, as it fetches the context that the next line changes. MoveBody already sets
    // the speed here, so the animation's steps mustn't move the body as well.
    KeyboardController::Start();
    moverContext_->animationMovementEnabled = false;
}

void KeyboardHybrid::Frame() {
    MoveBody();
    Animate(IsRunning() ? animationRunSpeed : animationWalkSpeed, animationTurnSpeed);
    Jump();
}

}  // namespace game
