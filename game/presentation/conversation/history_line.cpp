#include "game/presentation/conversation/history_line.h"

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

void HistoryLine::Start() {
    std::string text = label->Text();
    const bool isOwn = text.starts_with(kPlayer);
    if (const size_t end = text.find(kNameEnd); end != std::string::npos) {
        text.erase(0, end + kNameEnd.size());
        if (text.starts_with(": ")) text.erase(0, 2);
    }
    text = AsPeopleWrite(text);
    label->SetText(text);
    // Short lines have bubbles of their own size, long ones break.
    const float most = float(Get<engine::Widget>()->Width()) * mostShare;
    if (label->NaturalSize().x > most) {
        label->SetOverflow(engine::TextOverflow::ResizeHeight);
        label->SetWidth(int(most));
    }
    label->SetText(Provided<ILanguageService>::Instance().HandleText(text, *label, -1, 1));
    check->SetActive(isOwn);
    if (!isOwn) return;
    bubble->SetColor(own);
    bubble->widthBy.plus += kCheck;
    bubble->leftAnchor = {};
    bubble->rightAnchor = {&object(), 1, 0};
}

}  // namespace game
