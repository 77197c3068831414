/*
 * Compares the available space of a folder's disk with a wanted size plus a reserve; CheckDiskRoom
 * turns a no into an exception.
 */
#include "game/content/downloads/disk_room.h"

#include <filesystem>
#include <stdexcept>

namespace game {

namespace {
constexpr uint64_t kRoomForTheSave = 16 << 20;
}

bool HasDiskRoom(const std::string& folder, int64_t size) {
    std::error_code error;
    const std::filesystem::space_info disk = std::filesystem::space(folder, error);
    // For 100 MiB, 116 MiB must be available. A failed query counts as room.
    return error || disk.available >= uint64_t(size) + kRoomForTheSave;
}

void CheckDiskRoom(const std::string& folder, int64_t size) {
    if (!HasDiskRoom(folder, size)) throw std::runtime_error(kDiskIsFull);
}

}  // namespace game
