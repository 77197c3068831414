// The part of the content manifest that downloads, checks and unpacks.
#include <filesystem>
#include <fstream>

#include "engine/files/files.h"
#include "engine/vendor/background_downloads.h"
#include "game/content/content_manifest.h"
#include "game/content/disk_room.h"
#include "game/content/download_analytics.h"
#include "game/core/engine_callbacks.h"
#include "game/core/globals.h"
#include "game/core/i_analytics_service.h"
#include "game/core/persist.h"
#include "game/core/persistence_shim.h"
#include "game/core/provided.h"

namespace fs = std::filesystem;

namespace game {

using engine::BackgroundDownload;
using engine::BackgroundDownloads;
using engine::Files;
using engine::Seconds;

namespace {

// The download routines look at cancel_ once per wait, so a cancelled download may go on for about
// this long.
constexpr double kSecondsBetweenLooks = 0.5;

void Report(std::string_view prefix, std::string_view what, const std::string& label) {
    Provided<IAnalyticsService>::Instance().LogEvent(std::string(DownloadAnalytics::Category),
                                                     std::string(prefix).append(what), label);
}

/// A download of a file that goes with this, unless it was taken.
class TemporaryDownload {
public:
    // The request is given path_, not the parameter, which has been moved from by then.
    TemporaryDownload(const std::string& address, std::string path)
        : path_(std::move(path)), request_(engine::Web::Instance().Download(address, path_)) {}
    // Aborts first, so that the request doesn't write to a file being removed. The file is already
    // gone when Take has placed or removed it, hence the question whether it exists.
    ~TemporaryDownload() {
        request_.Abort();
        if (Files::Exists(path_)) Files::Remove(path_);
    }
    // A copy would abort the request and remove the file while the other one still uses them.
    TemporaryDownload(const TemporaryDownload&) = delete;
    const engine::WebRequest& operator*() const { return request_; }
    const engine::WebRequest* operator->() const { return &request_; }

private:
    // Must stay declared before request_: members are initialized in this order, and the request
    // reads path_.
    std::string path_;
    engine::WebRequest request_;
};

/// Copies the next bytes of a package into a file that appears when it is whole. False when the package ends before.
bool Extract(std::ifstream& package, int64_t size, const std::string& target, std::vector<char>& buffer) {
    // The target's name appears only after the last byte, which lets SplitPackage take an existing
    // target for a whole one.
    const std::string unfinished = target + ".unfinished";
    // Removes the partial file on a short package and on an exception alike. It is declared before
    // the stream, so the stream is destroyed, and with it closed, before the file is removed.
    const struct Leftover {
        ~Leftover() {
            if (Files::Exists(path)) Files::Remove(path);
        }
        const std::string& path;
    } leftover{unfinished};
    fs::create_directories(fs::path(target).parent_path());
    CheckDiskRoom(fs::path(target).parent_path(), size);
    std::ofstream out(unfinished, std::ios::binary | std::ios::trunc);
    // Makes a failed write throw, on a full disk for instance, instead of leaving a truncated file
    // that would be placed as whole.
    out.exceptions(std::ios::failbit | std::ios::badbit);
    // With a buffer of 1,048,576 bytes, a bundle of 2,500,000 is copied in pieces of 1,048,576,
    // 1,048,576 and 402,848. A size of 0 skips the loop and places an empty file.
    for (int64_t left = size; left > 0;) {
        package.read(buffer.data(), std::min(left, int64_t(buffer.size())));
        // A short read is still written; the end of the package shows as a read of no bytes while
        // some are left to copy.
        if (package.gcount() == 0) return false;
        out.write(buffer.data(), package.gcount());
        left -= package.gcount();
    }
    // Closed by hand before placing: this flushes the last bytes, and a failure throws here,
    // whereas the destructor would swallow it.
    out.close();
    Files::Place(unfinished, target);
    return true;
}

}  // namespace

// When the routine is already done this returns before disposing of anything, so a system download
// kept by CheckExistingDownloads is still there for Load to continue.
void ContentManifest::GiveUpDownload() {
    if (download_.IsDone()) return;
    download_.Stop();
    // What the system fetches goes on without the routine, and would write into the next one's file.
    for (const Background& download : BackgroundDownloads::Instance().List())
        BackgroundDownloads::Instance().Dispose(download);
}

// The old routine is stopped before the errors are reset, so it can't set them again. Errors left
// from the last attempt would make DownloadContent end as failed even if the new download
// succeeds.
void ContentManifest::Load() {
    GiveUpDownload();
    ResetErrors();
    download_ = EngineCallbacks::Instance().StartRoutine(DownloadContent());
}

// cancel_ has to be cleared before Load, or the new routine would stop at its first look. The file
// status is checked after the cleaning, so that it reflects what is left on the device.
void ContentManifest::Retry() {
    GiveUpDownload();
    cancel_ = false;
    ResetStatus();
    engine::Guarded("cleaning the content folder", [&] { Clean(); });
    CheckFileStatus();
    Load();
}

// Leaves the byte count and progress alone; ResetStatus is for those, and Load doesn't call it.
void ContentManifest::ResetErrors() {
    Globals& globals = Globals::Instance();
    for (const char* flag : {"networkError", "httpError", "md5Error"})
        globals.Set(std::string("content.") + flag, false);
    for (const char* text : {"errorMessage", "URI", "asset"}) globals.Set(std::string("content.") + text, "");
    globals.Set("content.httpResponseCode", int64_t(0));
}

void ContentManifest::ResetStatus() {
    Globals::Instance().Set("content.bytesDownloaded", int64_t(0));
    Globals::Instance().Set("content.progress", 0.0f);
}

// Fetches the one required file, unpacks it if it is a package, and ends with one of
// OnContentError, OnContentCancelled or OnContentReady, unless it is stopped. The download
// routines don't return a result: they leave their failures in the globals, and Error() is asked
// afterwards.
engine::Routine ContentManifest::DownloadContent() {
    Globals& globals = Globals::Instance();
    const std::string id = RequiredPackage();
    if (id.empty()) {
        globals.Set("content.errorMessage", "There is no content to download.");
        engine::Log::Error("{}", ErrorMessage());
        OnContentError();
        co_return;
    }
    globals.Set("content.ready", false);
    // The id may name a single bundle instead of a package, and bundles.Has(id) tells them apart
    // below. A package of 300 MB asks for 600 MB of room, a bundle of 300 MB for just its own
    // size.
    const BundleJSON required = Required();
    const std::string address = GetRequiredUri();
    bool isBroken = false;
    try {
        // A package and what is unpacked from it are there at the same time.
        CheckDiskRoom(Files::Instance().Persistent(), manifest_->bundles.Has(id) ? required.size : 2 * required.size);
        // A system download found at the start is continued rather than fetched anew.
        // std::exchange clears the member as it hands the download over, so a later attempt can't
        // continue the same one twice.
        if (!UseBackgroundDownload())
            co_await DownloadFileWebRequest(id, address, required.file, required.md5);
        else if (const Background running = std::exchange(existingBackgroundDownload_, nullptr))
            co_await ContinueDownloadFileBackground(running, id, required.file, required.md5);
        else
            co_await DownloadFileBackground(id, address, required.file, required.md5);

        // After an error or a cancel there may be no file at the asset path, so nothing is
        // unpacked. A single bundle is already in its final place.
        if (!manifest_->bundles.Has(id) && !Error() && !cancel_) {
            const std::string package = GetAssetPath(required.file);
            SplitPackage(id, package);
            Files::Remove(package);
        }
    } catch (const std::exception& error) {
        // The disk may be full. Whoever waits for the end, as the start does, must hear of that too.
        engine::Log::Exception(std::current_exception(), "fetching the content");
        globals.Set("content.errorMessage", error.what());
        // An exception need not have set any of the error flags, so this one makes sure that the
        // run ends in OnContentError.
        isBroken = true;
        // What can't be unpacked only takes the room that the save needs.
        const std::string package = GetAssetPath(required.file);
        // Bundles unpacked before the failure stay, and SplitPackage skips them the next time.
        if (!manifest_->bundles.Has(id) && Files::Exists(package)) Files::Remove(package);
    }
    // An error goes before a cancel: a run with both is reported as failed.
    if (isBroken || Error()) {
        OnContentError();
    } else if (cancel_) {
        OnContentCancelled();
    } else {
        // Persisted and set in the globals before OnContentReady, so that its listeners already
        // find the new state.
        PersistenceShim::Instance().Persist(Persist::CONTENT_MANIFEST_INITIAL_DOWNLOAD_COMPLETE, true);
        globals.Set(Persist::CONTENT_MANIFEST_INITIAL_DOWNLOAD_COMPLETE, true);
        globals.Set("content.ready", true);
        OnContentReady();
    }
}

// The strings are taken by value, because the routine is suspended between looks and a reference
// could outlive what it refers to.
engine::Routine ContentManifest::DownloadFileWebRequest(std::string id, std::string address, std::string file,
                                                        std::string md5) {
    Globals& globals = Globals::Instance();
    globals.Set("content.URI", address);
    globals.Set("content.asset", id);
    // Progress goes on from what was counted before this file: with 200 bytes before and 50
    // received, 250 are shown.
    const int64_t before = BytesDownloaded();
    const std::string path = GetDownloadPath(file);
    const TemporaryDownload request(address, path);
    do {
        co_await Seconds{kSecondsBetweenLooks};
        SetBytesDownloaded(before + request->BytesSoFar());
        if (cancel_) co_return;
        // Stops a transfer that outgrows the manifest before it fills the disk: with 1000 bytes
        // required, a look that finds 1200 ends it. Returning destroys the request, which aborts
        // it and removes the file. One that has already finished is left to the digest check.
        if (!request->IsDone() && request->BytesSoFar() > RequiredDownloadSize()) {
            globals.Set("content.httpError", true);
            globals.Set("content.errorMessage", "The server sends more than there is");
            Report(DownloadAnalytics::Actions::downloaderPrefix, "Failed", ErrorMessage());
            co_return;
        }
    } while (!request->IsDone());

    const engine::WebResponse response = request->Get();
    globals.Set("content.httpResponseCode", int64_t(response.status));
    if (response.IsGood()) {
        Take(path, file, md5);
        co_return;
    }
    // An error text means that the exchange itself failed; without one the server did answer, but
    // badly. A status of 404 thus sets httpError, clears networkError and puts the number in the
    // message.
    const bool isNetworkError = !response.error.empty();
    globals.Set("content.networkError", isNetworkError);
    globals.Set("content.httpError", !isNetworkError);
    globals.Set("content.errorMessage", isNetworkError
                                            ? response.error
                                            : engine::Format("The server answered with status {}", response.status));
    Report(DownloadAnalytics::Actions::downloaderPrefix, "Failed", ErrorMessage());
}

engine::Routine ContentManifest::DownloadFileBackground(std::string id, std::string address, std::string file,
                                                        std::string md5) {
    // The system is given a path relative to the persistent folder, which
    // FinishDownloadFileBackground puts in front again.
    const Background download = BackgroundDownloads::Instance().Start(address, GetRelativePath(GetDownloadPath(file)));
    co_await ContinueDownloadFileBackground(download, id, file, md5);
}

// Shared by new downloads and those found at the start. It follows the system's progress until the
// status is no longer Downloading, then leaves the result to FinishDownloadFileBackground.
engine::Routine ContentManifest::ContinueDownloadFileBackground(Background download, std::string id, std::string file,
                                                                std::string md5) {
    Globals::Instance().Set("content.URI", download->address);
    Globals::Instance().Set("content.asset", id);
    do {
        co_await Seconds{kSecondsBetweenLooks};
        // The system tells a fraction, not bytes: 0.25 of 400 required bytes counts as 100.
        SetBytesDownloaded(int64_t(download->progress * float(RequiredDownloadSize())));
        if (cancel_) {
            // The system's download doesn't end with this routine, so a cancel has to dispose of
            // it.
            BackgroundDownloads::Instance().Dispose(download);
            co_return;
        }
    } while (download->status == BackgroundDownload::Status::Downloading);
    co_await engine::NextFrame{};
    FinishDownloadFileBackground(download, file, md5);
}

void ContentManifest::FinishDownloadFileBackground(const Background& download, const std::string& file,
                                                   const std::string& md5) {
    if (download->status == BackgroundDownload::Status::Failed) {
        Globals::Instance().Set("content.httpError", true);
        Globals::Instance().Set("content.networkError", false);
        Globals::Instance().Set("content.errorMessage", download->error);
        Report(DownloadAnalytics::Actions::downloaderPrefix, "Failed", download->error);
    } else {
        // Drops leading slashes, so "/content/a" becomes "content/a" before the folder is put in
        // front. For a destination that is empty or all slashes the search gives npos, and
        // std::min turns that into the size, so substr yields an empty string instead of throwing.
        const size_t name = std::min(download->destination.find_first_not_of("/\\"), download->destination.size());
        Take(Files::Instance().Persistent() + "/" + download->destination.substr(name), file, md5);
    }
    // Comes last, after the error and the destination have been read and the file has been taken.
    BackgroundDownloads::Instance().Dispose(download);
}

// The digest is checked before the file gets its final name, so a damaged download doesn't reach
// the asset path. On a mismatch VerifyMD5 has set the error by which DownloadContent ends as
// failed.
void ContentManifest::Take(const std::string& path, const std::string& file, const std::string& md5) {
    if (VerifyMD5(path, md5))
        Files::Place(path, GetAssetPath(file));
    else
        Files::Remove(path);
}

void ContentManifest::SetBytesDownloaded(int64_t bytes) {
    Globals::Instance().Set("content.bytesDownloaded", bytes);
    const int64_t whole = RequiredDownloadSize();
    // Divided as double, since large byte counts lose digits in a float. 150 of 600 gives 0.25;
    // with nothing required the progress stays 0 instead of dividing by zero.
    Globals::Instance().Set("content.progress", whole > 0 ? float(double(bytes) / double(whole)) : 0.0f);
}

// Not a mere question: a mismatch sets md5Error and the message, and both outcomes are reported. A
// file that yields no digest fails, even if the expected one is empty too.
bool ContentManifest::VerifyMD5(const std::string& path, const std::string& expected) {
    const std::string computed = Files::Md5OfFile(path);
    const bool isSame = computed == expected && !computed.empty();
    if (!isSame) {
        Globals::Instance().Set("content.md5Error", true);
        Globals::Instance().Set(
            "content.errorMessage",
            engine::Format("MD5 mismatch for {} expected {} but calculated {}", Asset(), expected, computed));
    }
    Report(DownloadAnalytics::Actions::md5Prefix, isSame ? "Verified" : "Failed", expected);
    return isSame;
}

// A package is its bundles laid end to end, in the order of package->bundles and with nothing in
// between. Only the sizes in the manifest tell where one ends, so order and sizes must match the
// file exactly.
void ContentManifest::SplitPackage(const std::string& packageId, const std::string& path) {
    constexpr size_t kBufferSize = 1 << 20;
    const PackageJSON* package = manifest() ? manifest_->packages.Find(packageId) : nullptr;
    if (!package) throw std::out_of_range("the content manifest has no package " + packageId);
    std::vector<char> buffer(kBufferSize);
    std::ifstream in(path, std::ios::binary);
    if (!in) throw std::runtime_error("can't open " + path);
    for (const std::string& id : package->bundles) {
        Globals::Instance().Set("content.asset", id);
        const std::string target = GetAssetBundlePath(id);
        // A bundle listed in a package needs its own record in the manifest, for its size comes
        // from there.
        const int64_t size = manifest_->bundles.Find(id)->size;
        // A bundle that is already there is stepped over, to keep the position right for the next.
        // With sizes 100, 50 and 200 and the second present, the reading jumps from 100 to 150.
        if (Files::Exists(target))
            in.seekg(size, std::ios::cur);
        else if (!Extract(in, size, target, buffer))
            throw std::runtime_error("ContentManifest: Package " + packageId + " lied about content size");
    }
}

// Uses files that finished downloading but were not yet unpacked or placed. It does nothing while
// the system lists a download, as a file in the folder may still be growing. A mismatch sets the
// error globals, which Load resets.
void ContentManifest::CheckCompletedDownloads() {
    std::error_code error;
    if (!manifest() || !fs::is_directory(DownloadFolder(), error) || !BackgroundDownloads::Instance().List().empty()) return;
    // One that can't be used stays for the cleaning, and the others are looked at all the same.
    const auto isWhole = [&](const BundleJSON& record) {
        const std::string path = GetDownloadPath(record.file);
        return Files::Exists(path) && VerifyMD5(path, record.md5);
    };
    for (const auto& [id, package] : manifest_->packages)
        engine::Guarded("unpacking a finished download", [&] {
            // Leaves only the lambda, so the loop goes on with the next package.
            if (!isWhole(package)) return;
            SplitPackage(id, GetDownloadPath(package.file));
            Files::Remove(GetDownloadPath(package.file));
        });
    // Bundles that were downloaded singly need no unpacking and are just moved to their place.
    for (const auto& [id, bundle] : manifest_->bundles)
        if (isWhole(bundle)) Files::Place(GetDownloadPath(bundle.file), GetAssetPath(bundle.file));
}

// Sorts what the system still has from an earlier run: a download for the address required now is
// kept for DownloadContent, the others are disposed of.
void ContentManifest::CheckExistingDownloads() {
    if (!UseBackgroundDownload()) return;
    for (const Background& download : BackgroundDownloads::Instance().List()) {
        // The address is compared last, so GetRequiredUri is asked only when there is a required
        // package.
        const bool isWanted = !Ready() && !RequiredPackage().empty() &&
                              download->status != BackgroundDownload::Status::Failed &&
                              download->address == GetRequiredUri();
        if (!isWanted) {
            BackgroundDownloads::Instance().Dispose(download);
            continue;
        }
        Report(DownloadAnalytics::Actions::downloaderPrefix, "Continuing", download->address);
        Globals::Instance().Set("content.continuing", true);
        existingBackgroundDownload_ = download;
    }
}

}  // namespace game
