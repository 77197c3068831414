#pragma once

#include "engine/widgets/sprite.h"
#include "engine/widgets/touch/touch_target.h"
#include "engine/widgets/tween.h"

namespace game {

/// Raises an event when its widget has been held for a while. The next hold needs another press; one that begins while
/// the sprite runs back goes on from there.
class ClickAndHoldView : public engine::Component, public engine::TouchTarget {
public:
    // Events of the shared dispatcher; either may be empty.
    std::string eventName;
    /// Raised in every frame of the hold.
    std::string eventToFireWhilePressed;
    /// Seconds; below 0 a press is enough.
    float timeToHold = -1;
    /// Shows how far the hold has gone; may be none.
    engine::Ref<engine::Sprite> spriteToFill;
    /// Runs the sprite back when the hold ends early; may be none.
    engine::Ref<engine::TweenFill> tween;

    void OnPress(bool pressed) override;

    static constexpr auto Fields() {
        return ListFields(engine::Field("eventName", &ClickAndHoldView::eventName),
                          engine::Field("eventToFireWhilePressed", &ClickAndHoldView::eventToFireWhilePressed),
                          engine::Field("timeToHold", &ClickAndHoldView::timeToHold),
                          engine::Field("spriteToFill", &ClickAndHoldView::spriteToFill),
                          engine::Field("tween", &ClickAndHoldView::tween));
    }

protected:
    void Frame() override;

private:
    bool pressed_ = false;
    float timeHeld_ = 0;
};

}  // namespace game
