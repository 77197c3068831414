/*
 * Moves a scroll bar by a fixed step for each click on an arrow: up takes 0.5 to 0.4, down to 0.6.
 */
#include "game/ui/input/scroll_bar_helper.h"

namespace game {

namespace {
constexpr float kStep = 0.1f;
}

void ScrollBarHelper::Start() {
    scrollbar_ = object().GetBelow<engine::ScrollBar>();
    // Added once, so that a click moves the bar by one step even if this runs again.
    if (upArrow) upArrow->onClick.AddOnce(engine::Bind<&ScrollBarHelper::ScrollUpArrow>(this));
    if (downArrow) downArrow->onClick.AddOnce(engine::Bind<&ScrollBarHelper::ScrollDownArrow>(this));
}

void ScrollBarHelper::ScrollUpArrow() {
    if (scrollbar_) scrollbar_->SetValue(scrollbar_->Value() - kStep);
}
void ScrollBarHelper::ScrollDownArrow() {
    if (scrollbar_) scrollbar_->SetValue(scrollbar_->Value() + kStep);
}

}  // namespace game
