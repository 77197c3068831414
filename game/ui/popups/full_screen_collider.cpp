/*
 * Sets the touch area on the same object to twice the screen's width and height in each frame, so
 * it follows a resized screen.
 */
#include "game/ui/popups/full_screen_collider.h"

#include "engine/device/screen.h"

namespace game {

void FullScreenCollider::Start() {
    boxCollider_ = Get<engine::TouchArea>();
    if (!boxCollider_) engine::Log::Error("This component is meant to be used with a box collider.");
}

void FullScreenCollider::Frame() {
    const engine::Screen& screen = engine::Screen::Instance();
    if (boxCollider_) boxCollider_->size = {float(screen.Width()) * 2, float(screen.Height()) * 2};
}

}  // namespace game
