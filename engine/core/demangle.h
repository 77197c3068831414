#pragma once

#include <string>

namespace engine {

/// The name that the code has for a type, given `typeid(x).name()`, or for a function's symbol. Any other text comes
/// back as it is.
std::string Demangle(const char* name);

}  // namespace engine
