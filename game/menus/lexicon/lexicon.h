#pragma once

#include "game/core/store/collections.h"
#include "game/learning/neighbours/i_lexicon.h"

namespace game {

/// The word book: finds the words of a letter, and knows where the player is in it. All its state is in the store. The
/// sheet has each word's row below "sheet.lexicon." + id.
class Lexicon : public ILexicon {
public:
    /// Letters in their order, as lists of texts.
    static constexpr std::string_view ALPHABET = "lexicon.alphabet";
    static constexpr std::string_view NATIVE_ALPHABET = "lexicon.native_alphabet";
    static constexpr std::string_view FLAG_URL = "lexicon.flag_url";
    /// A set of all ids.
    static constexpr std::string_view KEYS = "lexicon.keys";
    /// `WordsByLetter`, by what `GetFirstNonSymbolCharacter` gives.
    static constexpr std::string_view WORDS_BY_LETTER = "lexicon.words_by_letter";
    static constexpr std::string_view NATIVE_WORDS_BY_LETTER = "lexicon.native_words_by_letter";
    static constexpr std::string_view ACTIVE_LETTER = "lexicon.active_letter";
    /// An id.
    static constexpr std::string_view ACTIVE_WORD = "lexicon.active_word";
    /// The list shows the words of the player's language.
    static constexpr std::string_view USE_NATIVE = "lexicon.use_native";
    /// There is such a list: it would be the same one again for who speaks the course's language.
    static constexpr std::string_view HAS_NATIVE = "lexicon.has_native";

    struct Sheet {
        static constexpr std::string_view FOREIGN_ALPHABET = "sheet.config.lexicon_foreign_alphabet.value";
        static constexpr std::string_view NATIVE_ALPHABET = "sheet.config.lexicon_native_alphabet.value";
        static constexpr std::string_view DEFAULT_FLAG_URL = "sheet.languages.en.flag_url";
        static constexpr std::string_view PREFIX = "sheet.lexicon.";
        static constexpr std::string_view ID = "id";
        static constexpr std::string_view WORD = "w";
        static constexpr std::string_view NATIVE_WORD = "nw";
        /// How it is read, where that decides on its letter.
        static constexpr std::string_view NATIVE_READING = "nr";
    };
    using WordsByLetter = Dictionary<std::string, Set<std::string>>;

    static Lexicon& Instance();
    void Begin();

    /// Reads the letters and words of the sheet, which must be there. It happens again when the player's language changes.
    void Setup();

    /// Closes the game menu either way.
    void Show(bool show);
    void Toggle();
    /// The first letter and its first word. What isn't there leaves things as they are.
    void SetToDefaultLetterAndWord();
    void SetLexiconLanguage(bool useNative);
    /// `useTagState`: in the language that the words in the scene are shown in. An unknown word opens the first one.
    void OpenToWord(const std::string& word, bool useTagState) override;

    /// The letter under which a word is found: small, without accents, of a Korean syllable its first sign, and "#" for
    /// a digit.
    static std::string GetFirstNonSymbolCharacter(const std::string& word);
    /// A cell of a word's row.
    static std::string Cell(const std::string& id, std::string_view column);
    /// The column of the words in the list.
    static std::string_view ListedColumn();
    /// The word as the list shows it.
    static std::string ListedWord(const std::string& id);
    /// The letter that a listed word opens at: its first character, or "#" for a digit.
    static std::string LetterOf(const std::string& word);
    /// The letter of the alphabet that such a one belongs to: "E" for "É", "ㅇ" for "약".
    static std::string InAlphabet(const std::string& letter);
    /// A word as its letter tells it: as it is read, or as it is written.
    static std::string SortedWord(const std::string& id, std::string_view column);

private:
    void OnLanguageApplied();
};

}  // namespace game
