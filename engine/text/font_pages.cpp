/*
 * Packs glyph pictures into square pages, row by row from the top, and finds them again by face,
 * glyph and size. Callers try Find first and call Add with the drawn pixels when it returns null.
 * The filling position belongs to the newest page; a 17th page clears all pages and entries, which
 * ends earlier references.
 */
#include "engine/text/font_pages.h"

#include "engine/core/instances.h"

namespace engine {

namespace {
constexpr int kSolid = 4;
}

FontPages& FontPages::Instance() { return Single<FontPages>(); }

const Font::Picture* FontPages::Find(const Key& key) const {
    const auto found = pictures_.find(key);
    return found == pictures_.end() ? nullptr : &found->second;
}

const Font::Picture& FontPages::Add(const Key& key, int width, int height, const uint8_t* pixels, int pitch,
                                    const Rect& at) {
    Font::Picture picture;
    if (width > 0 && height > 0) {
        const int roomX = width + 2, roomY = height + 2;
        if (pages_.empty()) AddPage();
        if (x_ + roomX > kPageSize) {
            x_ = 0;
            y_ += rowHeight_;
            rowHeight_ = 0;
        }
        // Must come before the position is used, as AddPage resets it.
        if (y_ + roomY > kPageSize) AddPage();

        std::vector<uint8_t> framed(size_t(roomX) * size_t(roomY));
        for (int row = 0; row < height; ++row)
            std::copy_n(pixels + ptrdiff_t(row) * pitch, width, framed.begin() + ptrdiff_t(row + 1) * roomX + 1);
        pages_.back()->Update(x_, y_, roomX, roomY, framed.data());
        constexpr float kPixel = 1.0f / float(kPageSize);
        picture.page = pages_.back();
        picture.uv = {float(x_) * kPixel, 1 - float(y_ + roomY) * kPixel, float(roomX) * kPixel, float(roomY) * kPixel};
        // A point in the middle of the covered square, so that smoothing reads no uncovered
        // neighbours.
        picture.solid = {kSolid * 0.5f * kPixel, 1 - kSolid * 0.5f * kPixel, 0, 0};
        picture.at = at;
        x_ += roomX;
        rowHeight_ = std::max(rowHeight_, roomY);
    }
    return pictures_.insert_or_assign(key, std::move(picture)).first->second;
}

void FontPages::AddPage() {
    if (pages_.size() >= kMostPages) {
        pages_.clear();
        pictures_.clear();
    }
    std::vector<uint8_t> pixels(size_t(kPageSize) * kPageSize);
    for (size_t row = 0; row < kSolid; ++row)
        std::fill_n(pixels.begin() + ptrdiff_t(row * kPageSize), kSolid, uint8_t(255));
    pages_.push_back(Texture::FromPixels(kPageSize, kPageSize, std::move(pixels), Texture::Format::Coverage));
    pages_.back()->name = "Letters";
    // One free pixel follows the square. The largest glyph still fits: 5 + 1016 + 2 = 1023.
    x_ = kSolid + 1;
    y_ = 0;
    rowHeight_ = kSolid + 1;
}

}  // namespace engine
