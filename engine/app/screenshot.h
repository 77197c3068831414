#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

/// What a screen showed: red, green and blue, a byte each, rows from the top.
struct Screenshot {
    int width = 0;
    int height = 0;
    std::vector<uint8_t> pixels;

    const uint8_t* At(int x, int y) const { return &pixels[(size_t(y) * size_t(width) + size_t(x)) * 3]; }
    /// False when the file can't be written.
    bool SavePng(const std::string& path) const;
};

}  // namespace engine
