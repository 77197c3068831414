/*
 * Keeps the set of things that have labels, the set of those switched on, and the flags for
 * language and visibility. Changes to what is seen are told by SELECTION_CHANGED, after the state
 * is set, so that listeners can ask for it at once. Destroyed things stay in the sets until
 * DropDead runs, which the methods that count or hand out whole sets call first.
 */
#include "game/presentation/displays/words/vocab_label_model.h"

#include "game/core/events/dispatcher.h"

namespace game {

namespace {
void RaiseSelectionChanged() { Dispatcher::Instance().Dispatch(VocabLabelModelEvent::SELECTION_CHANGED); }
}  // namespace

void VocabLabelModel::DropDead() {
    for (Labels* labels : {&allLabels_, &activeLabels_}) {
        Labels living;
        for (const auto& label : *labels)
            if (label) living.Add(label);
        *labels = std::move(living);
    }
}

// Hiding leaves the selection alone, so the same labels are back when they may show again.
IVocabLabelModel::Labels VocabLabelModel::ActiveLabels() {
    DropDead();
    return showLabels_ ? activeLabels_ : Labels();
}

void VocabLabelModel::TurnOnAll() {
    DropDead();
    activeLabels_ = allLabels_;
    RaiseSelectionChanged();
}

void VocabLabelModel::TurnOffAll() {
    activeLabels_.clear();
    RaiseSelectionChanged();
}

void VocabLabelModel::TurnOn(engine::Object& labelObject) {
    activeLabels_.Add(labelObject);
    RaiseSelectionChanged();
}

// Clears without an event; TurnOn raises the one for both steps.
void VocabLabelModel::SetOnlyOn(engine::Object& labelObject) {
    activeLabels_.clear();
    TurnOn(labelObject);
}

void VocabLabelModel::TurnOff(engine::Object& labelObject) {
    activeLabels_.Remove(labelObject);
    RaiseSelectionChanged();
}

bool VocabLabelModel::Enabled(engine::Object& labelObject) const {
    return showLabels_ && activeLabels_.Has(labelObject);
}

// Of ten labels, two on are enough and one isn't; a single label that is on is enough if there are
// no others.
bool VocabLabelModel::AllLabelsVisible() {
    DropDead();
    return activeLabels_.size() > 1 || (!allLabels_.empty() && activeLabels_.size() == allLabels_.size());
}

void VocabLabelModel::SetShowLabels(bool show) {
    showLabels_ = show;
    RaiseSelectionChanged();
}

void VocabLabelModel::SetShowButton(bool show) {
    showButton_ = show;
    Dispatcher::Instance().Dispatch(VocabLabelModelEvent::BUTTON_VISIBILITY);
}

std::string VocabLabelModel::GetLabel(const std::string& id) const {
    return Globals::Instance().Get<std::string>(
        engine::Format("sheet.vocab.{}.{}", id, useNative_ ? "native" : "foreign"));
}

void VocabLabelModel::RotateMode() {
    if (!AllLabelsVisible()) {
        // The last place may have been left with its labels in the other language.
        useNative_ = false;
        return TurnOnAll();
    }
    // The old value decides: from the course's language it goes to the player's, and from the
    // player's it goes off with the flag set back.
    if (std::exchange(useNative_, !useNative_)) return TurnOffAll();
    RaiseSelectionChanged();
}

}  // namespace game
