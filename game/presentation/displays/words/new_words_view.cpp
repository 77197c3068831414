#include "game/presentation/displays/words/new_words_view.h"

#include "engine/widgets/touch/activation.h"
#include "game/adventure/adv_model.h"

namespace game {

using engine::Object;

namespace {

/// Round each tag.
constexpr int kGap = 10;
/// What a tag is wider than its translation.
constexpr int kFrame = 50;

engine::Label* SetText(const Object& tag, std::string_view name, const std::string& text) {
    const Object* child = tag.Child(name);
    auto* label = child ? child->Get<engine::Label>() : nullptr;
    LabelText().Show(label, text, 0);
    return label;
}

/// A short word's translation may be long, and would break in the middle.
void MakeRoom(const Object& tag, const engine::Label& translation) {
    const float width = translation.NaturalSize().x * translation.LeastFontSize() / translation.FontSize();
    if (auto* widget = tag.Get<engine::Widget>())
        widget->widthBy.least = std::max(widget->widthBy.least, int(std::ceil(width)) + kFrame);
}

}  // namespace

void NewWordsView::LateFrame() {
    const auto* widget = line ? line->Get<engine::Widget>() : nullptr;
    if (widget && std::exchange(width_, widget->Width()) != widget->Width()) Fill(widget->Width() - margin);
}

void NewWordsView::Fill(int room) {
    const auto& activity = AdvModel::Instance().activity;
    if (!tag || !activity) return;
    for (const auto& old : std::exchange(tags_, {})) engine::DestroyNow(old.Get());
    const auto take = [&](const Object& object) {
        const auto* widget = object.Get<engine::Widget>();
        return room -= (widget ? widget->Width() : 0) + kGap;
    };
    for (const Object* child : line->object().Children())
        if (!rest || child != &rest->object()) take(*child);

    int left = int(activity->words_learned.size());
    for (const auto& [name, word] : activity->words_learned) {
        Object& child = engine::widgets::AddChild(line->object(), *tag);
        SetText(child, "Text", word.learnedWord);
        if (const auto* translation = SetText(child, "Translation", word.In("native"))) MakeRoom(child, *translation);
        child.SetActive(true);
        if (take(child) < 0) {
            engine::DestroyNow(&child);
            break;
        }
        tags_.emplace_back(&child);
        --left;
    }
    if (rest) {
        rest->object().SetActive(left > 0);
        rest->SetText(engine::Format("+{}", left));
        rest->object().SetSiblingIndex(int(line->object().ChildCount()) - 1);
    }
    line->Reposition();
}

}  // namespace game
