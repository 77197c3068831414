/*
 * Listens to the SOUGHT global, writes its text on the label and hides the card while it is empty.
 */
#include "game/presentation/displays/search_view.h"

#include "game/core/store/globals.h"

namespace game {

void SearchView::Start() { Globals::Instance().AddListener(SOUGHT, engine::Bind<&SearchView::OnSought>(this)); }

void SearchView::OnSought(const std::string& text) {
    if (card) card->SetActive(!text.empty());
    text_.Show(label.Get(), text);
}

}  // namespace game
