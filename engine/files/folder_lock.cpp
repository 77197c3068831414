#include "engine/files/folder_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

namespace engine {

FolderLock::FolderLock(const std::string& folder)
    : file_(open((folder + "/running").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644)),
      isOurs_(file_ < 0 || flock(file_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) {}

FolderLock::~FolderLock() {
    if (file_ >= 0) close(file_);
}

}  // namespace engine
