#pragma once

#include "engine/scene/component.h"

namespace game {

/// Beside the animator of a spot that holds a one-off movement: how that one goes.
class AnimationProperties : public engine::Component {
public:
    /// Seconds in which it goes over into standing again.
    float transitionToIdleDuration = 0.22f;
    /// Seconds that it lasts; 0 leaves it to the actor.
    float animationLength = 0;

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("transitionToIdleDuration", &AnimationProperties::transitionToIdleDuration),
                          Field("animationLength", &AnimationProperties::animationLength));
    }
};

}  // namespace game
