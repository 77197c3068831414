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
}  // namespace

void HistoryLine::Start() {
    std::string text = label->Text();
    const bool isOwn = text.starts_with(kPlayer);
    if (const size_t end = text.find(kNameEnd); end != std::string::npos) {
        text.erase(0, end + kNameEnd.size());
        if (text.starts_with(": ")) text.erase(0, 2);
    }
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
