#pragma once

#include <cstdint>
#include <string>

#include "engine/core/task.h"

namespace game {

/// What came of a file's download.
struct DownloadResult {
    /// In bytes, as the server announced it.
    int64_t Size = 0;
    std::string FilePath;
    /// Seconds from the request for the content until it was written.
    double TimeTaken = 0;
    bool IsError = false;
};

class ThrottledDownload {
public:
    /// Fetches one file into a folder, where it appears when it is whole and, if they are given, has that digest and
    /// no more bytes than that. What was cut off, even by the application's end, begins anew. Several may run at once.
    ///
    /// The task throws only for what is no address. Other failures, and a file that is there already, are told by the
    /// result.
    static engine::Task<DownloadResult> DownloadAsync(std::string address, std::string folder, std::string file,
                                                      std::string md5 = {}, int64_t size = 0);
};

}  // namespace game
