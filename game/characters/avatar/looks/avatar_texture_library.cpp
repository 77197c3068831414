/*
 * Hands out the textures of the bundle "avatars" by file name, loading each when it is first asked
 * for. StartLoadingAvatars has to come first: it gets the bundle and notes which id stands for
 * which path. GetTexture then looks among the loaded textures, next among the paths, and loads
 * from the bundle last. EndLoadingAvatars empties both tables and gives the bundle back. All of
 * this state sits in one shared Library.
 */
#include "game/characters/avatar/looks/avatar_texture_library.h"

#include <filesystem>

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/text/text.h"
#include "game/content/bundles/bundle_manager.h"

namespace game {

namespace {

constexpr std::string_view kFolder = "assets/g/bd/textures/";

struct Library {
    BundleManager::BundlePtr bundle;
    Dictionary<std::string, std::string> idToPath;
    Dictionary<std::string, std::shared_ptr<engine::Texture>> textures;
};
Library& Open() { return engine::Single<Library>(); }

}  // namespace

void AvatarTextureLibrary::StartLoadingAvatars() {
    // Ids left from an earlier opening would count as duplicates below and throw.
    Clear();
    Library& library = Open();
    library.bundle = BundleManager::Instance().GetBundle("avatars");
    // Without the bundle the tables stay empty, so each later request ends as an unknown id.
    if (!library.bundle) return;
    for (const std::string& path : library.bundle->Names()) {
        if (!path.starts_with(kFolder)) continue;
        // The id is the file name without folder and extension: "assets/g/bd/textures/shirt.png"
        // becomes "shirt". Files that differ in nothing but subfolder or extension therefore
        // clash.
        const std::string id = std::filesystem::path(path).stem().string();
        if (library.idToPath.Has(id))
            throw std::runtime_error(engine::Format("Two textures of people have the name {}", id));
        library.idToPath[id] = path;
    }
}

std::shared_ptr<engine::Texture> AvatarTextureLibrary::GetTexture(const std::string& id) {
    Library& library = Open();
    if (const auto* known = library.textures.Find(id)) return *known;
    // The asked id is lowered but the keys are not, so this relies on lower-case file names in the
    // bundle.
    const std::string* path = library.idToPath.Find(engine::text::Lower(id));
    if (!path) {
        engine::Log::Error("AvatarTextureLibrary bundle does not have texture: {}", id);
        return nullptr;
    }
    auto texture = library.bundle->Load<engine::Texture>(*path);
    // A failed load isn't remembered; the next request tries again.
    if (!texture) return nullptr;
    // Cloth is drawn over and over, and people are mostly seen from afar.
    texture->repeat = texture->mipmaps = true;
    texture->name = engine::text::Lower(id);
    // The key is the id as it was asked for, so a repeated request is answered before any
    // lowering. Another spelling gets an entry of its own.
    library.textures[id] = texture;
    return texture;
}

void AvatarTextureLibrary::EndLoadingAvatars() {
    // Once the bundle is gone, the emptied path table is what keeps GetTexture from reaching for
    // it: each id ends there as unknown.
    Open().bundle = nullptr;
    Clear();
    BundleManager::Instance().UnloadAssetBundle("avatars");
}

void AvatarTextureLibrary::Clear() {
    Open().idToPath.clear();
    Open().textures.clear();
}

}  // namespace game
