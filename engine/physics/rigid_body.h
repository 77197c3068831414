#pragma once

#include "engine/physics/collider.h"

namespace engine {

/// Lets the simulation move its object: it falls, it pushes, colliders stop it. Its shape are the colliders of its
/// object and of those below that have no body of their own; triggers only go along. Two meshes don't stop each other.
///
/// What is set in a `PhysicsStep` is what the simulation right after it uses. In the frames between two steps the
/// object is drawn on its way from the last place to the new one; `PhysicsStep` finds it where the body is. Whoever
/// places the object itself places the body, at once.
class RigidBody : public Component {
public:
    float mass = 1;
    bool useGravity = true;
    /// It goes only where it is put, whatever is in its way, and pushes others.
    bool isKinematic = false;
    /// Off, it goes through everything and touches nothing. Rays still meet its colliders.
    bool detectsCollisions = true;
    /// Contacts don't turn it.
    bool keepsRotation = false;
    /// In radians per second; it never turns faster.
    float maxAngularVelocity = 7;

    RigidBody();
    ~RigidBody() override;

    /// In the world, a second.
    Vec3 Velocity() const { return velocity_; }
    void SetVelocity(Vec3 velocity) { velocity_ = velocity; }
    /// Along the axis of the turn, in radians per second.
    Vec3 AngularVelocity() const { return angularVelocity_; }
    void SetAngularVelocity(Vec3 velocity) { angularVelocity_ = velocity; }

    /// Where the simulation has it.
    Vec3 Position() const;
    Quat Rotation() const;
    /// The next simulation begins with it there.
    void Move(Vec3 position) { moveTo_ = position; }
    void Rotate(const Quat& rotation) { rotateTo_ = rotation; }

    static constexpr auto Fields() {
        return ListFields(Field("mass", &RigidBody::mass), Field("useGravity", &RigidBody::useGravity),
                          Field("kinematic", &RigidBody::isKinematic),
                          Field("detectsCollisions", &RigidBody::detectsCollisions),
                          Field("keepsRotation", &RigidBody::keepsRotation),
                          Field("maxAngularVelocity", &RigidBody::maxAngularVelocity));
    }

protected:
    void Enabled() override;
    void Disabled() override;

private:
    friend class Physics;
    struct Simulated;

    Vec3 velocity_;
    Vec3 angularVelocity_;
    std::optional<Vec3> moveTo_;
    std::optional<Quat> rotateTo_;
    std::unique_ptr<Simulated> simulated_;
};

}  // namespace engine
