#pragma once

#include <string>

namespace engine {

/// The calls that led here, a function a line, beginning with the one that asks.
std::string CurrentTrace();
/// The same for addresses that were noted before.
std::string TraceOf(void* const* frames, int depth);

}  // namespace engine
