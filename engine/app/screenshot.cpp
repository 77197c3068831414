/*
 * Writes a picture as a PNG file through stb_image_write, whose functions are compiled in here as
 * static.
 */
#include "engine/app/screenshot.h"

#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#include <stb/stb_image_write.h>

namespace engine {

bool Screenshot::SavePng(const std::string& path) const {
    return width > 0 && stbi_write_png(path.c_str(), width, height, 3, pixels.data(), width * 3) != 0;
}

}  // namespace engine
