/*
 * Encodes pixels as PNG or JPEG in memory. The stb writer hands over its output in pieces, and the
 * callback appends them to a string. Four bytes make a pixel, so width * height * 4 are read.
 */
#include "tests/support/picture_files.h"

#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#include <stb/stb_image_write.h>

static void Append(void* file, void* data, int size) {
    static_cast<std::string*>(file)->append(static_cast<const char*>(data), size_t(size));
}

std::string PngOf(int width, int height, const std::vector<uint8_t>& pixels) {
    std::string file;
    stbi_write_png_to_func(&Append, &file, width, height, 4, pixels.data(), width * 4);
    return file;
}

std::string JpegOf(int width, int height, const std::vector<uint8_t>& pixels) {
    std::string file;
    stbi_write_jpg_to_func(&Append, &file, width, height, 4, pixels.data(), 95);
    return file;
}
