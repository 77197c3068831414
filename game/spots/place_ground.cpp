/*
 * Builds the ground for walking from a model's nodes in one pass. Names decide what a node gives:
 * a standing place, solid ground or a barrier, each brought into the world.
 */
#include "game/spots/place_ground.h"

#include "engine/models/model.h"
#include "engine/models/node_names.h"
#include "game/spots/art_labels.h"

namespace game {

namespace {
bool IsSpot(std::string_view name, std::string_view kind) {
    // The "__" must follow at once, so "boundaries__wall" is a spot and "boundariesOld__wall" is
    // not.
    return name.starts_with(kind) && name.substr(kind.size()).starts_with("__");
}
}  // namespace

engine::Ground GroundOf(const engine::Model& place) {
    engine::Ground ground;
    std::vector<engine::Matrix> toWorld;
    for (const engine::ModelNode& node : place.Nodes()) {
        const auto local = engine::Matrix::Place(node.position, node.rotation, node.scale);
        // Parents must come before their children in Nodes. Each node adds a matrix, even one that
        // gives no ground, so that parent indices fit.
        toWorld.push_back(node.parent < 0 ? local : toWorld[size_t(node.parent)] * local);
        const engine::Matrix& here = toWorld.back();
        if (!node.mesh) {
            // A standing place counts only as a node without a mesh.
            if (IsStandingPlace(node.name)) ground.spots.push_back(here.Translation());
        } else if (engine::MeshUseOf(node.name) == engine::MeshUse::Solid) {
            ground.Add(*node.mesh, here);
        } else if (IsSpot(node.name, ArtLabels::Boundaries)) {
            auto& barrier = ground.barriers.emplace_back(node.name);
            for (const engine::Vec3& point : node.mesh->positions) barrier.points.push_back(here.Point(point));
        }
    }
    return ground;
}

bool IsStandingPlace(std::string_view objectName) {
    return IsSpot(objectName, ArtLabels::ActorPosition) || IsSpot(objectName, ArtLabels::TeleporterDestination);
}

}  // namespace game
