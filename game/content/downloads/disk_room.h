#pragma once

#include <cstdint>
#include <string>

namespace game {

/// What is thrown then, and the error message of a download that ends so.
inline constexpr char kDiskIsFull[] = "The disk is full";

/// Would so many bytes leave enough of the folder's disk for the player's progress? Yes where nobody knows.
bool HasDiskRoom(const std::string& folder, int64_t size);
/// Throws `std::runtime_error` when it has none.
void CheckDiskRoom(const std::string& folder, int64_t size);

}  // namespace game
