#pragma once

namespace engine {

/// Cameras, meshes, lights, skies and screen pictures, for scene data.
void RegisterRenderTypes();

}  // namespace engine
