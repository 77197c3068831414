#pragma once

#include <functional>
#include <optional>

#include "engine/core/fields.h"
#include "engine/core/routine.h"
#include "engine/net/web.h"
#include "game/core/store/collections.h"

namespace engine {
class BackgroundDownload;
}

namespace game {

/// The content that is downloaded: which there is, which is on the device, and the download of the rest. What it finds
/// and does is in the store below "content.", and each of those keys has a property here.
///
/// A file lies in the content folder only when it is whole and has the digest that the manifest names. A download that
/// was cut off, even by the application's end, begins anew.
class ContentManifest {
public:
    struct MetaJSON {
        std::string version, build, publisher, commit, platform, time;

        static constexpr auto Fields() {
            return ListFields(engine::Field("version", &MetaJSON::version), engine::Field("build", &MetaJSON::build),
                              engine::Field("publisher", &MetaJSON::publisher),
                              engine::Field("commit", &MetaJSON::commit),
                              engine::Field("platform", &MetaJSON::platform), engine::Field("time", &MetaJSON::time));
        }
    };
    struct BundleJSON {
        std::string id;
        /// Its name on the server and in the content folder.
        std::string file;
        /// 32 lower-case hexadecimal digits.
        std::string md5;
        int64_t size = 0;

        static constexpr auto Fields() {
            return ListFields(engine::Field("id", &BundleJSON::id), engine::Field("file", &BundleJSON::file),
                              engine::Field("md5", &BundleJSON::md5), engine::Field("size", &BundleJSON::size));
        }
    };
    /// The files of several bundles in one, end to end.
    struct PackageJSON : BundleJSON {
        /// Their ids, in the order of the files.
        List<std::string> bundles;

        static constexpr auto Fields() {
            return CombinedFields(BundleJSON::Fields(), ListFields(engine::Field("bundles", &PackageJSON::bundles)));
        }
    };
    struct ManifestData {
        MetaJSON meta;
        Dictionary<std::string, BundleJSON> bundles;
        Dictionary<std::string, PackageJSON> packages;

        static constexpr auto Fields() {
            return ListFields(engine::Field("meta", &ManifestData::meta),
                              engine::Field("bundles", &ManifestData::bundles),
                              engine::Field("packages", &ManifestData::packages));
        }
    };

    static ContentManifest& Instance();

    /// Throws `engine::JsonError`.
    static ManifestData DecodeJSON(std::string_view json);
    /// The one that ships with the game. None, which is logged, when it is missing or can't be read.
    const ManifestData* manifest();

    /// Takes what has come since the last run, looks what is missing and chooses what brings it. Starts no download.
    void Initialize();
    void CheckFileStatus();
    /// The bundle or the smallest package that brings everything missing; empty when none does.
    std::string ChoosePackage();
    /// Removes what the manifest doesn't name from the content folder.
    void Clean();
    static void DeleteAllBundles();

    /// Downloads what `Initialize` chose, or the missing bundles one by one where that is much less, as after an update.
    /// One of the three events tells how it ended. A download under way is given up for it.
    void Load();
    /// Forgets a cancellation and all errors first.
    void Retry();
    void Cancel() { cancel_ = true; }
    engine::CallbackList<void()> OnContentReady, OnContentError, OnContentCancelled;

    void ResetErrors();
    void ResetStatus();
    /// Reports what it finds, and notes a mismatch as the error.
    bool VerifyMD5(const std::string& path, const std::string& expected);
    /// Puts the package's bundles in place, but for those that are there. Throws `std::runtime_error` when the package
    /// is too short for them; those before are in place then.
    void SplitPackage(const std::string& packageId, const std::string& path);
    void CheckCompletedDownloads();
    void CheckExistingDownloads();

    static std::string storagePath();
    static std::string DownloadFolder();
    static std::string GetAssetPath(const std::string& file) { return storagePath() + "/" + file; }
    static std::string GetDownloadPath(const std::string& file) { return DownloadFolder() + "/" + file; }
    /// Throws `std::out_of_range` for an id that the manifest lacks.
    std::string GetAssetBundlePath(const std::string& bundleId);
    /// Without the application's persistent folder, when it lies in there.
    static std::string GetRelativePath(const std::string& path);

    /// By the setting "env.assetHost"; see `AddressOfHost`.
    static std::string baseUri();
    static std::string platformString();
    static std::string platformUri() { return baseUri() + "/" + platformString(); }
    static std::string GetAssetUri(const std::string& file) { return platformUri() + "/" + file; }
    // Of what was chosen. These throw `std::out_of_range` when there is none.
    std::string GetRequiredUri() { return GetAssetUri(Required().file); }
    std::string GetRequiredMd5() { return Required().md5; }
    std::string GetRequiredFile() { return Required().file; }

    /// Phones download while the application is in the background, or gone.
    static bool UseBackgroundDownload();

    // Of the store.
    bool Ready() const;
    int64_t TotalContentSize() const;
    std::string RequiredPackage() const;
    int64_t RequiredDownloadSize() const;
    int64_t ExistingContentSize() const;
    int64_t BytesDownloaded() const;
    float Progress() const;
    bool NetworkError() const;
    bool HttpError() const;
    bool MD5Error() const;
    bool Error() const { return NetworkError() || HttpError() || MD5Error(); }
    std::string ErrorMessage() const;
    std::string URI() const;
    std::string Asset() const;
    int64_t HttpResponseCode() const;
    bool ContinuingDownload() const;
    bool FirstTimeDownload() const;

private:
    using Background = std::shared_ptr<engine::BackgroundDownload>;

    const BundleJSON& Required();
    /// What is fetched, one after the other, to bring all that is missing. The sizes in the store follow from it.
    List<BundleJSON> RequiredFiles();
    void GiveUpDownload();
    engine::Routine DownloadContent();
    engine::Routine DownloadFileWebRequest(BundleJSON record);
    engine::Routine DownloadFileBackground(BundleJSON record);
    engine::Routine ContinueDownloadFileBackground(Background download, BundleJSON record);
    engine::Routine FinishDownloadFileBackground(Background download, BundleJSON record);
    /// Into the content folder when its digest is right, else away.
    engine::Routine Take(std::string path, BundleJSON record);
    bool CheckMD5(const std::string& computed, const std::string& expected);
    /// To be run once, on any thread.
    std::function<void()> Splitting(const std::string& packageId, const std::string& path);
    /// For work on big files, which takes longer than a frame.
    engine::Routine OnWorker(std::function<void()> work);
    void SetBytesDownloaded(int64_t bytes);

    std::optional<ManifestData> manifest_;
    bool cancel_ = false;
    Background existingBackgroundDownload_;
    engine::RoutineHandle download_;
    /// The latest that a worker was given.
    std::optional<engine::Task<>> fileWork_;
};

}  // namespace game
