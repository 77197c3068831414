#pragma once

namespace engine {

/// Models, clips, particles and colliders, for scene data.
void RegisterSpaceTypes();

}  // namespace engine
