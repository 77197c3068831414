#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

/// What a microphone hears while nobody says a word. Samples are from -1 to 1, 16000 a second; another `seed` makes
/// another one.
struct Noises {
    /// As pink as a room's.
    static std::vector<float> Room(size_t count, uint32_t seed);
    static std::vector<float> Cough(uint32_t seed);
    /// A chair is moved, and something falls on the table.
    static std::vector<float> Rumble(uint32_t seed);
};
