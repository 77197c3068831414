/*
 * Keeps one table for the whole program, from a shader's name to the properties its materials
 * have. When a component is created, the table is emptied and filled again from the built-in text.
 * Shaders come in by two ways: AddShaderInfo takes a text and throws at a known name, while
 * GetShaderInfo with a parsed list keeps the known one and goes on. Lookups by name read the same
 * table.
 */
#include "game/characters/avatar/looks/avatar_shader_manifest.h"

#include <optional>

#include "engine/assets/resources.h"
#include "engine/core/instances.h"
#include "engine/core/log.h"

namespace game {

namespace {
struct Manifest {
    Dictionary<std::string, AvatarShaderManifest::ShaderInfo> shaders;
};
Dictionary<std::string, AvatarShaderManifest::ShaderInfo>& Known() { return engine::Single<Manifest>().shaders; }
}  // namespace

void AvatarShaderManifest::Created() {
    // AddShaderInfo throws at a known name, so without this a second component would fail at the
    // first shader it reads.
    Known().clear();
    LoadManifest();
}

void AvatarShaderManifest::LoadManifest() {
    // A text that can't be loaded is logged and adds nothing. Nothing is cleared here, so calling
    // this again over a filled table throws at the first repeated name.
    if (const auto text = engine::Resources::Instance().LoadText(std::string(shaderManifestFileName)))
        AddShaderInfo(*text);
    else
        engine::Log::Error("Could not load shader manifest file.");
}

const AvatarShaderManifest::ShaderInfo* AvatarShaderManifest::GetShaderInfo(const std::string& name) {
    // The pointer leads into the shared table; don't keep it beyond the next Created, which clears
    // that.
    return Known().Find(name);
}

void AvatarShaderManifest::AddShaderInfo(const std::string& json) {
    for (ShaderInfo& shader : engine::FromJson<ShaderManefestJSON>(engine::Json::Parse(json)).shaders) {
        if (Known().Has(shader.name))
            throw std::invalid_argument(engine::Format("The shader {} is in the manifest twice", shader.name));
        // std::move is a mere cast: the name is still whole when it serves as the key, and is
        // moved out by the assignment itself.
        Known()[shader.name] = std::move(shader);
    }
}

void AvatarShaderManifest::GetShaderInfo(const engine::Json::Array& shaders) {
    for (const engine::Json& json : shaders) {
        ShaderInfo shader{json["name"].Text(), GetProperties(json["properties"].Items())};
        // The first shader of a name stays. An equal one is dropped silently, one with other
        // properties is dropped with an error.
        const ShaderInfo* known = Known().Find(shader.name);
        if (!known)
            Known()[shader.name] = std::move(shader);
        else if (*known != shader)
            engine::Log::Error("Two shaders have the same name, but different properties: {}", shader.name);
    }
}

List<AvatarShaderManifest::ShaderProperty> AvatarShaderManifest::GetProperties(const engine::Json::Array& properties) {
    return engine::FromJson<List<ShaderProperty>>(properties);
}

}  // namespace game
