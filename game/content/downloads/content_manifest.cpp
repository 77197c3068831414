/*
 * Works out which content files of the shipped manifest are on the device and what to fetch for
 * the rest. Initialize drives it: it takes over finished files, has CheckFileStatus record the
 * state, lets ChoosePackage pick an id and RequiredFiles turn that into a list of downloads, then
 * cleans the folder. Results pass between these steps through the store below "content.", so their
 * order matters: each step reads what an earlier one has set. The manifest itself is read on first
 * use and then kept in manifest_.
 */
#include "game/content/downloads/content_manifest.h"

#include <filesystem>
#include <unordered_set>

#include "engine/assets/resources.h"
#include "engine/core/instances.h"
#include "engine/device/device.h"
#include "engine/files/files.h"
#include "engine/vendor/background_downloads.h"
#include "game/content/bundles/asset_host.h"
#include "game/content/downloads/disk_room.h"
#include "game/core/env.h"
#include "game/core/persistence/persist.h"
#include "game/core/store/globals.h"

namespace fs = std::filesystem;

namespace game {

using engine::Files;

namespace {
// Puts the common prefix before the name: Stored<bool>("ready") reads "content.ready", the key
// that CheckFileStatus sets.
template <class T>
T Stored(const std::string& name) {
    return Globals::Instance().Get<T>("content." + name);
}
/// A file that would lie outside the content folder is none of the game's.
template <class Record>
void LeaveOutStrayFiles(Dictionary<std::string, Record>& records) {
    // The ids are gathered first, so that nothing is removed from the dictionary while the loop
    // walks it.
    List<std::string> strays;
    for (const auto& [id, record] : records)
        if (!Files::Below("", record.file)) strays.push_back(id);
    for (const std::string& id : strays) {
        engine::Log::Error("The content manifest names a file outside its folder: {}", id);
        records.Remove(id);
    }
}

/// What `BundleManager` fetched by itself lies beside the content folder, and isn't fetched once more.
void TakeSingleBundles(const ContentManifest::ManifestData& manifest) {
    // The file names are joined to folders and then moved or removed here, so the manifest must
    // have gone through LeaveOutStrayFiles before.
    for (const auto& [id, bundle] : manifest.bundles) {
        const std::string single = Files::Instance().Persistent() + "/" + bundle.file;
        const std::string target = ContentManifest::GetAssetPath(bundle.file);
        if (Files::Size(single) < 0) continue;
        // The digest is computed only when the target is missing. A file that is already in place,
        // or a digest that differs, leads to the removal of the single file.
        if (!Files::Exists(target) && Files::Md5OfFile(single) == bundle.md5)
            Files::Place(single, target);
        else
            Files::Remove(single);
    }
}

}  // namespace

ContentManifest& ContentManifest::Instance() { return engine::Single<ContentManifest>(); }

ContentManifest::ManifestData ContentManifest::DecodeJSON(std::string_view json) {
    return engine::FromJson<ManifestData>(engine::Json::Parse(json));
}

// Success is kept, failure is not: as long as manifest_ is empty, each call tries to load again
// and logs again. The pointer leads into manifest_, so callers don't own it.
const ContentManifest::ManifestData* ContentManifest::manifest() {
    if (manifest_) return &*manifest_;
    const auto text = engine::Resources::Instance().LoadText("manifest");
    if (!text)
        engine::Log::Error("There is no content manifest.");
    else
        engine::Guarded("reading the content manifest", [&] {
            ManifestData read = DecodeJSON(*text);
            LeaveOutStrayFiles(read.bundles);
            LeaveOutStrayFiles(read.packages);
            // Assigned last, so that an exception while decoding or filtering leaves manifest_
            // empty rather than half filled.
            manifest_ = std::move(read);
        });
    return manifest_ ? &*manifest_ : nullptr;
}

void ContentManifest::Initialize() {
    if (!manifest()) return;
    // A folder that can't be entered must not end the start; the download then says what is wrong.
    engine::Guarded("looking for finished downloads", [&] { CheckCompletedDownloads(); });
    engine::Guarded("taking over single bundles", [&] { TakeSingleBundles(*manifest_); });
    // A file that was cut off is no failure of this run.
    ResetErrors();
    // Has to follow both takeovers, or files that they have just put in place would count as
    // missing.
    CheckFileStatus();
    if (!Ready()) {
        const std::string chosen = ChoosePackage();
        if (chosen.empty()) {
            engine::Log::Error("No content package brings everything that is missing.");
        } else {
            // Must be set before RequiredFiles, which looks the id up through Required and would
            // throw without a valid one.
            Globals::Instance().Set("content.requiredPackage", chosen);
            RequiredFiles();
        }
    }
    if (UseBackgroundDownload()) CheckExistingDownloads();
    // Comes last because the download folder lies inside the content folder: whatever is still in
    // there and isn't the destination of existingBackgroundDownload_ is removed as unnamed.
    engine::Guarded("cleaning the content folder", [&] { Clean(); });
}

// Tests only that the files exist, not their digests, and relies on the rule that nothing
// unverified gets into the content folder. The total covers missing bundles too: sizes 10 and 20
// with the second one missing give 30 and not ready. A manifest without bundles counts as ready.
void ContentManifest::CheckFileStatus() {
    if (!manifest()) return;
    int64_t total = 0;
    bool isReady = true;
    for (const auto& [id, bundle] : manifest_->bundles) {
        total += bundle.size;
        isReady = isReady && Files::Exists(GetAssetPath(bundle.file));
    }
    Globals::Instance().Set("content.totalContentSize", total);
    Globals::Instance().Set("content.ready", isReady);
}

// A single missing bundle is its own answer, so the result may be the id of a bundle or of a
// package. With nothing missing, every package would qualify and the smallest would be returned;
// Initialize therefore asks only when content isn't ready.
std::string ContentManifest::ChoosePackage() {
    if (!manifest()) return {};
    List<std::string> missing;
    for (const auto& [id, bundle] : manifest_->bundles)
        if (!Files::Exists(GetAssetPath(bundle.file))) missing.push_back(bundle.id);
    if (missing.size() == 1) return missing.front();

    const PackageJSON* smallest = nullptr;
    for (const auto& [id, package] : manifest_->packages) {
        const auto has = [&](const std::string& bundle) { return std::ranges::count(package.bundles, bundle) > 0; };
        // A package may bring more than is needed, but must not lack anything. With a and c
        // missing, a package of a and b at 20 is passed over, and one of a, b and c at 30 wins
        // over a larger one. Of equal sizes the first stays.
        if (std::ranges::all_of(missing, has) && (!smallest || package.size < smallest->size)) smallest = &package;
    }
    return smallest ? smallest->id : std::string();
}

// Lists the missing bundles, then swaps the list for the chosen package if that is cheaper,
// counting 256 KiB extra per request. Three missing bundles of 1 MiB count as 3.75 MiB, so a
// package of 3.5 MiB replaces them and one of 4 MiB doesn't. Without disk room for the package and
// its parts together, the bundles come one by one. Needs a loaded manifest and a chosen id, even
// when nothing is missing.
List<ContentManifest::BundleJSON> ContentManifest::RequiredFiles() {
    // In the time that a request takes, a large file brings as much as this.
    constexpr int64_t kBytesInTheTimeOfARequest = 256 << 10;
    List<BundleJSON> files;
    int64_t size = 0;
    for (const auto& [id, bundle] : manifest_->bundles) {
        if (Files::Exists(GetAssetPath(bundle.file))) continue;
        files.push_back(bundle);
        size += bundle.size;
    }
    // A package and what is unpacked from it are there at the same time.
    if (const BundleJSON& chosen = Required();
        !files.empty() && size + int64_t(files.size()) * kBytesInTheTimeOfARequest > chosen.size &&
        (files.size() == 1 || HasDiskRoom(Files::Instance().Persistent(), chosen.size + size))) {
        size = chosen.size;
        // Only the BundleJSON part is copied, so a package loses its list of bundles here; its id
        // remains to look it up again.
        files = {chosen};
    }
    Globals::Instance().Set("content.requiredDownloadSize", size);
    // Reads the total that CheckFileStatus stored, so that has to run first. A package counts in
    // full, even for bundles that are already there: a total of 100 and a package of 60 give 40.
    Globals::Instance().Set("content.existingContentSize", TotalContentSize() - size);
    return files;
}

void ContentManifest::Clean() {
    Files::Remove(Files::Instance().Persistent() + "/cache");
    const fs::path folder = storagePath();
    if (!manifest() || !fs::is_directory(folder)) return;

    std::unordered_set<std::string> kept;
    // Paths are compared as text, so both sides are normalised; otherwise "a//b" and "a/b" would
    // count as different files and a kept one would be removed.
    const auto keep = [&](const std::string& path) { kept.insert(fs::path(path).lexically_normal().string()); };
    for (const auto& [id, bundle] : manifest_->bundles) keep(GetAssetPath(bundle.file));
    if (existingBackgroundDownload_)
        keep(Files::Instance().Persistent() + "/" + existingBackgroundDownload_->destination);

    // Everything is listed before anything is removed, as changing a folder during the iteration
    // may upset the iterator. A link to a folder goes among the files, so it is judged by its own
    // path.
    List<fs::path> files, folders;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        (entry.is_directory() && !entry.is_symlink() ? folders : files).push_back(entry.path());
    for (const fs::path& file : files)
        if (!kept.contains(file.lexically_normal().string())) Files::Remove(file.string());
    // Each comes after the folder that it lies in, so the innermost go first.
    for (size_t i = folders.size(); i-- > 0;)
        if (fs::is_empty(folders[i])) Files::Remove(folders[i].string());
}

// Takes the download folder along, since that lies inside. The store still holds the old
// "content.ready" until CheckFileStatus runs again.
void ContentManifest::DeleteAllBundles() { Files::Remove(storagePath()); }

std::string ContentManifest::storagePath() { return Files::Instance().Persistent() + "/content"; }
std::string ContentManifest::DownloadFolder() { return storagePath() + "/downloading"; }

// The path is returned whether or not the file has been downloaded.
std::string ContentManifest::GetAssetBundlePath(const std::string& bundleId) {
    const BundleJSON* bundle = manifest() ? manifest_->bundles.Find(bundleId) : nullptr;
    if (!bundle) throw std::out_of_range("the content manifest has no bundle " + bundleId);
    return GetAssetPath(bundle->file);
}

std::string ContentManifest::GetRelativePath(const std::string& path) {
    // The slash at the end keeps a neighbour such as "/data/app2/x" from passing as part of
    // "/data/app".
    const std::string root = fs::absolute(Files::Instance().Persistent()).lexically_normal().string() + "/";
    const std::string full = fs::absolute(path).lexically_normal().string();
    // A path from elsewhere comes back exactly as it was given, not in its normalised form.
    return full.starts_with(root) ? full.substr(root.size()) : path;
}

std::string ContentManifest::baseUri() { return AddressOfHost(Globals::Instance().Get<std::string>(Env::assetHost)); }

// The result becomes a part of every download address through platformUri. A platform without a
// case of its own gets "win".
std::string ContentManifest::platformString() {
    switch (engine::Device::Instance().platform) {
        case engine::Platform::Android:
            return "android";
        case engine::Platform::Ios:
            return "ios";
        case engine::Platform::MacOs:
            return "osx";
        default:
            return "win";
    }
}

bool ContentManifest::UseBackgroundDownload() { return engine::Device::Instance().IsHandheld(); }

// Bundles are searched first, so a bundle wins if a package has the same id. The reference leads
// into manifest_ and is valid only while that stays unchanged.
const ContentManifest::BundleJSON& ContentManifest::Required() {
    const std::string id = RequiredPackage();
    if (manifest()) {
        if (const BundleJSON* bundle = manifest_->bundles.Find(id)) return *bundle;
        if (const PackageJSON* package = manifest_->packages.Find(id)) return *package;
    }
    throw std::out_of_range("the content manifest has nothing with the id \"" + id + "\"");
}

bool ContentManifest::Ready() const { return Stored<bool>("ready"); }
int64_t ContentManifest::TotalContentSize() const { return Stored<int64_t>("totalContentSize"); }
std::string ContentManifest::RequiredPackage() const { return Stored<std::string>("requiredPackage"); }
int64_t ContentManifest::RequiredDownloadSize() const { return Stored<int64_t>("requiredDownloadSize"); }
int64_t ContentManifest::ExistingContentSize() const { return Stored<int64_t>("existingContentSize"); }
int64_t ContentManifest::BytesDownloaded() const { return Stored<int64_t>("bytesDownloaded"); }
float ContentManifest::Progress() const { return Stored<float>("progress"); }
bool ContentManifest::NetworkError() const { return Stored<bool>("networkError"); }
bool ContentManifest::HttpError() const { return Stored<bool>("httpError"); }
bool ContentManifest::MD5Error() const { return Stored<bool>("md5Error"); }
std::string ContentManifest::ErrorMessage() const { return Stored<std::string>("errorMessage"); }
std::string ContentManifest::URI() const { return Stored<std::string>("URI"); }
std::string ContentManifest::Asset() const { return Stored<std::string>("asset"); }
int64_t ContentManifest::HttpResponseCode() const { return Stored<int64_t>("httpResponseCode"); }
bool ContentManifest::ContinuingDownload() const { return Stored<bool>("continuing"); }
// Unlike its neighbours, this reads a Persist key outside "content." and turns it round: the flag
// says that the first download is complete.
bool ContentManifest::FirstTimeDownload() const {
    return !Globals::Instance().Get<bool>(Persist::CONTENT_MANIFEST_INITIAL_DOWNLOAD_COMPLETE);
}

}  // namespace game
