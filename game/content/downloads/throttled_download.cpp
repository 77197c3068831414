/*
 * Downloads a file into a tmp folder below its target, checks it there and then moves it, so that
 * the target folder doesn't show it half written. The paths under way are kept in one shared
 * TemporaryFiles. Each download first clears the tmp folder of all other files, then registers its
 * own path for as long as it runs. What throws after the check of the address is caught, logged
 * and turned into IsError.
 */
#include "game/content/downloads/throttled_download.h"

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <set>
#include <stdexcept>

#include "engine/core/clock.h"
#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/files/files.h"
#include "engine/net/web.h"
#include "engine/text/query.h"
#include "game/content/downloads/disk_room.h"

namespace fs = std::filesystem;

namespace game {

using engine::Files;
using engine::Web;
using engine::WebResponse;

namespace {

constexpr double kMillisecondsUntilInPlace = 500;

/// The temporary files that belong to a download under way. All share one folder.
struct TemporaryFiles {
    std::set<std::string> paths;

    /// A file is written beside its path first, under a longer name.
    bool Has(const std::string& path) const {
        // While "tmp/a.zip" is registered, "tmp/a.zip.part" is kept as well.
        return std::ranges::any_of(paths, [&](const std::string& own) { return path.starts_with(own); });
    }
    /// What is left of downloads that were cut off goes.
    void CleanUp(const fs::path& folder) const {
        try {
            fs::create_directories(folder);
            for (const auto& entry : fs::directory_iterator(folder))
                if (!Has(entry.path())) fs::remove_all(entry.path());
        } catch (const fs::filesystem_error&) {
            engine::Log::Warning("There was an error cleaning up tmp directory.");
        }
    }
};

class TemporaryFile {
public:
    explicit TemporaryFile(std::string path) : path_(std::move(path)) {
        engine::Single<TemporaryFiles>().paths.insert(path_);
    }
    // Only the registration ends here. What a failed download leaves on the disk stays until the
    // next CleanUp of that folder.
    ~TemporaryFile() { engine::Single<TemporaryFiles>().paths.erase(path_); }
    TemporaryFile(const TemporaryFile&) = delete;

private:
    std::string path_;
};

void Check(const WebResponse& response) {
    if (!response.error.empty()) throw std::runtime_error(response.error);
    if (!response.IsGood()) throw std::runtime_error(engine::Format("the server answered with {}", response.status));
}

int64_t LengthIn(const WebResponse& response) {
    const std::string_view text = response.Header("Content-Length");
    int64_t length = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), length);
    // "1024" gives 1024. In "1024 bytes" parsing stops at the space, before the end of the text,
    // and that throws.
    if (text.empty() || error != std::errc() || end != text.data() + text.size())
        throw std::runtime_error("the server doesn't say how long it is");
    return length;
}

void Verify(const std::string& path, const std::string& md5) {
    if (!md5.empty() && Files::Md5OfFile(path) != md5) throw std::runtime_error("its digest is wrong");
}

}  // namespace

engine::Task<DownloadResult> ThrottledDownload::DownloadAsync(std::string address, std::string folder, std::string file,
                                                              std::string md5, int64_t size) {
    if (!engine::text::IsWebAddress(address) && !address.starts_with("file:"))
        throw std::invalid_argument("\"" + address + "\" is no address");
    DownloadResult result;
    const std::string path = folder + "/tmp/" + file;
    // This comes before the path is registered, so that a remnant under this very path goes too.
    engine::Single<TemporaryFiles>().CleanUp(folder + "/tmp");
    const TemporaryFile temporary(path);
    try {
        const WebResponse head = co_await Web::Instance().Head(address);
        Check(head);
        result.Size = LengthIn(head);
        CheckDiskRoom(folder, result.Size);

        const engine::DateTime start = engine::Clock::Instance().UtcNow();
        Check(co_await Web::Instance().Download(address, path, 0, {}, 0, size > 0 ? size : result.Size));
        // The lambda has its own copies of both strings, and the file isn't moved before the check
        // is over.
        co_await engine::RunOnWorker([path, md5] { Verify(path, md5); });
        result.FilePath = folder + "/" + file;
        // Taken before the pause below, which therefore doesn't count.
        result.TimeTaken = engine::Clock::Instance().UtcNow() - start;

        co_await engine::Delay(kMillisecondsUntilInPlace);
        // When this fails, Size, FilePath and TimeTaken are filled in already, so callers have to
        // look at IsError first.
        if (!Files::Move(path, result.FilePath)) throw std::runtime_error(result.FilePath + " can't be put in place");
    } catch (const std::exception& error) {
        engine::Log::Warning("{} can't be downloaded: {}", file, error.what());
        result.IsError = true;
    }
    co_return result;
}

}  // namespace game
