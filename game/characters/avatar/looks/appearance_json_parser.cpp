/*
 * Reads a look from JSON and applies it to the meshes and bones below its object.
 * `InitializeAppearance` must come first: it fills `avatar_`, from which `UpdateAppearance` sets
 * textures and colours through `AvatarCustomizer`, then shows or hides pieces, then moves bones.
 * `LoadBonesOnly` replaces just the bones in that state and applies them without the rest.
 * `SetMaterials` stands apart from this state and builds whole new materials out of the JSON it is
 * given.
 */
#include "game/characters/avatar/looks/appearance_json_parser.h"

#include <algorithm>
#include <cmath>

#include "engine/core/log.h"
#include "engine/text/number.h"
#include "game/characters/avatar/bones/active_bones.h"
#include "game/characters/avatar/looks/appearance_error.h"
#include "game/characters/avatar/looks/avatar_customizer.h"
#include "game/characters/avatar/looks/avatar_texture_library.h"

namespace game {

using engine::Json;
using engine::JsonObject;
using engine::Log;
using engine::Material;
using engine::Vec3;

namespace {

// A missing value and one that can't be read as a number fail alike. The message counts from one,
// so place 0 is reported as value 1.
float NumberAt(const List<std::string>& values, size_t place) {
    const auto number = place < values.size() ? engine::text::ParseFloat(values[place]) : std::nullopt;
    if (!number) throw AppearanceError(engine::Format("value {} of a look's property is no number", place + 1));
    return *number;
}

/// Eight digits, alpha first.
std::string ValuesToHexColor(const List<std::string>& values) {
    // Values come as red, green, blue, alpha, and place 3 is taken first to put alpha in front. 1,
    // 0.5, 0, 1 become the bytes 255, 255, 128, 0 in the order alpha, red, green, blue, which is
    // FFFF8000.
    uint32_t color = 0;
    for (const size_t place : {3, 0, 1, 2}) {
        const float byte = std::nearbyint(NumberAt(values, place) * 255);
        // Written as a negated comparison so that NaN fails too. The bound keeps the conversion to
        // int defined; it isn't a check for 0 to 255.
        if (!(std::abs(byte) < 65536)) throw AppearanceError("a look has a colour that is none");
        color = color << 8 | uint32_t(int(byte));
    }
    return engine::Format("{:08X}", color);
}

// More lenient than `NumberAt`: a wrong count is logged and a text that is no number counts as 0,
// so nothing is thrown while bones are being changed.
Vec3 GetVector3(const List<std::string>& values) {
    if (values.size() != 3) {
        Log::Error("Invalid json. Wrong amount of values for vector3, should be 3, but was: {}", values.size());
        return {};
    }
    const auto number = [&](size_t place) { return engine::text::ParseFloat(values[place]).value_or(0); };
    return {number(0), number(1), number(2)};
}

Json TextsToJson(const List<std::string>& texts) { return Json::Array(texts.begin(), texts.end()); }

}  // namespace

void AppearanceJSONParser::InitializeAppearance(const std::string& appearance) {
    // The assignment happens only once parsing and conversion are through, which is what keeps the
    // former document when either throws.
    avatar_ = engine::FromJson<JSONAvatar>(Json::Parse(appearance));
    ExtractBoneData();
    initialized_ = true;
}

// The text is built anew from what was read and cleared first, so that a document without bones
// doesn't keep those of the one before. Its form is the one `LoadBonesOnly` takes.
void AppearanceJSONParser::ExtractBoneData() {
    onlyBoneJSON_.clear();
    if (!avatar_.bones || avatar_.bones->empty()) return;
    Json::Array bones;
    for (const JSONBone& bone : *avatar_.bones)
        bones.push_back(JsonObject{{"name", bone.name},
                                   {"transform", JsonObject{{"position", TextsToJson(bone.transform.position)},
                                                            {"rotation", TextsToJson(bone.transform.rotation)},
                                                            {"scale", TextsToJson(bone.transform.scale)}}}});
    onlyBoneJSON_ = Json(JsonObject{{"bones", std::move(bones)}}).Dump();
}

// Meshes go first: a malformed colour throws out of `SetActiveMeshes` before any bone is changed,
// so a failed call adds nothing to the bones.
void AppearanceJSONParser::UpdateAppearance() {
    if (!initialized_) return Log::Error("Must initialize appearance before call to update");
    SetActiveMeshes();
    SetBoneTransforms();
}

// Asking too early is logged but still answered, with whatever `avatar_` holds.
std::string AppearanceJSONParser::GetModel() const {
    if (!initialized_) Log::Error("Must initialize appearance before getting model");
    return avatar_.model;
}

// Textures and colours of all named pieces are set before any piece is shown or hidden. A colour
// that throws therefore leaves the choice of shown pieces as it was, though the materials before
// it are already changed.
void AppearanceJSONParser::SetActiveMeshes() {
    Dictionary<std::string, bool> found;
    for (const JSONMesh& mesh : avatar_.meshes) found[mesh.name] = false;
    for (const JSONMesh& mesh : avatar_.meshes)
        for (size_t slot = 0; slot < mesh.materials.size(); ++slot) {
            const JSONMaterial& material = mesh.materials[slot];
            // Opaque white stands in for a colour the document doesn't tell. If a property comes
            // twice, the later one wins.
            std::string image, color = "FFFFFFFF", specularColor = "FFFFFFFF";
            for (const JSONProperty& property : material.properties) {
                if (property.name == "_MainTex")
                    image = property.values.empty() ? std::string() : property.values.front();
                else if (property.name == "_Color")
                    color = ValuesToHexColor(property.values);
                else if (property.name == "_SpecularColor")
                    specularColor = ValuesToHexColor(property.values);
            }
            if (material.shader.contains("Hair"))
                AvatarCustomizer::SetHair(object(), "this", mesh.name, int(slot), image, color, "", specularColor);
            else
                AvatarCustomizer::SetMeshTexture(object(), "this", mesh.name, int(slot), image, color,
                                                 material.shader.contains("DoubleSided"));
        }
    // Hidden renderers are asked for too, or a piece switched off by an earlier look could never
    // come back. With only "Shirt" in the document, "Shirt" is switched on and "Coat" off.
    // Renderers that only cast shadows are left alone, since the dump doesn't list them either.
    for (const engine::MeshRenderer* renderer : object().GetAllBelow<engine::MeshRenderer>(true)) {
        if (renderer->isOnlyShadow) continue;
        bool* mark = found.Find(renderer->Name());
        if (mark) *mark = true;
        renderer->object().SetActive(mark != nullptr);
    }
    for (const auto& [name, isFound] : found)
        if (!isFound) Log::Error("Appearance could not find mesh: {}", name);
}

void AppearanceJSONParser::SetBoneTransforms() {
    if (!avatar_.bones) return;
    // The pointers lead into `avatar_.bones`, which must not change while this map is in use. Of
    // two entries for one bone, the first counts.
    Dictionary<std::string, const JSONTransform*> changes;
    for (const JSONBone& bone : *avatar_.bones)
        if (!changes.Has(bone.name)) changes[bone.name] = &bone.transform;
    for (engine::Object* bone : ActiveBones(object())) {
        const auto* change = changes.Find(bone->Name());
        if (!change) continue;
        // Each change starts from the bone's present state and no rest pose is kept. A scale of 2
        // with a change of 1.5 becomes 3, and 4.5 after a second call.
        bone->SetLocalPosition(bone->LocalPosition() + GetVector3((*change)->position));
        bone->SetLocalEuler(bone->LocalEuler() + GetVector3((*change)->rotation));
        bone->SetLocalScale(bone->LocalScale() * GetVector3((*change)->scale));
    }
}

void AppearanceJSONParser::LoadBonesOnly(const std::string& boneJSON) {
    try {
        // A text that can't be read throws here, before either member is touched, so the earlier
        // bones stay. What is taken over stays in `avatar_`, and a later `UpdateAppearance`
        // applies it again.
        JSONAvatar read = engine::FromJson<JSONAvatar>(Json::Parse(boneJSON));
        onlyBoneJSON_ = boneJSON;
        if (!read.bones) return Log::Error("Could not load bone JSON");
        avatar_.bones = std::move(read.bones);
    } catch (const engine::JsonError&) {
        return Log::Error("Could not load bone JSON");
    }
    SetBoneTransforms();
}

void AppearanceJSONParser::SetMaterials(const JSONMesh& mesh, engine::MeshRenderer& renderer) {
    if (mesh.materials.empty()) return Log::Error("No material assigned on mesh: {}", mesh.name);
    // Collected aside and handed over only when complete, so a shader that can't be found halfway
    // doesn't leave the piece with a mix of old and new materials.
    std::vector<std::shared_ptr<Material>> materials;
    for (const JSONMaterial& json : mesh.materials) {
        materials.push_back(MakeMaterial(json));
        if (!materials.back()) return;
    }
    renderer.materials = std::move(materials);
}

std::shared_ptr<Material> AppearanceJSONParser::MakeMaterial(const JSONMaterial& json) {
    auto material = std::make_shared<Material>();
    material->name = json.name;
    // Any shader with "Hair" in its name is replaced by this one, and the check below is made for
    // the replacement.
    material->shader = json.shader.contains("Hair") ? "TARN/Hair" : json.shader;
    if (!engine::Surface::Find(material->shader)) {
        Log::Error("Cannot find shader: {}", material->shader);
        return nullptr;
    }
    for (const auto& [type, name, values] : json.properties) {
        const auto number = [&](size_t place) { return NumberAt(values, place); };
        if (type == "texture") {
            // Five values are needed: the texture's name, then offset x and y, then scale x and y.
            // With fewer, `NumberAt` throws.
            material->Set(name, AvatarTextureLibrary::GetTexture(values.empty() ? std::string() : values.front()));
            material->SetPlacement(name, {{number(1), number(2)}, {number(3), number(4)}});
        } else if (type == "float") {
            material->Set(name, number(0));
        } else if (type == "vector") {
            material->Set(name, engine::Vec4{number(0), number(1), number(2), number(3)});
        } else if (type == "color") {
            // Red, green, blue, alpha as they stand in the document, unlike the hex text, which
            // has alpha first.
            material->Set(name, engine::Color{number(0), number(1), number(2), number(3)});
        } else {
            Log::Error("Unsupported property type: {}", type);
        }
    }
    return material;
}

}  // namespace game
