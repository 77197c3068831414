/*
 * Lets a button step the word labels through their modes and shows on it which mode holds. A press
 * only calls the shared model; the state objects are switched in the handler for the model's
 * selection event, and a second event brings the button or takes it away.
 */
#include "game/presentation/displays/words/vocab_toggle_view.h"

#include "game/core/events/dispatcher.h"
#include "game/presentation/displays/words/vocab_label_model.h"

namespace game {

using engine::Bind;

namespace {
bool AreThereLabels() { return Globals::Instance().Get<bool>("sheet.config.show_tag_system.value"); }
}  // namespace

void VocabToggleView::Start() {
    if (auto* button = object().GetBelow<engine::Button>(true))
        button->onClick.Add(Bind<&VocabToggleView::ToggleLabels>(this));
    // Until the model reports on the button, the content's setting alone decides whether it is
    // there.
    SetVisible(AreThereLabels());
    Dispatcher& events = Dispatcher::Instance();
    events.AddListener(VocabLabelModelEvent::SELECTION_CHANGED, Bind<&VocabToggleView::OnSelectionChange>(this));
    events.AddListener(VocabLabelModelEvent::BUTTON_VISIBILITY, Bind<&VocabToggleView::OnButtonVisible>(this));
    // The events tell only of later changes, so the mode that holds already is drawn once here.
    OnSelectionChange();
}

void VocabToggleView::ToggleLabels() { VocabLabelModel::Instance().RotateMode(); }

void VocabToggleView::SetVisible(bool visible) {
    if (container) container->SetActive(visible && AreThereLabels());
}

void VocabToggleView::OnButtonVisible() { SetVisible(VocabLabelModel::Instance().ShowButton()); }

void VocabToggleView::OnSelectionChange() {
    VocabLabelModel& model = VocabLabelModel::Instance();
    if (!model.AllLabelsVisible()) return SetToHidden();
    model.Native() ? SetToNative() : SetToForeign();
}

void VocabToggleView::Show(const engine::Ref<engine::Object>& state) {
    // Turning one on turns the other two off in the same pass. If the wanted reference is empty,
    // those that are set all go off.
    for (const auto& other :
         {labelsCurrentlyHiddenState, labelsCurrentlyVisibleForeignState, labelsCurrentlyVisibleNativeState})
        if (other) other->SetActive(other == state);
}

}  // namespace game
