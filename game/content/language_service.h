#pragma once

#include <optional>
#include <unordered_map>

#include "engine/core/callback.h"
#include "game/core/i_language_service.h"
#include "game/core/store/collections.h"

namespace game {

class Redirect;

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

/// Events of the shared dispatcher.
struct LanguageEvent {
    /// Texts and content are in the player's language. Who keeps such texts takes them anew.
    static constexpr std::string_view APPLIED = "LANGUAGE_APPLIED";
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
    /// Refused, and logged, for one that the table lacks.
    void language(const std::string& id);
    /// The ids of the table.
    const Set<std::string>& GetLanguages() const { return supportedLanguages_; }
    /// In any letter case.
    bool NativeLanguageSupport(const std::string& id) const;
    /// Those that content has patches for. The table's are supported anyway; one that is listed twice, or that the
    /// table lacks, is logged.
    void SetSupportedLanguages(const List<std::string>& ids);

    /// Makes it the player's language, exactly as given. Texts follow, and so does content that is loaded.
    void SetLanguage(const std::string& id);
    /// Brings texts and content into the player's language, whatever `id` says, then hides the loading screen once and
    /// calls back, as it does with every callback that it was ever given. Content that is at hand is applied before
    /// this returns.
    void ApplyLanguage(const std::string& id, engine::Callback<void()> callback = {});
    /// Each "sheet.strings." + id + ".text" becomes the text in the player's language, for the table of strings that
    /// has all languages.
    void RedirectStrings();

    /// Empty without a language, or with one that the table lacks.
    std::string GetCurrentLanguageCode() const override;
    std::string ConvertSysLanguageToName(const std::string& id) const;
    std::shared_ptr<engine::Font> GetFontForCurrentLanguage() const override;
    std::shared_ptr<engine::Font> GetFontForLanguageCode(const std::string& code) const;
    /// "ttf" too when there is no language; empty for one without a font of its own.
    std::string GetFontTypeForCurrentLanguage() const;
    /// 3 for a language written from right to left, else 1: the numbers of `engine::TextAlignment`. Letter case counts.
    int GetAlignment(const std::string& id) const;
    /// The player will be asked again. "runtime.reset_language.state" is "WAITING", and two seconds later "READY".
    void ResetLanguage();

    bool HasArabicCharacters(std::string_view text) const override;
    std::string HandleText(const std::string& text, engine::Label& label, int maxCharactersInLine,
                           float multiplier) override;
    /// In display order, wrapped at white space after at most so many characters; with 0 or less not at all.
    std::string ApplyRTLfix(const std::string& text, int maxCharactersInLine) const;
    /// Korean syllables as the letters that they are written with.
    static std::string DecomposeSyllables(const std::string& text);
    /// Letters without accents and other marks.
    static std::string RemoveDiacritics(const std::string& text);

private:
    const Language* Find(const std::string& id) const;
    void OnResetOver();
    void ApplyContent();
    void OnContentApplied();

    std::unordered_map<std::string, Language> languages_;
    /// By code in lower case.
    std::unordered_map<std::string, const Language*> languagesByCode_;
    Set<std::string> supportedLanguages_;
    /// The ids of the table of strings, as soon as it was there, and what shows their texts.
    std::shared_ptr<List<std::string>> strings_;
    std::vector<std::shared_ptr<Redirect>> texts_;
    engine::CallbackList<void()> finished_;
    /// `ApplyLanguage` waits for the content.
    bool isAwaited_ = false;
    /// The variation service knows whom to tell that content is applied.
    bool isTold_ = false;
    /// The language whose patches were chosen last.
    std::optional<std::string> patched_;
    /// The one whose content is on its way.
    std::string applying_;
    bool initialized_ = false;
};

}  // namespace game
