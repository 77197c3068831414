#include "engine/physics/physics.h"

#include <BulletCollision/CollisionShapes/btScaledBvhTriangleMeshShape.h>
#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>
#include <btBulletCollisionCommon.h>

#include "engine/core/instances.h"
#include "engine/physics/ray_shapes.h"

namespace engine {

namespace {

btVector3 ToBullet(Vec3 v) { return {v.x, v.y, v.z}; }
Vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
Vec3 Divided(Vec3 a, Vec3 b) { return {a.x / b.x, a.y / b.y, a.z / b.z}; }
Vec3 Positive(Vec3 v) { return {std::abs(v.x), std::abs(v.y), std::abs(v.z)}; }

/// The triangles of a mesh, searchable. It keeps copies, so that the mesh may change meanwhile.
class Triangles {
public:
    explicit Triangles(const Mesh& mesh)
        : bounds_(mesh.GetBounds()),
          points_(mesh.positions),
          corners_(mesh.indices),
          array_(int(corners_.size() / 3), reinterpret_cast<int*>(corners_.data()), 3 * sizeof(uint32_t),
                 int(points_.size()), &points_.data()->x, sizeof(Vec3)),
          shape(&array_, true) {}

    std::optional<Entry> Enter(const Ray& ray, float length) {
        struct Finder : btTriangleRaycastCallback {
            using btTriangleRaycastCallback::btTriangleRaycastCallback;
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

private:
    /// Whether the surface goes all around a point: the angles under which its triangles are seen add up to a whole
    /// sphere.
    bool Holds(Vec3 point) const {
        const Vec3 &low = bounds_.min, &high = bounds_.max;
        if (point.x < low.x || point.y < low.y || point.z < low.z) return false;
        if (point.x > high.x || point.y > high.y || point.z > high.z) return false;
        float sum = 0;
        for (size_t i = 0; i + 2 < corners_.size(); i += 3) {
            const Vec3 a = points_[corners_[i]] - point, b = points_[corners_[i + 1]] - point,
                       c = points_[corners_[i + 2]] - point;
            const float x = a.Length(), y = b.Length(), z = c.Length();
            sum += 2 * std::atan2(Dot(a, Cross(b, c)), x * y * z + Dot(a, b) * z + Dot(b, c) * x + Dot(c, a) * y);
        }
        return sum > 2 * std::numbers::pi_v<float>;
    }

    Bounds bounds_;
    std::vector<Vec3> points_;
    std::vector<uint32_t> corners_;
    btTriangleIndexVertexArray array_;

public:
    btBvhTriangleMeshShape shape;
};

}  // namespace

struct Collider::Body {
    Shape shape;
    uint32_t place = 0;
    Vec3 position;
    Quat rotation;
    Vec3 scale;
    std::unique_ptr<Triangles> triangles;
    std::unique_ptr<btCollisionShape> form;
    btCollisionObject object;

    /// Sizes in the world. Round shapes stay round.
    float Radius() const {
        const Vec3 by = Positive(scale);
        return shape.size.x *
               (shape.kind == Shape::Kind::Capsule ? std::max(by.x, by.z) : std::max({by.x, by.y, by.z}));
    }
    float Height() const { return shape.size.y * std::abs(scale.y); }
    Vec3 Size() const { return shape.size * Positive(scale); }

    /// None for what has no extent.
    std::unique_ptr<btCollisionShape> MakeForm() const {
        if (scale.x == 0 || scale.y == 0 || scale.z == 0) return nullptr;
        switch (shape.kind) {
            case Shape::Kind::Box: {
                auto box = std::make_unique<btBoxShape>(ToBullet(Size() * 0.5f));
                box->setMargin(0);
                return box;
            }
            case Shape::Kind::Sphere:
                return std::make_unique<btSphereShape>(Radius());
            case Shape::Kind::Capsule:
                return std::make_unique<btCapsuleShape>(Radius(), std::max(0.0f, Height() - 2 * Radius()));
            case Shape::Kind::Mesh:
                return triangles ? std::make_unique<btScaledBvhTriangleMeshShape>(&triangles->shape, ToBullet(scale))
                                 : nullptr;
        }
        return nullptr;
    }

    std::optional<Entry> Enter(const Ray& local, float length) const {
        switch (shape.kind) {
            case Shape::Kind::Box:
                return EnterBox(local, Size());
            case Shape::Kind::Sphere:
                return EnterSphere(local, Radius());
            case Shape::Kind::Capsule:
                return EnterCapsule(local, Radius(), Height());
            case Shape::Kind::Mesh: {
                auto entry = triangles->Enter({Divided(local.origin, scale), Divided(local.direction, scale)}, length);
                if (entry) entry->normal = Divided(entry->normal, scale).Normalized();
                return entry;
            }
        }
        return std::nullopt;
    }
};

struct Physics::Space {
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btCollisionWorld world{&dispatcher, &broadphase, &configuration};

