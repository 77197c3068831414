#include "game/presentation/conversation/history_line.h"

#include "engine/widgets/layout/layout.h"
#include "game/adventure/adv_model.h"
#include "game/core/i_language_service.h"
#include "game/core/store/provided.h"

namespace game {

namespace {
/// Between a speaker's name, which is coloured, and the words.
constexpr std::string_view kNameEnd = "[-]";
constexpr std::string_view kPlayer = "[e54b00]";
/// The room of the check mark.
constexpr int kCheck = 38;

/// What was sorted comes as "Drinks:tea,water;Food:cake;distractors:". Here each of its boxes has a line.
std::string AsPeopleWrite(const std::string& text) {
    constexpr std::string_view kEnd = ";distractors:";
    if (!text.ends_with(kEnd)) return text;
    std::string lines;
    for (const char c : std::string_view(text).substr(0, text.size() - kEnd.size())) {
        lines += c == ';' ? '\n' : c;
        if (c == ':' || c == ',') lines += ' ';
    }
    return lines;
}
}  // namespace

void HistoryLine::Show() {
    const std::string text = isTranslated_ ? AdvModel::Instance().TranslationOf(said_) : said_;
    width_ = Get<engine::Widget>()->Width();
    // Short lines have bubbles of their own size, long ones break.
    label->SetOverflow(engine::TextOverflow::Resize);
    label->SetText(text);
    const float most = float(width_) * mostShare;
    if (label->NaturalSize().x > most) {
        label->SetOverflow(engine::TextOverflow::ResizeHeight);
        label->SetWidth(int(most));
    }
    label->SetText(Provided<ILanguageService>::Instance().HandleText(text, *label, -1, 1));
    if (auto* list = object().GetAbove<engine::Layout>()) list->RepositionSoon();
}

void HistoryLine::OnClick() {
    if (AdvModel::Instance().TranslationOf(said_).empty()) return;
    isTranslated_ = !isTranslated_;
    Show();
}

void HistoryLine::LateFrame() {
    if (Get<engine::Widget>()->Width() != width_) Show();
}

void HistoryLine::Start() {
    std::string text = label->Text();
    const bool isOwn = text.starts_with(kPlayer);
    if (const size_t end = text.find(kNameEnd); end != std::string::npos) {
        text.erase(0, end + kNameEnd.size());
        if (text.starts_with(": ")) text.erase(0, 2);
    }
    said_ = AsPeopleWrite(text);
    Show();
    check->SetActive(isOwn);
    if (!isOwn) return;
    bubble->SetColor(own);
    bubble->widthBy.plus += kCheck;
    bubble->leftAnchor = {};
    bubble->rightAnchor = {&object(), 1, 0};
}

}  // namespace game
