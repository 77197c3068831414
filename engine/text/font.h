#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/render/texture.h"

namespace engine {

/// A typeface. All measures are parts of the font's size and know nothing of the screen, so that lines break alike
/// everywhere.
class Font {
public:
    /// One file with letters, opened.
    class Face;

    /// None when the bytes are no font.
    static std::shared_ptr<Font> FromFile(std::string bytes, std::string name);
    /// Letters painted in a picture. `description` lists them in the text form of the BMFont format; none when it lists
    /// none or the picture is missing.
    static std::shared_ptr<Font> FromPicture(std::string_view description, std::shared_ptr<Texture> picture,
                                             std::string name);
    /// What text is set in that asks for no font: the reading weight of the interface. None when the file is missing.
    static std::shared_ptr<Font> Default();

    const std::string& Name() const { return name_; }
    /// From one baseline to the next. The same for all fonts, so that another language doesn't move the lines of a
    /// page.
    static constexpr float kLineHeight = 1.2f;
    float CapitalHeight() const;
    /// The middle of an underline, below the baseline, and its thickness.
    float UnderlineDepth() const;
    float UnderlineThickness() const;

    struct Glyph {
        const Face* face = nullptr;
        uint32_t number = 0;
        /// The first character it belongs to.
        uint32_t character = 0;
        float advance = 0;
        float x = 0, y = 0;
    };
    /// Appends the glyphs of one line, whose characters come in display order, from left to right. Letters are never
    /// drawn together into one, so that each keeps a place of its own. What the font lacks is taken from the game's
    /// other fonts and then from the device's, in the nearest weight; what no font has is left out or shows as the
    /// font's sign for that.
    void Shape(std::u32string_view line, std::vector<Glyph>& glyphs) const;

    /// A glyph as it is drawn where the font's size is so many pixels. `at` is relative to the pen on the baseline.
    /// Glyphs without a picture have no page. The reference holds until the next call.
    struct Picture {
        std::shared_ptr<Texture> page;
        Rect uv;
        Rect at;
        /// A place on the page that is all covered.
        Rect solid;
    };
    static const Picture& PictureOf(const Glyph& glyph, float pixels);

private:
    Font(std::shared_ptr<Face> face, std::string name);
    const Face* FaceOf(char32_t c, const Face* before) const;
    const Face* Spare(char32_t c) const;

    std::string name_;
    std::shared_ptr<const Face> face_;
    mutable std::vector<std::shared_ptr<const Face>> spares_;
    mutable std::unordered_map<char32_t, const Face*> faceOf_;
    mutable const Face* faceOfAscii_[128] = {};
};

/// A field of scene data: see `Resources::FindFor`.
void ReadJson(const Json& json, std::shared_ptr<Font>& font);

}  // namespace engine
