#pragma once

// Only the sources of this folder include this: it brings the physics library.
#include <BulletCollision/CollisionShapes/btTriangleInfoMap.h>
#include <btBulletCollisionCommon.h>

#include "engine/physics/ray_shapes.h"
#include "engine/render/mesh.h"

namespace engine {

/// The triangles of a mesh, searchable. It keeps copies, so that the mesh may change meanwhile.
class Triangles {
public:
    explicit Triangles(const Mesh& mesh);

    const std::vector<Vec3>& Points() const { return points_; }
    /// Lets bodies slide over the edges between them, see `btAdjustInternalEdgeContacts`. Rays don't need it.
    void FindEdges();
    /// The outer sides only, in the mesh's space.
    std::optional<Entry> Enter(const Ray& ray, float length);

private:
    /// Whether the surface goes all around a point: the angles under which its triangles are seen add up to a whole
    /// sphere.
    bool Holds(Vec3 point) const;

    Bounds bounds_;
    std::vector<Vec3> points_;
    std::vector<uint32_t> corners_;
    btTriangleIndexVertexArray array_;
    btTriangleInfoMap edges_;

public:
    btBvhTriangleMeshShape shape;
};

}  // namespace engine
