#include "game/presentation/displays/hint_view.h"

#include "game/core/store/globals.h"
#include "game/core/store/string_table.h"

namespace game {

using engine::Callback;

namespace {
/// Seconds.
constexpr double kTimeToRead = 5;
}  // namespace

void HintView::Show(const std::string& textId) { Globals::Instance().Set(HINT, textId); }

void HintView::End(const std::string& textId) {
    if (Globals::Instance().Get<std::string>(HINT) == textId) Show("");
}

void HintView::Start() { Globals::Instance().AddListener(HINT, engine::Bind<&HintView::OnHint>(this)); }

void HintView::OnHint(const std::string& textId) {
    end_.Cancel();
    if (card) card->SetActive(!textId.empty());
    if (textId.empty()) return;
    text_.Show(label.Get(), StringTable::TextOf(textId));
    end_ = engine::CallLater(*this, Callback<void()>::Of([] { Show(""); }), kTimeToRead);
}

}  // namespace game
