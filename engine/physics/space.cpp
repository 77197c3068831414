/*
 * Keeps a Bullet collision object in step with each collider that is on. Add gives the collider
 * its Solid; Refresh builds the form from shape and scale, moves the object and has Enlist choose
 * whom it meets. Regroup gives colliders to the nearest body above them and withdraws bodies whose
 * parts changed. Remove undoes this and notes the touches that end with it. The world points to
 * the object, the object to its form and a mesh form into the triangles, so they are let go in
 * that order.
 */
#include "engine/physics/space.h"

#include <BulletCollision/CollisionShapes/btScaledBvhTriangleMeshShape.h>

#include "engine/core/lists.h"

namespace engine {

namespace {
Vec3 Divided(Vec3 a, Vec3 b) { return {a.x / b.x, a.y / b.y, a.z / b.z}; }
Vec3 Positive(Vec3 v) { return {std::abs(v.x), std::abs(v.y), std::abs(v.z)}; }
}  // namespace

// Solid

Collider::Solid::Solid(Collider& collider, uint32_t number) : collider(collider), number(number) {
    object.setUserPointer(&collider);
}

float Collider::Solid::Radius() const {
    const Vec3 by = Positive(scale);
    return shape.size.x * (shape.kind == Shape::Kind::Capsule ? std::max(by.x, by.z) : std::max({by.x, by.y, by.z}));
}

Vec3 Collider::Solid::Size() const { return shape.size * Positive(scale); }

std::unique_ptr<btCollisionShape> Collider::Solid::MakeForm() const {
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
            // Bullet wants the distance between the centres of the two caps, not the full height:
            // height 2 and radius 0.5 give 1. A capsule lower than its own width becomes a sphere.
            return std::make_unique<btCapsuleShape>(Radius(), std::max(0.0f, Height() - 2 * Radius()));
        case Shape::Kind::Mesh: {
            if (!triangles) return nullptr;
            if (!isTrigger) {
                // The scaled shape only points to this one, whose edges have to be known before
                // OnContactAdded adjusts contacts with it.
                triangles->FindEdges();
                return std::make_unique<btScaledBvhTriangleMeshShape>(&triangles->shape, ToBullet(scale));
            }
            // Whoever is inside touches none of its triangles.
            auto hull = std::make_unique<btConvexHullShape>();
            // False puts off recalculating the box. That is done once below, after the margin that
            // goes into it is set.
            for (const Vec3 point : triangles->Points()) hull->addPoint(ToBullet(point * scale), false);
            hull->optimizeConvexHull();
            hull->setMargin(0);
            hull->recalcLocalAabb();
            return hull;
        }
    }
    return nullptr;
}

std::optional<Entry> Collider::Solid::Enter(const Ray& local, float length) const {
    switch (shape.kind) {
        case Shape::Kind::Box:
            return EnterBox(local, Size());
        case Shape::Kind::Sphere:
            return EnterSphere(local, Radius());
        case Shape::Kind::Capsule:
            return EnterCapsule(local, Radius(), Height());
        case Shape::Kind::Mesh: {
            // Dividing origin and direction alike, without normalizing, keeps distances along the
            // ray as they were. The normal is divided too, not multiplied, to stay upright on a
            // stretched surface: with scale (2, 1, 1), (1, 1, 0) becomes (0.5, 1, 0) before it is
            // normalized.
            auto entry = triangles->Enter({Divided(local.origin, scale), Divided(local.direction, scale)}, length);
            if (entry) entry->normal = Divided(entry->normal, scale).Normalized();
            return entry;
        }
    }
    return std::nullopt;
}

// Space

void Physics::Space::Add(Collider& collider) {
    collider.solid_ = std::make_unique<Collider::Solid>(collider, ++lastNumber);
    colliders.push_back(&collider);
    regroup = true;
}

void Physics::Space::Remove(Collider& collider) {
    Collider::Solid& solid = *collider.solid_;
    if (solid.body) Withdraw(*solid.body);
    if (solid.object.getBroadphaseHandle()) world.removeCollisionObject(&solid.object);
    TakeOut(colliders, &collider);
    for (Touch& touch : touches) {
        // The exchange marks the touch and skips one already marked, so its end is noted once.
        if ((touch.a != &collider && touch.b != &collider) || std::exchange(touch.isOver, true)) continue;
        parted.push_back({*touch.a, *touch.b, touch.isTrigger});
    }
    collider.solid_ = nullptr;
    regroup = true;
}

