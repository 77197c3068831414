#include "engine/files/folder_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>

namespace engine {

FolderLock::FolderLock(const std::string& folder)
    : file_(open((folder + "/running").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644)),
      isOurs_(file_ < 0 || flock(file_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) {
    // A knock that nobody has heard was for another.
    if (isOurs_) WasKnocked();
}

FolderLock::~FolderLock() {
    if (file_ >= 0) close(file_);
}

void FolderLock::Knock() const {
    constexpr char kKnock = '!';
    [[maybe_unused]] const ssize_t written = pwrite(file_, &kKnock, 1, 0);
}

bool FolderLock::WasKnocked() const {
    struct stat info {};
    return fstat(file_, &info) == 0 && info.st_size > 0 && ftruncate(file_, 0) == 0;
}

}  // namespace engine
