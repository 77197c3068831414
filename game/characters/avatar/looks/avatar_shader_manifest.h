#pragma once

#include "engine/render/material.h"
#include "engine/scene/component.h"
#include "game/core/store/collections.h"

namespace game {

/// Tells which properties the materials of people have, by the name of their shader. The built-in text
/// "Data/ShaderManifest" is read when such a component wakes, and holds for the rest of the run.
class AvatarShaderManifest : public engine::Component {
public:
    static constexpr std::string_view shaderManifestFileName = "Data/ShaderManifest";

    struct ShaderProperty {
        /// "color", "vector", "float" or "texture".
        std::string type;
        std::string name;

        bool operator==(const ShaderProperty&) const = default;
        static constexpr auto Fields() {
            return ListFields(engine::Field("type", &ShaderProperty::type), engine::Field("name", &ShaderProperty::name));
        }
    };
    struct ShaderInfo {
        std::string name;
        List<ShaderProperty> properties;

        bool operator==(const ShaderInfo&) const = default;
        static constexpr auto Fields() {
            return ListFields(engine::Field("name", &ShaderInfo::name),
                              engine::Field("properties", &ShaderInfo::properties));
        }
    };
    struct ShaderManefestJSON {
        List<ShaderInfo> shaders;

        static constexpr auto Fields() { return ListFields(engine::Field("shaders", &ShaderManefestJSON::shaders)); }
    };

    /// None for a shader that the manifest lacks, and before one is read.
    static const ShaderInfo* GetShaderInfo(const std::string& name);
    static void LoadManifest();
    /// Adds the shaders of a manifest. Throws `std::invalid_argument` at a name that is there already; those before it
    /// stay.
    static void AddShaderInfo(const std::string& json);
    /// The same from a list of shaders that is parsed already. One that is there already is left out, and logged when it
    /// differs.
    static void GetShaderInfo(const engine::Json::Array& shaders);
    static List<ShaderProperty> GetProperties(const engine::Json::Array& properties);

    // What the manifest was made from.
    List<std::string> shaders;
    List<std::shared_ptr<engine::Material>> materials;
    std::string builtinShaders;

    static constexpr auto Fields() {
        return ListFields(engine::Field("shaders", &AvatarShaderManifest::shaders),
                          engine::Field("materials", &AvatarShaderManifest::materials),
                          engine::Field("builtinShaders", &AvatarShaderManifest::builtinShaders));
    }

protected:
    void Created() override;
};

}  // namespace game
