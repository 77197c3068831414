/*
 * Turns the shown meshes below an object, with their materials, into a JSON document, and logs it
 * on a key press. `ToString` goes from renderer to material to property, and the shader manifest
 * tells which properties a material is asked for and by which type. Ready-made bone text is
 * spliced in at the end. Both logging components look for the dump on their own object and differ
 * only in how they cut the text.
 */
#include "game/characters/avatar/looks/appearance_json_dump.h"

#include "engine/core/log.h"
#include "engine/device/input.h"
#include "engine/text/number.h"
#include "game/characters/avatar/looks/avatar_shader_manifest.h"

namespace game {

using engine::Json;
using engine::JsonObject;
using engine::Log;
using engine::Material;

namespace {

// Numbers are written as texts, because `JSONProperty::values` is a list of strings.
Json Numbers(std::initializer_list<float> numbers) {
    Json::Array texts;
    for (const float number : numbers) texts.push_back(engine::text::FromNumber(number, 7));
    return texts;
}

std::optional<std::string> DocumentAtKeyPress(const engine::Component& printer) {
    const auto* dump = printer.Get<AppearanceJSONDump>();
    if (!dump || !engine::Input::Instance().WentDown(engine::Key::Space)) return std::nullopt;
    return dump->ToString();
}

}  // namespace

std::string AppearanceJSONDump::ToString() const {
    Json::Array meshes;
    for (engine::MeshRenderer* renderer : object().GetAllBelow<engine::MeshRenderer>())
        if (!renderer->isOnlyShadow) meshes.push_back(GetMesh(*renderer));
    std::string document = Json(JsonObject{{"model", model}, {"meshes", std::move(meshes)}}).Dump();
    // Nothing is parsed here: the outer characters are cut off and the rest goes in before the
    // last brace, so `boneJSON` must begin and end with its own braces. `{"bones":[]}` adds
    // `,"bones":[]`, and a bare `{}` adds nothing.
    if (boneJSON.size() > 2) document.insert(document.size() - 1, "," + boneJSON.substr(1, boneJSON.size() - 2));
    return document;
}

Json AppearanceJSONDump::GetMesh(engine::MeshRenderer& renderer) {
    Json::Array materials;
    for (const auto& material : renderer.materials)
        if (material) materials.push_back(GetMaterial(*material));
    return JsonObject{{"name", renderer.Name()}, {"materials", std::move(materials)}};
}

Json AppearanceJSONDump::GetMaterial(const Material& material) {
    Json::Array properties;
    if (const auto* shader = AvatarShaderManifest::GetShaderInfo(material.shader))
        for (const auto& [type, name] : shader->properties)
            properties.push_back(
                JsonObject{{"name", name}, {"type", type}, {"values", PropertyValue(material, name, type)}});
    else
        Log::Error("Could not find shader in the shader manifest: {}", material.shader);
    return JsonObject{{"name", material.name}, {"shader", material.shader}, {"properties", std::move(properties)}};
}

Json AppearanceJSONDump::PropertyValue(const Material& material, const std::string& property, const std::string& type) {
    if (type == "color") {
        const auto color = material.Get<engine::Color>(property);
        return Numbers({color.r, color.g, color.b, color.a});
    }
    if (type == "vector") {
        const auto vector = material.Get<engine::Vec4>(property);
        return Numbers({vector.x, vector.y, vector.z, vector.w});
    }
    if (type == "float") return Numbers({material.Get<float>(property)});
    if (type == "texture") {
        const auto texture = material.Get<std::shared_ptr<engine::Texture>>(property);
        const auto [offset, scale] = material.GetPlacement(property);
        // The leading 0 only keeps the place for the name set below. The order of name, offset and
        // scale is the one `MakeMaterial` reads by index.
        Json values = texture ? Numbers({0, offset.x, offset.y, scale.x, scale.y}) : Numbers({0, 0, 0, scale.x, scale.y});
        values.If<Json::Array>()->front() = texture ? texture->name : "white";
        return values;
    }
    Log::Error("Unsupported property type: {}", type);
    return Json::Array();
}

void DebugDumpJSON::Frame() {
    const auto document = DocumentAtKeyPress(*this);
    if (!document) return;
    // An odd length leaves the extra character to the second part: 9 gives 4 and 5.
    const size_t half = document->size() / 2;
    Log::Info("{}", document->substr(0, half));
    Log::Info("{}", document->substr(half));
}

void ManualJSONDump::Frame() {
    if (const auto document = DocumentAtKeyPress(*this)) Log::Info("{}", *document);
}

}  // namespace game
