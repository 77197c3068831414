/*
 * Counts the users of each open bundle and closes it once nobody uses it and a later frame has
 * begun. GetBundle opens or reuses an entry, adds a use and notes the frame; ReleaseBundle takes
 * the use away and closes at once if it may. What is released too early for that is picked up by
 * the frame callback that Begin registers, so Begin has to run once.
 */
#include "game/content/asset_manager.h"

#include "engine/core/clock.h"
#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "game/content/content_manifest.h"
#include "game/core/engine_callbacks.h"

namespace game {

AssetManager& AssetManager::Instance() { return engine::Single<AssetManager>(); }

void AssetManager::Begin() {
    EngineCallbacks::Instance().FrameUpdate.Add(engine::Bind<&AssetManager::CleanupBundlesOnUpdate>(this));
}

// Opened and released in frame 10, a bundle stays, since 10 > 10 is false; the cleanup in frame 11
// closes it.
bool AssetManager::BundleInfo::CanUnload() const {
    return count <= 0 && engine::Clock::Instance().FrameNumber() > frameOpened;
}

AssetManager::BundlePtr AssetManager::GetBundle(const std::string& id) {
    BundleInfo* info = bundles_.Find(id);
    if (!info) {
        const std::string path = GetBundlePath(id);
        BundlePtr bundle;
        if (!engine::Guarded("opening a bundle", [&] { bundle = engine::Bundle::Open(path); })) return nullptr;
        // The entry is made only after opening succeeded, so a failure leaves nothing behind and
        // the next call tries again.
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
    info->force |= forceClean;
    --info->count;
    if (info->CanUnload()) Unload(id);
}

void AssetManager::ReleaseBundle(const BundlePtr& bundle, bool forceClean) {
    // The id is copied because unloading removes the entry that holds it.
    for (const auto& [id, info] : bundles_)
        if (info.bundle == bundle) return ReleaseBundle(std::string(id), forceClean);
}

std::string AssetManager::GetBundlePath(const std::string& id) {
    return ContentManifest::Instance().GetAssetBundlePath(id);
}

void AssetManager::CleanupBundlesOnUpdate() {
    // Ids are gathered first, since Unload changes the dictionary being walked.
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
