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
    /// For who came too late: the other program hears of it. One that is just being ended says nothing any more; then
    /// this waits a few seconds for the folder, and gives true once it is ours.
    bool Knock();
    /// For who has the folder: has anybody knocked since the last call?
    bool WasKnocked() const;

private:
    bool Take() const;
    bool IsKnocked() const;

    int file_;
    bool isOurs_;
};

}  // namespace engine
