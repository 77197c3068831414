// The part of the content manifest that downloads, checks and unpacks.
#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/core/main_queue.h"
#include "engine/files/files.h"
#include "engine/vendor/background_downloads.h"
#include "game/content/downloads/content_manifest.h"
#include "game/content/downloads/disk_room.h"
#include "game/content/downloads/download_analytics.h"
#include "game/core/events/engine_callbacks.h"
#include "game/core/i_analytics_service.h"
#include "game/core/persistence/persist.h"
#include "game/core/persistence/persistence_shim.h"
#include "game/core/store/globals.h"
#include "game/core/store/provided.h"

namespace fs = std::filesystem;

namespace game {

using engine::BackgroundDownload;
using engine::BackgroundDownloads;
using engine::Files;
using engine::Seconds;

namespace {

// Cancelling is noticed only at a look, so a download may go on for about this long afterwards.
constexpr double kSecondsBetweenLooks = 0.5;

void Report(std::string_view prefix, std::string_view what, const std::string& label) {
    Provided<IAnalyticsService>::Instance().LogEvent(std::string(DownloadAnalytics::Category),
                                                     std::string(prefix).append(what), label);
}

/// From any thread.
void TellAsset(const std::string& id) {
    // Holds its own copy of the id, since a posted call may run after the worker has moved on. The
    // globals are thereby set on the main thread only.
    const auto tell = [id] { Globals::Instance().Set("content.asset", id); };
    if (engine::MainQueue::IsMainThread())
        tell();
    else
        engine::MainQueue::Post(tell);
}

/// A download of a file that goes with this, unless it was taken.
class TemporaryDownload {
public:
    // path_ is passed on because the parameter has been moved from; it must stay declared before
    // request_ for that.
    TemporaryDownload(const std::string& address, std::string path, int64_t size)
        : path_(std::move(path)), request_(engine::Web::Instance().Download(address, path_, 0, {}, 0, size)) {}
    // The request is aborted before the file is removed, so that it can't go on writing to it.
    // After Take there is no file left here, and the removal is skipped.
    ~TemporaryDownload() {
        request_.Abort();
        if (Files::Exists(path_)) Files::Remove(path_);
    }
    TemporaryDownload(const TemporaryDownload&) = delete;
    const engine::WebRequest& operator*() const { return request_; }
    const engine::WebRequest* operator->() const { return &request_; }

private:
    std::string path_;
    engine::WebRequest request_;
};

/// Copies the next bytes of a package into a file that appears when it is whole. False when the package ends before.
bool Extract(std::ifstream& package, int64_t size, const std::string& target, std::vector<char>& buffer) {
    // Written under another name until complete, because Splitting takes an existing target for a
    // finished bundle.
    const std::string unfinished = target + ".unfinished";
    // Cleans up on both the early return and an exception. Being declared before the stream, it is
    // destroyed after it, when the file is closed.
    const struct Leftover {
        ~Leftover() {
            if (Files::Exists(path)) Files::Remove(path);
        }
        const std::string& path;
    } leftover{unfinished};
    fs::create_directories(fs::path(target).parent_path());
    CheckDiskRoom(fs::path(target).parent_path(), size);
    std::ofstream out(unfinished, std::ios::binary | std::ios::trunc);
    // Lets a failed write throw instead of passing unnoticed, so a truncated file is never placed.
    out.exceptions(std::ios::failbit | std::ios::badbit);
    for (int64_t left = size; left > 0;) {
        package.read(buffer.data(), std::min(left, int64_t(buffer.size())));
        // Zero bytes with some still to copy means that the package is shorter than its sizes
        // claim. A merely short read is written, and the loop goes on.
        if (package.gcount() == 0) return false;
        out.write(buffer.data(), package.gcount());
        left -= package.gcount();
    }
    // An explicit close flushes what is still buffered and throws on failure, before the file gets
    // its final name.
    out.close();
    Files::Place(unfinished, target);
    return true;
}

}  // namespace

// Runs before a new attempt so that nothing of the old one still writes. The routine is stopped
// first, so it can't hand out more work; then the caller's thread is held until the current file
// work ends.
void ContentManifest::GiveUpDownload() {
    if (download_.IsDone()) return;
    download_.Stop();
    // A worker can't be stopped, and must not write among the files of the next one.
    while (fileWork_ && !fileWork_->IsDone()) std::this_thread::yield();
    // What the system fetches goes on without the routine, and would write into the next one's file.
    for (const Background& download : BackgroundDownloads::Instance().List())
        BackgroundDownloads::Instance().Dispose(download);
}

// Errors are reset only after the old routine has stopped, and before the new one starts, which
// asks Error() after each file.
void ContentManifest::Load() {
    GiveUpDownload();
    ResetErrors();
    download_ = EngineCallbacks::Instance().StartRoutine(DownloadContent());
}

// Order matters: the old attempt must be over before the folder is cleaned, and the status is
// looked at again after the cleaning. With cancel_ still set, the new routine would end at its
// first look.
void ContentManifest::Retry() {
    GiveUpDownload();
    cancel_ = false;
    ResetStatus();
    engine::Guarded("cleaning the content folder", [&] { Clean(); });
    CheckFileStatus();
    Load();
}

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

// Fetches the required files one after another and unpacks each package before the next download
// begins. Hashing and unpacking happen on a worker while this routine waits. Failures come back as
// exceptions or as error globals, and a run that isn't stopped ends in one of OnContentError,
// OnContentCancelled or OnContentReady.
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
    // A list of its own, kept through the waits and used again in the catch to find the packages
    // to remove.
    const List<BundleJSON> files = RequiredFiles();
    // A record whose id is not among the bundles is a package and has to be split; a bundle is
    // finished once it is placed.
    const auto isPackage = [&](const BundleJSON& record) { return !manifest_->bundles.Has(record.id); };
    bool isBroken = false;
    try {
        CheckDiskRoom(Files::Instance().Persistent(), RequiredDownloadSize());
        for (const BundleJSON& record : files) {
            // A kept system download is continued only for the file whose address it has, and the
            // exchange clears the member so that this happens once. For any other file a new one
            // is started.
            if (!UseBackgroundDownload())
                co_await DownloadFileWebRequest(record);
            else if (existingBackgroundDownload_ && existingBackgroundDownload_->address == GetAssetUri(record.file))
                co_await ContinueDownloadFileBackground(std::exchange(existingBackgroundDownload_, nullptr), record);
            else
                co_await DownloadFileBackground(record);
            // Asked before unpacking, since after an error or a cancel the file may not be at its
            // asset path. Files finished earlier in the loop stay.
            if (Error() || cancel_) break;
            if (!isPackage(record)) continue;
            const std::string package = GetAssetPath(record.file);
            // Splitting looks up the manifest here, on this thread; only the file work it returns
            // goes to the worker. The package must stay until that is done, as the worker reads
            // from it.
            co_await OnWorker(Splitting(record.id, package));
            Files::Remove(package);
        }
    } catch (const std::exception& error) {
        // The disk may be full. Whoever waits for the end, as the start does, must hear of that too.
        engine::Log::Exception(std::current_exception(), "fetching the content");
        globals.Set("content.errorMessage", error.what());
        // Covers exceptions that set none of the error flags, so that the run still ends in
        // OnContentError.
        isBroken = true;
        // What can't be unpacked only takes the room that the save needs.
        for (const BundleJSON& record : files)
            if (const std::string package = GetAssetPath(record.file); isPackage(record) && Files::Exists(package))
                Files::Remove(package);
    }
    // With both an error and a cancel, the run counts as failed.
    if (isBroken || Error()) {
        OnContentError();
    } else if (cancel_) {
        OnContentCancelled();
    } else {
        // The completed state is stored and set before OnContentReady, so that listeners can rely
        // on it.
        PersistenceShim::Instance().Persist(Persist::CONTENT_MANIFEST_INITIAL_DOWNLOAD_COMPLETE, true);
        globals.Set(Persist::CONTENT_MANIFEST_INITIAL_DOWNLOAD_COMPLETE, true);
        globals.Set("content.ready", true);
        OnContentReady();
    }
}

