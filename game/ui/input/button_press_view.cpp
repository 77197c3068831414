#include "game/ui/input/button_press_view.h"

#include "engine/widgets/touch/touch_events.h"
#include "game/ui/tutorial/tutorial_service.h"

namespace game {

void ButtonPressView::SignalPress() {
    if (std::exchange(pressed, true)) return;
    engine::Destroy(this);
    TutorialService::Instance().Remove(widget);
}

void ButtonPressView::OnPress(bool down) {
    if (down) return;
    const engine::TouchEvents& events = engine::TouchEvents::Instance();
    // An object that is hidden while it is held hears of a release too, without one.
    const bool isReleased = events.Current().phase == engine::Touch::Phase::Ended;
    if (isReleased && events.LastHit().object == &object()) SignalPress();
}

}  // namespace game
