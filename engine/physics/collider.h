#pragma once

#include <optional>

#include "engine/physics/physics_material.h"
#include "engine/render/mesh.h"

namespace engine {

class Collider;
class RigidBody;

struct RayHit {
    Ref<Collider> collider;
    Vec3 point;
    /// Away from the surface, towards where the ray came from.
    Vec3 normal;
    float distance = 0;
};

/// A shape that rays and bodies meet, see `Physics` and `RigidBody`. It follows its object; its fields may change at
/// any time.
class Collider : public Component {
public:
    ~Collider() override;

    /// People and things pass through it; it is there to be tapped or stepped into. To bodies, a mesh has no hollows
    /// then.
    bool isTrigger = false;
    PhysicsMaterial material;

    /// Where a ray meets this one alone, whatever its layer; none while it is off.
    std::optional<RayHit> Raycast(const Ray& ray, float length = INFINITY);
    /// The box around it in the world; empty while it is off.
    Bounds WorldBounds();
    /// The body that it is a part of: its object's, or the nearest one above. None for one that stands by itself.
    RigidBody* Body() const;

    static constexpr auto Fields() {
        return ListFields(Field("trigger", &Collider::isTrigger), Field("material", &Collider::material));
    }

protected:
    Collider();
    void Enabled() override;
    void Disabled() override;

    struct Shape {
        enum class Kind { Box, Sphere, Capsule, Mesh } kind = Kind::Box;
        Vec3 center = {};
        /// A box's size; a sphere's radius in x; a capsule's radius in x and height in y.
        Vec3 size = {};
        std::shared_ptr<const Mesh> mesh = nullptr;
        uint32_t meshVersion = 0;
        bool operator==(const Shape&) const = default;
    };
    virtual Shape GetShape() const = 0;

private:
    friend class Physics;
    struct Solid;
    std::unique_ptr<Solid> solid_;
};

class BoxCollider : public Collider {
public:
    Vec3 center;
    Vec3 size = Vec3::One();

    static constexpr auto Fields() {
        return CombinedFields(Collider::Fields(),
                              ListFields(Field("center", &BoxCollider::center), Field("size", &BoxCollider::size)));
    }

protected:
    Shape GetShape() const override { return {.kind = Shape::Kind::Box, .center = center, .size = size}; }
};

class SphereCollider : public Collider {
public:
    Vec3 center;
    float radius = 0.5f;

    static constexpr auto Fields() {
        return CombinedFields(Collider::Fields(), ListFields(Field("center", &SphereCollider::center),
                                                             Field("radius", &SphereCollider::radius)));
    }

protected:
    Shape GetShape() const override { return {.kind = Shape::Kind::Sphere, .center = center, .size = {radius, 0, 0}}; }
};

/// Upright in its object, round ends included in the height.
class CapsuleCollider : public Collider {
public:
    Vec3 center;
    float radius = 0.5f;
    float height = 2;

    static constexpr auto Fields() {
        return CombinedFields(Collider::Fields(), ListFields(Field("center", &CapsuleCollider::center),
                                                             Field("radius", &CapsuleCollider::radius),
                                                             Field("height", &CapsuleCollider::height)));
    }

protected:
    Shape GetShape() const override {
        return {.kind = Shape::Kind::Capsule, .center = center, .size = {radius, height, 0}};
    }
};

/// The triangles of a mesh, met from their outer side.
class MeshCollider : public Collider {
public:
    std::shared_ptr<Mesh> mesh;

    static constexpr auto Fields() {
        return CombinedFields(Collider::Fields(), ListFields(Field("mesh", &MeshCollider::mesh)));
    }

protected:
    Shape GetShape() const override {
        return {.kind = Shape::Kind::Mesh, .mesh = mesh, .meshVersion = mesh ? mesh->Version() : 0};
    }
};

}  // namespace engine
