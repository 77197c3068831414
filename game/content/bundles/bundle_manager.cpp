/*
 * Hands out open bundles by name, whether shipped, cached in an earlier run or still to be
 * fetched. A request looks among the open ones, then the shipped, then the cached files, and
 * downloads last. Open bundles are keyed by name with extension, while cached files, running
 * downloads and failures are keyed by file name; GetMD5Name and GetNameFromMD5 translate between
 * the two through the manifest. Initialize has to come first, since it finds the cached files and
 * starts the queue that fetches the rest one by one.
 */
#include "game/content/bundles/bundle_manager.h"

#include <algorithm>
#include <array>
#include <filesystem>

#include "engine/assets/resources.h"
#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/files/files.h"
#include "engine/text/query.h"
#include "engine/text/text.h"
#include "game/content/bundles/asset_host.h"
#include "game/content/bundles/checked_files.h"
#include "game/content/downloads/content_manifest.h"
#include "game/core/env.h"
#include "game/core/store/globals.h"

namespace game {

using engine::Files;
using engine::Log;

namespace {

constexpr std::array<std::string_view, 5> kShipped = {"sheets.bundle", "avatars.bundle", "phonemes.bundle",
                                                      "images.bundle", "face_animations.bundle"};

// "images" becomes "images.bundle", while a name that already contains the extension stays as it
// is.
std::string WithExtension(const std::string& name) {
    return name.contains(BundleManager::kExtension) ? name : name + std::string(BundleManager::kExtension);
}

// Searches all records, as the manifest is keyed by id and not by file. None without a manifest,
// too.
const ContentManifest::BundleJSON* RecordWithFile(const std::string& file) {
    if (const auto* manifest = ContentManifest::Instance().manifest())
        for (const auto& [id, bundle] : manifest->bundles)
            if (bundle.file == file) return &bundle;
    return nullptr;
}

bool IsHexadecimal(std::string_view text, size_t length) {
    return text.size() == length && text.find_first_not_of("0123456789abcdefABCDEF") == text.npos;
}

/// The course is packed into files like "park.1a2b3c4d.bundle". One that the manifest doesn't name is of another
/// version; files without such a name may have come at the wish of a sheet.
bool IsOfAnotherVersion(const std::string& file) {
    // For "park.1a2b3c4d.bundle" the stem is "park.1a2b3c4d" and its extension ".1a2b3c4d", which
    // leaves eight digits after the dot. "park.bundle" yields an empty digest and is kept.
    const std::string digest = std::filesystem::path(file).stem().extension();
    return !digest.empty() && IsHexadecimal(std::string_view(digest).substr(1), 8) && !RecordWithFile(file);
}

/// Names come from content too. Nothing but a file right in the folder is meant.
bool IsFileName(const std::string& file) {
    return Files::Below("", file) && !file.starts_with('.') && file.find_first_of("/\\") == file.npos;
}

}  // namespace

void LoadedAssetBundle::OnUnload() {
    AssetBundle->Unload();
    unload();
}

BundleManager& BundleManager::Instance() { return engine::Single<BundleManager>(); }

void BundleManager::Initialize() {
    if (isInitialized_) return;
    isInitialized_ = true;
    const std::string& folder = Files::Instance().Persistent();
    const auto* manifest = ContentManifest::Instance().manifest();
    for (const std::string& file : Files::List(folder)) {
        const std::string path = folder + "/" + file;
        if (!engine::text::Lower(file).ends_with(kExtension) || Files::Size(path) < 0) continue;
        // Without a manifest nothing tells the versions apart, so every bundle found is kept.
        if (manifest && IsOfAnotherVersion(file))
            Files::Remove(path);
        else
            cachedBundles_.insert_or_assign(file, path);
    }
    // Comes after the scan, so that a file present in both places is opened from the content
    // folder.
    TakeContent();
    ContentManifest& content = ContentManifest::Instance();
    // Has to be known before the event below, whose handlers may ask IsCourseExpected.
    isCourseExpected_ = manifest && !content.Ready() && !content.RequiredPackage().empty();
    // An error or a cancellation ends the wait as well; otherwise the queue would stand still for
    // good.
    for (auto* over : {&content.OnContentReady, &content.OnContentError, &content.OnContentCancelled})
        over->Add(engine::Bind<&BundleManager::OnCourseOver>(this));
    // The queue is still empty here, so downloads begun by handlers go ahead of it. When the queue
    // reaches such a bundle, it is skipped as cached or under way.
    OnBundleManagerInitialized();

    if (manifest) {
        for (const auto& [name, bundle] : manifest->bundles)
            if (name.ends_with(kExtension) && !IsBundleCached(bundle.file) && !IsStreamingAssetsBundle(name) &&
                !name.contains("voice"))
                downloadQueue_.push_back(name);
    } else {
        Log::Error("No manifest file was found.");
    }
    engine::MainQueue::Post([this] { ProcessDownloadQueue().Drop(); });
}

void BundleManager::TakeContent() {
    const auto* manifest = ContentManifest::Instance().manifest();
    if (!manifest) return;
    for (const auto& [name, bundle] : manifest->bundles)
        if (const std::string path = ContentManifest::GetAssetPath(bundle.file); Files::Exists(path))
            cachedBundles_.insert_or_assign(bundle.file, path);
}

void BundleManager::OnCourseOver() {
    // What the course brought is marked as cached before the queue is let go, so that it isn't
    // downloaded a second time.
    TakeContent();
    isCourseExpected_ = false;
}

engine::Task<BundleManager::BundlePtr> BundleManager::GetBundleAsync(std::string name) {
    name = WithExtension(name);
    LoadedPtr loaded;
    if (const LoadedPtr* open = loadedAssetBundles_.Find(name))
        loaded = *open;
    else
        loaded = co_await LoadAssetBundleAsync(name);
    co_return loaded ? loaded->AssetBundle : nullptr;
}

BundleManager::BundlePtr BundleManager::GetBundle(const std::string& name) {
    // The task isn't awaited, yet a bundle on the device is open when this returns. Otherwise the
    // lookup finds nothing, while the download goes on.
    LoadAssetBundle(name);
    const LoadedPtr* open = loadedAssetBundles_.Find(WithExtension(name));
    return open ? (*open)->AssetBundle : nullptr;
}

void BundleManager::LoadAssetBundle(const std::string& name) {
    const std::string whole = WithExtension(name);
    if (IsAssetBundleDownloaded(whole)) return;
    Log::Info("Loading Asset Bundle : {}", whole);
    LoadAssetBundleAsync(whole).Drop();
}

engine::Task<BundleManager::LoadedPtr> BundleManager::LoadAssetBundleAsync(std::string name) {
    const auto useAgain = [this](const std::string& open) -> LoadedPtr {
        LoadedPtr* loaded = loadedAssetBundles_.Find(open);
        if (!loaded) return nullptr;
        ++(*loaded)->ReferencedCount;
        return *loaded;
    };
    if (LoadedPtr loaded = useAgain(name)) co_return loaded;
    std::string path;
    if (IsStreamingAssetsBundle(name, &path)) {
        Log::Info("Streaming assets bundle path: {}", path);
        co_return Open(name, path);
    }
    const std::string file = GetMD5Name(name);
    if (IsBundleCached(file))
        if (LoadedPtr loaded = OpenCached(file)) {
            ++loaded->ReferencedCount;
            co_return loaded;
        }
    // It wasn't there, or it was damaged and is no longer there.
    if (downloadingBundles_.Has(file)) co_return nullptr;

    // No result means that no attempt was made, for instance because the name is no plain file
    // name; it is treated like a failure.
    const std::optional<DownloadResult> result = co_await DownloadBundleAsync(name);
    if (!result || result->IsError) {
        Log::Error("There was a problem downloading asset bundle: {}", name);
        co_return nullptr;
    }
    // Somebody may have opened it since.
    if (LoadedPtr loaded = useAgain(name)) co_return loaded;
    co_return Open(name, result->FilePath);
}

BundleManager::LoadedPtr BundleManager::Open(const std::string& name, const std::string& path) {
    auto loaded = std::make_shared<LoadedAssetBundle>();
    if (!engine::Guarded("opening a bundle", [&] { loaded->AssetBundle = engine::Bundle::Open(path); })) return nullptr;
    // Listed only once it is open, so a failed attempt leaves no empty entry for others to find.
    loadedAssetBundles_[name] = loaded;
    return loaded;
}

BundleManager::LoadedPtr BundleManager::OpenCached(const std::string& file) {
    // The file must be in cachedBundles_, which the caller checks.
    const std::string path = *cachedBundles_.Find(file);
    // A file that passes the check but can't be opened is discarded just like a damaged one. An
    // open one is listed under its bundle's name, or under the file's when the manifest lacks it.
    if (CheckedFiles::IsWhole(path, DigestOf(file)))
        if (LoadedPtr loaded = Open(GetNameFromMD5(file).value_or(file), path)) return loaded;
    Discard(file, path);
    return nullptr;
}

void BundleManager::Discard(const std::string& file, const std::string& path) {
    Log::Warning("{} is damaged and has to be fetched anew", file);
    Files::Remove(path);
    downloadQueue_.push_back(file);
    cachedBundles_.Remove(file);
}

void BundleManager::UnloadAssetBundle(const std::string& name, bool force) {
    const std::string whole = WithExtension(name);
    int errorCount = 0;
    const LoadedPtr loaded = GetLoadedAssetBundle(whole, errorCount);
    // Shipped bundles stay open even when forced, and so outlast UnloadAllBundles.
    if (!loaded || IsStreamingAssetsBundle(whole)) return;
    // A count of 2 drops to 1 and the bundle stays open; 1 drops to 0 and it closes. Force closes
    // it in either case.
    if (--loaded->ReferencedCount != 0 && !force) return;
    loaded->OnUnload();
    loadedAssetBundles_.Remove(whole);
    Log::Info("{} has been unloaded successfully", whole);
}

void BundleManager::UnloadAllBundles() {
    // The names are copied, since each unloading removes an entry from the dictionary.
    List<std::string> names;
    for (const auto& [name, loaded] : loadedAssetBundles_) names.push_back(name);
    for (const std::string& name : names) UnloadAssetBundle(name, true);
}

// Without a recorded failure `errorCount` is left as it was, so the caller has to set it first.
BundleManager::LoadedPtr BundleManager::GetLoadedAssetBundle(const std::string& name, int& errorCount) const {
    if (const int* errors = downloadingErrors_.Find(name)) {
        errorCount = *errors;
        return nullptr;
    }
    const LoadedPtr* open = loadedAssetBundles_.Find(name);
    return open ? *open : nullptr;
}

bool BundleManager::IsStreamingAssetsBundle(const std::string& name, std::string* path) {
    // The comparison is exact, so a name without its extension doesn't count as shipped; `path` is
    // left untouched then.
    if (std::ranges::find(kShipped, name) == kShipped.end()) return false;
    const std::string file = "bundles/" + name;
    if (path)
        *path = engine::Resources::Instance().FileOf(file, {""}).value_or(Files::Instance().BuiltIn() + "/" + file);
    return true;
}

std::string BundleManager::GetMD5Name(const std::string& name) {
    const auto* manifest = ContentManifest::Instance().manifest();
    // The manifest is searched by the full name: "park.bundle" may give "park.1a2b3c4d.bundle",
    // whereas "park" would come back unchanged.
    const auto* record = manifest ? manifest->bundles.Find(name) : nullptr;
    return record ? record->file : name;
}

std::optional<std::string> BundleManager::GetNameFromMD5(const std::string& file) {
    const auto* record = RecordWithFile(WithExtension(file));
    if (!record) return std::nullopt;
    Log::Info("MD5 Lookup: {}", record->id);
    return record->id;
}

std::string BundleManager::DigestOf(const std::string& file) {
    const auto* record = RecordWithFile(file);
    // Anything but 32 hexadecimal digits counts as no digest at all.
    return record && IsHexadecimal(record->md5, 32) ? engine::text::Lower(record->md5) : std::string();
}

engine::Task<std::optional<DownloadResult>> BundleManager::DownloadBundleAsync(std::string name) {
    const std::string file = GetMD5Name(name);
    if (IsStreamingAssetsBundle(name) || IsBundleCached(file) || downloadingBundles_.Has(file)) co_return std::nullopt;
    // The name becomes a file in the persistent folder, so one like "../park.bundle" must not get
    // through.
    if (!IsFileName(file)) {
        Log::Error("\"{}\" is no name of a bundle", file);
        co_return std::nullopt;
    }
    Log::Info("{}", name);
    const std::string& folder = Files::Instance().Persistent();
    // Marked before the wait, so that a second call for the file in the meantime returns none
    // instead of writing to it as well.
    downloadingBundles_.Add(file);
    DownloadResult result;
    // Set beforehand, so that an exception which leaves the result unassigned counts as a failed
    // attempt.
    result.IsError = true;
    try {
        const std::string address = BaseDownloadingURL() + engine::text::PercentEncode(file);
        const auto* record = RecordWithFile(file);
        result = co_await ThrottledDownload::DownloadAsync(address, folder, file, DigestOf(file),
                                                           record ? record->size : 0);
    } catch (const std::exception& error) {
        Log::Error("{} can't be downloaded: {}", name, error.what());
    }
    // Reached after an exception too; a file left in the set could not be requested again, and
    // WaitForDownload would not end.
    downloadingBundles_.Remove(file);
    // Failures are counted by file. The first five queue it again; the sixth makes the count 6,
    // which is no longer below kMostAttempts, and it is dropped.
    if (!result.IsError)
        cachedBundles_.insert_or_assign(file, result.FilePath);
    else if (++downloadingErrors_[file] < kMostAttempts)
        downloadQueue_.push_back(GetNameFromMD5(file).value_or(file));
    co_return result;
}

void BundleManager::QueueBundleDownload(const std::string& name) {
    if (!IsStreamingAssetsBundle(name) && !IsBundleCached(name)) downloadQueue_.push_back(name);
}

engine::Task<> BundleManager::WaitForDownload(std::string name) {
    // Ends at once when nothing is under way, and says nothing about success: the caller still has
    // to ask for the bundle.
    const std::string file = GetMD5Name(WithExtension(name));
    while (downloadingBundles_.Has(file)) co_await engine::Delay(0);
}

engine::Task<> BundleManager::ProcessDownloadQueue() {
    while (isCourseExpected_) co_await engine::Delay(0);
    while (!downloadQueue_.empty()) {
        const std::string name = downloadQueue_.front();
        // Taken out before the wait. A failed download is put back at the end by
        // DownloadBundleAsync, so the others get their turn first.
        downloadQueue_.pop_front();
        co_await DownloadBundleAsync(name);
    }
}

std::string BundleManager::BaseDownloadingURL() {
    // Worked out on first use and then kept, so a later change of the setting has no effect. An
    // address given to SetSourceAssetBundleURL beforehand wins over the setting.
    if (baseDownloadingURL_.empty()) {
        const auto single = Globals::Instance().Get<std::string>(Env::bundleHost);
        const std::string host = single.empty() ? ContentManifest::baseUri() : AddressOfHost(single);
        // A host "h" and a platform "p" give "h/p/", to which the file's name can be added
        // directly.
        SetSourceAssetBundleURL((host.ends_with('/') ? host : host + "/") + ContentManifest::platformString());
    }
    Log::Info("Base Bundle Url: {}", baseDownloadingURL_);
    return baseDownloadingURL_;
}

void BundleManager::SetSourceAssetBundleURL(const std::string& address) {
    baseDownloadingURL_ = address.ends_with('/') ? address : address + "/";
}

std::string BundleManager::GetAssetClosestPath(const BundlePtr& bundle, const std::string& path) {
    // Without a bundle or a path there is nothing to search, and the path comes back unchanged
    // rather than empty.
    if (!bundle || path.empty()) return path;
    const auto stem = [](const std::string& of) {
        return engine::text::Lower(std::filesystem::path(of).stem().string());
    };
    const auto& names = bundle->Names();
    // Both sides are reduced to their lower-case stem, so "Lines/Hello.wav" finds
    // "audio/hello.ogg". Folders are ignored, and of several matches the first wins.
    const auto found = std::ranges::find(names, stem(path), stem);
    return found == names.end() ? std::string() : *found;
}

}  // namespace game
