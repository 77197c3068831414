#include "game/menus/words/dictionary_menu_view.h"

#include <algorithm>

#include "engine/text/number.h"
#include "engine/widgets/label.h"
#include "engine/widgets/layout/grid.h"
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
    grid->sorting = engine::Sorting::Name;
    const auto words = Globals::Instance().Get<Dictionary<std::string, int>>(Progress::Words::dict);
    if (nothing) nothing->SetEnabled(words->empty());
    for (const auto& [root, count] : *words) {
        engine::Ref<Object>& entry = wordsInGrid[root];
        if (!entry) {
            Object& made = engine::widgets::AddChild(grid->object(), *wordTemplate);
            made.SetName(root);
            made.SetActive(true);
            entry = made;
        }
        const auto labels = entry->GetAllBelow<engine::Label>(true);
        if (!labels.empty()) labels[0]->SetText(root);
        if (labels.size() > 1) labels[1]->SetText(engine::text::FromNumber(count));
    }
    reposition = true;
}

void DictionaryMenuView::FitGrid() {
    auto* cells = grid ? grid->object().Get<engine::Grid>() : nullptr;
    const auto* panel = cells ? grid->object().GetAbove<engine::Panel>() : nullptr;
    if (!panel) return;
    const int columns = std::max(1, int(float(panel->Width()) / cells->cellWidth));
    if (std::exchange(cells->maxPerLine, columns) == columns) return;
    const engine::Rect room = panel->LocalRect();
    const float margin = std::max(0.0f, room.width - cells->cellWidth * float(columns)) / 2;
    const engine::Vec3 place = grid->object().LocalPosition();
    grid->object().SetLocalPosition({cells->mirrored ? room.Right() - margin : room.x + margin, place.y, place.z});
    reposition = true;
}

void DictionaryMenuView::LateFrame() {
    FitGrid();
    if (std::exchange(reposition, false) && grid) grid->Reposition();
}

void DictionaryMenuView::Clear() {
    if (grid)
        for (Object* child : grid->object().Children()) engine::Destroy(child);
    wordsInGrid.clear();
}

void DictionaryMenuView::SelfOpen() { Dispatcher::Instance().Dispatch(OPEN); }
void DictionaryMenuView::SelfHide() { Dispatcher::Instance().Dispatch(CLOSE); }

}  // namespace game
