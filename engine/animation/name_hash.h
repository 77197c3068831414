#pragma once

#include <cstdint>
#include <string_view>

namespace engine {

/// The number by which an animator's parameters, states, tags and transitions are asked for: the same for the same name
/// in every run and on every machine.
constexpr int32_t NameHash(std::string_view name) {
    uint32_t hash = 2166136261u;
    for (const char c : name) hash = (hash ^ uint8_t(c)) * 16777619u;
    return int32_t(hash);
}

}  // namespace engine
