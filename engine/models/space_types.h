#pragma once

namespace engine {

/// Models, clips, particles, colliders and ways, for scene data.
void RegisterSpaceTypes();

}  // namespace engine
