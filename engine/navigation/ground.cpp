#include "engine/navigation/ground.h"

#include "engine/models/model.h"
#include "engine/models/node_names.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/world.h"

namespace engine {

namespace {

void Add(Ground& ground, const Mesh& mesh, const Matrix& toWorld) {
    for (const uint32_t corner : mesh.indices) ground.triangles.push_back(toWorld.Point(mesh.positions[corner]));
}

/// A collider's triangles, and where they are from its object. Round ones count as the box around them.
std::pair<std::shared_ptr<const Mesh>, Vec3> FormOf(const Collider& collider) {
    if (const auto* mesh = dynamic_cast<const MeshCollider*>(&collider)) return {mesh->mesh, {}};
    if (const auto* box = dynamic_cast<const BoxCollider*>(&collider)) return {Mesh::Box(box->size), box->center};
    if (const auto* ball = dynamic_cast<const SphereCollider*>(&collider))
        return {Mesh::Box(Vec3::One() * (2 * ball->radius)), ball->center};
    if (const auto* post = dynamic_cast<const CapsuleCollider*>(&collider))
        return {Mesh::Box({2 * post->radius, post->height, 2 * post->radius}), post->center};
    return {};
}

}  // namespace

Ground GroundOf(const Model& place) {
    Ground ground;
    std::vector<Matrix> toWorld;
    for (const ModelNode& node : place.Nodes()) {
        const Matrix local = Matrix::Place(node.position, node.rotation, node.scale);
        toWorld.push_back(node.parent < 0 ? local : toWorld[size_t(node.parent)] * local);
        const Matrix& here = toWorld.back();
        if (!node.mesh) {
            if (IsStandingPlace(node.name)) ground.spots.push_back(here.Translation());
        } else if (MeshUseOf(node.name) == MeshUse::Solid) {
            Add(ground, *node.mesh, here);
        } else if (MeshUseOf(node.name) == MeshUse::Barrier) {
            Ground::Barrier& barrier = ground.barriers.emplace_back(node.name);
            for (const Vec3& point : node.mesh->positions) barrier.points.push_back(here.Point(point));
        }
    }
    return ground;
}

Ground GroundOfScenes() {
    Ground ground;
    for (const Collider* collider : World::Instance().FindAll<Collider>()) {
        if (collider->isTrigger || !collider->IsOn() || collider->Body()) continue;
        const auto [form, center] = FormOf(*collider);
        if (form) Add(ground, *form, collider->object().World() * Matrix::Place(center, {}, Vec3::One()));
    }
    return ground;
}

}  // namespace engine
