#pragma once

#include <string>

namespace engine {

/// Where the running program lies, and beside it what the build made with it.
std::string ProgramFolder();

}  // namespace engine
