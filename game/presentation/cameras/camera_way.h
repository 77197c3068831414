#pragma once

#include "engine/physics/collider.h"

namespace game {

/// What a camera neither looks nor flies through.
struct CameraWay {
    /// What is in the way, nearest first: all that stands there, and what `PlaceParts` names, but neither people nor
    /// the barriers that hold them back unseen.
    static std::vector<engine::RayHit> Hits(const engine::Ray& ray, float length);
    static bool CrossesWall(engine::Vec3 from, engine::Vec3 to);
    /// Does somebody of the adventure stand nearer to the way than so many metres?
    static bool PassesSomebody(engine::Vec3 from, engine::Vec3 to, float nearest,
                               const engine::Object* exceptFor = nullptr);
    /// A way that is free, and short enough to be followed by the eye.
    static bool CanFly(engine::Vec3 from, engine::Vec3 to);
    /// Would a post, a tree or the like pass before what is shown while the camera flies there?
    static bool LosesSight(engine::Vec3 from, engine::Vec3 to, engine::Vec3 shown);
    /// Nobody walks so far in a frame.
    static bool IsJump(engine::Vec3 before, engine::Vec3 now);
    /// Would the picture whirl past if the camera turned from one of these directions to the other on its way?
    static bool Whirls(engine::Vec3 ahead, engine::Vec3 then);
};

}  // namespace game
