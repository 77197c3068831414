#pragma once

#include <string_view>

namespace engine {

/// What becomes of an object's mesh in a model.
enum class MeshUse {
    Drawn,
    /// Drawn, but lets the sun through.
    Shadowless,
    /// A collider, never drawn.
    Solid,
    /// A collider that people walk through, never drawn.
    Trigger,
};

/// Our world's files say it by the objects' names; the table of them is in `node_names.cpp`.
MeshUse MeshUseOf(std::string_view objectName);

}  // namespace engine
