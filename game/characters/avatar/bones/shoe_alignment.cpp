/*
 * Measures the box around a body's skinned meshes and shifts the object by it, at once or, after
 * `Dirty` was set, in the next `LateFrame`.
 */
#include "game/characters/avatar/bones/shoe_alignment.h"

namespace game {

void ShoeAlignment::Measure() {
    engine::Bounds bounds;
    for (const engine::MeshRenderer* renderer : GetAllChilds<engine::MeshRenderer>(object()))
        if (renderer->mesh && !renderer->bones.empty()) bounds.Add(renderer->mesh->GetBounds());
    // With nothing to measure, the last values stay.
    if (bounds.IsEmpty()) return;
    min_ = bounds.min;
    max_ = bounds.max;
}

void ShoeAlignment::AlignToZero() {
    Measure();
    const engine::Vec3 place = object().LocalPosition();
    // A lowest point at -0.05 puts the object at 0.05.
    object().SetLocalPosition({place.x, -min_.y, place.z});
}

float ShoeAlignment::GetHeight() {
    Measure();
    return max_.y;
}

void ShoeAlignment::LateFrame() {
    if (std::exchange(Dirty, false)) AlignToZero();
}

}  // namespace game
