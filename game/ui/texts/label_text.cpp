/*
 * `Show` puts a text on a label and, if it has Arabic characters, sets the side and has the
 * language service prepare the lines. The side to give back is in a list that all `LabelText`
 * objects share, so the next `Show` on the label restores it, whichever object it comes from.
 * `Update` prepares the text anew from its written form when the label's box has changed.
 */
#include "game/ui/texts/label_text.h"

#include <algorithm>

#include "engine/core/instances.h"
#include "game/core/i_language_service.h"
#include "game/core/store/globals.h"
#include "game/core/store/provided.h"

namespace game {

using engine::TextAlignment;

namespace {
/// Labels at another side than their own, because of a right-to-left text.
struct TurnedLabels {
    // A label that no longer stands at `now` was aligned by somebody else, and then `own` isn't
    // given back.
    struct Turned {
        engine::Ref<engine::Label> label;
        TextAlignment own, now;
    };
    std::vector<Turned> all;
};

TextAlignment OtherSide(TextAlignment side) {
    return side == TextAlignment::Left    ? TextAlignment::Right
           : side == TextAlignment::Right ? TextAlignment::Left
                                          : side;
}
}  // namespace

void LabelText::Mirror(engine::Label& label) {
    auto& turned = engine::Single<TurnedLabels>().all;
    const auto entry = std::ranges::find_if(turned, [&](const auto& one) { return one.label == &label; });
    // Only the side to give back is turned, so the text on display doesn't move.
    if (entry != turned.end() && label.Alignment() == entry->now)
        entry->own = OtherSide(entry->own);
    else
        label.SetAlignment(OtherSide(label.Alignment()));
}

void LabelText::Show(engine::Label* label, const std::string& text, int maxCharactersInLine) {
    if (!label) return;
    auto& turned = engine::Single<TurnedLabels>().all;
    std::erase_if(turned, [&](const TurnedLabels::Turned& entry) {
        // Entries whose label is gone are dropped as well, or the shared list would keep them.
        if (entry.label != label) return !entry.label;
        if (label->Alignment() == entry.now) label->SetAlignment(entry.own);
        return true;
    });
    // `Update` does nothing while this is empty, which is how left-to-right text is left alone.
    text_.clear();
    label_ = label;
    if (!Provided<ILanguageService>::Instance().HasArabicCharacters(text)) return label->SetText(text);

    text_ = text;
    maxCharactersInLine_ = maxCharactersInLine;
    const TextAlignment own = label->Alignment();
    if (own != TextAlignment::Automatic && own != TextAlignment::Center) {
        const int native = Globals::Instance().Get<int>("prefs.nativeTextAlignment");
        if (native >= int(TextAlignment::Automatic) && native <= int(TextAlignment::Justified))
            label->SetAlignment(TextAlignment(native));
    }
    Put();
    if (label->Alignment() != own) turned.push_back({label, own, label->Alignment()});
}

void LabelText::Update() {
    // A label that shows another text than `shown_` was written to by somebody else, and `Put`
    // would overwrite that.
    if (text_.empty() || !label_ || label_->Text() != shown_ || BoxOf(*label_) == box_) return;
    Put();
}

LabelText::Box LabelText::BoxOf(const engine::Label& label) {
    // Where the box takes the text's size there is nothing to follow.
    const engine::TextOverflow overflow = label.Overflow();
    const bool isFree = overflow == engine::TextOverflow::Resize;
    return {isFree ? 0 : label.Width(), isFree || overflow == engine::TextOverflow::ResizeHeight ? 0 : label.Height(),
            label.MostHeight(), label.FontSize(), label.GetFont()};
}

void LabelText::Put() {
    const float multiplier = Globals::Instance().Get<float>("sheet.config.arabic_line_width_multiplier.value");
    shown_ = Provided<ILanguageService>::Instance().HandleText(text_, *label_, maxCharactersInLine_, multiplier);
    label_->SetText(shown_);
    // Read after the text is set, so that what the text itself does to the box doesn't count as a
    // change in the next frame.
    box_ = BoxOf(*label_);
}

}  // namespace game
