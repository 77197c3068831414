/*
 * Settles friction and bounce as Bullet adds a contact, and tells components which colliders
 * began, went on or ceased to touch. OnContactAdded notes the part of a body in the contact point,
 * and FindTouches reads it back through ColliderOf to list the touching pairs by key. Report,
 * which needs that list, compares it with the one before and has Tell call both sides. AudienceOf
 * finds and remembers who listens.
 */
#include <BulletCollision/CollisionDispatch/btInternalEdgeUtility.h>

#include "engine/core/log.h"
#include "engine/physics/space.h"
#include "engine/scene/world.h"

namespace engine {

namespace {

/// As far apart two surfaces still touch. A body at rest stands within this of its ground.
constexpr float kTouching = 0.01f;
/// Slower than this, two surfaces hold each other.
constexpr float kHolding = 0.01f;

float Combine(PhysicsMaterial::Combine way, float a, float b) {
    switch (way) {
        case PhysicsMaterial::Combine::Average:
            return (a + b) / 2;
        case PhysicsMaterial::Combine::Minimum:
            return std::min(a, b);
        case PhysicsMaterial::Combine::Multiply:
            return a * b;
        case PhysicsMaterial::Combine::Maximum:
            return std::max(a, b);
    }
    return 0;
}

bool IsBody(const btCollisionObject& object) { return object.getInternalType() == btCollisionObject::CO_RIGID_BODY; }

// Motion plus spin around the centre of mass: velocity (1, 0, 0) and spin (0, 0, 2) give (-1, 0,
// 0) at the offset (0, 1, 0).
btVector3 VelocityAt(const btCollisionObject& object, const btVector3& point) {
    const btRigidBody* body = btRigidBody::upcast(&object);
    return body ? body->getVelocityInLocalPoint(point - body->getCenterOfMassPosition()) : btVector3(0, 0, 0);
}

}  // namespace

/// The part of a compound is noted in each of its contacts by `OnContactAdded`.
Collider* Physics::Space::ColliderOf(const btCollisionObject& object, int part) {
    if (!IsBody(object)) return static_cast<Collider*>(object.getUserPointer());
    return static_cast<RigidBody*>(object.getUserPointer())->simulated_->colliders[size_t(part)];
}

bool Physics::Space::OnContactAdded(btManifoldPoint& point, const btCollisionObjectWrapper* first, int firstPart,
                                    int firstIndex, const btCollisionObjectWrapper* second, int secondPart,
                                    int secondIndex) {
    // An edge between two triangles of a floor is nothing to stumble over. The library knows the triangles of scenery
    // only.
    if (!IsBody(*first->getCollisionObject()))
        btAdjustInternalEdgeContacts(point, first, second, firstPart, firstIndex);
    // The sides are swapped because the triangle's has to come first; the call returns at once if
    // that one isn't a triangle.
    if (!IsBody(*second->getCollisionObject()))
        btAdjustInternalEdgeContacts(point, second, first, secondPart, secondIndex);

    const auto find = [](const btCollisionObjectWrapper* wrap, int& part) -> const Collider& {
        // A triangle's form has none; the mesh's has.
        const btCollisionObjectWrapper* whole = wrap;
        while (!whole->getCollisionShape()->getUserPointer()) whole = whole->m_parent;
        auto* collider = static_cast<Collider*>(whole->getCollisionShape()->getUserPointer());
        part = 0;
        if (IsBody(*wrap->getCollisionObject())) {
            const auto& colliders = collider->solid_->body->simulated_->colliders;
            // This index replaces Bullet's own number in the point; ColliderOf looks it up in the
            // same list.
            part = int(std::ranges::find(colliders, collider) - colliders.begin());
        }
        return *collider;
    };
    const PhysicsMaterial& a = find(first, point.m_partId0).material;
    const PhysicsMaterial& b = find(second, point.m_partId1).material;

    // Where the two materials disagree, the way with the higher enum value counts for both.
    const auto way = std::max(a.frictionCombine, b.frictionCombine);
    point.m_combinedFriction = Combine(way, a.dynamicFriction, b.dynamicFriction);
    if (const float holding = Combine(way, a.staticFriction, b.staticFriction); holding != point.m_combinedFriction) {
        const btVector3 where = point.getPositionWorldOnB();
        const btVector3 past = VelocityAt(*first->getCollisionObject(), where) -
                               VelocityAt(*second->getCollisionObject(), where);
        // Leaves only the motion along the surface: (0.005, -3, 0) on a normal of (0, 1, 0)
        // becomes (0.005, 0, 0). That is below kHolding, so a straight fall still gets static
        // friction.
        const btVector3 sliding = past - point.m_normalWorldOnB * past.dot(point.m_normalWorldOnB);
        if (sliding.length2() < kHolding * kHolding) point.m_combinedFriction = holding;
    }
    point.m_combinedRestitution = Combine(std::max(a.bounceCombine, b.bounceCombine), a.bounciness, b.bounciness);
    return true;
}

Physics::Space::Space() {
    // This hook is global to Bullet, not one per world, so the function is static and finds what
    // it needs through the contact's objects.
    gContactAddedCallback = &OnContactAdded;
    world.setForceUpdateAllAabbs(false);
    // Two that have sunk into each other part without taking up speed.
    world.getSolverInfo().m_splitImpulsePenetrationThreshold = 0;
    world.getSolverInfo().m_erp2 = 0.5f;
}

void Physics::Space::FindTouches() {
    earlier.swap(touches);
    touches.clear();
    // Touches in the earlier list lose their contacts here, so their end is told with an empty
    // span.
    contacts.clear();
    for (int i = 0; i < dispatcher.getNumManifolds(); ++i) {
        const btPersistentManifold& manifold = *dispatcher.getManifoldByIndexInternal(i);
        if (manifold.getNumContacts() == 0) continue;
        const btManifoldPoint& any = manifold.getContactPoint(0);
        Collider* a = ColliderOf(*manifold.getBody0(), any.m_partId0);
        Collider* b = ColliderOf(*manifold.getBody1(), any.m_partId1);
        // Leaves out a trigger and the body that carries it, and also two without a body, whose
        // pointers are both null.
        if (a->solid_->body == b->solid_->body) continue;
        const bool isTrigger = a->isTrigger || b->isTrigger;
        const bool isTurned = a->solid_->number > b->solid_->number;
        const size_t first = contacts.size();
        for (int j = 0; j < manifold.getNumContacts(); ++j) {
            const btManifoldPoint& point = manifold.getContactPoint(j);
            // At 0.005 apart two solid colliders touch, but nothing has entered a trigger yet.
            if (point.getDistance() > (isTrigger ? 0 : kTouching)) continue;
            // Bullet's normal points from its second object to its first. Turning it along with
            // the choice of the point keeps one rule: the point lies on the younger collider's
            // surface and the normal points to the older one, which becomes `a`.
            const Vec3 normal = FromBullet(point.m_normalWorldOnB);
            contacts.push_back({FromBullet(isTurned ? point.getPositionWorldOnA() : point.getPositionWorldOnB()),
                                isTurned ? -normal : normal, point.getDistance()});
        }
        if (contacts.size() == first) continue;
        if (isTurned) std::swap(a, b);
        // The older number takes the upper half: 3 and 7 give 3 * 2^32 + 7. A pair thus keeps its
        // key while both stay on, whichever way round Bullet holds it.
        touches.push_back({uint64_t(a->solid_->number) << 32 | b->solid_->number, a, b, isTrigger, false,
                           uint32_t(first), uint32_t(contacts.size() - first)});
    }
    std::ranges::sort(touches, {}, &Touch::key);
}

void Physics::Space::Report() {
    const auto tell = [&](Notice notice, Collider& a, Collider& b, bool isTrigger, std::span<const Contact> all) {
        Tell(notice, a, b, isTrigger, all);
        turned.assign(all.begin(), all.end());
        for (Contact& contact : turned) {
            // Moves the point from the surface of `b` to that of `a` for the second telling: y = 0
            // with normal (0, 1, 0) and separation -0.02 becomes y = -0.02.
            contact.point += contact.normal * contact.separation;
            contact.normal = -contact.normal;
        }
        Tell(notice, b, a, isTrigger, turned);
    };
    // Emptied before the calls: one that switches a collider off may add pairs, and those wait for
    // the next report.
    for (const Parted& pair : std::exchange(parted, {}))
        if (pair.a && pair.b) tell(Notice::End, *pair.a, *pair.b, pair.isTrigger, {});

    // Both lists rise by their keys. What is switched off by a call is only marked in them.
    size_t before = 0;
    // One round past the end flushes what is left of the earlier list. With earlier keys 1, 2, 4
    // and present keys 2, 3, touch 1 ends, 2 lasts, 3 starts and 4 ends.
    for (size_t now = 0; now <= touches.size(); ++now) {
        for (; before < earlier.size() && (now == touches.size() || earlier[before].key < touches[now].key); ++before)
            if (const Touch& touch = earlier[before]; !touch.isOver)
                tell(Notice::End, *touch.a, *touch.b, touch.isTrigger, {});
        if (now == touches.size()) break;
        const bool lasts = before < earlier.size() && earlier[before].key == touches[now].key;
        if (lasts) ++before;
        if (const Touch& touch = touches[now]; !touch.isOver)
            tell(lasts ? Notice::Last : Notice::Start, *touch.a, *touch.b, touch.isTrigger,
                 std::span(contacts).subspan(touch.firstContact, touch.contactCount));
    }
}

std::shared_ptr<const Audience> Physics::Space::AudienceOf(const Collider& collider) {
    const Object& object = collider.object();
    const Collider::Solid* solid = collider.solid_.get();
    const Object* whole = solid && solid->body ? &solid->body->object() : &object;
    const uint64_t newest = World::Instance().NewestComponent();
    const size_t count = object.Components().size() + (whole == &object ? 0 : whole->Components().size());
    // The count alone would miss a component replaced by another, `newest` alone one that was only
    // removed.
    if (solid && solid->audience && solid->audience->newest == newest && solid->audience->count == count)
        return solid->audience;
    auto audience = std::make_shared<Audience>(std::vector<Audience::Hearer>(), newest, count);
    const auto add = [&](const Object& from) {
        for (Component* component : from.Components())
            if (auto* target = dynamic_cast<ContactTarget*>(component))
                audience->hearers.push_back({component, target});
    };
    add(object);
    if (whole != &object) add(*whole);
    if (solid) collider.solid_->audience = audience;
    return audience;
}

void Physics::Space::Tell(Notice notice, Collider& own, Collider& other, bool isTrigger,
                          std::span<const Contact> contacts) {
    // Held here because a call may lead AudienceOf to replace the remembered list while the loop
    // still runs over this one.
    const std::shared_ptr<const Audience> audience = AudienceOf(own);
    for (const auto& [component, target] : audience->hearers) {
        // Asked before each call, as an earlier one may have switched the hearer off or destroyed
        // the other collider.
        if (!component->IsOn() || !other.IsAlive()) continue;
        const auto call = [&, target = target] {
            const Collision collision{own, other, contacts};
            switch (notice) {
                case Notice::Start:
                    return isTrigger ? target->OnEnter(other) : target->OnContactStart(collision);
                case Notice::Last:
                    return isTrigger ? target->OnInside(other) : target->OnContact(collision);
                case Notice::End:
                    return isTrigger ? target->OnLeave(other) : target->OnContactEnd(collision);
            }
        };
        Guarded("a contact's notice", call);
    }
}

}  // namespace engine
