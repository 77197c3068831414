#pragma once

#include "engine/animation/animator.h"
#include "engine/navigation/nav_agent.h"
#include "engine/physics/contact_target.h"
#include "engine/physics/rigid_body.h"

namespace game {

/// Moves an actor's body as its current controller asks: along the ground and over steps, along walls, with what it
/// stands on and with the steps of its animation. Requests are carried out in the next physics step.
///
/// Controllers ask through `ActorControllerCrossbar`, which passes on the current one's requests only. Whoever places
/// an actor whatever its controllers do asks here.
class ActorMovement : public engine::Component, public engine::ContactTarget {
public:
    /// What the body may do. Its controller owns it and may change it at any time.
    struct Context {
        bool useGravity = true;
        /// Nothing stops or pushes it.
        bool isKinematic = false;
        bool collisionEnabled = true;
        /// The animation's steps move the body.
        bool animationMovementEnabled = true;
        /// Others walk round it.
        bool navMeshObstacle = false;
        /// It turns about the world's upright axis only.
        bool alwaysUpright = true;
        /// Goes along with what it stands on.
        bool usePlatformMovement = true;
        /// Holds it still, whatever is asked.
        bool disableMovement = false;
        /// The steepest ground to stand on, in degrees.
        float groundAngle = 60;
        float stepHeight = 0.4f;
        float ledgeWidth = 0.1f;

        void Merge(const Context& other) { *this = other; }
    };

    /// Never none.
    std::shared_ptr<Context> context = std::make_shared<Context>();

    // For the next step only.
    /// In the world, a second.
    void MoveByVelocity(engine::Vec3 velocity) { nextVelocity_ = velocity; }
    void MoveByRelativeVelocity(engine::Vec3 velocity);
    /// Puts it there, standing still.
    void Warp(engine::Vec3 position, const engine::Quat& rotation);
    void SetRotation(const engine::Quat& rotation);

    // Until asked otherwise.
    /// Along the axis of the turn, in radians per second.
    void RotateByVelocity(engine::Vec3 angularVelocity) { nextAngularVelocity_ = angularVelocity; }
    void RotateByRelativeVelocity(engine::Vec3 angularVelocity);
    void RotateRight(float angularSpeed);
    /// As fast along a slope as on a plain. These three replace each other.
    void MoveAlongGround(engine::Vec3 velocity) { nextSurfaceVelocity_ = velocity; }
    void MoveForward(float speed);
    void MoveRight(float speed);

    /// At once, also while it is held still. Requests stay as they are.
    void Teleport(engine::Vec3 position, const engine::Quat& rotation);
    /// Both of them: a warp alone is forgotten when another controller takes over before the next physics step.
    void Place(engine::Vec3 position, const engine::Quat& rotation);
    /// How somebody stands on a spot: upright, facing as it does.
    static engine::Quat FacingOf(const engine::Object& spot);

    /// What it stood on in the last simulation, or none.
    engine::Collider* ground() const { return ground_.Get(); }
    bool grounded() const { return ground() != nullptr; }

    /// Another context drops all requests.
    void SetContext(std::shared_ptr<Context> ctx);
    void Reset();
    /// Hands the context's switches on to the body.
    void SetupContextVariables();
    /// The lowest point of the box around its collider.
    engine::Vec3 GetBottom() const;

protected:
    void Start() override;
    void PhysicsStep() override;
    void LateFrame() override;
    void OnContactStart(const engine::Collision& collision) override;
    void OnContact(const engine::Collision& collision) override;
    void OnContactEnd(const engine::Collision& collision) override;

private:
    /// A contact, and with whom.
    struct Touch {
        engine::Contact contact;
        engine::Ref<engine::Collider> other;
    };

    /// May it stand there?
    bool IsGround(const engine::Contact& contact) const;
    void ChooseGround(const engine::Collision& collision);
    bool IsObstacle(const Touch& touch, engine::Vec3 motion) const;
    /// What gravity adds to the velocity in a step; on the ground it presses into it.
    engine::Vec3 GravityStep() const;
    /// As fast as a velocity, along the ground.
    engine::Vec3 AlongGround(engine::Vec3 wanted, engine::Vec3 velocity) const;
    /// A motion that climbs low steps, and slides along what is too high. `climbs` tells which of it.
    engine::Vec3 OverSteps(engine::Vec3 motion, bool& climbs) const;
    engine::Vec3 AlongObstacles(engine::Vec3 motion) const;
    /// Of what it stands on, where it stands.
    void AddPlatform(engine::Vec3& velocity, engine::Vec3& angularVelocity) const;
    void Move();

    engine::Ref<engine::Collider> ground_;
    engine::Contact bestGround_;
    float bestGroundAngle_ = 0;
    float bestGroundLowness_ = 0;
    std::vector<Touch> collisions_;

    engine::Ref<engine::Collider> collider_;
    engine::Ref<engine::RigidBody> body_;
    engine::Ref<engine::NavObstacle> obstacle_;
    engine::Ref<engine::Animator> animator_;

    engine::Vec3 nextSurfaceVelocity_;
    engine::Vec3 nextVelocity_;
    engine::Vec3 nextAngularVelocity_;
    std::optional<engine::Vec3> nextPosition_;
    std::optional<engine::Quat> nextRotation_;
    /// The largest speed upwards that the body may keep.
    float againstGravityLimit_ = 0;
};

}  // namespace game
