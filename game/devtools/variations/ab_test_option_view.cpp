/*
 * Keeps the caption of an option button and shows the one marker that fits its state.
 */
#include "game/devtools/variations/ab_test_option_view.h"

#include "engine/core/log.h"

namespace game {

void ABTestOptionView::SetText(const std::string& newText) {
    if (!optionLabel) return engine::Log::Error("The option button {} has no label assigned", Name());
    optionLabel->SetText(newText);
    // Remembered only once a label has taken it, so Text() never runs ahead of the screen.
    labelText_ = newText;
}

void ABTestOptionView::SetState(State state) {
    // NotSelected matches no entry and so hides all three.
    for (const auto& [marker, shownFor] : {std::pair(selectedAndActiveObject, State::SelectedAndActive),
                                           std::pair(selectedNotActiveObject, State::SelectedNotActive),
                                           std::pair(activeNotSelectedObject, State::ActiveNotSelected)})
        if (marker) marker->SetActive(state == shownFor);
}

}  // namespace game
