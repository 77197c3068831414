/*
 * Joins the boxes of a person's pieces once, at the start, and gives each piece the enlarged
 * result.
 */
#include "game/characters/avatar/fix_bounding_boxes.h"

#include "game/characters/avatar/looks/skinned_meshes.h"

namespace game {

using engine::Vec3;

void FixBoundingBoxes::Start() {
    const auto pieces = SkinnedMeshes(object());
    // Begins as a point at the origin, so the joint box is never empty and contains the origin.
    engine::Bounds all{{}, {}};
    for (const engine::MeshRenderer* piece : pieces) {
        const engine::Bounds box = piece->LocalBounds();
        if (box.IsEmpty()) continue;
        all.Add(engine::Bounds{box.min + piece->object().LocalPosition(), box.max + piece->object().LocalPosition()});
    }
    // Grows about the centre: 0 to 2 becomes -0.3 to 2.3.
    const Vec3 center = all.Center(), reach = all.Size() * 0.5f * 1.3f;
    for (engine::MeshRenderer* piece : pieces) piece->SetLocalBounds({center - reach, center + reach});
}

}  // namespace game
