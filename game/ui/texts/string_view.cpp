/*
 * The key's listener passes a text on to the label unless it was the last one shown or `LastLook`
 * keeps the view. `LateFrame` serves `ResetText` by the same way, and then lets the lines follow
 * the label.
 */
#include "game/ui/texts/string_view.h"

#include "game/ui/menus/last_look.h"
#include "game/ui/texts/font_view.h"
#include "game/ui/texts/string_key.h"
#include "game/ui/util.h"

namespace game {

void StringView::Start() {
    Util::InjectProvider(*this);
    if (variable.empty()) variable = Util::GetParameter("text", Name());
    variable = StringKey(variable);
    dataProvider->AddListener(variable, engine::Bind<&StringView::Listener>(this));
    if (!Get<FontView>()) object().Add<FontView>();
}

void StringView::LateFrame() {
    if (std::exchange(ResetText, false) && dataProvider) Listener(dataProvider->Get<std::string>(variable));
    text_.Update();
}

void StringView::Listener(const std::string& text) {
    // A text refused by `LastLook` isn't stored, so it can still be shown when it comes again.
    if (previousValue_ == text || LastLook::IsKept(*this)) return;
    previousValue_ = text;
    text_.Show(Get<engine::Label>(), text, maxCharactersInLine);
}

}  // namespace game
