/*
 * Turns characters into glyphs and glyphs into pictures for two kinds of face: font files, which
 * HarfBuzz shapes and FreeType draws, and painted pictures with a written list of letters. Open
 * and OfPicture return null for input they can't use. A glyph number from Find or Shape has its
 * meaning in that face alone and goes back to the same face's PictureOf. File faces draw a glyph
 * when it is first asked for and keep it in the shared FontPages; picture faces work out all
 * places when they are made.
 */
#include "engine/text/font_face.h"

#include <ft2build.h>
#include <hb-ot.h>
#include <hb.h>

#include <charconv>
#include <map>

#include FT_FREETYPE_H
#include FT_TRUETYPE_TABLES_H

#include "engine/core/instances.h"
#include "engine/text/font_pages.h"

namespace engine {

namespace {

template <auto Free>
struct Freeing {
    template <class T>
    void operator()(T* thing) const {
        Free(thing);
    }
};
using HbFace = std::unique_ptr<hb_face_t, Freeing<hb_face_destroy>>;
using HbFont = std::unique_ptr<hb_font_t, Freeing<hb_font_destroy>>;
using HbBuffer = std::unique_ptr<hb_buffer_t, Freeing<hb_buffer_destroy>>;
using FtFace = std::unique_ptr<std::remove_pointer_t<FT_Face>, Freeing<FT_Done_Face>>;
using FtLibrary = std::shared_ptr<std::remove_pointer_t<FT_Library>>;

/// One for as long as a face is open.
FtLibrary Library() {
    // Held weakly, so that this variable alone doesn't keep FreeType open: each FileFace holds a
    // share, and once the last is gone the lock fails and a new library is made.
    static std::weak_ptr<std::remove_pointer_t<FT_Library>> open;
    if (FtLibrary library = open.lock()) return library;
    FT_Library made = nullptr;
    if (FT_Init_FreeType(&made)) return nullptr;
    const FtLibrary library(made, FT_Done_FreeType);
    open = library;
    return library;
}

struct ShapingBuffer {
    HbBuffer buffer{hb_buffer_create()};
};

class FileFace final : public Font::Face {
public:
    // HarfBuzz's font starts with a scale of the file's units per em, so `unit_` turns its results
    // into parts of the size: with 2048 units, an advance of 1024 becomes 0.5.
    FileFace(FtLibrary library, std::shared_ptr<const void> owner, FtFace face, HbFace shapes)
        : library_(std::move(library)),
          owner_(std::move(owner)),
          face_(std::move(face)),
          shapes_(std::move(shapes)),
          font_(hb_font_create(shapes_.get())),
          unit_(1.0f / float(hb_face_get_upem(shapes_.get()))) {
        if (const auto* table = static_cast<const TT_OS2*>(FT_Get_Sfnt_Table(face_.get(), FT_SFNT_OS2))) {
            if (table->usWeightClass > 0) weight = table->usWeightClass;
            // The height of capitals came with version 2 of this table, and 0xFFFF is FreeType's
            // mark for a table that isn't there. Otherwise the default stays.
            if (table->version >= 2 && table->version != 0xFFFF && table->sCapHeight > 0)
                capitalHeight = float(table->sCapHeight) * unit_;
        }
        // A deep one would run into the next line, a thin one break up on small screens.
        if (face_->underline_position < 0) underlineDepth = std::min(float(-face_->underline_position) * unit_, 0.14f);
        if (face_->underline_thickness > 0)
            underlineThickness = std::max(float(face_->underline_thickness) * unit_, 0.05f);
    }

    uint32_t Find(char32_t c) const override {
        hb_codepoint_t glyph = 0;
        return hb_font_get_nominal_glyph(font_.get(), c, &glyph) ? glyph : 0;
    }

    void Shape(std::u32string_view line, size_t from, size_t to, uint32_t script,
               std::vector<Font::Glyph>& glyphs) const override {
        // A letter keeps its own place and colour only while it isn't joined with the next.
        static constexpr hb_feature_t kApart[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, ~0u},
                                                  {HB_TAG('c', 'l', 'i', 'g'), 0, 0, ~0u}};
        static const hb_language_t kLanguage = hb_language_from_string("en", -1);

        hb_buffer_t* buffer = Single<ShapingBuffer>().buffer.get();
        // This also resets direction, script and language, so they are set anew for each part.
        hb_buffer_clear_contents(buffer);
        // The whole line goes in with the bounds of the part, so that shaping sees the neighbours
        // and clusters count from the start of the line: with `from` at 3, the first character has
        // cluster 3.
        hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(line.data()), int(line.size()), unsigned(from),
                            int(to - from));
        hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
        hb_buffer_set_script(buffer, hb_script_t(script));
        hb_buffer_set_language(buffer, kLanguage);
        hb_shape(font_.get(), buffer, kApart, std::size(kApart));