// The record is taken by value, as the routine is suspended many times and must not depend on the
// caller's copy.
engine::Routine ContentManifest::DownloadFileWebRequest(BundleJSON record) {
    Globals& globals = Globals::Instance();
    const std::string address = GetAssetUri(record.file);
    globals.Set("content.URI", address);
    globals.Set("content.asset", record.id);
    // Carries the progress over from the files before. With files of 100 and 300 bytes, 150 bytes
    // of the second make 250 in all, a progress of 0.625.
    const int64_t before = BytesDownloaded();
    const std::string path = GetDownloadPath(record.file);
    const TemporaryDownload request(address, path, record.size);
    do {
        co_await Seconds{kSecondsBetweenLooks};
        SetBytesDownloaded(before + request->BytesSoFar());
        // Returning destroys the request, which aborts the transfer and removes the partial file.
        if (cancel_) co_return;
    } while (!request->IsDone());

    const engine::WebResponse response = request->Get();
    globals.Set("content.httpResponseCode", int64_t(response.status));
    if (response.IsGood()) {
        // Awaited while the request is still alive, so its destructor runs only after the file has
        // been placed or removed.
        co_await Take(path, record);
        co_return;
    }
    // A text in response.error means there was no proper exchange; otherwise the status is to
    // blame. A status of 503 sets httpError and is named in the message.
    const bool isNetworkError = !response.error.empty();
    globals.Set("content.networkError", isNetworkError);
    globals.Set("content.httpError", !isNetworkError);
    globals.Set("content.errorMessage", isNetworkError
                                            ? response.error
                                            : engine::Format("The server answered with status {}", response.status));
    Report(DownloadAnalytics::Actions::downloaderPrefix, "Failed", ErrorMessage());
}

