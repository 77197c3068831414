#pragma once

#include <unordered_map>

#include "engine/text/font.h"

namespace engine {

/// The pictures that drawn glyphs are kept in, shared by all fonts. Pages are added as they fill up; when there are
/// many, all are let go at once, and whoever still draws from one keeps it.
class FontPages {
public:
    static FontPages& Instance();

    struct Key {
        uint32_t face;
        uint32_t glyph;
        uint32_t size;
        bool operator==(const Key&) const = default;
    };
    const Font::Picture* Find(const Key& key) const;
    /// The place of a picture of coverage with a free border of one pixel; `pixels` has no border. `at` is for the
    /// picture with its border.
    const Font::Picture& Add(const Key& key, int width, int height, const uint8_t* pixels, int pitch, const Rect& at);

    static constexpr int kPageSize = 1024;
    /// What fits on a page, without the border.
    static constexpr int kLargest = kPageSize - 8;

private:
    static constexpr size_t kMostPages = 16;
    struct Hash {
        size_t operator()(const Key& key) const {
            return ((uint64_t(key.face) << 44) ^ (uint64_t(key.glyph) << 12) ^ key.size) * 0x9E3779B97F4A7C15ull >> 16;
        }
    };
    void AddPage();

    std::unordered_map<Key, Font::Picture, Hash> pictures_;
    std::vector<std::shared_ptr<Texture>> pages_;
    /// The row that is being filled on the newest page.
    int x_ = 0, y_ = 0, rowHeight_ = 0;
};

}  // namespace engine
