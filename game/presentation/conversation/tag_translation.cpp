#include "game/presentation/conversation/tag_translation.h"

namespace game {

namespace {

/// Japanese may break anywhere, also within a word. A single word rather gets smaller, as long as it can be read.
int MostLines(const engine::Label& label) {
    const float least = label.NaturalSize().x * label.LeastFontSize() / label.FontSize();
    return label.Text().find_first_of(" \n") == std::string::npos && least <= float(label.Width()) ? 1 : 0;
}

/// What a tag is wider than its translation.
constexpr int kFrame = 50;

}  // namespace

void TagTranslation::MakeRoom() {
    const float width = translation->NaturalSize().x * translation->LeastFontSize() / translation->FontSize();
    if (auto* widget = Get<engine::Widget>())
        widget->widthBy.least = std::max(widget->widthBy.least, int(std::ceil(width)) + kFrame);
}

void TagTranslation::FitLines() {
    const bool isSameWidth = std::exchange(width_, translation->Width()) == translation->Width();
    if (isSameWidth && text_ == translation->Text()) return;
    text_ = translation->Text();
    translation->SetMaxLines(MostLines(*translation));
}

void TagTranslation::OnClick() {
    if (translation->Text().empty()) return;
    FitLines();
    const bool isTranslated = word->object().IsActiveSelf();
    word->object().SetActive(!isTranslated);
    translation->object().SetActive(isTranslated);
}

}  // namespace game