engine::Routine ContentManifest::DownloadFileBackground(BundleJSON record) {
    // Started with a path relative to the persistent folder, which is put in front again when the
    // download is finished.
    const Background download = BackgroundDownloads::Instance().Start(
        GetAssetUri(record.file), GetRelativePath(GetDownloadPath(record.file)));
    co_await ContinueDownloadFileBackground(download, record);
}

// Follows one system download, new or found at the start, until it is no longer Downloading. A
// cancel must dispose of it, because it would go on without this routine.
engine::Routine ContentManifest::ContinueDownloadFileBackground(Background download, BundleJSON record) {
    Globals::Instance().Set("content.URI", download->address);
    Globals::Instance().Set("content.asset", record.id);
    const int64_t before = BytesDownloaded();
    do {
        co_await Seconds{kSecondsBetweenLooks};
        // The progress is a fraction of this file alone, so it is scaled by the record's size:
        // half of 300 bytes adds 150 to those before.
        SetBytesDownloaded(before + int64_t(download->progress * float(record.size)));
        if (cancel_) {
            BackgroundDownloads::Instance().Dispose(download);
            co_return;
        }
    } while (download->status == BackgroundDownload::Status::Downloading);
    co_await engine::NextFrame{};
    co_await FinishDownloadFileBackground(download, record);
}

// Takes its arguments by value because it waits for the worker in Take and still needs the
// download afterwards.
engine::Routine ContentManifest::FinishDownloadFileBackground(Background download, BundleJSON record) {
    if (download->status == BackgroundDownload::Status::Failed) {
        Globals::Instance().Set("content.httpError", true);
        Globals::Instance().Set("content.networkError", false);
        Globals::Instance().Set("content.errorMessage", download->error);
        Report(DownloadAnalytics::Actions::downloaderPrefix, "Failed", download->error);
    } else {
        // Strips leading slashes before joining. If there is nothing else, find_first_not_of gives
        // npos, and the limit to the size makes substr return an empty string rather than throw.
        const size_t name = std::min(download->destination.find_first_not_of("/\\"), download->destination.size());
        co_await Take(Files::Instance().Persistent() + "/" + download->destination.substr(name), record);
    }
    // Only after Take has finished, so the download isn't disposed of while the worker still
    // hashes or moves its file.
    BackgroundDownloads::Instance().Dispose(download);
}

// Hashes on a worker, judges the digest back in the routine, where globals may be set, and then
// lets a worker move the file. Only a file with the right digest reaches the asset path.
engine::Routine ContentManifest::Take(std::string path, BundleJSON record) {
    // The worker may still be at it when this routine has gone.
    const auto computed = std::make_shared<std::string>();
    // The lambda owns copies of the path and the shared result, so it can finish even if this
    // routine's frame is destroyed meanwhile.
    co_await OnWorker([path, computed] { *computed = Files::Md5OfFile(path); });
    if (CheckMD5(*computed, record.md5))
        co_await OnWorker([path, target = GetAssetPath(record.file)] { Files::Place(path, target); });
    else
        Files::Remove(path);
}

// The handle is kept in fileWork_ so that GiveUpDownload can wait for the work. There is room for
// one only, so work must be awaited before more is started.
engine::Routine ContentManifest::OnWorker(std::function<void()> work) {
    fileWork_ = engine::RunOnWorker(std::move(work));
    co_await *fileWork_;
}

