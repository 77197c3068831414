/*
 * Gathers world-space triangles from the colliders of the loaded scenes, for a navigation mesh to
 * be made of. `GroundOfScenes` picks the colliders, `FormOf` finds a mesh for each, and `Add`
 * writes its triangles out; barriers and spots stay empty.
 */
#include "engine/navigation/ground.h"

#include "engine/physics/rigid_body.h"
#include "engine/scene/world.h"

namespace engine {

namespace {

/// A collider's triangles, and where they are from its object. Round ones count as the box around them.
std::pair<std::shared_ptr<const Mesh>, Vec3> FormOf(const Collider& collider) {
    if (const auto* mesh = dynamic_cast<const MeshCollider*>(&collider)) return {mesh->mesh, {}};
    if (const auto* box = dynamic_cast<const BoxCollider*>(&collider)) return {Mesh::Box(box->size), box->center};
    // A ball of radius 0.5 becomes a cube with sides of 1.
    if (const auto* ball = dynamic_cast<const SphereCollider*>(&collider))
        return {Mesh::Box(Vec3::One() * (2 * ball->radius)), ball->center};
    if (const auto* post = dynamic_cast<const CapsuleCollider*>(&collider))
        return {Mesh::Box({2 * post->radius, post->height, 2 * post->radius}), post->center};
    return {};
}

}  // namespace

void Ground::Add(const Mesh& mesh, const Matrix& toWorld) {
    for (const uint32_t corner : mesh.indices) triangles.push_back(toWorld.Point(mesh.positions[corner]));
}

Ground GroundOfScenes() {
    Ground ground;
    for (const Collider* collider : World::Instance().FindAll<Collider>()) {
        if (collider->isTrigger || !collider->IsOn() || collider->Body()) continue;
        const auto [form, center] = FormOf(*collider);
        // The centre is told in the object's space, so it goes through the object's matrix too. A
        // collider without a mesh adds nothing.
        if (form) ground.Add(*form, collider->object().World() * Matrix::Place(center, {}, Vec3::One()));
    }
    return ground;
}

}  // namespace engine
