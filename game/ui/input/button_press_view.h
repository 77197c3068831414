#pragma once

#include "engine/widgets/touch/touch_target.h"
#include "engine/widgets/widget.h"

namespace game {

/// Beside a highlighted widget: the first press of it removes all its highlights, and this component. `TutorialService`
/// adds it.
class ButtonPressView : public engine::Component, public engine::TouchTarget {
public:
    engine::Ref<engine::Widget> widget;
    bool pressed = false;

    void SignalPress();

    /// A finger that strayed and came back makes no click, but presses all the same.
    void OnPress(bool down) override;
    void OnClick() override { SignalPress(); }
};

}  // namespace game
