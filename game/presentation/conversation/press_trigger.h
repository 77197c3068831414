#pragma once

#include "engine/core/callback.h"
#include "engine/scene/component.h"
#include "engine/widgets/touch/touch_target.h"

namespace game {

/// Calls its list as soon as its object is pressed, not when it is let go. Its object needs a `TouchArea`.
class PressTrigger : public engine::Component, public engine::TouchTarget {
public:
    engine::CallbackList<void()> onPress;

    void OnPress(bool pressed) override {
        if (pressed) onPress();
    }
};

}  // namespace game
