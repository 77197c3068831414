#pragma once

#include <cstdint>
#include <string>

namespace game {

/// What is thrown then, and the error message of a download that ends so.
inline constexpr char kDiskIsFull[] = "The disk is full";

/// Throws `std::runtime_error` when a file of so many bytes would leave no room in a folder for the player's progress.
void CheckDiskRoom(const std::string& folder, int64_t size);

}  // namespace game
