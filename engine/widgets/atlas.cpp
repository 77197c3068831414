/*
 * Loads the theme's pictures on demand and packs the small ones into shared pages. Begin fills
 * pictures_ with what the sprite list says about stretching, without loading a texture. Find loads
 * a picture at its first request and hands it to Place, which copies it into the current page or
 * gives it a texture of its own. Pages fill in rows from the top, with x_, y_ and rowHeight_
 * marking the next free spot. Begin has to run before the first Find, or a picture found earlier
 * has no borders yet.
 */
#include "engine/widgets/atlas.h"

#include <cstring>

#include "engine/assets/resources.h"
#include "engine/core/instances.h"
#include "engine/core/log.h"

namespace engine {

namespace {

constexpr int kPage = 1024;
/// Larger ones have a texture of their own.
constexpr int kLargest = 320;
/// Repeated edge pixels, so that a shrunk picture takes nothing from its neighbours.
constexpr int kMargin = 4;
/// The files are drawn for twice the units.
constexpr float kPixelsPerUnit = 2;

struct Entry {
    std::string file;
    std::vector<float> borders, outset;
    int height = 0;
    std::string tile;
    static constexpr auto Fields() {
        return ListFields(Field("file", &Entry::file), Field("borders", &Entry::borders),
                          Field("outset", &Entry::outset), Field("height", &Entry::height),
                          Field("tile", &Entry::tile));
    }
};

Borders ToBorders(const std::vector<float>& pixels) {
    // Without exactly four numbers there are no borders. The numbers are pixels: 24 becomes 12
    // units.
    if (pixels.size() != 4) return {};
    return {pixels[0] / kPixelsPerUnit, pixels[1] / kPixelsPerUnit, pixels[2] / kPixelsPerUnit,
            pixels[3] / kPixelsPerUnit};
}

/// Where a picture stops showing what is behind it, as `Picture::opaqueFrom` says it.
std::optional<float> OpaqueFrom(const Texture& source) {
    const int width = source.Width(), height = source.Height();
    const std::vector<uint8_t>& pixels = source.Pixels();
    const auto isWhole = [&](int inset) {
        for (int y = inset; y < height - inset; ++y)
            for (int x = inset; x < width - inset; ++x)
                if (pixels[size_t(y * width + x) * 4 + 3] != 255) return false;
        return true;
    };
    // Tries ever smaller frames. If the outer 6 pixels of a 40 by 40 picture let something
    // through, the answer is (6 + 4) / 2 = 5 units; in a 20 by 20 one those 10 pixels reach the
    // middle, so there is none.
    for (int inset = 0; inset * 2 < std::min(width, height); ++inset) {
        if (!isWhole(inset)) continue;
        // Smaller copies of it mix in what lies a few pixels further out.
        const int from = inset == 0 ? 0 : inset + kMargin;
        if (from * 2 >= std::min(width, height)) break;
        return float(from) / kPixelsPerUnit;
    }
    return std::nullopt;
}

}  // namespace

Atlas& Atlas::Instance() { return Single<Atlas>(); }

void Atlas::Begin() {
    const std::optional<std::string> text = Resources::Instance().LoadText("theme/sprites/sprites");
    if (!text) return Log::Error("The theme's pictures are missing");
    Guarded("reading the theme's pictures", [&] {
        const Json json = Json::Parse(*text);
        for (const auto& [name, value] : json["sprites"].Members()) {
            const Entry entry = FromJson<Entry>(value);
            Picture& picture = pictures_[name];
            picture.borders = ToBorders(entry.borders);
            picture.outset = ToBorders(entry.outset);
            // The height counts as yes or no; its number isn't kept.
            picture.fixedHeight = entry.height > 0;
            picture.tiles = !entry.tile.empty();
        }
    });
}

const Picture* Atlas::Find(const std::string& name) {
    if (name.empty()) return nullptr;
    // Makes an entry for a name that the list lacks. References into a map stay valid while it
    // grows, so callers can keep the pointer.
    Picture& picture = pictures_[name];
    if (!picture.texture && picture.size == Vec2{}) {
        const std::string path = name.starts_with("icons/") ? "theme/" + name : "theme/sprites/" + name;
        const std::shared_ptr<Texture> source = Resources::Instance().LoadTexture(path);
        // Any size but none marks that it was looked for.
        picture.size = {1, 1};
        if (source)
            Place(*source, picture);
        else
            Log::Error("There is no picture \"{}\" in the theme", name);
    }
    return picture.texture ? &picture : nullptr;
}

void Atlas::Place(const Texture& source, Picture& picture) {
    const int width = source.Width(), height = source.Height();
    picture.size = Vec2{float(width), float(height)} / kPixelsPerUnit;
    picture.opaqueFrom = OpaqueFrom(source);
    if (width > kLargest || height > kLargest) {
        // A copy, so that mipmaps aren't switched on in the loaded texture itself. uv keeps its
        // default, the whole texture.
        picture.texture = std::make_shared<Texture>(source);
        picture.texture->mipmaps = true;
        return;
    }
    const int roomX = width + 2 * kMargin, roomY = height + 2 * kMargin;
    // The row is full: the next one starts below the tallest picture of this one.
    if (x_ + roomX > kPage) {
        x_ = 0;
        y_ += std::exchange(rowHeight_, 0);
    }
    // The full page lives on through the pictures that share it. A new one has room for the
    // largest picture, which takes 320 + 8 pixels.
    if (!page_ || y_ + roomY > kPage) {
        page_ = Texture::FromPixels(kPage, kPage, std::vector<uint8_t>(size_t(kPage) * kPage * 4));
        page_->name = "theme";
        page_->mipmaps = true;
        x_ = y_ = rowHeight_ = 0;
    }
    std::vector<uint8_t> pixels(size_t(roomX) * size_t(roomY) * 4);
    for (int y = 0; y < roomY; ++y)
        for (int x = 0; x < roomX; ++x) {
            // Clamping repeats the edge: columns 0 to 4 of the copy come from column 0 of the
            // source.
            const int fromX = std::clamp(x - kMargin, 0, width - 1), fromY = std::clamp(y - kMargin, 0, height - 1);
            std::memcpy(&pixels[size_t(y * roomX + x) * 4], &source.Pixels()[size_t(fromY * width + fromX) * 4], 4);
        }
    page_->Update(x_, y_, roomX, roomY, pixels.data());
    constexpr float kPixel = 1.0f / kPage;
    picture.texture = page_;
    // Pixel rows count from the top, uv from the bottom. A picture 50 high in the upper left
    // corner of a page starts at v = 1 - 54 / 1024.
    picture.uv = {float(x_ + kMargin) * kPixel, 1 - float(y_ + kMargin + height) * kPixel, float(width) * kPixel,
                  float(height) * kPixel};
    x_ += roomX;
    rowHeight_ = std::max(rowHeight_, roomY);
}

}  // namespace engine
