/*
 * Two components that make an effect from a template at their own object's position and rotation,
 * one on being enabled, the other when its flag is set or Spawn is called.
 */
#include "game/presentation/effects/fx_spawn.h"

namespace game {

using engine::Object;

namespace {

Object& SpawnAt(const engine::Template& effect, const Object& place) {
    Object& made = effect.Instantiate(nullptr);
    made.SetPosition(place.Position());
    made.SetRotation(place.Rotation());
    return made;
}

}  // namespace

void FX_SpawnFXOnEnable::Enabled() {
    if (!fxToSpawn) return engine::Log::Error("Missing FX assignment!");
    spawnedFX = SpawnAt(*fxToSpawn, object());
}

void FX_SpawnFXOnEnable::Disabled() { Destroy(spawnedFX.Get()); }

void FXTestSpawn::Frame() {
    // Reading the flag also clears it, so one request makes one effect, not one a frame.
    if (std::exchange(spawnFX, false)) Spawn();
}

void FXTestSpawn::Spawn() {
    if (!fx) return engine::Log::Error("Missing FX assignment!");
    SpawnAt(*fx, object());
}

}  // namespace game
