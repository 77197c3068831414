#pragma once

#include "engine/scene/component.h"
#include "engine/text/font.h"

namespace engine {

/// Carries a font whose letters are painted in a picture, so that a template can be one.
class BitmapFont : public Component {
public:
    /// The text resource that lists the letters, in the text form of the BMFont format.
    std::string letters;
    std::shared_ptr<Texture> picture;

    /// None when either is missing. The same one for as long as nothing changes.
    std::shared_ptr<Font> GetFont() const;

    static constexpr auto Fields() {
        return ListFields(Field("letters", &BitmapFont::letters), Field("picture", &BitmapFont::picture));
    }

private:
    mutable std::shared_ptr<Font> font_;
    mutable std::string madeFrom_;
    mutable std::shared_ptr<Texture> madeOf_;
};

}  // namespace engine
