/*
 * Tells by a lock on the file `running` whether another program has the folder, and uses the
 * file's length as a signal. `Knock` writes one byte, and a living holder empties the file in
 * `WasKnocked`. While the byte stays, the holder may be ending, so the knocker tries for the lock
 * every 20 ms, for 5 seconds at most.
 */
#include "engine/files/folder_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <thread>

namespace engine {

namespace {

constexpr std::chrono::seconds kLongestEnd{5};
constexpr std::chrono::milliseconds kBetweenLooks{20};

}  // namespace

FolderLock::FolderLock(const std::string& folder)
    : file_(open((folder + "/running").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644)),
      isOurs_(Take()) {
    // A knock that nobody has heard was for another.
    if (isOurs_) WasKnocked();
}

FolderLock::~FolderLock() {
    if (file_ >= 0) close(file_);
}

// Only EWOULDBLOCK means that another holds the lock; any other failure counts as ours.
bool FolderLock::Take() const { return file_ < 0 || flock(file_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK; }

bool FolderLock::Knock() {
    constexpr char kKnock = '!';
    const bool isWaiting = pwrite(file_, &kKnock, 1, 0) == 1;
    const auto end = std::chrono::steady_clock::now() + kLongestEnd;
    while (isWaiting && !isOurs_ && IsKnocked() && std::chrono::steady_clock::now() < end) {
        std::this_thread::sleep_for(kBetweenLooks);
        isOurs_ = Take();
    }
    if (isOurs_) WasKnocked();
    return isOurs_;
}

bool FolderLock::IsKnocked() const {
    struct stat info {};
    return fstat(file_, &info) == 0 && info.st_size > 0;
}

bool FolderLock::WasKnocked() const { return IsKnocked() && ftruncate(file_, 0) == 0; }

}  // namespace engine
