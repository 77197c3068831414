#pragma once

#include <cstdint>
#include <string_view>

namespace game {

/// The same number for the same text in every run and on every machine.
constexpr uint32_t TextHash(std::string_view text) {
    uint32_t hash = 2166136261u;
    for (const char c : text) hash = (hash ^ uint8_t(c)) * 16777619u;
    return hash;
}

}  // namespace game
