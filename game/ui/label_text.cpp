/*
 * Puts text into a label and, where it has Arabic characters, has the language service prepare it
 * for the label's size. Show keeps the source text, and Update prepares it again when the box or
 * the font has changed. Other text is set as it is and not followed.
 */
#include "game/ui/label_text.h"

#include "game/core/globals.h"
#include "game/core/i_language_service.h"
#include "game/core/provided.h"

namespace game {

using engine::TextAlignment;

void LabelText::Show(engine::Label* label, const std::string& text, int maxCharactersInLine) {
    if (!label) return;
    // The label gets its own alignment back first, or the one set by the last Show would be taken
    // for its own below.
    if (alignment_ && label_ == label) label->SetAlignment(*alignment_);
    alignment_.reset();
    text_.clear();
    label_ = label;
    if (!Provided<ILanguageService>::Instance().HasArabicCharacters(text)) return label->SetText(text);

    text_ = text;
    maxCharactersInLine_ = maxCharactersInLine;
    const TextAlignment own = label->Alignment();
    // Automatic and centred labels keep their alignment; others take the player's setting if it is
    // within the range of the enum.
    if (own != TextAlignment::Automatic && own != TextAlignment::Center) {
        const int native = Globals::Instance().Get<int>("prefs.nativeTextAlignment");
        if (native >= int(TextAlignment::Automatic) && native <= int(TextAlignment::Justified))
            label->SetAlignment(TextAlignment(native));
    }
    Put();
    if (label->Alignment() != own) alignment_ = own;
}

void LabelText::Update() {
    // Where something else has written to the label since, its text is left alone.
    if (text_.empty() || !label_ || label_->Text() != shown_ || BoxOf(*label_) == box_) return;
    Put();
}

LabelText::Box LabelText::BoxOf(const engine::Label& label) {
    // Where the box takes the text's size there is nothing to follow.
    const engine::TextOverflow overflow = label.Overflow();
    const bool isFree = overflow == engine::TextOverflow::Resize;
    // A size that follows the text counts as 0, or setting the text would itself look like a
    // change of the box.
    return {isFree ? 0 : label.Width(), isFree || overflow == engine::TextOverflow::ResizeHeight ? 0 : label.Height(),
            label.FontSize(), label.GetFont()};
}

void LabelText::Put() {
    const float multiplier = Globals::Instance().Get<float>("sheet.config.arabic_line_width_multiplier.value");
    shown_ = Provided<ILanguageService>::Instance().HandleText(text_, *label_, maxCharactersInLine_, multiplier);
    label_->SetText(shown_);
    box_ = BoxOf(*label_);
}

}  // namespace game
