#pragma once

#include <array>
#include <functional>

#include "engine/physics/physics.h"

namespace game {

class ActorView;

/// The shape of something drawn, below it. A place's `PlaceParts` gives one to each of its parts.
class DrawnShape : public engine::MeshCollider {
public:
    DrawnShape() { isTrigger = true; }

    /// What a tap on it gives while words are looked for.
    std::vector<std::string> words;
};

/// What the player sees. Whoever wants to know what a tap is meant for, or whether something stands before something
/// else, asks here.
struct Sight {
    /// What is drawn of a place, and its people. A place without `PlaceParts` is seen as what people bump into there.
    static constexpr uint32_t kMask = engine::Physics::kDefaultMask & ~(1u << engine::Layers::kTransparentFX);

    /// Of drawn shapes, those that cameras keep out of are on the second.
    static int DrawnLayer() { return engine::Layers::Add("Drawn"); }
    static int CameraStopLayer() { return engine::Layers::Add("Camera Stop"); }

    /// Areas that only notice who walks into them aren't.
    static bool IsSeen(const engine::RayHit& hit);
    /// Nearest first.
    static std::vector<engine::RayHit> Along(const engine::Ray& ray, float length = INFINITY);
    /// How far from somebody's middle it passes, as seen from above.
    static float Beside(const engine::Ray& ray, const engine::Object& person);
    /// The first of them. Beside somebody's legs one sees the ground behind them, and whom `passes` names not at all.
    static std::optional<engine::RayHit> First(const engine::Ray& ray,
                                               const std::function<bool(const ActorView& person)>& passes = {});
    /// Who follows the player stands in the way again and again: taps pass them.
    static bool GoesAlong(const ActorView& person);
    /// Where a finger may have meant to tap, the tap's own point first: what is far away is narrower than it.
    static std::array<engine::Vec2, 5> UnderFinger(engine::Vec2 tap);
};

}  // namespace game
