#pragma once

#include "engine/render/mesh.h"

namespace game {

/// The meshes below an object that bones move: the pieces of a person. Its shadow is none.
inline std::vector<engine::MeshRenderer*> SkinnedMeshes(const engine::Object& object, bool includeInactive = false) {
    auto renderers = object.GetAllBelow<engine::MeshRenderer>(includeInactive);
    std::erase_if(renderers, [](const engine::MeshRenderer* renderer) {
        return renderer->bones.empty() || renderer->isOnlyShadow;
    });
    return renderers;
}

}  // namespace game
