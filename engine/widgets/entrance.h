#pragma once

#include "engine/widgets/touch/touch_target.h"
#include "engine/widgets/tween.h"

namespace engine {

/// Beside the tweens that bring something in or take it out: it can't be touched while one of them plays.
class Entrance : public Component, public TouchGate {
public:
    bool LetsTouchesIn() const override {
        return std::ranges::none_of(object().GetAll<Tween>(), &Tween::IsEnabled);
    }
};

}  // namespace engine
