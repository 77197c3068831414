#pragma once

#include <unistd.h>

#include <filesystem>
#include <string>

/// The path of a folder that nobody else uses. What was made there goes with this object; the folder itself is made by
/// whoever writes first.
class TemporaryFolder {
public:
    TemporaryFolder() {
        static int count = 0;
        path_ = (std::filesystem::temp_directory_path() / "bramble-tests" / (std::to_string(getpid()) + "-" + std::to_string(++count)))
                    .string();
        Clear();
    }
    ~TemporaryFolder() { Clear(); }
    TemporaryFolder(const TemporaryFolder&) = delete;

    const std::string& Path() const { return path_; }
    std::string operator/(const std::string& name) const { return path_ + "/" + name; }

private:
    void Clear() {
        std::error_code error;
        std::filesystem::remove_all(path_, error);
    }
    std::string path_;
};
