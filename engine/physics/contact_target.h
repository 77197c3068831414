#pragma once

#include <span>

#include "engine/core/math.h"

namespace engine {

class Collider;

struct Contact {
    /// On the other one's surface.
    Vec3 point;
    /// Away from the other one, towards whom it is told.
    Vec3 normal;
    /// Below 0 where they press into each other.
    float separation = 0;
};

/// Two colliders that touch, as one of them sees it.
struct Collision {
    Collider& own;
    Collider& other;
    /// Those of the last simulation; none once they have parted. They last for the call.
    std::span<const Contact> contacts;
};

/// What a component implements to hear whom its object touches. The calls come after each simulation, to the components
/// that are on, of the collider's object and of the body's that it belongs to. At least one of the two must belong to a
/// `RigidBody`.
class ContactTarget {
public:
    virtual ~ContactTarget() = default;

    virtual void OnContactStart(const Collision&) {}
    /// In each later step for as long as they touch, also at rest.
    virtual void OnContact(const Collision&) {}
    /// Also when one of them was switched off or moved away; not when one was destroyed.
    virtual void OnContactEnd(const Collision&) {}

    // One of the two is a trigger: they go through each other. Only triggers that have a target of their own tell.
    virtual void OnEnter(Collider& other) { (void)other; }
    virtual void OnInside(Collider& other) { (void)other; }
    virtual void OnLeave(Collider& other) { (void)other; }
};

}  // namespace engine
