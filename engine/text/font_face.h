#pragma once

#include "engine/text/font.h"

namespace engine {

/// One file with letters, opened. Measures are parts of the font's size.
class Font::Face {
public:
    /// Opens a font file; its bytes must stay as they are for as long as `owner` lives. None when it is no font.
    static std::shared_ptr<Face> Open(std::string_view bytes, std::shared_ptr<const void> owner, int index = 0);
    static std::shared_ptr<Face> OfPicture(std::string_view description, std::shared_ptr<Texture> picture);
    virtual ~Face() = default;

    /// The glyph of a character; 0 for none.
    virtual uint32_t Find(char32_t c) const = 0;
    /// Appends the glyphs of a part of a line, all of one script, given by its four letters.
    virtual void Shape(std::u32string_view line, size_t from, size_t to, uint32_t script,
                       std::vector<Glyph>& glyphs) const = 0;
    virtual const Picture& PictureOf(uint32_t glyph, float pixels) const = 0;

    /// 400 is regular, 700 bold.
    int weight = 400;
    float capitalHeight = 0.7f;
    float underlineDepth = 0.12f;
    float underlineThickness = 0.05f;

protected:
    Face() : number_(++lastNumber_) {}
    /// Never another face's.
    uint32_t number_;

private:
    static inline uint32_t lastNumber_ = 0;
};

}  // namespace engine
