/*
 * Builds a font from its letter list and picture on demand, and keeps it until either of them
 * changes.
 */
#include "engine/widgets/bitmap_font.h"

#include "engine/assets/resources.h"

namespace engine {

std::shared_ptr<Font> BitmapFont::GetFont() const {
    // A failed attempt leaves font_ empty, so the next call tries again.
    if (font_ && madeFrom_ == letters && madeOf_ == picture) return font_;
    madeFrom_ = letters;
    madeOf_ = picture;
    const std::optional<std::string> description = Resources::Instance().LoadText(letters);
    font_ = description ? Font::FromPicture(*description, picture, letters) : nullptr;
    return font_;
}

}  // namespace engine
