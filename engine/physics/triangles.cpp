/*
 * Makes a mesh searchable for Bullet and finds where a ray enters it. The constructor copies
 * points and corners and builds the search tree over the copies. Enter casts the ray against the
 * outer sides and uses Holds to reject a start inside the mesh.
 */
#include "engine/physics/triangles.h"

#include <BulletCollision/CollisionDispatch/btInternalEdgeUtility.h>
#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>

#include "engine/physics/space.h"

namespace engine {

// The array and the shape keep pointers to the copies, so those have to be filled first; the order
// of the members in the class decides that.
Triangles::Triangles(const Mesh& mesh)
    : bounds_(mesh.GetBounds()),
      points_(mesh.positions),
      corners_(mesh.indices),
      array_(int(corners_.size() / 3), reinterpret_cast<int*>(corners_.data()), 3 * sizeof(uint32_t),
             int(points_.size()), &points_.data()->x, sizeof(Vec3)),
      shape(&array_, true) {}

void Triangles::FindEdges() {
    if (!shape.getTriangleInfoMap()) btGenerateInternalEdgeInfo(&shape, &edges_);
}

std::optional<Entry> Triangles::Enter(const Ray& ray, float length) {
    struct Finder : btTriangleRaycastCallback {
        using btTriangleRaycastCallback::btTriangleRaycastCallback;
        // The returned fraction becomes the new limit, so a later call means a nearer triangle and
        // the last normal is the one to keep.
        btScalar reportHit(const btVector3& facing, btScalar fraction, int, int) override {
            normal = FromBullet(facing);
            return fraction;
        }
        Vec3 normal;
    };
    const btVector3 from = ToBullet(ray.origin), to = ToBullet(ray.At(length));
    Finder finder(from, to, btTriangleRaycastCallback::kF_FilterBackfaces);
    shape.performRaycast(&finder, from, to);
    if (finder.m_hitFraction >= 1 || Holds(ray.origin)) return std::nullopt;
    return Entry{finder.m_hitFraction * length, finder.normal};
}

bool Triangles::Holds(Vec3 point) const {
    const Vec3 &low = bounds_.min, &high = bounds_.max;
    if (point.x < low.x || point.y < low.y || point.z < low.z) return false;
    if (point.x > high.x || point.y > high.y || point.z > high.z) return false;
    float sum = 0;
    for (size_t i = 0; i + 2 < corners_.size(); i += 3) {
        const Vec3 a = points_[corners_[i]] - point, b = points_[corners_[i + 1]] - point,
                   c = points_[corners_[i + 2]] - point;
        const float x = a.Length(), y = b.Length(), z = c.Length();
        // The signed angle of one triangle as seen from the point. Around a closed mesh they sum
        // to 4 pi inside and 0 outside, so 2 pi decides.
        sum += 2 * std::atan2(Dot(a, Cross(b, c)), x * y * z + Dot(a, b) * z + Dot(b, c) * x + Dot(c, a) * y);
    }
    return sum > 2 * std::numbers::pi_v<float>;
}

}  // namespace engine
