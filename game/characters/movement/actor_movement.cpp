/*
 * Moves a rigid body by what was asked of it since the last physics step. Most requests merely
 * fill the `next` fields, and contacts choose the ground and pile up in collisions_. PhysicsStep
 * has Move combine these with gravity, the platform below and the animation into one velocity or
 * position, then clears the contacts and the requests that hold for one step. The context says
 * which of these influences count, and may be changed by its owner between steps.
 */
#include "game/characters/movement/actor_movement.h"

#include "engine/app/application.h"
#include "engine/core/log.h"
#include "engine/physics/physics.h"

namespace game {

using engine::AngleBetween;
using engine::Dot;
using engine::Quat;
using engine::Vec3;

namespace {

constexpr float kStep = float(engine::Application::kPhysicsStep);
/// Whoever is put no farther away than this is drawn moving there.
constexpr float kNear = 0.5f;

Vec3 Gravity() { return engine::Physics::Instance().gravity; }
// Without gravity there is no direction to take, so the world's up stands in.
Vec3 Up() { return Gravity() == Vec3() ? Vec3::Up() : -Gravity().Normalized(); }
/// The part of a vector that runs along another one, and what is left.
Vec3 Along(Vec3 v, Vec3 axis) {
    // A zero axis has no direction and would divide by zero; Across then leaves the vector whole.
    // For {3, 4, 0} and the axis {0, -2, 0} the factor is -8 / 4 = -2, so Along gives {0, 4, 0}
    // and Across {3, 0, 0}.
    const float square = axis.SquaredLength();
    return square == 0 ? Vec3() : axis * (Dot(v, axis) / square);
}
Vec3 Across(Vec3 v, Vec3 axis) { return v - Along(v, axis); }
// The rotation made within one physics step, from radians per second.
Quat Turn(Vec3 angularVelocity) {
    return Quat::AroundAxis(angularVelocity, angularVelocity.Length() * kStep * engine::kRadiansToDegrees);
}

}  // namespace

void ActorMovement::Start() {
    collider_ = Get<engine::Collider>();
    body_ = Get<engine::RigidBody>();
    obstacle_ = Get<engine::NavObstacle>();
    animator_ = object().GetBelow<engine::Animator>();
    // It falls by what it is told here.
    if (body_) body_->useGravity = false;
}

// Requests

void ActorMovement::MoveByRelativeVelocity(Vec3 velocity) { nextVelocity_ = object().Rotation() * velocity; }
// Turned into world space at once, by the rotation the object has when asked. A later request
// replaces an earlier one.
void ActorMovement::RotateByRelativeVelocity(Vec3 velocity) { nextAngularVelocity_ = object().Rotation() * velocity; }
// Shares its field with MoveRight: of the two, the later call counts.
void ActorMovement::MoveForward(float speed) { nextSurfaceVelocity_ = object().Forward() * speed; }
void ActorMovement::MoveRight(float speed) { nextSurfaceVelocity_ = object().Right() * speed; }
void ActorMovement::RotateRight(float angularSpeed) { nextAngularVelocity_ = object().Up() * angularSpeed; }

void ActorMovement::Warp(Vec3 position, const Quat& rotation) {
    // What was asked before would carry the body on from its new place. Velocities asked after the
    // warp still count.
    nextVelocity_ = nextAngularVelocity_ = {};
    nextPosition_ = position;
    nextRotation_ = rotation.Normalized();
}

void ActorMovement::SetRotation(const Quat& rotation) {
    nextAngularVelocity_ = {};
    nextRotation_ = rotation;
}

// The object stands there at once, and the warp repeats it in the next step, where it also takes
// away the speed the body had. If movement is disabled in that step, the warp is dropped and the
// teleport alone counts.
void ActorMovement::Place(Vec3 position, const Quat& rotation) {
    Teleport(position, rotation);
    Warp(position, rotation);
}

Quat ActorMovement::FacingOf(const engine::Object& spot) {
    return Quat::Look(spot.Forward(), -Gravity());
}

void ActorMovement::Teleport(Vec3 position, const Quat& rotation) {
    object().SetPosition(position);
    object().SetRotation(rotation.Normalized());
}

// Context

void ActorMovement::SetContext(std::shared_ptr<Context> ctx) {
    // Setting the same context again must not drop waiting requests; another one does, through
    // Reset. It may not be null, as its fields are read right away.
    if (ctx == context) return;
    context = std::move(ctx);
    Reset();
    SetupContextVariables();
}

void ActorMovement::Reset() {
    nextPosition_ = std::nullopt;
    nextRotation_ = std::nullopt;
    nextVelocity_ = nextAngularVelocity_ = nextSurfaceVelocity_ = {};
}

void ActorMovement::SetupContextVariables() {
    if (body_) {
        body_->isKinematic = context->isKinematic;
        body_->detectsCollisions = context->collisionEnabled;
        // Whoever is pushed stays on their feet.
        body_->keepsRotation = context->alwaysUpright;
    }
    if (obstacle_) obstacle_->SetEnabled(context->navMeshObstacle);
}

// The owner of the context may change it at any time without telling, so it is copied to the body
// each frame.
void ActorMovement::LateFrame() { SetupContextVariables(); }

// Contacts

// Who climbs slowly leaves the edge of a step and touches it anew all the time.
void ActorMovement::OnContactStart(const engine::Collision& collision) { OnContact(collision); }

void ActorMovement::OnContact(const engine::Collision& collision) {
    ChooseGround(collision);
    // Kept until the end of the next physics step, where OverSteps and AlongObstacles go through
    // them.
    for (const engine::Contact& contact : collision.contacts) collisions_.push_back({contact, collision.other});
}

void ActorMovement::OnContactEnd(const engine::Collision& collision) {
    if (ground_ == &collision.other) ground_ = nullptr;
}

bool ActorMovement::IsGround(const engine::Contact& contact) const {
    // The limit itself is too steep: with a groundAngle of 45, a slope of 44 degrees is ground and
    // one of 45 is not.
    return AngleBetween(Up(), contact.normal) < context->groundAngle;
}

void ActorMovement::ChooseGround(const engine::Collision& collision) {
    const bool isSteep = std::ranges::any_of(
        collision.contacts, [&](const engine::Contact& contact) { return !IsGround(contact); });
    // One thing may be floor and wall: what is level about it holds over what is steep.
    if (isSteep && ground_ == &collision.other) ground_ = nullptr;
    const Vec3 position = object().Position(), down = -Up();
    for (const engine::Contact& contact : collision.contacts) {
        if (!IsGround(contact)) continue;
        const float angle = AngleBetween(-down, contact.normal);
        // How far the contact lies below the object's position; negative above it.
        const float lowness = Dot(contact.point - position, down);
        // Of several, the flattest and lowest one.
        if (ground_ && !(angle <= bestGroundAngle_ && lowness > bestGroundLowness_)) continue;
        // Reached without a ground so far, or when the contact is no steeper and also lower. After
        // one at 10 degrees and 0.9 down, one at 5 degrees and 0.95 takes over, but one at 5
        // degrees and 0.9 doesn't.
        ground_ = collision.other;
        bestGround_ = contact;
        bestGroundAngle_ = angle;
        bestGroundLowness_ = lowness;
    }
}

Vec3 ActorMovement::GetBottom() const {
    engine::Bounds bounds;
    if (collider_) bounds = collider_->WorldBounds();
    // A point far down, clamped to the collider's box, gives the box's lowest place below the
    // object. With gravity along -y, y becomes bounds.min.y while x and z stay those of the
    // object.
    const Vec3 below = object().Position() + Gravity() * 1000;
    // Must come before the clamping, which needs a minimum no greater than the maximum.
    if (bounds.IsEmpty()) return object().Position();
    return {std::clamp(below.x, bounds.min.x, bounds.max.x), std::clamp(below.y, bounds.min.y, bounds.max.y),
            std::clamp(below.z, bounds.min.z, bounds.max.z)};
}

bool ActorMovement::IsObstacle(const Touch& touch, Vec3 motion) const {
    // Normals point towards this body, so a negative product means moving into the thing. Standing
    // still or sliding along it gives 0 and no obstacle.
    if (!touch.other || Dot(touch.contact.normal, motion) >= 0) return false;
    // What moves by itself makes way.
    const engine::RigidBody* other = touch.other->Body();
    return !other || other->isKinematic || other->object().isStatic;
}

// The physics step

void ActorMovement::PhysicsStep() {
    if (!body_) return;
    if (context->disableMovement) {
        body_->SetVelocity({});
        body_->SetAngularVelocity({});
    } else {
        Move();
    }
    // The surface and angular velocities aren't cleared: they hold until they are asked anew or
    // reset, while these fields must be asked for in each step.
    nextVelocity_ = {};
    // Contacts have to name the ground again before the next step, else the body counts as being
    // in the air.
    ground_ = nullptr;
    nextPosition_ = std::nullopt;
    nextRotation_ = std::nullopt;
    collisions_.clear();
}

void ActorMovement::Move() {
    const Vec3 gravity = Gravity();
    const bool falls = context->useGravity && gravity != Vec3();
    Vec3 velocity, angularVelocity;
    // Of the body's own velocity, just the part along gravity is carried over. The rest is made
    // anew from platform, requests and animation, so nothing else keeps the body gliding.
    if (falls) {
        velocity = Along(body_->Velocity(), gravity);
        const float speed = velocity.Length();
        if (Dot(velocity, gravity) > 0) {
            againstGravityLimit_ = 0;
            // On the ground it is what the way down a slope has left, and no fall.
            if (ground_) velocity = {};
        } else if (speed > againstGravityLimit_) {
            // What a collision adds upwards doesn't last.
            velocity = velocity.Normalized() * againstGravityLimit_;
        } else {
            // The limit sinks with the rise. After a jump asked at 5, a rise of 4.8 makes it 4.8;
            // if a collision then pushes to 7, the branch above cuts that back to 4.8.
            againstGravityLimit_ = speed;
        }
        // An asked speed raises the limit, else the next step would cut a jump down.
        againstGravityLimit_ = std::max(againstGravityLimit_, Along(nextVelocity_, gravity).Length());
    }
    if (context->usePlatformMovement) AddPlatform(velocity, angularVelocity);
    // Whoever is warped brings along neither fall nor platform speed.
    if (nextPosition_) velocity = {};
    if (nextRotation_) angularVelocity = {};

    const Vec3 gravityStep = GravityStep();
    if (falls) {
        const Vec3 asked = Along(nextVelocity_, gravity);
        // An upward request replaces fall and gravity for this step, and so does a downward one
        // faster than what gravity adds. If gravity adds 0.2 per step, 3 downwards is taken and
        // 0.1 is ignored.
        const bool isAsked = Dot(asked, gravity) < 0 || asked.SquaredLength() > gravityStep.SquaredLength();
        velocity = Across(velocity, gravity) + Across(nextVelocity_, gravity) +
                   (isAsked ? asked : Along(velocity, gravity) + gravityStep);
    } else {
        velocity += nextVelocity_;
    }

    const bool isAnimated = animator_ && context->animationMovementEnabled;
    // Comes after gravity and requests are in, since AlongGround tells from the velocity whether
    // the body is leaving the ground.
    Vec3 motion = AlongGround(nextSurfaceVelocity_, velocity);
    // The animation would carry a warped body off its target.
    if (isAnimated && !nextPosition_) motion += AlongGround(animator_->Velocity(), velocity);
    bool climbs = false;
    motion = OverSteps(motion, climbs);
    // Whoever sets a foot on a step doesn't sink back meanwhile.
    if (climbs && Dot(velocity, gravity) > 0) velocity = Across(velocity, gravity);
    velocity += motion;

    angularVelocity += nextAngularVelocity_;
    if (isAnimated && !nextRotation_) angularVelocity += animator_->AngularVelocity();
    // Just the turn about the world's y axis is left.
    if (context->alwaysUpright) angularVelocity = {0, angularVelocity.y, 0};
    // Merely a warning; the speed is passed on as it is.
    if (const float speed = angularVelocity.Length(); speed > body_->maxAngularVelocity)
        engine::Log::Warning("Exceeding maximum angular velocity. Trying: {} Max: {}", speed,
                             body_->maxAngularVelocity);

    if (context->isKinematic || nextPosition_) {
        Vec3 position = nextPosition_.value_or(body_->Position());
        Quat rotation = nextRotation_.value_or(body_->Rotation());
        if (context->isKinematic) {
            // Velocities are set below just for bodies that aren't kinematic, so here the way of
            // one step is added by hand.
            position += velocity * kStep;
            rotation = Turn(angularVelocity) * rotation;
        }
        if (Distance(position, body_->Position()) < kNear) {
            body_->Move(position);
            body_->Rotate(rotation);
        } else {
            Teleport(position, rotation);
        }
    }
    // SetRotation comes without a position, so a body that isn't kinematic is turned here. For a
    // kinematic one, the asked rotation replaces the turn added above.
    if (nextRotation_) body_->Rotate(*nextRotation_);
    if (!context->isKinematic) {
        body_->SetVelocity(velocity);
        body_->SetAngularVelocity(angularVelocity);
    }
}

void ActorMovement::AddPlatform(Vec3& velocity, Vec3& angularVelocity) const {
    if (!collider_ || !collider_->IsOn() || !ground_) return;
    const engine::RigidBody* platform = ground_->Body();
    // Carried along is who stands on a thing with a body that isn't kinematic.
    if (!platform || platform->isKinematic) return;
    const Vec3 turn = platform->AngularVelocity();
    const Vec3 offset = object().Position() - ground_->object().Position();
    angularVelocity = turn;
    // Besides the platform's own speed, its turning moves whoever stands off its centre: the way
    // of the offset in one step, divided by the step. At a distance of 2 and 1 radian per second
    // around an upright axis, that is almost 2 per second sideways.
    velocity += platform->Velocity() + (Turn(turn) * offset - offset) / kStep;
}

Vec3 ActorMovement::GravityStep() const {
    if (!context->useGravity) return {};
    const Vec3 gravity = Gravity();
    // On the ground the pull goes straight into the surface with the same strength, so it doesn't
    // drag the body down a slope.
    return (ground_ ? -bestGround_.normal * gravity.Length() : gravity) * kStep;
}

Vec3 ActorMovement::AlongGround(Vec3 wanted, Vec3 velocity) const {
    const Vec3 level = Across(wanted, Gravity());
    // Who jumps isn't bent back onto the slope.
    const bool isLeaving = Dot(velocity, bestGround_.normal) > 0;
    if (!ground_ || isLeaving) return level;
    // Laying the vector on the slope shortens it, so its length is restored: 2 per second up a
    // slope of 30 degrees would shrink to 1.73, and is brought back to 2.
    return Across(level, bestGround_.normal).Normalized() * level.Length();
}

// Sorts the obstacles in the way into slopes, steps and walls. One wall is enough to give up
// climbing and slide along it; otherwise the highest step sets how fast the body is lifted.
// `climbs` tells Move to stop the sinking.
Vec3 ActorMovement::OverSteps(Vec3 motion, bool& climbs) const {
    const Vec3 up = -Gravity().Normalized();
    const float angle = context->groundAngle * engine::kDegreesToRadians;
    bool isBlocked = false, isStep = false;
    float highest = 0;
    for (const Touch& touch : collisions_) {
        const engine::Contact& contact = touch.contact;
        if (!IsObstacle(touch, motion) || contact.normal == bestGround_.normal) continue;
        if (IsGround(contact)) {
            // The body slides up on it by itself.
            climbs = true;
            continue;
        }
        // Measured from the body's lowest point.
        const float height = std::abs(Dot(contact.point - GetBottom(), up));
        if (height > context->stepHeight) {
            isBlocked = true;
            continue;
        }
        // Is there room above it? The body may touch a little before the surface or behind it, so the ray begins earlier
        // and ends later.
        constexpr float kBefore = 0.05f, kBehind = 0.01f;
        const Vec3 into = -Across(contact.normal, up).Normalized();
        const float left = context->stepHeight - height;
        // The ray tests whether the thing goes on rising more steeply than groundAngle within the
        // height that is left. With a stepHeight of 0.4, a contact at 0.1 and 45 degrees, 0.3 is
        // left: the ray starts 0.21 higher and is 0.05 + 0.21 + 0.01 = 0.27 long. A hit means a
        // wall.
        const Vec3 origin = contact.point + up * (left * std::sin(angle)) - into * kBefore;
        if (touch.other->Raycast({origin, into}, kBefore + left * std::cos(angle) + kBehind)) {
            isBlocked = true;
        } else {
            isStep = true;
            highest = std::max(highest, height);
        }
    }
    if (isBlocked) return AlongObstacles(motion);
    if (!isStep) return motion;
    climbs = true;
    // A little more than its height, for what hangs on the edge by a hair stands still as well.
    constexpr float kOver = 0.01f;
    // The speed that raises the body by half the step's height and kOver within one physics step.
    // For a height of 0.2 and 50 steps per second that is 0.11 * 50 = 5.5.
    const float lift = (highest * 0.5f + kOver) / kStep;
    const Vec3 level = Across(motion, up);
    // Never faster upwards than along the level, so the path is no steeper than 45 degrees and who
    // stands still isn't lifted. A motion that has this much vertical speed already is left as it
    // is.
    return Along(motion, up).Length() < lift ? level + up * std::min(lift, level.Length()) : motion;
}

Vec3 ActorMovement::AlongObstacles(Vec3 motion) const {
    for (const Touch& touch : collisions_) {
        // Tested against the motion as shortened so far, so a thing that an earlier one has
        // already turned it away from is skipped.
        if (!IsObstacle(touch, motion)) continue;
        Vec3 normal = touch.contact.normal;
        if (!IsGround(touch.contact))
            normal = Across(normal, Gravity()).Normalized();
        else if (normal == bestGround_.normal)
            continue;
        // Takes out the part that runs into the thing: {1, 0, 1} against a wall with the normal
        // {-1, 0, 0} leaves {0, 0, 1}. A steep normal was levelled before, so that sliding along a
        // wall lifts nobody.
        motion = Across(motion, normal);
    }
    return motion;
}

}  // namespace game
