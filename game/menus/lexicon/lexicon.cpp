/*
 * Keeps the state of the word list in the global store: the alphabets, the words grouped by first
 * letter in both languages, the open letter and word, and the language shown. Setup builds the
 * groups from the sheet, and the default letter and word are picked from what it stored, so it has
 * to run before them. Opening the list mostly sets those keys and a flag in the manager model.
 * When another language is applied, groups that already have words are built again.
 */
#include "game/menus/lexicon/lexicon.h"

#include <algorithm>

#include "engine/core/instances.h"
#include "engine/text/text.h"
#include "game/content/language_service.h"
#include "game/core/events/dispatcher.h"
#include "game/core/store/globals.h"
#include "game/learning/prefs.h"
#include "game/menus/manager_model.h"

namespace game {

namespace text = engine::text;

namespace {

Globals& Store() { return Globals::Instance(); }
std::string Read(std::string_view key) { return Store().Get<std::string>(key); }

std::shared_ptr<List<std::string>> LettersOf(std::string_view key) {
    const std::vector<std::string> letters = text::Split(Read(key), " ");
    return std::make_shared<List<std::string>>(letters.begin(), letters.end());
}

// Words that share a first letter share a set. An empty word has no letter and is left out.
void Add(Lexicon::WordsByLetter& words, const std::string& word, const std::string& id) {
    if (!word.empty()) words[Lexicon::GetFirstNonSymbolCharacter(word)].Add(id);
}

}  // namespace

Lexicon& Lexicon::Instance() { return engine::Single<Lexicon>(); }

void Lexicon::Begin() {
    Dispatcher::Instance().AddListener(LanguageEvent::APPLIED, engine::Bind<&Lexicon::OnLanguageApplied>(this));
}

void Lexicon::OnLanguageApplied() {
    // No groups yet means that there is nothing to bring up to date.
    if (Store().Get<WordsByLetter>(WORDS_BY_LETTER)->empty()) return;
    Setup();
    // Setup has put the default flag back, so a list shown in the player's language needs its own
    // again. If the new language brings no words of its own, the list returns to the course's
    // language.
    if (Store().Get<bool>(USE_NATIVE)) SetLexiconLanguage(Store().Get<bool>(HAS_NATIVE));
    // Its page has the player's language too.
    if (const std::string word = Read(ACTIVE_WORD); !word.empty()) Store().Set(ACTIVE_WORD, word);
}

std::string Lexicon::Cell(const std::string& id, std::string_view column) {
    return Read(std::string(Sheet::PREFIX).append(id).append(".").append(column));
}

void Lexicon::Setup() {
    Store().Set(FLAG_URL, Read(Sheet::DEFAULT_FLAG_URL));
    Store().Set(ALPHABET, LettersOf(Sheet::FOREIGN_ALPHABET));
    Store().Set(NATIVE_ALPHABET, LettersOf(Sheet::NATIVE_ALPHABET));
    const auto words = std::make_shared<WordsByLetter>(), nativeWords = std::make_shared<WordsByLetter>();
    // The sheet has them in the order of the course's language.
    std::vector<std::pair<std::string, std::string>> sorted;
    bool hasNative = false;
    for (const std::string& key : *Store().Get<Set<std::string>>(KEYS)) {
        const std::string id = Cell(key, Sheet::ID);
        // The groups hold what the row's id column says, while the row itself is read by its key.
        Add(*words, SortedWord(key, Sheet::WORD), id);
        sorted.emplace_back(SortedWord(key, Sheet::NATIVE_WORD), id);
        // One row whose two words differ is enough; if they are equal in every row, there is no
        // second language to switch to.
        hasNative |= Cell(key, Sheet::NATIVE_WORD) != Cell(key, Sheet::WORD);
    }
    Store().Set(HAS_NATIVE, hasNative);
    const std::string language = LanguageService::Instance().GetCurrentLanguageCode();
    const auto isBefore = [&](const std::string& a, const std::string& b) { return text::Compare(a, b, language) < 0; };
    // Compared by the rules of the player's language, so the ids are added to each letter in its
    // order. Words that compare equal stay in the order of the sheet.
    std::ranges::stable_sort(sorted, isBefore, &std::pair<std::string, std::string>::first);
    for (const auto& [word, id] : sorted) Add(*nativeWords, word, id);
    Store().Set(WORDS_BY_LETTER, words);
    Store().Set(NATIVE_WORDS_BY_LETTER, nativeWords);
}

void Lexicon::Show(bool show) {
    ManagerModel::Instance().showLexiconMenu = show;
    ManagerModel::Instance().ToggleGameMenu(false);
    // A letter that was opened before is kept, so the list comes back where it was left.
    if (Read(ACTIVE_LETTER).empty()) SetToDefaultLetterAndWord();
}
void Lexicon::Toggle() { Show(!ManagerModel::Instance().showLexiconMenu); }

void Lexicon::SetToDefaultLetterAndWord() {
    const auto alphabet = Store().Get<List<std::string>>(ALPHABET);
    // The entry for digits is passed over: the alphabet "# A B" starts at A. One that is empty or
    // has just "#" leaves letter and word as they are.
    const size_t first = !alphabet->empty() && alphabet->front() == "#" ? 1 : 0;
    if (first >= alphabet->size()) return;
    const std::string letter = (*alphabet)[first];
    Store().Set(ACTIVE_LETTER, letter);
    const auto words = Store().Get<WordsByLetter>(WORDS_BY_LETTER);
    // The groups have lower-case keys, while the letter is stored as the alphabet has it.
    const Set<std::string>* ids = words->Find(text::Lower(letter));
    // A letter without words still becomes the active one, but the active word doesn't change.
    if (!ids || ids->empty()) return;
    Store().Set(ACTIVE_WORD, *std::ranges::min_element(*ids, [](const std::string& a, const std::string& b) {
        return text::Compare(a, b) < 0;
    }));
}

void Lexicon::SetLexiconLanguage(bool useNative) {
    Store().Set(USE_NATIVE, useNative);
    std::string flag = Read(Sheet::DEFAULT_FLAG_URL);
    if (useNative) {
        const std::string code = LanguageService::Instance().ConvertSysLanguageToName(Read(Prefs::nativeLanguage));
        // The flag is looked up by the language's code, so the setting is converted first.
        flag = Read("sheet.languages." + code + ".flag_url");
    }
    Store().Set(FLAG_URL, flag);
}

void Lexicon::OpenToWord(const std::string& word, bool useTagState) {
    std::string column(ListedColumn());
    if (useTagState) {
        // The column comes from the tag that was touched, and the whole list switches to that
        // language, so that the word is found in the list being shown.
        column = Read("runtime.touchtag.state");
        SetLexiconLanguage(column == Sheet::NATIVE_WORD);
    }
    const std::string cell = Cell(word, column);
    // An unknown word or an empty cell opens the list at the default place instead of at an empty
    // page.
    if (cell.empty()) {
        SetToDefaultLetterAndWord();
    } else {
        // Uses the reading where there is one, so the open letter is taken from the same text that
        // the word is grouped by.
        Store().Set(ACTIVE_LETTER, LetterOf(SortedWord(word, column)));
        Store().Set(ACTIVE_WORD, text::Lower(word));
    }
    ManagerModel::Instance().showLexiconMenu = true;
}

std::string_view Lexicon::ListedColumn() {
    return Store().Get<bool>(USE_NATIVE) ? Sheet::NATIVE_WORD : Sheet::WORD;
}
std::string Lexicon::ListedWord(const std::string& id) {
    return Cell(id, ListedColumn());
}

std::string Lexicon::SortedWord(const std::string& id, std::string_view column) {
    // Only the player's language has readings. Where one is given it decides the place in the
    // list, though the word is shown as spelled.
    const std::string reading = column == Sheet::NATIVE_WORD ? Cell(id, Sheet::NATIVE_READING) : "";
    return reading.empty() ? Cell(id, column) : reading;
}

std::string Lexicon::InAlphabet(const std::string& letter) { return text::Upper(GetFirstNonSymbolCharacter(letter)); }

std::string Lexicon::LetterOf(const std::string& word) {
    // Split into whole characters, as a letter may take several bytes. "7up" gives "#". Unlike the
    // key of the groups, the result keeps a leading symbol or an accent.
    const std::u32string characters = text::ToUtf32(word);
    if (characters.empty()) return {};
    return text::IsDigit(characters[0]) ? "#" : text::Upper(text::ToUtf8(characters.substr(0, 1)));
}

std::string Lexicon::GetFirstNonSymbolCharacter(const std::string& word) {
    // Most words begin with a plain letter, and there may be many words.
    if (!word.empty() && word[0] >= 'a' && word[0] <= 'z') return word.substr(0, 1);
    const size_t length = text::ToUtf32(word).size();
    const std::u32string letters = text::ToUtf32(LanguageService::DecomposeSyllables(text::Lower(word)));
    if (letters.empty()) return {};
    // Taking syllables apart can make the text longer, so no more characters are looked at than
    // the word had before. For a word of one syllable that is just the syllable's first part.
    const auto seen = letters.substr(0, std::max<size_t>(length, 1));
    const auto found =
        std::ranges::find_if(seen, [](char32_t c) { return text::IsLetter(c) || text::IsDigit(c); });
    // Leading symbols are skipped, so "¿qué" goes under "q" and "(7)" under "#". If there is
    // neither letter nor digit, the last character looked at is the key: "?!" goes under "!".
    const char32_t letter = found == seen.end() ? seen.back() : *found;
    return text::IsDigit(letter) ? "#" : LanguageService::RemoveDiacritics(text::ToUtf8(std::u32string(1, letter)));
}

}  // namespace game
