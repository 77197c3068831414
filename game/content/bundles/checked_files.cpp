/*
 * Compares a file's digest and, once it matches, remembers digest, size and write time under the
 * path, so that a later call reads the file again only when one of the three differs.
 */
#include "game/content/bundles/checked_files.h"

#include <filesystem>

#include "engine/core/instances.h"
#include "engine/files/files.h"
#include "game/core/store/collections.h"

namespace fs = std::filesystem;

namespace game {

namespace {

struct Check {
    std::string md5;
    int64_t size = 0;
    fs::file_time_type time;
    bool operator==(const Check&) const = default;
};
struct Checks {
    Dictionary<std::string, Check> good;
};

}  // namespace

bool CheckedFiles::IsWhole(const std::string& path, const std::string& md5) {
    if (md5.empty()) return true;
    std::error_code error;
    // Taken before the file is read, so one that changes meanwhile no longer matches its entry at
    // the next call.
    const Check now{md5, engine::Files::Size(path), fs::last_write_time(path, error)};
    auto& good = engine::Single<Checks>().good;
    if (const Check* before = good.Find(path); before && *before == now) return true;
    if (engine::Files::Md5OfFile(path) != md5) return false;
    good.insert_or_assign(path, now);
    return true;
}

}  // namespace game
