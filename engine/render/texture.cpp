/*
 * Holds pictures as pixels, either given directly or decoded from PNG and JPEG files that are
 * checked first. A picture from a file keeps the file's bytes, so its pixels can be dropped and
 * decoded again when asked for. The first change through Update decodes them once more if need be
 * and drops the file, after which the pixels are the only copy. Each change raises the version by
 * one and notes its rows: ChangedRows counts on that to match versions with notes, and ShowsAt
 * compares versions to see whether its table is out of date.
 */
#include "engine/render/texture.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <limits>
#include <numeric>
#include <stdexcept>

#include "engine/assets/resources.h"

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
#define STBI_MAX_DIMENSIONS 16384
// A damaged file may use tables that it never defines; they must then be empty.
#define STBI_MALLOC(size) std::calloc(1, size)
#define STBI_REALLOC(memory, size) std::realloc(memory, size)
#define STBI_FREE(memory) std::free(memory)
// What it reckons from damaged files overflows, which harms nothing.
#pragma clang attribute push(__attribute__((no_sanitize("undefined"))), apply_to = function)
#include <stb/stb_image.h>
#pragma clang attribute pop

namespace engine {

namespace {

/// 256 MB of pixels.
constexpr int64_t kMostPixels = 8192 * 8192;

int BytesAPixel(Texture::Format format) { return format == Texture::Format::Coverage ? 1 : 4; }

/// What the decoder doesn't see to in a JPEG: it writes past the end of its code tables when a file has too many codes,
/// and paints grey what a cut-off file lacks. Gives what is wrong, or none.
const char* FaultOfJpeg(std::string_view bytes) {
    constexpr uint8_t kEnd = 0xD9, kCodes = 0xC4, kFilling = 0xFF;
    // No picture needs as many, and the decoder uses the last number for something else.
    constexpr int kMostCodes = 255;
    constexpr const char* kCutOff = "the picture is cut off";
    const auto at = [&](size_t i) { return uint8_t(bytes[i]); };
    // Starts behind the two opening bytes. A search that finds nothing gives the largest size_t,
    // which ends the loop too, so a file without an end marker counts as cut off.
    for (size_t i = 2; (i = bytes.find('\xFF', i)) < bytes.size() - 1;) {
        const uint8_t marker = at(i + 1);
        if (marker == kEnd) return nullptr;
        i += marker == kFilling ? 1 : 2;
        // 0x00 after 0xFF means a plain data byte of the compressed picture, and 0x01 and 0xD0 to
        // 0xD8 stand alone, so no length follows these. In a run of 0xFF the loop goes on by one
        // byte only, as the last of them may begin a marker.
        const bool hasContent = marker > 0x01 && !(marker >= 0xD0 && marker <= 0xD8) && marker != kFilling;
        if (!hasContent) continue;
        if (i + 2 > bytes.size()) return kCutOff;
        // The length counts its own two bytes, so i + size is where the segment ends.
        const size_t size = size_t(at(i) << 8 | at(i + 1));
        if (i + size > bytes.size()) return kCutOff;
        for (size_t table = i + 2; marker == kCodes && table < i + size;) {
            // A byte that names the table, how many codes there are of each length, and a byte for each.
            if (table + 17 > i + size) return "the picture is damaged";
            const int codes = std::accumulate(&bytes[table + 1], &bytes[table + 1] + 16, 0,
                                              [](int sum, char count) { return sum + uint8_t(count); });
            if (codes > kMostCodes) return "the picture is damaged";
            table += 17 + size_t(codes);
        }
        i += size;
    }
    return kCutOff;
}

/// Gives what is wrong, or none.
const char* Decode(std::string_view bytes, int& width, int& height, bool& isOpaque, std::vector<uint8_t>& pixels) {
    const auto* data = reinterpret_cast<const stbi_uc*>(bytes.data());
    const int size = int(std::min<size_t>(bytes.size(), std::numeric_limits<int>::max()));
    int channels = 0;
    const bool isJpeg = bytes.starts_with("\xFF\xD8");
    if (!isJpeg && !bytes.starts_with("\x89PNG")) return "it is no PNG or JPEG picture";
    if (const char* fault = isJpeg ? FaultOfJpeg(bytes) : nullptr) return fault;
    if (!stbi_info_from_memory(data, size, &width, &height, &channels)) return "the picture is damaged or too large";
    // Asked before decoding, so that no memory is taken for a picture that is refused. 16384 by
    // 4096 is exactly the limit and passes; 16384 by 16384 keeps to the decoder's limit for each
    // side but fails here.
    if (int64_t(width) * height > kMostPixels) return "the picture is too large";
    const std::unique_ptr<stbi_uc, void (*)(void*)> decoded(
        stbi_load_from_memory(data, size, &width, &height, &channels, 4), &stbi_image_free);
    if (!decoded) return "the picture is damaged or cut off";
    pixels.assign(decoded.get(), decoded.get() + size_t(width) * size_t(height) * 4);
    // This is the channel count of the file, not the 4 asked for; with 2 or 4 the last one is
    // alpha.
    isOpaque = channels == 1 || channels == 3;
    return nullptr;
}

}  // namespace

std::shared_ptr<Texture> Texture::FromPixels(int width, int height, std::vector<uint8_t> pixels, Format format) {
    if (width < 0 || height < 0 || pixels.size() != size_t(width) * size_t(height) * size_t(BytesAPixel(format)))
        throw std::invalid_argument("a texture's pixels don't fill its size");
    auto texture = std::make_shared<Texture>();
    texture->width_ = width;
    texture->height_ = height;
    texture->format_ = format;
    texture->pixels_ = std::move(pixels);
    return texture;
}

std::shared_ptr<Texture> Texture::FromFile(std::string bytes, std::string* why) {
    auto texture = std::make_shared<Texture>();
    if (const char* fault = Decode(bytes, texture->width_, texture->height_, texture->isOpaque_, texture->pixels_)) {
        if (why) *why = fault;
        return nullptr;
    }
    // Only now, since decoding reads these bytes.
    texture->file_ = std::move(bytes);
    return texture;
}

const std::vector<uint8_t>& Texture::Pixels() const {
    int width = 0, height = 0;
    bool isOpaque = false;
    // The size and opacity are known since FromFile, so what the decoder says of them again is
    // dropped.
    if (pixels_.empty() && !file_.empty()) Decode(file_, width, height, isOpaque, pixels_);
    return pixels_;
}

bool Texture::ShowsAt(Vec2 place) const {
    if (width_ <= 0 || height_ <= 0) return false;
    // Versions start at 1 and showsIn_ at 0, so the first call builds the table.
    if (std::exchange(showsIn_, version_) != version_) {
        const bool wasInMemory = !pixels_.empty();
        const auto pixel = size_t(BytesAPixel(format_));
        const std::vector<uint8_t>& pixels = Pixels();
        shows_.resize(size_t(width_) * size_t(height_));
        // Alpha is the last byte of a pixel: pixel 0 is looked up at index 3 with 4 bytes a pixel,
        // and at index 0 with one.
        for (size_t i = 0; i < shows_.size(); ++i) shows_[i] = pixels[(i + 1) * pixel - 1] >= 128;
        if (!wasInMemory) Release();
    }
    const int x = std::clamp(int(place.x * float(width_)), 0, width_ - 1);
    // Places count from below, rows from the top: at a height of 10, a y of 1 gives row 0, and a y
    // of 0 gives 10, which is clamped to 9.
    const int y = std::clamp(int((1 - place.y) * float(height_)), 0, height_ - 1);
    return shows_[size_t(y) * size_t(width_) + size_t(x)];
}

void Texture::Release() const {
    if (!file_.empty()) pixels_ = {};
}

void Texture::Update(int x, int y, int width, int height, const uint8_t* pixels) {
    // Reckoned in 64 bits, as x + width may not fit an int.
    const int64_t left = std::max(x, 0), right = std::min<int64_t>(int64_t(x) + width, width_);
    const int64_t top = std::max(y, 0), bottom = std::min<int64_t>(int64_t(y) + height, height_);
    if (left >= right || top >= bottom) return;
    // Must come before the file is dropped, or there would be nothing left to decode the rest of
    // the picture from.
    Pixels();
    file_.clear();
    isOpaque_ = false;
    const int64_t pixel = BytesAPixel(format_);
    // The rows of the given pixels keep their full width even where the part is clipped: with x =
    // -2, column 0 here is filled from column 2 there.
    for (int64_t row = top; row < bottom; ++row)
        std::memcpy(pixels_.data() + (row * width_ + left) * pixel, pixels + ((row - y) * width + left - x) * pixel,
                    size_t((right - left) * pixel));
    ++version_;
    constexpr size_t kMostChanges = 64;
    // Dropping the older half at once spares moving the list at each update; whoever is further
    // behind gets all rows from ChangedRows.
    if (changes_.size() == kMostChanges) changes_.erase(changes_.begin(), changes_.begin() + kMostChanges / 2);
    changes_.emplace_back(int(top), int(bottom));
}

std::pair<int, int> Texture::ChangedRows(uint32_t since) const {
    // One note belongs to each version, so from version 3 to 5 the last two notes count. With no
    // change since, the result is {height, 0}, an empty range.
    const size_t count = version_ - since;
    if (count > changes_.size()) return {0, height_};
    std::pair<int, int> rows{height_, 0};
    for (size_t i = changes_.size() - count; i < changes_.size(); ++i)
        rows = {std::min(rows.first, changes_[i].first), std::max(rows.second, changes_[i].second)};
    return rows;
}

void ReadJson(const Json& json, std::shared_ptr<Texture>& texture) {
    texture = Resources::Instance().FindFor<Texture>(json, "texture");
}

}  // namespace engine
