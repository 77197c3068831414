/*
 * Chooses a font face for every character of a line and cuts the line into runs that are shaped in
 * one go. A font asks its own face first and the shared `SpareFonts` for what that lacks: the
 * shipped fonts, then those of the system through Fontconfig. Answers are cached both in the font
 * and in `SpareFonts`. Glyphs and caches hold plain pointers to faces, so a font keeps the spare
 * faces it has used alive.
 */
#include "engine/text/font.h"

#include <fontconfig/fontconfig.h>
#include <hb.h>

#include <map>

#include "engine/assets/resources.h"
#include "engine/core/instances.h"
#include "engine/files/files.h"
#include "engine/text/font_face.h"
#include "engine/text/text.h"

namespace engine {

namespace {

/// Where letters come from that a font lacks: first all fonts that ship with the game, then what the device has.
class SpareFonts {
public:
    static SpareFonts& Instance() { return Single<SpareFonts>(); }

    ~SpareFonts() {
        if (config_) FcConfigDestroy(config_);
    }

    /// The face of the nearest weight that has the character; none when no font has it.
    std::shared_ptr<const Font::Face> Find(char32_t c, int weight) {
        // A null result is stored too, so a character that no font has is searched for only once
        // per weight.
        const auto [found, isNew] = found_.try_emplace({c, weight});
        if (isNew) {
            found->second = FindOwn(c, weight);
            if (!found->second) found->second = FindOnDevice(c, weight);
        }
        return found->second;
    }

private:
    std::shared_ptr<const Font::Face> FindOwn(char32_t c, int weight) {
        if (!isOpen_) {
            // Set before the fonts are opened, so the folder is read once even if nothing in it
            // can be used.
            isOpen_ = true;
            const std::string folder = Files::Instance().BuiltIn() + "/Fonts/";
            for (const std::string& name : Files::List(folder))
                if (name.ends_with(".ttf") || name.ends_with(".otf"))
                    if (auto face = Open(folder + name, 0)) own_.push_back(std::move(face));
        }
        std::shared_ptr<const Font::Face> best;
        // The weight is compared first, as `Find` is only needed for a closer face. On a tie the
        // earlier one stays: for 500, a face of 400 keeps its place against one of 600.
        for (const auto& face : own_)
            if ((!best || std::abs(face->weight - weight) < std::abs(best->weight - weight)) && face->Find(c))
                best = face;
        return best;
    }

    std::shared_ptr<const Font::Face> FindOnDevice(char32_t c, int weight) {
        if (!config_) config_ = FcInitLoadConfigAndFonts();
        if (!config_) return nullptr;
        FcCharSet* wanted = FcCharSetCreate();
        FcCharSetAddChar(wanted, c);
        FcPattern* pattern = FcPatternCreate();
        // The order of the families is their preference.
        FcPatternAddString(pattern, FC_FAMILY, reinterpret_cast<const FcChar8*>("Noto Sans"));
        FcPatternAddString(pattern, FC_FAMILY, reinterpret_cast<const FcChar8*>("sans-serif"));
        FcPatternAddCharSet(pattern, FC_CHARSET, wanted);
        FcPatternAddBool(pattern, FC_SCALABLE, FcTrue);
        // Fontconfig has its own scale of weights: 400 becomes 80 and 700 becomes 200.
        FcPatternAddInteger(pattern, FC_WEIGHT, FcWeightFromOpenType(weight));
        // Fontconfig expects both substitutions before a pattern is matched or sorted.
        FcConfigSubstitute(config_, pattern, FcMatchPattern);
        FcDefaultSubstitute(pattern);

        std::shared_ptr<const Font::Face> best;
        FcResult result = FcResultMatch;
        // The set comes sorted by closeness to the pattern, so the first font that passes the
        // checks is taken.
        if (FcFontSet* fonts = FcFontSort(config_, pattern, FcTrue, nullptr, &result)) {
            for (int i = 0; i < fonts->nfont && !best; ++i) {
                FcCharSet* has = nullptr;
                FcChar8* file = nullptr;
                int index = 0;
                // `has` and `file` belong to the pattern in the set. They aren't freed here and
                // end with `FcFontSetDestroy`; the key of `onDevice_` makes its own copy of the
                // path.
                if (FcPatternGetCharSet(fonts->fonts[i], FC_CHARSET, 0, &has) != FcResultMatch ||
                    !FcCharSetHasChar(has, c))
                    continue;
                if (FcPatternGetString(fonts->fonts[i], FC_FILE, 0, &file) != FcResultMatch) continue;
                FcPatternGetInteger(fonts->fonts[i], FC_INDEX, 0, &index);
                // The low 16 bits are the number of the face in the file, the high ones a named
                // instance of a variable font. 0x10002 thus opens face 2.
                auto& face = onDevice_[{reinterpret_cast<const char*>(file), index & 0xFFFF}];
                if (!face) face = Open(reinterpret_cast<const char*>(file), index & 0xFFFF);
                // The opened face is asked as well, whatever the character set of the pattern
                // says.
                if (face && face->Find(c)) best = face;
            }
            FcFontSetDestroy(fonts);
        }
        FcPatternDestroy(pattern);
        FcCharSetDestroy(wanted);
        return best;
    }

