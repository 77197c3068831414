/*
 * Shares open bundles by counting their uses, and checks a file against its digest before opening
 * it. GetBundle goes through Open only when no entry exists, then counts the use and notes the
 * frame. ReleaseBundle closes an unused bundle at once in a later frame, and otherwise leaves it
 * to the cleanup that Begin hooks into the frame update. Damaged files are handed to
 * BundleManager, which removes them and fetches them anew.
 */
#include "game/content/bundles/asset_manager.h"

#include "engine/core/clock.h"
#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/files/files.h"
#include "game/content/bundles/bundle_manager.h"
#include "game/content/bundles/checked_files.h"
#include "game/content/downloads/content_manifest.h"
#include "game/core/events/engine_callbacks.h"

namespace game {

using engine::Files;

AssetManager& AssetManager::Instance() { return engine::Single<AssetManager>(); }

void AssetManager::Begin() {
    EngineCallbacks::Instance().FrameUpdate.Add(engine::Bind<&AssetManager::CleanupBundlesOnUpdate>(this));
}

bool AssetManager::BundleInfo::CanUnload() const {
    // With a count of 0 in the frame of opening, say 10 against 10, the bundle stays; from frame
    // 11 on it may go.
    return count <= 0 && engine::Clock::Instance().FrameNumber() > frameOpened;
}

AssetManager::BundlePtr AssetManager::GetBundle(const std::string& id) {
    BundleInfo* info = bundles_.Find(id);
    if (!info) {
        const BundlePtr bundle = Open(id);
        if (!bundle) return nullptr;
        info = &bundles_[id];
        info->bundle = bundle;
    }
    ++info->count;
    info->frameOpened = engine::Clock::Instance().FrameNumber();
    return info->bundle;
}

void AssetManager::ReleaseBundle(const std::string& id, bool forceClean) {
    BundleInfo* info = bundles_.Find(id);
    if (!info) return engine::Log::Error("Releasing a bundle we don't have a reference to: {}", id);
    // One forced release is enough: later ones without force don't take it back.
    info->force |= forceClean;
    --info->count;
    if (info->CanUnload()) Unload(id);
}

void AssetManager::ReleaseBundle(const BundlePtr& bundle, bool forceClean) {
    // Unload removes the entry, so the id is copied first, and the loop is left right after the
    // call.
    for (const auto& [id, info] : bundles_)
        if (info.bundle == bundle) return ReleaseBundle(std::string(id), forceClean);
}

AssetManager::BundlePtr AssetManager::Open(const std::string& id) {
    BundleManager& bundles = BundleManager::Instance();
    std::string path = GetBundlePath(id);
    const std::string file = BundleManager::GetMD5Name(id);
    // What was fetched by itself lies beside the content folder until the next start.
    if (const std::string single = Files::Instance().Persistent() + "/" + file;
        !Files::Exists(path) && Files::Exists(single))
        path = single;
    // A missing file skips this check and fails in the opening below, which leaves the bundle
    // null.
    if (Files::Exists(path) && !CheckedFiles::IsWhole(path, BundleManager::DigestOf(file))) {
        // Discarding comes first, because DownloadBundleAsync does nothing for a file that still
        // counts as cached. The download isn't waited for, so this caller gets none.
        bundles.Discard(file, path);
        bundles.DownloadBundleAsync(id).Drop();
        return nullptr;
    }
    BundlePtr bundle;
    engine::Guarded("opening a bundle", [&] { bundle = engine::Bundle::Open(path); });
    return bundle;
}

std::string AssetManager::GetBundlePath(const std::string& id) {
    return ContentManifest::Instance().GetAssetBundlePath(id);
}

void AssetManager::CleanupBundlesOnUpdate() {
    // Closing inside the first loop would change the dictionary while it is walked.
    List<std::string> unused;
    for (const auto& [id, info] : bundles_)
        if (info.CanUnload()) unused.push_back(id);
    for (const std::string& id : unused) Unload(id);
}

void AssetManager::Unload(const std::string& id) {
    const BundleInfo info = *bundles_.Find(id);
    info.bundle->Unload(info.force);
    bundles_.Remove(id);
}

}  // namespace game
