/*
 * Answers ray queries against colliders and hooks the simulation into the frame. `Begin` registers
 * three steps: objects are put where their bodies are, the bodies move, and then the objects are
 * placed between the last two poses for drawing. The queries refresh the colliders first and pass
 * through `Hit`, which does the test in the collider's own frame. The state behind all this sits
 * in `Space`, where colliders and bodies enter when enabled and leave when disabled.
 */
#include "engine/physics/physics.h"

#include "engine/app/application.h"
#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/instances.h"
#include "engine/physics/space.h"

namespace engine {

Physics& Physics::Instance() { return Single<Physics>(); }
Physics::Physics() : space_(std::make_unique<Space>()) {}
// Defined here because the header only declares `Space`, and the `unique_ptr` needs the whole type
// to delete it.
Physics::~Physics() = default;

void Physics::Begin() {
    FrameSteps::Add(FramePhase::BeforePhysics, Bind<&Physics::BeginStep>(this));
    FrameSteps::Add(FramePhase::Physics, Bind<&Physics::Simulate>(this));
    FrameSteps::Add(FramePhase::AfterPhysics, Bind<&Physics::Draw>(this));
}

std::optional<RayHit> Physics::Hit(Collider& collider, const Ray& ray, float length) {
    const Collider::Solid* solid = collider.solid_.get();
    if (!solid || !solid->form || ray.direction == Vec3()) return std::nullopt;
    // Turning and shifting keep lengths, so the distance found in the collider's frame holds along
    // the world ray too. An unturned box of size 2 at (10, 0, 0), met from the origin along x, is
    // entered from (-10, 0, 0) at 9.
    const Quat back = solid->pose.rotation.Inverse();
    const std::optional<Entry> entry = solid->Enter({back * (ray.origin - solid->pose.position), back * ray.direction},
                                                    std::min(length, space_->Reach(ray.origin)));
    if (!entry || entry->distance > length) return std::nullopt;
    return RayHit{collider, ray.At(entry->distance), solid->pose.rotation * entry->normal, entry->distance};
}

std::vector<RayHit> Physics::RaycastAll(const Ray& ray, float length, uint32_t mask, Triggers triggers) {
    const Ray along{ray.origin, ray.direction.Normalized()};
    std::vector<RayHit> hits;
    // Written as a negation so that a NaN length is refused along with negative ones.
    if (along.direction == Vec3() || !(length >= 0)) return hits;
    for (Collider* collider : space_->colliders) space_->Refresh(*collider);
    space_->AlongRay(along, std::min(length, space_->Reach(ray.origin)), [&](Collider& collider) {
        // Each layer is one bit: layer 3 passes only if the mask contains 8.
        if (!(mask & (1u << collider.object().Layer()))) return;
        if (collider.isTrigger && triggers == Triggers::Ignore) return;
        if (auto hit = Hit(collider, along, length)) hits.push_back(std::move(*hit));
    });
    // Stable, so hits at equal distance stay in the order in which they were found.
    std::ranges::stable_sort(hits, {}, &RayHit::distance);
    return hits;
}

std::optional<RayHit> Physics::Raycast(const Ray& ray, float length, uint32_t mask, Triggers triggers) {
    std::vector<RayHit> hits = RaycastAll(ray, length, mask, triggers);
    if (hits.empty()) return std::nullopt;
    return std::move(hits.front());
}

std::optional<RayHit> Physics::Linecast(Vec3 from, Vec3 to, uint32_t mask, Triggers triggers) {
    // For (0, 0, 0) to (0, 3, 4) the length is 5. `RaycastAll` normalizes the direction; two equal
    // points leave none and so hit nothing.
    return Raycast({from, to - from}, Distance(from, to), mask, triggers);
}

void Physics::BeginStep() {
    for (RigidBody* body : space_->bodies) {
        // First `Adopt`, or `Show` would overwrite a place that somebody gave the object since the
        // last step.
        body->simulated_->Adopt();
        body->simulated_->Show(body->simulated_->now);
    }
}

void Physics::Simulate() { space_->Simulate(gravity, float(Application::kPhysicsStep)); }

void Physics::Draw() {
    // With a step of 0.02 s and 0.005 s gone, the share is 0.25: a body that went from x = 1 to 3
    // is drawn at 1.5.
    const float share = Clock::Instance().sincePhysicsStep / float(Application::kPhysicsStep);
    for (RigidBody* body : space_->bodies) {
        RigidBody::Simulated& simulated = *body->simulated_;
        simulated.Adopt();
        const Placement &from = simulated.before, &to = simulated.now;
        simulated.Show({Lerp(from.position, to.position, share),
                        from.rotation == to.rotation ? to.rotation : Slerp(from.rotation, to.rotation, share)});
    }
}

// Collider

Collider::Collider() = default;
Collider::~Collider() = default;
void Collider::Enabled() { Physics::Instance().space_->Add(*this); }
void Collider::Disabled() { Physics::Instance().space_->Remove(*this); }

std::optional<RayHit> Collider::Raycast(const Ray& ray, float length) {
    if (!solid_) return std::nullopt;
    Physics::Instance().space_->Refresh(*this);
    return Physics::Instance().Hit(*this, {ray.origin, ray.direction.Normalized()}, length);
}

Bounds Collider::WorldBounds() {
    Bounds bounds;
    if (!solid_) return bounds;
    Physics::Instance().space_->Refresh(*this);
    if (!solid_->form) return bounds;
    btVector3 min, max;
    solid_->form->getAabb(solid_->object.getWorldTransform(), min, max);
    bounds.Add(FromBullet(min));
    bounds.Add(FromBullet(max));
    return bounds;
}

RigidBody* Collider::Body() const {
    if (!solid_) return nullptr;
    // Bodies may have come or gone since the last simulation, so the grouping is settled before
    // the pointer is read.
    Physics::Instance().space_->Regroup();
    return solid_->body;
}

// RigidBody

RigidBody::RigidBody() = default;
RigidBody::~RigidBody() = default;
void RigidBody::Enabled() { Physics::Instance().space_->Add(*this); }
void RigidBody::Disabled() { Physics::Instance().space_->Remove(*this); }

Vec3 RigidBody::Position() const {
    if (!simulated_) return object().Position();
    simulated_->Adopt();
    return simulated_->now.position;
}

Quat RigidBody::Rotation() const {
    if (!simulated_) return object().Rotation();
    simulated_->Adopt();
    return simulated_->now.rotation;
}

}  // namespace engine
