/*
 * Applies single changes to a person: which body and pieces show, and the colours, textures and
 * face shapes they have. A piece is looked up by name and the change is passed to its
 * `MeshAppearance`; textures and hair also hand over a row of eight texts that describes the
 * change. Switching a body or a single piece marks the shoe alignment as out of date.
 */
#include "game/characters/avatar/looks/avatar_customizer.h"

#include "engine/core/log.h"
#include "game/characters/avatar/bones/blend_shape_simulator.h"
#include "game/characters/avatar/bones/shoe_alignment.h"
#include "game/characters/avatar/looks/color_x.h"
#include "game/characters/avatar/looks/mesh_appearance.h"
#include "game/characters/avatar/looks/skinned_meshes.h"
#include "game/ui/pictures/transform_x.h"

namespace game {

using engine::Object;

namespace {

// Only sets a flag, so several changes in a row can be made without aligning in between. A person
// without a `ShoeAlignment` is passed over.
void MarkForAlignment(const Object& obj) {
    if (auto* alignment = obj.GetBelow<ShoeAlignment>()) alignment->Dirty = true;
}

// For callers that want a missing piece logged. `SetMeshActive` and `SetMeshColor` search directly
// and stay silent.
Object* Find(const Object& obj, const std::string& mesh) {
    Object* found = TransformX::FindChildRecursively(obj, mesh);
    if (!found) engine::Log::Error("Could not find {}", mesh);
    return found;
}

}  // namespace

void AvatarCustomizer::SetGender(Object& obj, const std::string&, const std::string& gender) {
    // A copy of the list, so the loop doesn't depend on the live one while bodies are switched. A
    // name that no child has hides them all.
    const std::vector<Object*> bodies(obj.Children().begin(), obj.Children().end());
    for (Object* body : bodies) body->SetActive(body->Name() == gender);
    MarkForAlignment(obj);
}

void AvatarCustomizer::DisableMeshes(Object& obj, const std::string&) {
    // The object is switched off, not just its renderer, which is the same switch `SetMeshActive`
    // uses to bring a piece back.
    for (const engine::MeshRenderer* mesh : SkinnedMeshes(obj)) mesh->object().SetActive(false);
}

void AvatarCustomizer::SetMeshActive(Object& obj, bool active, const std::string&, const std::string& mesh) {
    Object* found = TransformX::FindChildRecursively(obj, mesh);
    if (!found) return;
    found->SetActive(active);
    MarkForAlignment(obj);
}

void AvatarCustomizer::SetMeshColor(Object& obj, const std::string&, const std::string& mesh, int material,
                                    const std::string& color, bool doubleSided) {
    const Object* found = TransformX::FindChildRecursively(obj, mesh);
    if (auto* appearance = found ? found->Get<MeshAppearance>() : nullptr)
        appearance->SetColor(material, color, doubleSided);
}

void AvatarCustomizer::SetMeshTexture(Object& obj, const std::string&, const std::string& mesh, int material,
                                      const std::string& image, const std::string& tint, bool doubleSided,
                                      const std::string&) {
    const Object* found = Find(obj, mesh);
    if (auto* appearance = found ? found->Get<MeshAppearance>() : nullptr)
        appearance->SetTexture(
            material, image, ColorX::FromHex(tint), doubleSided,
            {mesh, doubleSided ? "doublesided" : "diffuse", std::to_string(material), tint, image, tint, "", ""});
}

void AvatarCustomizer::SetHair(Object& obj, const std::string&, const std::string& mesh, int material,
                               const std::string& image, const std::string& color, const std::string& specimage,
                               const std::string& specColor, const std::string&) {
    const Object* found = Find(obj, mesh);
    if (auto* appearance = found ? found->Get<MeshAppearance>() : nullptr)
        appearance->SetHair(material, image, ColorX::FromHex(color), specimage, ColorX::FromHex(specColor),
                            {mesh, "hair", std::to_string(material), color, image, color, specimage, specColor});
}

void AvatarCustomizer::SetBlendShape(Object& obj, const std::string& blendShape, float weight) {
    // Without a simulator nothing happens. `AvatarData::AddMeshAppearanceSetters` is what adds one
    // to a person.
    if (auto* simulator = obj.GetBelow<BlendShapeSimulator>()) simulator->SetBlendShape(blendShape, weight);
}

}  // namespace game
