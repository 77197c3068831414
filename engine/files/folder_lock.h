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
    /// For who came too late: the other program hears of it.
    void Knock() const;
    /// For who has the folder: has anybody knocked since the last call?
    bool WasKnocked() const;

private:
    int file_;
    bool isOurs_;
};

}  // namespace engine
