#pragma once

#include "engine/scene/object.h"

namespace game {

/// What a camera neither looks nor flies through.
struct CameraWay {
    /// All layers but people's.
    static uint32_t Walls();
    /// Does a wall, or anything else that stands there, cross the way?
    static bool CrossesWall(engine::Vec3 from, engine::Vec3 to);
    /// Does somebody of the adventure stand nearer to the way than so many metres?
    static bool PassesSomebody(engine::Vec3 from, engine::Vec3 to, float nearest,
                               const engine::Object* exceptFor = nullptr);
    /// A way that is free, and short enough to be followed by the eye.
    static bool CanFly(engine::Vec3 from, engine::Vec3 to);
};

}  // namespace game