        unsigned count = 0;
        const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
        const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
        // After shaping, `codepoint` holds a glyph number and no longer a character. Glyphs and
        // characters needn't match one to one, so the cluster tells which character a glyph
        // belongs to.
        for (unsigned i = 0; i < count; ++i)
            glyphs.push_back({this, infos[i].codepoint, infos[i].cluster, float(places[i].x_advance) * unit_,
                              float(places[i].x_offset) * unit_, float(places[i].y_offset) * unit_});
    }

    const Font::Picture& PictureOf(uint32_t glyph, float pixels) const override {
        // Drawn twice as fine as the screen, a letter is sharp wherever between two pixels it stands. Large ones
        // needn't.
        float size = std::isnan(pixels) ? 0 : std::ceil(pixels <= kFine ? pixels * 2 : pixels);
        // Text of 20 pixels is drawn at 40 and text of 100 at 100. Above 128 sizes go in steps of
        // 8, so 130 becomes 136 and growing text needs fewer pictures.
        if (size > kFine * 2) size = std::ceil(size / 8) * 8;
        // Brings NaN, made 0 above, and infinity into range before the cast to a whole number.
        size = std::clamp(size, 8.0f, 512.0f);
        // Holds the size before any halving below, so that a glyph drawn smaller is still found at
        // the next call.
        const FontPages::Key key{number_, glyph, uint32_t(size)};
        FontPages& pages = FontPages::Instance();
        if (const Font::Picture* picture = pages.Find(key)) return *picture;

        // Some signs are whole sentences: those are drawn smaller than asked for.
        for (;; size /= 2) {
            // A glyph that can't be drawn is kept as an empty picture, which spares another try at
            // the next call.
            if (FT_Set_Pixel_Sizes(face_.get(), 0, FT_UInt(std::max(size, 1.0f))) ||
                FT_Load_Glyph(face_.get(), glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) ||
                FT_Render_Glyph(face_->glyph, FT_RENDER_MODE_NORMAL))
                return pages.Add(key, 0, 0, nullptr, 0, {});
            const FT_Bitmap& drawn = face_->glyph->bitmap;
            const int width = int(drawn.width), height = int(drawn.rows);
            if ((width > FontPages::kLargest || height > FontPages::kLargest) && size > 1) continue;
            // The size FreeType really got, since the cast above cuts fractions: 100 halved three
            // times is 12.5 and is drawn at 12.
            const float pixel = 1 / std::floor(std::max(size, 1.0f));
            // Add puts a border of one pixel around the bitmap, so the place grows by one on each
            // side. `bitmap_top` counts upwards from the baseline to the top row; less the height
            // it gives the lower edge.
            return pages.Add(
                key, width, height, drawn.buffer, drawn.pitch,
                {float(face_->glyph->bitmap_left - 1) * pixel, float(face_->glyph->bitmap_top - height - 1) * pixel,
                 float(width + 2) * pixel, float(height + 2) * pixel});
        }
    }

private:
    static constexpr float kFine = 64;

    // In this order: what comes later uses what comes before.
    FtLibrary library_;
    // Keeps the font's bytes alive, which both libraries read in place. Members are destroyed in
    // reverse order, so the faces close before the bytes and the library go.
    std::shared_ptr<const void> owner_;
    FtFace face_;
    HbFace shapes_;
    HbFont font_;
    float unit_;
};

/// Letters painted in a picture, listed in the text form of the BMFont format.
class PictureFace final : public Font::Face {
public:
    // The `info` line must come before letters and kerning, which are skipped while the size is 0,
    // and `common` before the letters, whose height above the baseline needs `base`.
    PictureFace(std::string_view description, std::shared_ptr<Texture> picture) {
        float size = 0, base = 0;
        const float pixelX = 1 / float(picture->Width()), pixelY = 1 / float(picture->Height());
        for (size_t begin = 0; begin < description.size();) {
            const size_t end = std::min(description.find('\n', begin), description.size());
            const std::string_view line = description.substr(begin, end - begin);
            begin = end + 1;
            if (line.starts_with("info ")) {
                size = std::abs(Number(line, "size"));
            } else if (line.starts_with("common ")) {
                base = Number(line, "base");
            } else if (line.starts_with("char ") && size > 0) {
                const float x = Number(line, "x"), y = Number(line, "y"), width = Number(line, "width"),
                            height = Number(line, "height");
                Letter letter;
                letter.advance = Number(line, "xadvance") / size;
                // A letter without an area, such as a space, keeps its advance but gets no page.
                if (width > 0 && height > 0) {
                    letter.picture.page = picture;
                    // The list counts rows from the top, texture coordinates from the bottom: in a
                    // picture 256 high, a letter at y 16 with height 32 starts at 1 - 48/256 =
                    // 0.8125.
                    letter.picture.uv = {x * pixelX, 1 - (y + height) * pixelY, width * pixelX, height * pixelY};
                    // The lower edge relative to the baseline: with base 26, offset 10, height 20
                    // and size 32 it is -4/32, so the letter hangs 0.125 below.
                    letter.picture.at = {Number(line, "xoffset") / size,
                                         (base - Number(line, "yoffset") - height) / size, width / size, height / size};
                }
                letters_.insert_or_assign(uint32_t(Whole(line, "id")), std::move(letter));
            } else if (line.starts_with("kerning ") && size > 0) {
                kerning_[{uint32_t(Whole(line, "first")), uint32_t(Whole(line, "second"))}] =
                    Number(line, "amount") / size;
            }
        }
        if (const auto capital = letters_.find('H'); capital != letters_.end() && capital->second.picture.page)
            capitalHeight = capital->second.picture.at.Top();
    }

