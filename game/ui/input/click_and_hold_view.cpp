/*
 * Measures how long a widget is held and dispatches an event once that is long enough. OnPress
 * starts or ends the count, and Frame carries it on and fills the sprite.
 */
#include "game/ui/input/click_and_hold_view.h"

#include "engine/core/clock.h"
#include "game/core/events/dispatcher.h"

namespace game {

void ClickAndHoldView::OnPress(bool pressed) {
    pressed_ = pressed;
    const float filled = spriteToFill ? spriteToFill->FillAmount() : 0;
    if (pressed) {
        // A sprite still half full from an earlier hold counts: with 2 seconds to hold, this one
        // starts at 1, plus the frame.
        timeHeld_ = engine::Clock::Instance().Frame() + timeToHold * filled;
        if (tween) tween->FinishNow();
    } else {
        timeHeld_ = 0;
        if (!tween) return;
        tween->from = filled;
        tween->ResetToBeginning();
        tween->PlayForward();
    }
}

void ClickAndHoldView::Frame() {
    if (!pressed_) return;
    if (!eventToFireWhilePressed.empty()) Dispatcher::Instance().Dispatch(eventToFireWhilePressed);
    timeHeld_ += engine::Clock::Instance().Frame();
    if (spriteToFill) spriteToFill->SetFillAmount(timeToHold != 0 ? timeHeld_ / timeToHold : 1);
    if (timeHeld_ < timeToHold) return;
    timeHeld_ = 0;
    pressed_ = false;
    if (!eventName.empty()) Dispatcher::Instance().Dispatch(eventName);
}

}  // namespace game
