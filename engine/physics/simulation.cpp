/*
 * Carries poses and velocities between the engine's objects and Bullet, and runs one physics step.
 * `Simulate` refreshes colliders, regroups them, then prepares and writes each body, steps the
 * Bullet world, reads the results back and finally reports touches. For each body, `now` is the
 * simulated pose, `before` the one a step earlier and `shown` what its object was last given.
 * Comparing the object with `shown` is how a placement from outside is told from the simulation's
 * own. Bullet keeps a body at its centre of mass, so `Write` and `Read` convert by `center`.
 */
#include "engine/physics/space.h"

namespace engine {

// Simulated

RigidBody::Simulated::Simulated(RigidBody& owner)
    : owner(owner), body(btRigidBody::btRigidBodyConstructionInfo(1, nullptr, &nothing, {1, 1, 1})) {
    now = before = shown = {owner.object().Position(), owner.object().Rotation()};
    place = owner.object().PlaceVersion();
    body.setUserPointer(&owner);
    // Bodies at rest go on telling whom they touch.
    body.setActivationState(DISABLE_DEACTIVATION);
    // `Write` adds gravity to the velocity itself, as `useGravity` asks; the world's own would
    // come on top.
    body.setFlags(BT_DISABLE_WORLD_GRAVITY);
}

void RigidBody::Simulated::Adopt() {
    const Object& object = owner.object();
    if (place == object.PlaceVersion()) return;
    // Both `now` and `before` take the found place, so that drawing jumps there and doesn't glide.
    // `isMoved` stays set until the next `Write` tells Bullet.
    const Placement found{object.Position(), object.Rotation()};
    // Whoever only turns it leaves it where the simulation has it, not where it is drawn.
    if (found.position != shown.position) now.position = before.position = found.position;
    if (found.rotation != shown.rotation) now.rotation = before.rotation = found.rotation;
    isMoved = isMoved || found != shown;
    shown = found;
    place = object.PlaceVersion();
}

void RigidBody::Simulated::Show(const Placement& pose) {
    if (pose == shown) return;
    Object& object = owner.object();
    object.SetPosition(pose.position);
    object.SetRotation(pose.rotation);
    // What a parent makes of it may differ a little.
    shown = object.Parent() ? Placement{object.Position(), object.Rotation()} : pose;
    object.World();
    // Taken after the writes above, or the next `Adopt` would take them for somebody else's move.
    place = object.PlaceVersion();
}

Placement RigidBody::Simulated::ToLocal(const Placement& inWorld) const {
    const Quat back = now.rotation.Inverse();
    return {back * (inWorld.position - now.position), back * inWorld.rotation};
}

void RigidBody::Simulated::Write(Vec3 gravity, float seconds) {
    // Kept before the moves are applied, so a body sent by `Move` is drawn gliding to its new
    // place, unlike one whose object was placed directly.
    before = now;
    if (owner.moveTo_) now.position = *owner.moveTo_;
    if (owner.rotateTo_) now.rotation = *owner.rotateTo_;
    isMoved = isMoved || owner.moveTo_ || owner.rotateTo_;
    owner.moveTo_ = std::nullopt;
    owner.rotateTo_ = std::nullopt;
    // Bullet is told only of poses set from outside; otherwise it goes on from its own.
    if (std::exchange(isMoved, false))
        body.setCenterOfMassTransform(
            btTransform(ToBullet(now.rotation), ToBullet(now.position + now.rotation * center)));
    if (owner.isKinematic) return;
    if (owner.useGravity) owner.velocity_ += gravity * seconds;
    // Shortens the vector and keeps its axis: at 14 with a limit of 7 it is halved.
    if (const float speed = owner.angularVelocity_.Length(); speed > owner.maxAngularVelocity)
        owner.angularVelocity_ *= owner.maxAngularVelocity / speed;
    body.setLinearVelocity(ToBullet(owner.velocity_));
    body.setAngularVelocity(ToBullet(owner.angularVelocity_));
    body.setAngularFactor(owner.keepsRotation ? 0 : 1);
}

void RigidBody::Simulated::Read() {
    if (owner.isKinematic) return;
    owner.velocity_ = FromBullet(body.getLinearVelocity());
    owner.angularVelocity_ = FromBullet(body.getAngularVelocity());
    // One that doesn't turn keeps its rotation to the last digit.
    if (owner.angularVelocity_.SquaredLength() > 1e-12f) now.rotation = FromBullet(body.getOrientation());
    // Undoes the offset that `Write` adds, so the rotation must be settled first.
    now.position = FromBullet(body.getCenterOfMassPosition()) - now.rotation * center;
}

// Space

void Physics::Space::Add(RigidBody& body) {
    body.simulated_ = std::make_unique<RigidBody::Simulated>(body);
    bodies.push_back(&body);
    regroup = true;
}

void Physics::Space::Remove(RigidBody& body) {
    // Must come first: Bullet's world holds a pointer to the body inside `simulated_`, which is
    // deleted below.
    Withdraw(body);
    std::erase(bodies, &body);
    for (Collider* collider : colliders) {
        Collider::Solid& solid = *collider->solid_;
        if (solid.body != &body) continue;
        solid.body = nullptr;
        if (solid.object.getBroadphaseHandle()) Enlist(solid);
    }
    body.simulated_ = nullptr;
    regroup = true;
}

void Physics::Space::Withdraw(RigidBody& body) {
    RigidBody::Simulated& simulated = *body.simulated_;
    // Does nothing for a body that isn't built, so it may be called repeatedly.
    if (!std::exchange(simulated.isBuilt, false)) return;
    world.removeRigidBody(&simulated.body);
    // The body must let go of the compound before the next line deletes it.
    simulated.body.setCollisionShape(&simulated.nothing);
    simulated.compound = nullptr;
}

void Physics::Space::Prepare(RigidBody& body) {
    RigidBody::Simulated& simulated = *body.simulated_;
    simulated.Adopt();
    for (size_t i = 0; i < simulated.colliders.size(); ++i) {
        Collider& collider = *simulated.colliders[i];
        const Collider::Solid& solid = *collider.solid_;
        const bool isBelow = &collider.object() != &body.object();
        if (simulated.isMoved || isBelow || solid.version == 0 || !(solid.shape == collider.GetShape()))
            Refresh(collider);
        // A collider on an object below has shifted against the body, so the built shape no longer
        // fits. Withdrawing clears `isBuilt`, which leads to `Build` below.
        if (isBelow && simulated.isBuilt && !simulated.parts[i].IsNear(simulated.ToLocal(solid.pose))) Withdraw(body);
    }
    int group = body.isKinematic ? Group::Kinematic : Group::Moving;
    if (!body.detectsCollisions || simulated.colliders.empty()) group = Group::None;
    // `simulated.mass` holds the mass as set, not the raised one that Bullet gets, so a mass of 0
    // doesn't cause a rebuild in each step.
    if (simulated.isBuilt && group == simulated.group && body.mass == simulated.mass &&
        body.isKinematic == simulated.body.isKinematicObject())
        return;
    Withdraw(body);
    simulated.group = group;
    Build(body);
}

void Physics::Space::Build(RigidBody& body) {
    RigidBody::Simulated& simulated = *body.simulated_;
    simulated.parts.clear();
    simulated.center = {};
    Bounds bounds;
    for (Collider* collider : simulated.colliders) {
        Refresh(*collider);
        const Collider::Solid& solid = *collider->solid_;
        const Placement& place = simulated.parts.emplace_back(simulated.ToLocal(solid.pose));
        // Its place stays in `parts` all the same, because `parts` and `colliders` share their
        // index here and in `Prepare`.
        if (!solid.form) continue;
        btVector3 min, max;
        solid.form->getAabb(btTransform(ToBullet(place.rotation), ToBullet(place.position)), min, max);
        bounds.Add(FromBullet(min));
        bounds.Add(FromBullet(max));
    }
    // Needed before any child is added, hence the two passes. Parts reaching from x = -0.5 to 4.5
    // have their centre at 2, so a part at 0 goes to -2 in the compound.
    simulated.center = bounds.Center();
    btCollisionShape* form = &simulated.nothing;
    if (simulated.colliders.size() == 1 && &simulated.colliders[0]->object() == &body.object()) {
        if (btCollisionShape* only = simulated.colliders[0]->solid_->form.get()) form = only;
    } else if (!bounds.IsEmpty()) {
        simulated.compound = std::make_unique<btCompoundShape>();
        for (size_t i = 0; i < simulated.parts.size(); ++i) {
            const Placement& place = simulated.parts[i];
            if (btCollisionShape* part = simulated.colliders[i]->solid_->form.get())
                simulated.compound->addChildShape(
                    btTransform(ToBullet(place.rotation), ToBullet(place.position - simulated.center)), part);
        }
        form = simulated.compound.get();
    }

    const Vec3 half = bounds.IsEmpty() ? Vec3(0.5f, 0.5f, 0.5f) : bounds.Size() * 0.5f;
    // The smallest half extent, from which `Simulate` derives how finely to step: 0.1 for a body
    // of 1 by 2 by 0.2.
    simulated.reach = std::max(0.01f, std::min({half.x, half.y, half.z}));
    simulated.mass = body.mass;
    // To Bullet, mass 0 means a body that forces can't move, so one that should move gets at least
    // a little.
    const float mass = body.isKinematic ? 0 : std::max(0.001f, body.mass);
    // As a full box would turn.
    const Vec3 squares = half * half;
    // Mass 3 and half extents (1, 2, 3) give (13, 10, 5).
    simulated.body.setMassProps(
        mass, btVector3(squares.y + squares.z, squares.x + squares.z, squares.x + squares.y) * (mass / 3));
    using Flags = btCollisionObject;
    simulated.body.setCollisionFlags(Flags::CF_CUSTOM_MATERIAL_CALLBACK |
                                     (body.isKinematic ? Flags::CF_KINEMATIC_OBJECT : 0));
    simulated.body.setCollisionShape(form);
    // `center` may be new, so the next `Write` must hand over the transform again.
    simulated.isMoved = simulated.isBuilt = true;
    world.addRigidBody(&simulated.body, simulated.group, Group::Meets(simulated.group));
}

void Physics::Space::Simulate(Vec3 gravity, float seconds) {
    // Touches that have parted still have to be reported, even when no body is left.
    if (bodies.empty() && touches.empty() && parted.empty()) return;
    for (Collider* collider : colliders) {
        const Collider::Solid& solid = *collider->solid_;
        // Its body looks after it.
        if (solid.body && solid.version != 0 && !solid.isTrigger && !collider->isTrigger) continue;
        Refresh(*collider);
        // True when `isHeard` disagrees with whether there are hearers now; the trigger is then
        // enlisted anew.
        if (solid.isTrigger && solid.form && solid.isHeard == AudienceOf(*collider)->hearers.empty())
            Enlist(*collider->solid_);
    }
    // Before the loop, as `Prepare` and `Build` rely on each body's list of colliders.
    Regroup();
    float steps = 1;
    for (RigidBody* body : bodies) {
        Prepare(*body);
        body->simulated_->Write(gravity, seconds);
        // A fast one must not pass through a floor between two steps.
        if (!body->isKinematic)
            steps = std::max(steps, std::ceil(body->Velocity().Length() * seconds / body->simulated_->reach));
    }
    // At speed 28, a step of 0.02 s covers 0.56; with a reach of 0.1 that makes 6 parts. The most
    // demanding body decides for the whole world, and the limit bounds the cost.
    steps = std::min(steps, 10.0f);
    // With 0 as the most substeps, Bullet advances by exactly the time given, in one go.
    for (int i = 0; i < int(steps); ++i) world.stepSimulation(seconds / steps, 0);
    for (RigidBody* body : bodies) {
        body->simulated_->Read();
        body->simulated_->Show(body->simulated_->now);
    }
    // Touches are told only after all bodies are read and shown, so hearers find the objects where
    // this simulation left them.
    FindTouches();
    Report();
}

}  // namespace engine
