#pragma once

#include "engine/physics/collider.h"

namespace engine {

/// Rays through the colliders of all scenes. They see every move, switch and change made before them.
///
/// A collider that holds the ray's start is not hit. Of a mesh, only the outer sides of its triangles are. Directions
/// need not have the length 1; one without any length hits nothing.
class Physics {
public:
    static Physics& Instance();
    Physics();
    ~Physics();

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
    void Add(Collider& collider);
    void Remove(Collider& collider);
    /// Brings the bodies in line with their objects.
    void Update();
    std::optional<RayHit> Hit(Collider& collider, const Ray& ray, float length);

    struct Space;
    std::unique_ptr<Space> space_;
    std::vector<Collider*> on_;
};

}  // namespace engine
