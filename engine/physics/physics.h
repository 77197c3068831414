#pragma once

#include "engine/physics/collider.h"

namespace engine {

/// Rays through the colliders of all scenes, and the simulation that moves the bodies among them.
///
/// Rays see every move, switch and change made before them. A collider that holds the ray's start is not hit. Of a
/// mesh, only the outer sides of its triangles are. Directions need not have the length 1; one without any length hits
/// nothing.
class Physics {
public:
    static Physics& Instance();
    Physics();
    ~Physics();
    void Begin();

    /// How bodies fall, a second.
    Vec3 gravity{0, -9.81f, 0};

    static constexpr uint32_t kDefaultMask = ~(1u << Layers::kIgnoreRaycast);
    enum class Triggers { Hit, Ignore };

    /// The nearest hit.
    std::optional<RayHit> Raycast(const Ray& ray, float length = INFINITY, uint32_t mask = kDefaultMask,
                                  Triggers triggers = Triggers::Hit);
    /// One hit a collider, nearest first.
    std::vector<RayHit> RaycastAll(const Ray& ray, float length = INFINITY, uint32_t mask = kDefaultMask,
                                   Triggers triggers = Triggers::Hit);
    /// The nearest hit between two points.
    std::optional<RayHit> Linecast(Vec3 from, Vec3 to, uint32_t mask = kDefaultMask, Triggers triggers = Triggers::Hit);

private:
    friend class Collider;
    friend class RigidBody;

    std::optional<RayHit> Hit(Collider& collider, const Ray& ray, float length);
    // The simulation's part in a frame: objects go where their bodies are, the bodies move, and then the objects go to
    // where they are drawn.
    void BeginStep();
    void Simulate();
    void Draw();

    struct Space;
    std::unique_ptr<Space> space_;
};

}  // namespace engine
