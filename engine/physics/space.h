#pragma once

// What the sources of this folder share. Only they include it: it brings the physics library.
#include <btBulletDynamicsCommon.h>

#include "engine/physics/contact_target.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/physics/triangles.h"

namespace engine {

inline btVector3 ToBullet(Vec3 v) { return {v.x, v.y, v.z}; }
inline btQuaternion ToBullet(const Quat& q) { return {q.x, q.y, q.z, q.w}; }
inline Vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline Quat FromBullet(const btQuaternion& q) { return {q.x(), q.y(), q.z(), q.w()}; }

struct Placement {
    Vec3 position;
    Quat rotation;
    bool operator==(const Placement&) const = default;
    bool IsNear(const Placement& o) const {
        return Distance(position, o.position) < 1e-4f && AngleBetween(rotation, o.rotation) < 0.1f;
    }
};

/// Who meets whom in the simulation. Colliders that belong to a body are there a second time, for rays only.
struct Group {
    enum : int { None = 0, Scenery = 1, Moving = 2, Kinematic = 4, Trigger = 8, CarriedTrigger = 16 };
    static int Meets(int group) {
        switch (group) {
            case Scenery:
                return Moving | CarriedTrigger;
            case Moving:
                return Scenery | Moving | Kinematic | Trigger | CarriedTrigger;
            case Kinematic:
                return Moving | Trigger | CarriedTrigger;
            case Trigger:
                return Moving | Kinematic;
            case CarriedTrigger:
                return Scenery | Moving | Kinematic;
            default:
                return None;
        }
    }
};

/// Those who hear of a collider's contacts.
struct Audience {
    struct Hearer {
        const Component* component;
        ContactTarget* target;
    };
    std::vector<Hearer> hearers;
    // They are looked for again once components have come or gone.
    uint64_t newest = 0;
    size_t count = 0;
};

/// What stands for a collider that is on.
struct Collider::Solid {
    explicit Solid(Collider& collider, uint32_t number);

    Collider& collider;
    /// Rising in the order in which they were switched on.
    const uint32_t number;
    /// Another one after each change of the form.
    uint32_t version = 0;
    Shape shape;
    bool isTrigger = false;
    uint32_t place = 0;
    Placement pose;
    Vec3 scale;
    std::unique_ptr<Triangles> triangles;
    /// None for what has no extent.
    std::unique_ptr<btCollisionShape> form;
    btCollisionObject object;
    /// Whose part it is, or none.
    RigidBody* body = nullptr;
    std::shared_ptr<const Audience> audience;
    /// For a trigger: somebody there hears who comes. Bodies leave the others alone.
    bool isHeard = false;

    /// Sizes in the world. Round shapes stay round.
    float Radius() const;
    float Height() const { return shape.size.y * std::abs(scale.y); }
    Vec3 Size() const;

    std::unique_ptr<btCollisionShape> MakeForm() const;
    std::optional<Entry> Enter(const Ray& local, float length) const;
};

/// What stands for a body that is on.
struct RigidBody::Simulated {
    explicit Simulated(RigidBody& owner);

    RigidBody& owner;
    /// Where it is, and where it was before the last simulation.
    Placement now, before;
    /// Where its object was put, to tell whether anybody else has moved it since.
    Placement shown;
    uint32_t place = 0;
    /// The simulation has it elsewhere still.
    bool isMoved = true;

    /// Its solid ones, and where in its own frame it was built of them.
    std::vector<Collider*> colliders;
    std::vector<Placement> parts;
    btEmptyShape nothing;
    std::unique_ptr<btCompoundShape> compound;
    /// Of its mass, in its own frame.
    Vec3 center;
    /// From there to its nearest side.
    float reach = 0;
    float mass = 0;
    bool isBuilt = false;
    int group = Group::None;
    btRigidBody body;

    /// Takes over where its object was put, if anybody else did that.
    void Adopt();
    void Show(const Placement& pose);
    /// In the body's frame.
    Placement ToLocal(const Placement& inWorld) const;
    /// Hands over what the next simulation begins with, and takes what has become of it.
    void Write(Vec3 gravity, float seconds);
    void Read();
};

struct Physics::Space {
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};

    /// In the order in which they were switched on.
    std::vector<Collider*> colliders;
    std::vector<RigidBody*> bodies;
    uint32_t lastNumber = 0;
    /// Which colliders belong to which body has to be found again.
    bool regroup = false;
    uint32_t tree = 0;

    /// Two colliders that touched in the last simulation; `a` is the older one.
    struct Touch {
        uint64_t key;
        Collider* a;
        Collider* b;
        bool isTrigger;
        /// One of them was switched off since.
        bool isOver;
        /// Towards `a`.
        uint32_t firstContact, contactCount;
    };
    struct Parted {
        Ref<Collider> a, b;
        bool isTrigger;
    };
    std::vector<Touch> touches, earlier;
    std::vector<Contact> contacts, turned;
    /// Whose touch ended because one of them was switched off.
    std::vector<Parted> parted;

    Space();

    // space.cpp
    void Add(Collider& collider);
    void Remove(Collider& collider);
    /// Brings it in line with its object.
    void Refresh(Collider& collider);
    /// Puts it among those that it meets.
    void Enlist(Collider::Solid& solid);
    /// Finds which colliders belong to which body, if that may have changed.
    void Regroup();

    // simulation.cpp
    void Add(RigidBody& body);
    void Remove(RigidBody& body);
    /// Takes the body out of the simulation until it is built again.
    void Withdraw(RigidBody& body);
    void Prepare(RigidBody& body);
    void Build(RigidBody& body);
    void Simulate(Vec3 gravity, float seconds);

    // touches.cpp
    void FindTouches();
    void Report();
    std::shared_ptr<const Audience> AudienceOf(const Collider& collider);
    enum class Notice { Start, Last, End };
    void Tell(Notice notice, Collider& own, Collider& other, bool isTrigger, std::span<const Contact> contacts);
    static Collider* ColliderOf(const btCollisionObject& object, int part);
    static bool OnContactAdded(btManifoldPoint& point, const btCollisionObjectWrapper* first, int, int,
                               const btCollisionObjectWrapper* second, int, int);

    /// Calls `visit` with each collider whose box the ray meets.
    template <class Visit>
    void AlongRay(const Ray& ray, float length, Visit visit) {
        struct Finder : btBroadphaseRayCallback {
            explicit Finder(Visit& visit) : visit(visit) {}
            bool process(const btBroadphaseProxy* proxy) override {
                const auto* object = static_cast<btCollisionObject*>(proxy->m_clientObject);
                if (object->getInternalType() != btCollisionObject::CO_RIGID_BODY)
                    visit(*static_cast<Collider*>(object->getUserPointer()));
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
    float Reach(Vec3 from) const;
};

}  // namespace engine
