#pragma once

#include <fmt/format.h>

/// The standard library at hand has no `std::format`, so this is the one library that all code sees, under this name
/// only. Numbers come out in the invariant form.
namespace engine {

template <class... Args>
std::string Format(fmt::format_string<Args...> pattern, Args&&... args) {
    return fmt::format(pattern, std::forward<Args>(args)...);
}

}  // namespace engine
