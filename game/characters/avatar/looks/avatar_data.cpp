/*
 * Opens the bundle of bodies, keeps one model of each in the scene and builds people as copies of
 * them. All calls share one `Library`: `StartLoadingAvatarsAsync` fills it, `CreateAvatar` and
 * `Model` copy from it, and `EndLoadingAvatars` empties it. A person is made from the actor
 * template, gets a copy of every body, then the components that take colours, then the look, and
 * last a collider. A failure on the way destroys the half-built person, or closes the half-open
 * library, before the error goes on.
 */
#include "game/characters/avatar/looks/avatar_data.h"

#include <algorithm>
#include <filesystem>

#include "engine/assets/resources.h"
#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/physics/collider.h"
#include "engine/text/text.h"
#include "game/characters/avatar/bones/blend_shape_simulator.h"
#include "game/characters/avatar/bones/shoe_alignment.h"
#include "game/characters/avatar/looks/appearance.h"
#include "game/characters/avatar/looks/appearance_error.h"
#include "game/characters/avatar/looks/avatar_texture_library.h"
#include "game/characters/avatar/looks/mesh_appearance.h"
#include "game/characters/avatar/looks/skinned_meshes.h"
#include "game/content/bundles/bundle_manager.h"

namespace game {

using engine::Log;
using engine::Object;
using engine::Ref;

namespace {

constexpr const char* kActor = "characters/Actor";
constexpr std::string_view kModels = "assets/avatars", kLooks = "assets/g/bd/looks/";

// The state between opening and closing. The models are children of `modelRoot`, so destroying
// that one object removes them all; `avatars` is null while the library is closed.
struct Library {
    BundleManager::BundlePtr avatars;
    Dictionary<std::string, Ref<Object>> models;
    Ref<Object> modelRoot;
    /// Held so that it isn't read anew for each person.
    std::shared_ptr<engine::Template> actor;
};
Library& Open() { return engine::Single<Library>(); }

/// Names come from sheets: only a file of just this name is meant, not the nearest one.
std::optional<std::string> LookText(const std::string& lookName) {
    const auto& bundle = Open().avatars;
    // The whole path is lowered, so a look is found only if the bundle lists it in lower case:
    // "Anna" asks for "assets/g/bd/looks/anna.txt".
    const std::string path = engine::text::Lower(std::string(kLooks) + lookName + ".txt");
    if (!bundle || std::ranges::find(bundle->Names(), path) == bundle->Names().end()) return std::nullopt;
    return bundle->Load<std::string>(path);
}

void AddCollider(Object& character) {
    auto& capsule = character.Add<engine::CapsuleCollider>();
    capsule.radius = 0.25f;
    capsule.height = 1.85f;
    // Half the height, 0.925, puts the lower end of the capsule at the person's origin.
    capsule.center = {0, capsule.height / 2, 0};
    using Combine = engine::PhysicsMaterial::Combine;
    // Zero friction alone wouldn't do, as the other surface has a say too. With the minimum of
    // both, 0 against 0.6 still gives 0, and likewise for bounce.
    capsule.material = {.name = "Frictionless",
                        .dynamicFriction = 0,
                        .staticFriction = 0,
                        .bounciness = 0,
                        .frictionCombine = Combine::Minimum,
                        .bounceCombine = Combine::Minimum};
}

}  // namespace

engine::Task<engine::Resources::Kept> AvatarData::ReadBodiesAhead() {
    const auto bundle = co_await BundleManager::Instance().GetBundleAsync("avatars");
    if (!bundle) co_return engine::Resources::Kept();
    std::vector<std::string> bodies;
    for (const std::string& path : bundle->Names())
        if (path.starts_with(kModels)) bodies.push_back(bundle->Load<std::string>(path).value_or("{}"));
    co_return co_await engine::Resources::Instance().ReadAhead(std::move(bodies));
}

engine::Task<> AvatarData::StartLoadingAvatarsAsync() {
    const auto bundle = co_await BundleManager::Instance().GetBundleAsync("avatars");
    if (!bundle) throw std::runtime_error("The bundle of people can't be opened");
    // Whoever had it open before may have failed half-way.
    if (Open().avatars) EndLoadingAvatars();
    // The order matters: `SetAvatars` reads from `avatars` and places its copies below
    // `modelRoot`, so both must be set before it. Whatever throws, the library is closed again
    // before the caller hears of it.
    try {
        Open().avatars = bundle;
        Open().actor = engine::Resources::Instance().LoadTemplate(kActor);
        Open().modelRoot = Object::New("Avatar Models");
        AvatarTextureLibrary::StartLoadingAvatars();
        SetAvatars();
    } catch (...) {
        EndLoadingAvatars();
        throw;
    }
}

void AvatarData::SetAvatars() {
    Library& library = Open();
    for (const std::string& path : library.avatars->Names()) {
        if (!path.starts_with(kModels)) continue;
        const auto body = library.avatars->Load<engine::Template>(path);
        if (!body) throw std::runtime_error(engine::Format("The body {} can't be read", path));
        Object& model = body->Instantiate(library.modelRoot.Get());
        // The key is the file name without folder and extension, so "assets/avatars/female.prefab"
        // would be listed as "female". This is the name that `Model` takes.
        library.models[std::filesystem::path(path).stem().string()] = model;
        // Done on the models, so that every person copied from them has these settings already.
        TurnOffShadows(model);
        AddMeshAppearanceSetters(model);
    }
}

// People built earlier are copies outside `modelRoot`, so they outlive this. References into
// `models()` don't.
void AvatarData::EndLoadingAvatars() {
    Library& library = Open();
    library.avatars = nullptr;
    library.actor = nullptr;
    DestroyNow(library.modelRoot.Get());
    library.modelRoot = nullptr;
    library.models.clear();
    BundleManager::Instance().UnloadAssetBundle("avatars");
    AvatarTextureLibrary::EndLoadingAvatars();
}

Object& AvatarData::CreateAvatar(const std::string& lookName) {
    // `Library::actor` keeps this template loaded while the library is open, which makes asking
    // for it again for each person cheap.
    const auto actor = engine::Resources::Instance().LoadTemplate(kActor);
    if (!actor) throw std::runtime_error("There is no template of an actor");
    Object& character = SetupCharacter(*actor, lookName);
    // Comes after dressing, so a look that throws never gets this far.
    AddCollider(character);
    return character;
}

Object& AvatarData::SetupCharacter(const engine::Template& actor, const std::string& lookName) {
    const auto look = Appearance(lookName);
    // An empty look is logged like a missing one, and both go on as an empty text, which leaves
    // the person undressed.
    if (!look || look->empty()) Log::Error("Invalid appearance: {}", lookName);
    try {
        return SetupCharacterCSV(actor, look.value_or(""));
    } catch (const AppearanceError& error) {
        // Thrown anew to put the look's name in front, as the parser of the rows is given only the
        // text and can't name it.
        throw AppearanceError(engine::Format("the look {}: {}", lookName, error.what()));
    }
}

// All bodies are copied, not just the one the look asks for, since the look chooses among them by
// name. With the library closed there are none to copy, and the person has only what the template
// brings.
Object& AvatarData::SetupCharacterCSV(const engine::Template& actor, const std::string& look) {
    Object& character = actor.Instantiate();
    for (const auto& [name, model] : models()) {
        if (!model) continue;
        Object& body = Instantiate(*model, &character);
        // A copy brings along the model's own placing; this puts each body exactly onto the
        // person's origin at full size.
        body.SetLocalPosition({});
        body.SetLocalRotation({});
        body.SetLocalScale(engine::Vec3::One());
        if (auto* collider = body.Get<engine::Collider>()) DestroyNow(collider);
        body.Add<ShoeAlignment>();
    }
    // Must come before the look is applied, because `AvatarCustomizer` passes over a mesh that has
    // no `MeshAppearance`.
    AddMeshAppearanceSetters(character);
    try {
        game::Appearance::LoadCSV(character, "", look);
    } catch (...) {
        // The person is already in the scene, and the caller gets no reference to it when this
        // throws, so nobody else could remove it.
        DestroyNow(&character);
        throw;
    }
    return character;
}

std::optional<std::string> AvatarData::Appearance(const std::string& lookName) {
    auto text = LookText(lookName);
    if (!text) Log::Error("Could not find appearance: {}", lookName);
    return text;
}

std::optional<std::string> AvatarData::Bones(const std::string& lookName) {
    auto text = LookText(lookName);
    if (!text) Log::Error("Could not find bones: {}", lookName);
    return text;
}

Object* AvatarData::Model(const std::string& modelName) {
    const Ref<Object>* model = models().Find(modelName);
    // The second check is for a model that is listed but no longer there. The copy belongs to the
    // caller: `EndLoadingAvatars` doesn't remove it.
    if (!model || !*model) {
        Log::Error("Could not find model: {}", modelName);
        return nullptr;
    }
    return &Instantiate(**model);
}

void AvatarData::TurnOffShadows(Object& object) {
    for (auto* renderer : object.GetAllBelow<engine::MeshRenderer>(true)) renderer->castsShadow = false;
}

// Can be called again on the same object, as what is there already is kept. That is needed here:
// the models get their components in `SetAvatars`, and the person made of their copies goes
// through this once more to get a `BlendShapeSimulator` of its own. Hidden meshes are included,
// since a look may show them later.
void AvatarData::AddMeshAppearanceSetters(Object& root) {
    for (const engine::MeshRenderer* mesh : SkinnedMeshes(root, true))
        if (!mesh->Get<MeshAppearance>()) mesh->object().Add<MeshAppearance>();
    if (!root.Get<BlendShapeSimulator>()) root.Add<BlendShapeSimulator>();
}

// The live dictionary, not a copy: closing the library empties it under whoever still holds the
// reference.
const Dictionary<std::string, Ref<Object>>& AvatarData::models() { return Open().models; }

}  // namespace game
