/*
 * Keeps a list of who wants the object hidden, and switches the renderers found at the start off
 * while that list has entries.
 */
#include "game/characters/avatar/looks/hide_skinned_meshes.h"

namespace game {

void HideSkinnedMeshes::Start() {
    // Gathered once; renderers that are added below later aren't switched.
    for (engine::MeshRenderer* renderer : object().GetAllBelow<engine::MeshRenderer>()) meshes_.emplace_back(renderer);
}

void HideSkinnedMeshes::SwitchMeshes(bool on) {
    for (const auto& mesh : meshes_)
        if (mesh) mesh->SetEnabled(on);
}

void HideSkinnedMeshes::Hide(engine::Component& hider) {
    if (std::ranges::find(hiders_, &hider) == hiders_.end()) hiders_.emplace_back(hider);
    SwitchMeshes(false);
}

void HideSkinnedMeshes::Show(engine::Component& hider) {
    std::erase(hiders_, &hider);
    // With two hiders, the first Show leaves the other in the list and all stays off. Switching on
    // doesn't restore earlier states: each renderer gathered at the start is enabled.
    if (hiders_.empty()) SwitchMeshes(true);
}

void HideSkinnedMeshes::Reset() {
    hiders_.clear();
    SwitchMeshes(true);
}

}  // namespace game
