/*
 * Gathers the particle systems once at the start, then checks in each frame whether one still
 * lives.
 */
#include "game/presentation/effects/fx_auto_destroy.h"

#include <algorithm>

namespace game {

void FX_AutoDestroy::GetAllPS() {
    pSystems.clear();
    for (engine::ParticleSystem* system : object().GetAllBelow<engine::ParticleSystem>()) pSystems.emplace_back(system);
}

void FX_AutoDestroy::CheckForFXFinish() {
    // A system that is gone counts as finished. An empty list does too, so an object without
    // particles is cleared at the first check.
    if (std::ranges::any_of(pSystems, [](const auto& system) { return system && system->Alive(); })) return;
    if (setInactive) object().SetActive(false);
    if (deleteWhenDone) Destroy(&object());
}

}  // namespace game