void ContentManifest::SetBytesDownloaded(int64_t bytes) {
    Globals::Instance().Set("content.bytesDownloaded", bytes);
    const int64_t whole = RequiredDownloadSize();
    // The division is done in double to keep large counts exact, and a whole of 0 gives a progress
    // of 0.
    Globals::Instance().Set("content.progress", whole > 0 ? float(double(bytes) / double(whole)) : 0.0f);
}

// Reads the file on the calling thread, unlike Take, which hashes on a worker and calls CheckMD5
// itself.
bool ContentManifest::VerifyMD5(const std::string& path, const std::string& expected) {
    return CheckMD5(Files::Md5OfFile(path), expected);
}

// Sets globals and sends a report, so it belongs on the main thread. An empty computed digest
// fails even against an empty expected one.
bool ContentManifest::CheckMD5(const std::string& computed, const std::string& expected) {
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

// Does the whole split at once, on the caller's thread.
void ContentManifest::SplitPackage(const std::string& packageId, const std::string& path) {
    Splitting(packageId, path)();
}

// Prepares the split in two phases: the manifest is read now, and the returned function only
// touches files. An unknown package therefore throws here, in the caller, not on the worker.
std::function<void()> ContentManifest::Splitting(const std::string& packageId, const std::string& path) {
    const PackageJSON* package = manifest() ? manifest_->packages.Find(packageId) : nullptr;
    if (!package) throw std::out_of_range("the content manifest has no package " + packageId);
    struct Part {
        std::string id, target;
        int64_t size = 0;
    };
    // Keeps the package's order, which is that of the bytes in the file. A listed bundle needs its
    // own record in the manifest, as its size comes from there.
    List<Part> parts;
    for (const std::string& id : package->bundles)
        parts.push_back({id, GetAssetBundlePath(id), manifest_->bundles.Find(id)->size});
    // Captures copies and not this, so the worker doesn't read the manifest while the main thread
    // may change it.
    return [packageId, path, parts] {
        // One buffer of 1,048,576 bytes, on the heap, serves all parts in turn.
        constexpr size_t kBufferSize = 1 << 20;
        std::vector<char> buffer(kBufferSize);
        std::ifstream in(path, std::ios::binary);
        if (!in) throw std::runtime_error("can't open " + path);
        for (const auto& [id, target, size] : parts) {
            TellAsset(id);
            // A present bundle's bytes are skipped so that the next one starts at the right place.
            // With sizes 10, 20 and 30 and the first present, reading begins at 10.
            if (Files::Exists(target))
                in.seekg(size, std::ios::cur);
            else if (!Extract(in, size, target, buffer))
                throw std::runtime_error("ContentManifest: Package " + packageId + " lied about content size");
        }
    };
}

// Picks up files that were fetched but not yet unpacked or placed. Any download still listed by
// the system stops it, since a file in the folder could be incomplete. It hashes and unpacks on
// the calling thread, without the worker.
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
            // Returns from the lambda only, so the remaining packages are still tried.
            if (!isWhole(package)) return;
            // If this throws, the package isn't removed here; bundles unpacked so far stay and are
            // skipped by a later split.
            SplitPackage(id, GetDownloadPath(package.file));
            Files::Remove(GetDownloadPath(package.file));
        });
    for (const auto& [id, bundle] : manifest_->bundles)
        if (isWhole(bundle)) Files::Place(GetDownloadPath(bundle.file), GetAssetPath(bundle.file));
}

// Must come before the download starts: it keeps a system download that is still wanted, for
// DownloadContent to continue, and disposes of the rest.
void ContentManifest::CheckExistingDownloads() {
    if (!UseBackgroundDownload()) return;
    // Stays empty when the content is ready or no package is required, and then the loop below
    // disposes of all downloads.
    List<std::string> wanted;
    if (!Ready() && !RequiredPackage().empty())
        for (const BundleJSON& record : RequiredFiles()) wanted.push_back(GetAssetUri(record.file));
    for (const Background& download : BackgroundDownloads::Instance().List()) {
        // A failed download isn't kept even if its address is wanted, so that file is fetched
        // anew.
        const bool isWanted = download->status != BackgroundDownload::Status::Failed &&
                              std::ranges::find(wanted, download->address) != wanted.end();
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
