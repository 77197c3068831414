#pragma once

#include <string>

namespace game {

/// The address behind a setting for where content is downloaded from. That may also name a folder of the built-in
/// files, so that the game needs no server.
std::string AddressOfHost(const std::string& setting);

}  // namespace game
