#pragma once

#include <vector>

#include "engine/core/thing.h"

namespace engine {

/// What poses a body in the frame's step for animators: after `Frame` and routines, before `LateFrame`, so that
/// whatever code sets in `LateFrame` is what is drawn.
class Animating {
public:
    virtual ~Animating() = default;
    /// So many seconds of game time later than the last one.
    virtual void Animate(float seconds) = 0;
};

/// Runs the step. Components add themselves while they are on.
class Animators {
public:
    static Animators& Instance();
    void Begin();

    void Add(Animating& animating);
    void Remove(const Animating& animating);

private:
    void Step();
    std::vector<Ref<Animating>> on_;
};

}  // namespace engine
