#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/fields.h"
#include "engine/core/math.h"

namespace engine {

/// A picture. Its pixels stay readable; the renderer uploads them when it first draws the texture and after each
/// change. Those of a file are in memory only until then, and again once somebody asks for them.
class Texture {
public:
    enum class Format { Rgba, Coverage };

    /// Rows from the top, 4 bytes a pixel (1 for `Coverage`, how much of a glyph covers it). Colour is not multiplied
    /// by alpha.
    static std::shared_ptr<Texture> FromPixels(int width, int height, std::vector<uint8_t> pixels,
                                               Format format = Format::Rgba);
    /// From the bytes of a PNG or JPEG file; none when they are no whole picture or one too large to draw, which `why`
    /// then says.
    static std::shared_ptr<Texture> FromFile(std::string bytes, std::string* why = nullptr);

    int Width() const { return width_; }
    int Height() const { return height_; }
    Format GetFormat() const { return format_; }
    /// True only when nothing shows through any of its pixels; pictures that were made or changed never say so.
    bool IsOpaque() const { return isOpaque_; }
    const std::vector<uint8_t>& Pixels() const;
    /// Does it hide more than it lets through there? The place is 0..1 from the lower left corner.
    bool ShowsAt(Vec2 place) const;
    /// Frees the memory of pixels that can be read from their file again.
    void Release() const;
    /// Replaces a part, from its top left corner. What lies outside is dropped.
    void Update(int x, int y, int width, int height, const uint8_t* pixels);
    /// Another number after each change.
    uint32_t Version() const { return version_; }
    /// The first row that has changed since a version, and the one after the last.
    std::pair<int, int> ChangedRows(uint32_t since) const;

    std::string name;
    bool repeat = false;
    bool smooth = true;
    bool mipmaps = false;

private:
    int width_ = 0, height_ = 0;
    Format format_ = Format::Rgba;
    bool isOpaque_ = false;
    mutable std::vector<uint8_t> pixels_;
    /// What `ShowsAt` says of each pixel, and of which version.
    mutable std::vector<bool> shows_;
    mutable uint32_t showsIn_ = 0;
    /// As it came; none for a picture that was made or changed.
    std::string file_;
    uint32_t version_ = 1;
    /// Of the latest updates, the newest last.
    std::vector<std::pair<int, int>> changes_;
};

/// A field of scene data: the name of a built-in resource.
void ReadJson(const Json& json, std::shared_ptr<Texture>& texture);

}  // namespace engine
