#pragma once

#include <string>

namespace engine {

/// Keeps a folder for one running program. It ends with the program, however that ends.
class FolderLock {
public:
    /// The folder must be there.
    explicit FolderLock(const std::string& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;

    /// False while another has it. Where no lock can be made, nobody is kept out.
    bool IsOurs() const { return isOurs_; }

private:
    int file_;
    bool isOurs_;
};

}  // namespace engine
