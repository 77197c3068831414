#pragma once

#include "engine/models/model.h"

namespace engine {

struct GltfContent {
    std::vector<ModelNode> nodes;
    ClipSet clips;
};

/// Reads a glTF 2.0 file (.glb) that holds all it needs. Such files are right-handed, with x to the left of whoever
/// looks forward, so x changes its sign on the way. Throws `std::runtime_error` for what is no whole file.
GltfContent ReadGltf(std::string_view bytes);

}  // namespace engine
