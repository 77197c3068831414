#pragma once

#include <optional>

#include "engine/assets/bundle.h"
#include "engine/core/callback.h"
#include "game/content/downloads/throttled_download.h"
#include "game/core/store/collections.h"

namespace game {

/// An open bundle and how many use it.
struct LoadedAssetBundle {
    std::shared_ptr<engine::Bundle> AssetBundle;
    int ReferencedCount = 1;
    /// Run once it is closed.
    engine::CallbackList<void()> unload;

    /// What was loaded from it stays with those who hold it.
    void OnUnload();
};

/// Bundles by name: "images", or "images.bundle". A few ship with the game, others were downloaded in an earlier run,
/// and the rest is downloaded, in the background and at once for those who ask. Each is opened once and shared.
///
/// Whoever gets a bundle from `GetBundle` or `GetBundleAsync` gives it back with `UnloadAssetBundle` when it is big and
/// no longer of use. Ones that ship with the game stay open.
class BundleManager {
public:
    using BundlePtr = std::shared_ptr<engine::Bundle>;
    using LoadedPtr = std::shared_ptr<LoadedAssetBundle>;

    static constexpr std::string_view kExtension = ".bundle";

    static BundleManager& Instance();

    /// Finds what was downloaded before, removes what another version of the game left, and starts the download of the
    /// rest; of what `ContentManifest` is about to bring, once that is over. Only the first call does anything.
    void Initialize();
    /// When the bundles on the device are known, and before any download is queued.
    engine::CallbackList<void()> OnBundleManagerInitialized;

    /// None when it can't be had, which is logged, and at once while it is being downloaded already. Done when the call
    /// returns if the bundle is on the device.
    engine::Task<BundlePtr> GetBundleAsync(std::string name);
    /// None when it isn't on the device; its download has begun then.
    BundlePtr GetBundle(const std::string& name);
    /// Opens it if need be, and doesn't wait for it.
    void LoadAssetBundle(const std::string& name);
    /// Counts one more use of it. The name has its extension here.
    engine::Task<LoadedPtr> LoadAssetBundleAsync(std::string name);

    /// Takes one use away, and closes it with the last one, or at once when forced. What was loaded from it stays.
    void UnloadAssetBundle(const std::string& name, bool force = false);
    void UnloadAllBundles();

    // These take names with their extension.
    bool IsAssetBundleDownloaded(const std::string& name) const { return loadedAssetBundles_.Has(name); }
    /// None when it isn't open, nor when the download of a file of just this name has failed: `errorCount` says how
    /// often.
    LoadedPtr GetLoadedAssetBundle(const std::string& name, int& errorCount) const;
    /// Whether it ships with the game, and where it lies.
    static bool IsStreamingAssetsBundle(const std::string& name, std::string* path = nullptr);

    /// A bundle's file has a name of its own, on the server and on the device, which changes with its content.
    bool IsBundleCached(const std::string& file) const { return cachedBundles_.Has(file); }
    /// The name itself when the manifest lacks it.
    static std::string GetMD5Name(const std::string& name);
    /// None when no bundle has this file.
    static std::optional<std::string> GetNameFromMD5(const std::string& file);
    /// Empty when the manifest tells none.
    static std::string DigestOf(const std::string& file);
    /// Is the whole course still to come by `ContentManifest`?
    bool IsCourseExpected() const { return isCourseExpected_; }

    /// One attempt; none when the bundle is on the device or being downloaded. A failed one is queued again, up to
    /// `kMostAttempts` in all.
    engine::Task<std::optional<DownloadResult>> DownloadBundleAsync(std::string name);
    void QueueBundleDownload(const std::string& name);
    /// Removes a damaged file, which is no longer cached then and is fetched anew for the next one who asks.
    void Discard(const std::string& file, const std::string& path);
    /// Over once no download of the bundle is under way, for who can't go on without it.
    engine::Task<> WaitForDownload(std::string name);
    const Queue<std::string>& DownloadQueue() const { return downloadQueue_; }
    static constexpr int kMostAttempts = 6;

    /// The file's name goes right behind it.
    std::string BaseDownloadingURL();
    void SetSourceAssetBundleURL(const std::string& address);

    /// The first name in the bundle with the path's last part, whatever its extension; empty when there is none.
    static std::string GetAssetClosestPath(const BundlePtr& bundle, const std::string& path);

private:
    engine::Task<> ProcessDownloadQueue();
    void TakeContent();
    void OnCourseOver();
    LoadedPtr Open(const std::string& name, const std::string& path);
    LoadedPtr OpenCached(const std::string& file);

    std::string baseDownloadingURL_;
    Dictionary<std::string, LoadedPtr> loadedAssetBundles_;
    Queue<std::string> downloadQueue_;
    // By file.
    Dictionary<std::string, std::string> cachedBundles_;
    Dictionary<std::string, int> downloadingErrors_;
    Set<std::string> downloadingBundles_;
    bool isInitialized_ = false;
    /// The content manifest is about to fetch all at once.
    bool isCourseExpected_ = false;
};

}  // namespace game
