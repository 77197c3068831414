/*
 * Adds a way out to the confirm dialog: the exit and cancel buttons share one handler, and
 * SetParams fills in its event and the cancel text on top of what the base class takes.
 */
#include "game/ui/popups/choice_window_view.h"

#include "engine/core/log.h"

namespace game {

void ChoiceWindowView::init() {
    const auto exit = engine::Bind<&ChoiceWindowView::OnExit>(this);
    if (exitButton) exitButton->onClick.AddOnce(exit);
    if (cancelButton)
        cancelButton->onClick.AddOnce(exit);
    else
        engine::Log::Error("The choice window \"{}\" needs a cancel button", Name());
    ConfirmView::init();
}

void ChoiceWindowView::SetParams(const engine::Value& parameters) {
    ConfirmView::SetParams(parameters);
    const auto given = parameters.Object<ConfirmCancelParameters>();
    if (!given) return;
    exitEventType = given->exitEventType;
    // An empty cancel text is put in as well.
    Put(cancelText_, cancelLabel.Get(), given->buttonCancelLabel);
}

void ChoiceWindowView::OnExit() {
    Answer([this] {
        RaisePressed(exitEventType, nullptr);
        RaiseByName(exitEventType);
    });
}

}  // namespace game
