#pragma once

#include "engine/animation/animator.h"

namespace game {

/// Begins a movement somewhere in its middle, so that a flock doesn't move as one.
class Anim_StartOnRandomFrame : public engine::Component {
public:
    /// Of the animator's state.
    std::string clipName = "BirdFly_fly";

    static constexpr auto Fields() {
        return ListFields(engine::Field("clipName", &Anim_StartOnRandomFrame::clipName));
    }

protected:
    void Enabled() override;
};

}  // namespace game