void Physics::Space::Refresh(Collider& collider) {
    Collider::Solid& solid = *collider.solid_;
    const Collider::Shape shape = collider.GetShape();
    const Object& object = collider.object();
    const bool reshaped = solid.version == 0 || !(solid.shape == shape) || solid.isTrigger != collider.isTrigger;
    // Asking for the placement makes the next move count as one.
    const Matrix& toWorld = object.World();
    if (!reshaped && solid.place == object.PlaceVersion()) return;

    solid.place = object.PlaceVersion();
    solid.pose = {toWorld.Point(shape.center), object.Rotation()};
    const Vec3 scale = object.Scale();
    if (reshaped || !(scale == solid.scale)) {
        if (solid.body) Withdraw(*solid.body);
        if (solid.object.getBroadphaseHandle()) world.removeCollisionObject(&solid.object);
        // The old form may point into the triangles, so it goes before they are replaced.
        solid.form = nullptr;
        if (reshaped)
            solid.triangles =
                shape.mesh && !shape.mesh->indices.empty() ? std::make_unique<Triangles>(*shape.mesh) : nullptr;
        // Compared before isTrigger is overwritten. Regroup has to run again because triggers
        // don't count among a body's parts.
        if (solid.isTrigger != collider.isTrigger) regroup = true;
        solid.isTrigger = collider.isTrigger;
        solid.shape = shape;
        solid.scale = scale;
        ++solid.version;
        solid.form = solid.MakeForm();
        if (solid.form) solid.form->setUserPointer(&collider);
        solid.object.setCollisionShape(solid.form.get());
    }
    if (!solid.form) return;
    solid.object.setWorldTransform(btTransform(ToBullet(solid.pose.rotation), ToBullet(solid.pose.position)));
    // The world doesn't renew the boxes of sleeping objects by itself, see the constructor of
    // Space.
    if (solid.object.getBroadphaseHandle())
        world.updateSingleAabb(&solid.object);
    else
        Enlist(solid);
}

void Physics::Space::Enlist(Collider::Solid& solid) {
    if (solid.object.getBroadphaseHandle()) world.removeCollisionObject(&solid.object);
    // The body collides on behalf of its parts. Without a group they meet nobody, but AlongRay
    // still finds them.
    int group = solid.body ? Group::None : Group::Scenery;
    solid.isHeard = solid.isTrigger && !AudienceOf(solid.collider)->hearers.empty();
    if (solid.isTrigger) group = !solid.isHeard ? Group::None : solid.body ? Group::CarriedTrigger : Group::Trigger;
    using Flags = btCollisionObject;
    solid.object.setCollisionFlags(Flags::CF_STATIC_OBJECT | (solid.isTrigger ? Flags::CF_NO_CONTACT_RESPONSE : 0));
    // Of two that sleep, nothing is looked for; scenery doesn't move by itself.
    solid.object.forceActivationState(group == Group::CarriedTrigger ? DISABLE_DEACTIVATION : ISLAND_SLEEPING);
    world.addCollisionObject(&solid.object, group, Group::Meets(group));
}

void Physics::Space::Regroup() {
    // The exchange comes first so that the flag is cleared whatever the tree says.
    if (!std::exchange(regroup, false) && tree == Object::TreeVersion()) return;
    tree = Object::TreeVersion();
    std::unordered_map<const Object*, RigidBody*> owners;
    std::unordered_map<const RigidBody*, std::vector<Collider*>> parts;
    for (RigidBody* body : bodies) owners.emplace(&body->object(), body);
    for (Collider* collider : colliders) {
        RigidBody* body = nullptr;
        // Climbs from the collider's own object, so the nearest body wins.
        for (const Object* object = &collider->object(); object && !body && !owners.empty(); object = object->Parent())
            if (const auto owner = owners.find(object); owner != owners.end()) body = owner->second;
        Collider::Solid& solid = *collider->solid_;
        if (std::exchange(solid.body, body) != body && solid.object.getBroadphaseHandle()) Enlist(solid);
        if (body && !collider->isTrigger) parts[body].push_back(collider);
    }
    for (RigidBody* body : bodies) {
        if (body->simulated_->colliders == parts[body]) continue;
        // Contacts hold indices into this list, so the body leaves the simulation before the list
        // changes.
        Withdraw(*body);
        body->simulated_->colliders = std::move(parts[body]);
    }
}

float Physics::Space::Reach(Vec3 from) const {
    btVector3 min, max;
    broadphase.getBroadphaseAabb(min, max);
    // Half the diagonal would do from the box's centre; the whole one and 1 more leave room. A
    // point 12 away from the centre of a box of 3 by 4 by 0 gets 12 + 5 + 1 = 18.
    return Distance(from, FromBullet((min + max) * 0.5f)) + (max - min).length() + 1;
}

}  // namespace engine
