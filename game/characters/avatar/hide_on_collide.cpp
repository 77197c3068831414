/*
 * Hides the meshes of whoever enters a trigger and shows them again afterwards. `currentObjects_`
 * holds each collider inside once; leaving, too long a silence and switching off all end in
 * `Release`, which takes it off the list and calls `Show`.
 */
#include "game/characters/avatar/hide_on_collide.h"

#include <algorithm>

#include "game/characters/avatar/looks/hide_skinned_meshes.h"

namespace game {

using engine::Collider;

void HideOnCollide::OnEnter(Collider& other) {
    if (auto* meshes = other.Get<HideSkinnedMeshes>()) meshes->Hide(*this);
    if (std::ranges::find(currentObjects_, &other, &Inside::collider) == currentObjects_.end())
        currentObjects_.push_back({other});
}

void HideOnCollide::OnInside(Collider& other) {
    const auto inside = std::ranges::find(currentObjects_, &other, &Inside::collider);
    if (inside != currentObjects_.end()) inside->silentSteps = 0;
}

void HideOnCollide::OnLeave(Collider& other) { Release(other); }

// With `kThreshold` at 1, the first step counts up to 1, and a second one without `OnInside` in
// between releases the collider.
void HideOnCollide::PhysicsStep() {
    std::vector<engine::Ref<Collider>> gone;
    for (Inside& inside : currentObjects_)
        if (inside.silentSteps < kThreshold)
            ++inside.silentSteps;
        else
            gone.push_back(inside.collider);
    // Only after the loop, as `Release` erases from the list that it walks.
    for (const auto& collider : gone) Release(collider);
}

void HideOnCollide::Disabled() {
    while (!currentObjects_.empty()) Release(currentObjects_.back().collider);
}

void HideOnCollide::Release(const engine::Ref<Collider>& collider) {
    // A copy, because `Disabled` passes a reference into the very list that the next line erases
    // from.
    const engine::Ref<Collider> released = collider;
    std::erase_if(currentObjects_, [&](const Inside& inside) { return inside.collider == released; });
    if (auto* meshes = released ? released->Get<HideSkinnedMeshes>() : nullptr) meshes->Show(*this);
}

}  // namespace game
