#pragma once

#include <unordered_map>
#include <vector>

#include "game/core/i_language_service.h"

namespace game {

/// One entry of the table of native languages.
struct Language {
    std::string code;
    std::string name;
    std::string englishName;
    std::string displayName;
    bool isRightToLeft = false;
    std::string displayText;
    /// None for the interface's own.
    std::shared_ptr<engine::Font> customFont;
    /// "bmf" for letters painted in a picture, else "ttf"; empty without a font.
    std::string fontType;
};

/// The languages that help and translations come in. The store has them below "languages." + code, and the code of the
/// player's one as "language.native.code".
class LanguageService : public ILanguageService {
public:
    static LanguageService& Instance();
    void Begin();

    /// Reads the table "language_data" once; throws when it can't be read.
    void Init();

    std::string language() const override;
    /// Empty without a language, or with one that the table lacks.
    std::string GetCurrentLanguageCode() const override;
    std::string ConvertSysLanguageToName(const std::string& id) const;
    std::shared_ptr<engine::Font> GetFontForCurrentLanguage() const override;
    /// 3 for a language written from right to left, else 1: the numbers of `engine::TextAlignment`. Letter case counts.
    int GetAlignment(const std::string& id) const;
    /// The player will be asked again. "runtime.reset_language.state" is "WAITING", and two seconds later "READY".
    void ResetLanguage();

    bool HasArabicCharacters(std::string_view text) const override;
    std::string HandleText(const std::string& text, engine::Label& label, int maxCharactersInLine,
                           float multiplier) override;
    /// In display order, wrapped at white space after at most so many characters; with 0 or less not at all.
    std::string ApplyRTLfix(const std::string& text, int maxCharactersInLine) const;

private:
    const Language* Find(const std::string& id) const;
    void OnResetOver();

    std::unordered_map<std::string, Language> languages_;
    bool initialized_ = false;
};

}  // namespace game