    bool IsEmpty() const { return letters_.empty(); }
    uint32_t Find(char32_t c) const override { return letters_.contains(c) ? uint32_t(c) : 0; }

    // The glyph number is the character itself. Kerning goes into the advance of a pair's first
    // letter, and pairs across the end of the part are not looked up. An unlisted character still
    // gets a glyph, with no advance of its own and no picture.
    void Shape(std::u32string_view line, size_t from, size_t to, uint32_t,
               std::vector<Font::Glyph>& glyphs) const override {
        for (size_t i = from; i < to; ++i) {
            const auto found = letters_.find(line[i]);
            float advance = found == letters_.end() ? 0 : found->second.advance;
            if (i + 1 < to)
                if (const auto pair = kerning_.find({line[i], line[i + 1]}); pair != kerning_.end())
                    advance += pair->second;
            glyphs.push_back({this, line[i], uint32_t(i), advance, 0, 0});
        }
    }

    const Font::Picture& PictureOf(uint32_t glyph, float) const override {
        static const Font::Picture kNone;
        const auto found = letters_.find(glyph);
        return found == letters_.end() ? kNone : found->second.picture;
    }

private:
    struct Letter {
        float advance = 0;
        Font::Picture picture;
    };

    static float Number(std::string_view line, std::string_view name) { return float(Whole(line, name)); }
    /// The number after " name=" in a line; 0 when there is none.
    static int Whole(std::string_view line, std::string_view name) {
        // A hit counts when it is a whole name: the "id" inside " width=" has no space before it
        // and is passed over.
        for (size_t at = line.find(name); at != line.npos; at = line.find(name, at + 1)) {
            const size_t value = at + name.size();
            if (at == 0 || line[at - 1] != ' ' || value >= line.size() || line[value] != '=') continue;
            int number = 0;
            std::from_chars(line.data() + value + 1, line.data() + line.size(), number);
            return number;
        }
        return 0;
    }

    std::unordered_map<uint32_t, Letter> letters_;
    std::map<std::pair<uint32_t, uint32_t>, float> kerning_;
};

}  // namespace

std::shared_ptr<Font::Face> Font::Face::Open(std::string_view bytes, std::shared_ptr<const void> owner, int index) {
    FtLibrary library = Library();
    FT_Face opened = nullptr;
    if (!library || FT_New_Memory_Face(library.get(), reinterpret_cast<const FT_Byte*>(bytes.data()),
                                       FT_Long(bytes.size()), index, &opened))
        return nullptr;
    FtFace face(opened);
    // HarfBuzz needs the tables of an SFNT file, and drawing at any size needs outlines. On this
    // return `face` closes before `library`, being declared later.
    if (!FT_IS_SCALABLE(opened) || !FT_IS_SFNT(opened)) return nullptr;
    hb_blob_t* blob = hb_blob_create(bytes.data(), unsigned(bytes.size()), HB_MEMORY_MODE_READONLY, nullptr, nullptr);
    HbFace shapes(hb_face_create(blob, unsigned(index)));
    // The HarfBuzz face holds its own reference to the blob, so this one is given back.
    hb_blob_destroy(blob);
    return std::make_shared<FileFace>(std::move(library), std::move(owner), std::move(face), std::move(shapes));
}

std::shared_ptr<Font::Face> Font::Face::OfPicture(std::string_view description, std::shared_ptr<Texture> picture) {
    if (!picture) return nullptr;
    auto face = std::make_shared<PictureFace>(description, std::move(picture));
    return face->IsEmpty() ? nullptr : face;
}

}  // namespace engine
