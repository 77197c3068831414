/*
 * Dresses the parts of the renderer on the same object by putting a newly made material into the
 * part's slot. A plain colour is put at once and remembered in colors_. A textured look goes into
 * pending_, gets its texture from the library or from its own state, and is moved to active_ by
 * OnTextureReady. When the component is enabled again, the remembered looks take the same ways
 * once more.
 */
#include "game/characters/avatar/looks/mesh_appearance.h"

#include "game/characters/avatar/looks/appearance_error.h"
#include "game/characters/avatar/looks/avatar_texture_library.h"
#include "game/characters/avatar/looks/color_x.h"

namespace game {

using engine::Color;
using engine::Material;

namespace {

std::shared_ptr<Material> MakeMaterial(std::string_view shader, const Color& color) {
    auto material = std::make_shared<Material>();
    material->name = material->shader = shader;
    material->Set("_Color", color);
    return material;
}

std::string_view DiffuseShader(bool doubleSided) { return doubleSided ? "TARN/DoubleSidedDiffuse" : "TARN/Diffuse"; }

}  // namespace

void MeshAppearance::SetColor(int material, const std::string& color, bool doubleSided) {
    ColorState state{material, color, doubleSided};
    // Applied before it is remembered: a bad colour or a missing part throws here and leaves
    // colors_ as it was.
    Apply(state);
    colors_[material] = std::move(state);
}

void MeshAppearance::SetTexture(int material, const std::string& texture, const Color& tint, bool doubleSided,
                                List<std::string> raw) {
    Apply(MaterialState{
        .material = material, .texture = texture, .tint = tint, .doubleSided = doubleSided, .raw = std::move(raw)});
}

void MeshAppearance::SetHair(int material, const std::string& texture, const Color& tint,
                             const std::string& specTexture, const Color& specColor, List<std::string> raw) {
    Apply(MaterialState{.material = material,
                        .texture = texture,
                        .tint = tint,
                        .hair = true,
                        .specTexture = specTexture,
                        .specColor = specColor,
                        .doubleSided = true,
                        .raw = std::move(raw)});
}

void MeshAppearance::Enabled() {
    // Plain colours go first, so a part that is in both maps ends up with its texture.
    for (const auto& [material, state] : colors_) Apply(state);
    // Apply files each state in active_ anew, so the loop walks over a map that was taken out of
    // it.
    for (auto& [material, state] : std::exchange(active_, {})) Apply(std::move(state));
}

void MeshAppearance::Apply(const ColorState& state) {
    Put(state.material, MakeMaterial(DiffuseShader(state.doubleSided), ColorX::FromHex(state.color)));
}

void MeshAppearance::Apply(MaterialState state) {
    // Both are copied before the state is moved away. OnTextureReady also moves the states in
    // pending_ about, so the id it compares with must not live in one of them.
    const std::string id = state.texture;
    const std::optional<TexturePtr> given = state.given;
    pending_.insert_or_assign(state.material, std::move(state));
    // A given texture may itself be none: the optional tells "the library had nothing" from "not
    // asked yet", so the library isn't asked a second time.
    OnTextureReady(id, given ? *given : AvatarTextureLibrary::GetTexture(id));
}

void MeshAppearance::OnTextureReady(const std::string& id, const TexturePtr& texture) {
    // All waiting states are taken out, and those that wait for another texture go back. If parts
    // 0 and 1 wait for "shirt" and 2 for "shoes", then "shirt" dresses 0 and 1 and leaves 2
    // waiting.
    for (auto& [material, state] : std::exchange(pending_, {})) {
        if (state.texture != id) {
            pending_.insert_or_assign(material, std::move(state));
            continue;
        }
        auto made = MakeMaterial(state.hair ? "TARN/Hair" : DiffuseShader(state.doubleSided), state.tint);
        made->Set("_MainTex", texture);
        if (state.hair) {
            made->Set("_SpecularColor", state.specColor);
            made->Set("_SpecularIntensity", 1.0f);
        }
        // Throws for a part that the piece lacks. The state is in neither map then, so Enabled
        // won't try it again.
        Put(material, std::move(made));
        state.given = texture;
        active_.insert_or_assign(material, std::move(state));
    }
}

void MeshAppearance::Put(int material, std::shared_ptr<Material> made) {
    auto* renderer = Get<engine::MeshRenderer>();
    const size_t count = renderer ? renderer->materials.size() : 0;
    // Without a renderer the count is 0 and each part is refused. The sign is tested first, as a
    // negative number would turn into a huge one in the cast.
    if (material < 0 || size_t(material) >= count)
        throw AppearanceError(engine::Format("\"{}\" has no part {}", Name(), material));
    renderer->materials[size_t(material)] = std::move(made);
}

// What still waits goes before what is worn, as it is the newer look. The pointer leads into the
// state and holds until the part is dressed anew or the piece is enabled again.
const List<std::string>* MeshAppearance::GetAppearance(int material) const {
    for (const auto* states : {&pending_, &active_})
        if (const auto state = states->find(material); state != states->end()) return &state->second.raw;
    return nullptr;
}

const std::string* MeshAppearance::GetColor(int material) const {
    const auto state = colors_.find(material);
    return state == colors_.end() ? nullptr : &state->second.color;
}

}  // namespace game
