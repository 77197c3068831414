/*
 * Fills a grid with one entry for each word family in the store, whenever the menu becomes
 * visible. Entries are remembered by root, so a later opening makes only the missing ones and
 * refreshes the texts of the others. The layout itself waits for LateFrame, once the entries are
 * in place.
 */
#include "game/menus/words/dictionary_menu_view.h"

#include "engine/text/number.h"
#include "engine/widgets/label.h"
#include "engine/widgets/touch/activation.h"
#include "game/core/events/dispatcher.h"
#include "game/learning/activities/progress.h"

namespace game {

using engine::Object;

void DictionaryMenuView::OnVisibilityChange(bool visible) {
    FlagMenuView::OnVisibilityChange(visible);
    if (visible) SetupWords();
}

void DictionaryMenuView::SetupWords() {
    if (!grid || !wordTemplate) return;
    // The grid sorts by object name, which is why each new entry is named after its root.
    grid->sorting = engine::Sorting::Name;
    const auto words = Globals::Instance().Get<Dictionary<std::string, int>>(Progress::Words::dict);
    if (nothing) nothing->SetEnabled(words->empty());
    for (const auto& [root, count] : *words) {
        // An unseen root gets an empty reference here, which the block below fills.
        engine::Ref<Object>& entry = wordsInGrid[root];
        if (!entry) {
            Object& made = engine::widgets::AddChild(grid->object(), *wordTemplate);
            made.SetName(root);
            made.SetActive(true);
            entry = made;
        }
        // Labels are told apart by their order alone, so the template must keep the word before
        // the count.
        const auto labels = entry->GetAllBelow<engine::Label>(true);
        if (!labels.empty()) labels[0]->SetText(root);
        if (labels.size() > 1) labels[1]->SetText(engine::text::FromNumber(count));
    }
    reposition = true;
}

void DictionaryMenuView::LateFrame() {
    if (std::exchange(reposition, false) && grid) grid->Reposition();
}

void DictionaryMenuView::Clear() {
    if (grid)
        for (Object* child : grid->object().Children()) engine::Destroy(child);
    // Goes together with the children, so that the next SetupWords makes each entry anew.
    wordsInGrid.clear();
}

void DictionaryMenuView::SelfOpen() { Dispatcher::Instance().Dispatch(OPEN); }
void DictionaryMenuView::SelfHide() { Dispatcher::Instance().Dispatch(CLOSE); }

}  // namespace game
