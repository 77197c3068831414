/*
 * Fills a line with tags for the adventure's learned words until the next one no longer fits.
 * LateFrame starts this when the line's width changes, and a click on `rest` does so from a later
 * word on. Both end in Fill, which throws the old tags away and builds new ones from `first_`.
 */
#include "game/presentation/displays/words/new_words_view.h"

#include "engine/widgets/button.h"
#include "engine/widgets/touch/activation.h"
#include "game/adventure/adv_model.h"
#include "game/presentation/conversation/tag_translation.h"

namespace game {

using engine::Object;

namespace {

/// Round each tag.
constexpr int kGap = 10;
void SetText(const engine::Ref<engine::Label>& label, const std::string& text) {
    LabelText().Show(label.Get(), text, 0);
}

}  // namespace

void NewWordsView::Start() {
    if (auto* button = rest ? rest->Get<engine::Button>() : nullptr)
        button->onClick.AddOnce(engine::Bind<&NewWordsView::ShowOthers>(this));
}

// Goes on by as many words as were shown, and back to the start at the end: with 10 words and 4 to
// a line, `first_` is 0, 4, 8, then 0.
void NewWordsView::ShowOthers() {
    first_ += tags_.size();
    if (first_ >= AdvModel::Instance().activity->words_learned.size()) first_ = 0;
    Fill(width_ - margin);
}

void NewWordsView::LateFrame() {
    const auto* widget = line ? line->Get<engine::Widget>() : nullptr;
    if (widget && std::exchange(width_, widget->Width()) != widget->Width()) Fill(widget->Width() - margin);
}

void NewWordsView::Fill(int room) {
    const auto& activity = AdvModel::Instance().activity;
    if (!tag || !activity) return;
    for (const auto& old : std::exchange(tags_, {})) engine::DestroyNow(old.Get());
    // The gap behind a tag counts too: with 30 left, a tag of 25 gives -5 and is dropped.
    const auto take = [&](const Object& object) {
        const auto* widget = object.Get<engine::Widget>();
        return room -= (widget ? widget->Width() : 0) + kGap;
    };
    for (const Object* child : line->object().Children())
        if (!rest || child != &rest->object()) take(*child);

    size_t place = 0;
    for (const auto& [name, word] : activity->words_learned) {
        if (place++ < first_) continue;
        Object& child = engine::widgets::AddChild(line->object(), *tag);
        if (auto* texts = child.Get<TagTranslation>()) {
            SetText(texts->word, word.learnedWord);
            SetText(texts->translation, word.In("native"));
            texts->MakeRoom();
        }
        child.SetActive(true);
        if (take(child) < 0) {
            engine::DestroyNow(&child);
            break;
        }
        tags_.emplace_back(&child);
    }
    // Words before `first_` count as left too, so on the last page the way back to them stays.
    const size_t left = activity->words_learned.size() - tags_.size();
    if (rest) {
        rest->object().SetActive(left > 0);
        rest->SetText(engine::Format("+{}", left));
        // New tags were added behind it, so it has to go last again.
        rest->object().SetSiblingIndex(int(line->object().ChildCount()) - 1);
    }
    line->Reposition();
}

}  // namespace game
