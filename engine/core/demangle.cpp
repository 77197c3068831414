/*
 * Runs the C++ ABI's demangler and falls back to the given name when that reports failure.
 */
#include "engine/core/demangle.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

namespace engine {

std::string Demangle(const char* name) {
    int status = 0;
    // The demangler allocates its result with malloc, so it must go back through free.
    const std::unique_ptr<char, void (*)(void*)> text(abi::__cxa_demangle(name, nullptr, nullptr, &status), std::free);
    return status == 0 ? text.get() : name;
}

}  // namespace engine