    /// Reads only what is used of the file.
    static std::shared_ptr<const Font::Face> Open(const std::string& path, int index) {
        hb_blob_t* blob = hb_blob_create_from_file_or_fail(path.c_str());
        if (!blob) return nullptr;
        // The face keeps this owner, so the blob and the bytes in it last as long as the face
        // does.
        const std::shared_ptr<const void> owner(blob, [](hb_blob_t* held) { hb_blob_destroy(held); });
        unsigned size = 0;
        const char* bytes = hb_blob_get_data(blob, &size);
        return Font::Face::Open({bytes, size}, owner, index);
    }

    bool isOpen_ = false;
    std::vector<std::shared_ptr<const Font::Face>> own_;
    FcConfig* config_ = nullptr;
    std::map<std::pair<std::string, int>, std::shared_ptr<const Font::Face>> onDevice_;
    std::map<std::pair<char32_t, int>, std::shared_ptr<const Font::Face>> found_;
};

/// Signs that only change what stands before them, and take its font.
bool Joins(char32_t c) {
    return (c >= 0x200B && c <= 0x200F) || (c >= 0x2060 && c <= 0x2064) || (c >= 0xFE00 && c <= 0xFE0F) ||
           text::IsMark(c);
}

bool IsDigit(char32_t c) { return c >= '0' && c <= '9'; }

/// Chinese, Japanese and Korean ones.
bool IsTall(char32_t c) {
    return (c >= 0x1100 && c < 0x1200) || (c >= 0x2E80 && c < 0xD7B0) || (c >= 0xF900 && c < 0xFB00) ||
           (c >= 0xFF00 && c < 0xFFF0);
}

struct DefaultFont {
    std::shared_ptr<Font> font = Resources::Instance().LoadFont("Fonts/BrambleSans-Medium");
};

}  // namespace

Font::Font(std::shared_ptr<Face> face, std::string name) : name_(std::move(name)), face_(std::move(face)) {}

std::shared_ptr<Font> Font::FromFile(std::string bytes, std::string name) {
    // The string gets its final place on the heap before the face looks into it; moving it
    // afterwards could leave the view dangling.
    const auto held = std::make_shared<const std::string>(std::move(bytes));
    auto face = Face::Open(*held, held);
    return face ? std::shared_ptr<Font>(new Font(std::move(face), std::move(name))) : nullptr;
}

std::shared_ptr<Font> Font::FromPicture(std::string_view description, std::shared_ptr<Texture> picture,
                                        std::string name) {
    auto face = Face::OfPicture(description, std::move(picture));
    return face ? std::shared_ptr<Font>(new Font(std::move(face), std::move(name))) : nullptr;
}

std::shared_ptr<Font> Font::Default() { return Single<DefaultFont>().font; }

// The measures come from the font's own face, even where a line borrows letters from others.
float Font::CapitalHeight() const { return face_->capitalHeight; }
float Font::UnderlineDepth() const { return face_->underlineDepth; }
float Font::UnderlineThickness() const { return face_->underlineThickness; }

const Font::Face* Font::FaceOf(char32_t c, const Face* before) const {
    if (c < 128) {
        // Control characters take the own face without a search.
        if (!faceOfAscii_[c]) faceOfAscii_[c] = c < 32 || face_->Find(c) ? face_.get() : Spare(c);
        return faceOfAscii_[c];
    }
    // Comes before the cache, since the answer depends on the neighbour. A variation selector
    // after an emoji stays in the emoji's face, and the run isn't cut between them.
    if (before && Joins(c)) return before;
    // Entered with the own face, which is replaced only when that lacks the character.
    const auto [found, isNew] = faceOf_.try_emplace(c, face_.get());
    if (isNew && !face_->Find(c)) found->second = Spare(c);
    return found->second;
}

const Font::Face* Font::Spare(char32_t c) const {
    const std::shared_ptr<const Face> spare = SpareFonts::Instance().Find(c, face_->weight);
    // With no spare to be had, the own face stands in, so `FaceOf` never returns null.
    if (!spare) return face_.get();
    // Held here because the caches keep only the plain pointer.
    if (std::ranges::find(spares_, spare) == spares_.end()) spares_.push_back(spare);
    return spare.get();
}

void Font::Shape(std::u32string_view line, std::vector<Glyph>& glyphs) const {
    const auto scriptOf = [](char32_t c) {
        // Setting bit 32 turns capitals into small letters, so one range check covers both.
        // Digits, spaces and punctuation count as common.
        if (c < 0x80) return (c | 32) >= 'a' && (c | 32) <= 'z' ? HB_SCRIPT_LATIN : HB_SCRIPT_COMMON;
        return hb_unicode_script(hb_unicode_funcs_get_default(), c);
    };
    // A Latin font's may be as low as small letters, and look like some beside signs that are all tall.
    const auto faceOfDigits = [&](size_t begin, size_t end) {
        // For digits at the start of the line `begin - 1` wraps to a huge number, which the size
        // check turns away. The sign before is asked first, and only the first digit is looked up
        // in its face.
        for (const size_t beside : {begin - 1, end})
            if (beside < line.size() && IsTall(line[beside]))
                if (const Face* tall = FaceOf(line[beside], nullptr); tall->Find(line[begin])) return tall;
        return FaceOf(line[begin], nullptr);
    };
    const Face* face = nullptr;
    hb_script_t script = HB_SCRIPT_COMMON;
    size_t begin = 0;
    const Face* digits = nullptr;
    size_t digitsEnd = 0;
    const auto shape = [&](size_t end) {
        // A run with nothing but common signs is shaped as Latin. On the first character, and for
        // an empty line, the run is empty and `face`, still null, isn't touched.
        if (end > begin) face->Shape(line, begin, end, script == HB_SCRIPT_COMMON ? HB_SCRIPT_LATIN : script, glyphs);
        begin = end;
    };
    for (size_t i = 0; i < line.size(); ++i) {
        // The whole group of digits gets one face, chosen at its first digit, so a number isn't
        // split between fonts.
        if (IsDigit(line[i]) && i >= digitsEnd) {
            digitsEnd = i + 1;
            while (digitsEnd < line.size() && IsDigit(line[digitsEnd])) ++digitsEnd;
            digits = faceOfDigits(i, digitsEnd);
        }
        const Face* next = i < digitsEnd ? digits : FaceOf(line[i], face);
        hb_script_t itsScript = scriptOf(line[i]);
        if (itsScript == HB_SCRIPT_INHERITED) itsScript = HB_SCRIPT_COMMON;
        // Common signs join the run they stand in. In "ab, где" the comma and the space stay with
        // the Latin letters, and the cut comes at index 4, before "г".
        const bool isOtherScript = itsScript != HB_SCRIPT_COMMON && script != HB_SCRIPT_COMMON && itsScript != script;
        if (next != face || isOtherScript) {
            shape(i);
            face = next;
            script = itsScript;
        } else if (script == HB_SCRIPT_COMMON) {
            // A run that began with common signs takes the script of its first letter: "(abc" is
            // one Latin run.
            script = itsScript;
        }
    }
    // The loop shapes a run only when the next one begins, so the last is still open here.
    shape(line.size());
}

const Font::Picture& Font::PictureOf(const Glyph& glyph, float pixels) {
    return glyph.face->PictureOf(glyph.number, pixels);
}

void ReadJson(const Json& json, std::shared_ptr<Font>& font) {
    font = Resources::Instance().FindFor<Font>(json, "font");
}

}  // namespace engine