    /// Calls `visit` with each collider whose box the ray meets.
    template <class Visit>
    void AlongRay(const Ray& ray, float length, Visit visit) {
        struct Finder : btBroadphaseRayCallback {
            explicit Finder(Visit& visit) : visit(visit) {}
            bool process(const btBroadphaseProxy* proxy) override {
                visit(
                    *static_cast<Collider*>(static_cast<btCollisionObject*>(proxy->m_clientObject)->getUserPointer()));
                return true;
            }
            Visit& visit;
        };
        Finder finder(visit);
        const btVector3 way = ToBullet(ray.direction);
        for (int axis = 0; axis < 3; ++axis) {
            finder.m_rayDirectionInverse[axis] = way[axis] == 0 ? BT_LARGE_FLOAT : 1 / way[axis];
            finder.m_signs[axis] = finder.m_rayDirectionInverse[axis] < 0;
        }
        finder.m_lambda_max = length;
        broadphase.rayTest(ToBullet(ray.origin), ToBullet(ray.At(length)), finder);
    }

    /// Far enough to be past everything.
    float Reach(Vec3 from) const {
        btVector3 min, max;
        broadphase.getBroadphaseAabb(min, max);
        return Distance(from, FromBullet((min + max) * 0.5f)) + (max - min).length() + 1;
    }
};

// Collider

Collider::Collider() = default;
Collider::~Collider() = default;
void Collider::Enabled() { Physics::Instance().Add(*this); }
void Collider::Disabled() { Physics::Instance().Remove(*this); }

std::optional<RayHit> Collider::Raycast(const Ray& ray, float length) {
    Physics::Instance().Update();
    return Physics::Instance().Hit(*this, {ray.origin, ray.direction.Normalized()}, length);
}

// Physics

Physics& Physics::Instance() { return Single<Physics>(); }
Physics::Physics() : space_(std::make_unique<Space>()) {}
Physics::~Physics() = default;

void Physics::Add(Collider& collider) { on_.push_back(&collider); }

void Physics::Remove(Collider& collider) {
    std::erase(on_, &collider);
    if (collider.body_ && collider.body_->form) space_->world.removeCollisionObject(&collider.body_->object);
    collider.body_ = nullptr;
}

void Physics::Update() {
    for (Collider* collider : on_) {
        const Collider::Shape shape = collider->GetShape();
        const Object& object = collider->object();
        std::unique_ptr<Collider::Body>& body = collider->body_;
        const bool reshaped = !body || !(body->shape == shape);
        // Asking for the placement makes the next move count as one.
        const Matrix& toWorld = object.World();
        if (!reshaped && body->place == object.PlaceVersion()) continue;

        if (!body) {
            body = std::make_unique<Collider::Body>();
            body->object.setUserPointer(collider);
        }
        body->place = object.PlaceVersion();
        body->position = toWorld.Point(shape.center);
        body->rotation = object.Rotation();
        const Vec3 scale = object.Scale();
        if (reshaped || !(scale == body->scale)) {
            if (body->form) space_->world.removeCollisionObject(&body->object);
            body->form = nullptr;
            if (reshaped)
                body->triangles =
                    shape.mesh && !shape.mesh->indices.empty() ? std::make_unique<Triangles>(*shape.mesh) : nullptr;
            body->shape = shape;
            body->scale = scale;
            body->form = body->MakeForm();
            body->object.setCollisionShape(body->form.get());
        }
        if (!body->form) continue;
        const Quat& turn = body->rotation;
        body->object.setWorldTransform(
            btTransform(btQuaternion(turn.x, turn.y, turn.z, turn.w), ToBullet(body->position)));
        if (body->object.getBroadphaseHandle())
            space_->world.updateSingleAabb(&body->object);
        else
            space_->world.addCollisionObject(&body->object, btBroadphaseProxy::StaticFilter, 0);
    }
}

std::optional<RayHit> Physics::Hit(Collider& collider, const Ray& ray, float length) {
    const Collider::Body* body = collider.body_.get();
    if (!body || !body->form || ray.direction == Vec3()) return std::nullopt;
    const Quat back = body->rotation.Inverse();
    const std::optional<Entry> entry = body->Enter({back * (ray.origin - body->position), back * ray.direction},
                                                   std::min(length, space_->Reach(ray.origin)));
    if (!entry || entry->distance > length) return std::nullopt;
    return RayHit{collider, ray.At(entry->distance), body->rotation * entry->normal, entry->distance};
}

std::vector<RayHit> Physics::RaycastAll(const Ray& ray, float length, uint32_t mask, Triggers triggers) {
    const Ray along{ray.origin, ray.direction.Normalized()};
    std::vector<RayHit> hits;
    if (along.direction == Vec3() || !(length >= 0)) return hits;
    Update();
    space_->AlongRay(along, std::min(length, space_->Reach(ray.origin)), [&](Collider& collider) {
        if (!(mask & (1u << collider.object().Layer()))) return;
        if (collider.isTrigger && triggers == Triggers::Ignore) return;
        if (auto hit = Hit(collider, along, length)) hits.push_back(std::move(*hit));
    });
    std::ranges::stable_sort(hits, {}, &RayHit::distance);
    return hits;
}

std::optional<RayHit> Physics::Raycast(const Ray& ray, float length, uint32_t mask, Triggers triggers) {
    std::vector<RayHit> hits = RaycastAll(ray, length, mask, triggers);
    if (hits.empty()) return std::nullopt;
    return std::move(hits.front());
}

std::optional<RayHit> Physics::Linecast(Vec3 from, Vec3 to, uint32_t mask, Triggers triggers) {
    return Raycast({from, to - from}, Distance(from, to), mask, triggers);
}

}  // namespace engine
