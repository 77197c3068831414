/*
 * Switches a label between its object's name and the translation, taken from the word book or else
 * from the string table. Disabling the object brings the word itself back.
 */
#include "game/menus/words/own_word.h"

#include "game/core/store/string_table.h"
#include "game/menus/lexicon/lexicon.h"

namespace game {

namespace {

/// Empty for none.
std::string TranslationOf(const std::string& word) {
    const std::string inBook = Lexicon::Cell(word, Lexicon::Sheet::NATIVE_WORD);
    return inBook.empty() ? StringTable::TextOf("word_" + word) : inBook;
}

}  // namespace

void OwnWord::OnClick() { Show(!isTranslated_); }

void OwnWord::Disabled() {
    if (isTranslated_) Show(false);
}

void OwnWord::Show(bool translation) {
    const std::string text = translation ? TranslationOf(Name()) : Name();
    // Without a translation a tap changes neither text nor state, so the next tap tries again.
    if (!label || text.empty() || translation == isTranslated_) return;
    // Kept before the first change, so that the label's own color can return.
    if (!color_) color_ = label->GetColor();
    isTranslated_ = translation;
    LabelText().Show(label.Get(), text, 0);
    label->SetColor(translation ? translated : *color_);
}

}  // namespace game
