#pragma once

#include "engine/scene/object.h"

namespace game {

/// Changes a person part by part. Parts are found by name anywhere below the person, hidden ones too; `id` says who asks
/// and isn't read. Colours are texts, see `ColorX`.
class AvatarCustomizer {
public:
    /// Shows the direct child of this name and hides all others.
    static void SetGender(engine::Object& obj, const std::string& id, const std::string& gender);
    /// Hides every piece with a skeleton that is shown.
    static void DisableMeshes(engine::Object& obj, const std::string& id);
    static void SetMeshActive(engine::Object& obj, bool active, const std::string& id, const std::string& mesh);
    static void SetMeshColor(engine::Object& obj, const std::string& id, const std::string& mesh, int material,
                             const std::string& color, bool doubleSided);
    /// A piece that isn't there is logged, here and for hair.
    static void SetMeshTexture(engine::Object& obj, const std::string& id, const std::string& mesh, int material,
                               const std::string& image, const std::string& tint, bool doubleSided,
                               const std::string& rawArgs = {});
    static void SetHair(engine::Object& obj, const std::string& id, const std::string& mesh, int material,
                        const std::string& image, const std::string& color, const std::string& specimage,
                        const std::string& specColor, const std::string& rawArgs = {});
    static void SetBlendShape(engine::Object& obj, const std::string& blendShape, float weight);
};

}  // namespace game
