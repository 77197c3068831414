#pragma once

#include <optional>

#include "engine/scene/object.h"

namespace game {

class MeshAppearance;

/// Looks as tables: which body shows, which of its pieces, and the colours and textures of their parts. The first line
/// names the columns, the second holds the body's name, and each other one tells a part. No cell holds a comma.
class Appearance {
public:
    /// Dresses a person. Pieces and textures that aren't there are logged and left out. A table that is cut or holds a
    /// colour that is none throws `AppearanceError`; the rows before it hold. An empty text changes nothing.
    static void LoadCSV(engine::Object& obj, const std::string& id, const std::string& data);
    /// The look of a dressed person, which gives the same person again.
    static std::string DumpCSV(const engine::Object& obj);
    /// One part's row without its line end; none for one without a texture.
    static std::optional<std::string> GetPendingMeshLine(const std::string& meshName, int material,
                                                         const MeshAppearance* meshAppearance);
};

}  // namespace game
