#pragma once

#include <cstdint>
#include <string>
#include <vector>

/// The bytes of picture files, made of pixels as `Texture` has them.
std::string PngOf(int width, int height, const std::vector<uint8_t>& pixels);
std::string JpegOf(int width, int height, const std::vector<uint8_t>& pixels);
