#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace engine {
class Font;
class Label;
}  // namespace engine

namespace game {

/// The player's native language, and how its texts are written on labels.
class ILanguageService {
public:
    virtual ~ILanguageService() = default;

    /// Its id; empty until the player has chosen one.
    virtual std::string language() const = 0;
    /// Its code, as in "es"; empty without a language.
    virtual std::string GetCurrentLanguageCode() const = 0;
    /// None when the language has no font of its own.
    virtual std::shared_ptr<engine::Font> GetFontForCurrentLanguage() const = 0;
    virtual bool HasArabicCharacters(std::string_view text) const = 0;
    /// The text as it goes on the label. Arabic comes in display order and turns a left-aligned label to the right. Its
    /// lines have at most so many characters; with a number below 0, `multiplier` times as many as fit on the label. A
    /// line that is still too long for the label is broken too, since the label would begin with its last words.
    virtual std::string HandleText(const std::string& text, engine::Label& label, int maxCharactersInLine,
                                   float multiplier) = 0;
};

}  // namespace game
