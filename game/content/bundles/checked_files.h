#pragma once

#include <string>

namespace game {

/// Files on the device can be damaged long after they were fetched, while the index of a bundle is still whole.
struct CheckedFiles {
    /// Has the file this digest? It is read for that once a run, and again when it changed since. Without a digest there
    /// is nothing to tell it by: true.
    static bool IsWhole(const std::string& path, const std::string& md5);
};

}  // namespace game
