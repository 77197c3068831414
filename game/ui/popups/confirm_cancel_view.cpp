/*
 * Extends the confirm dialog with an exit button whose event and data SetParams stores and OnExit
 * reports through PRESSED.
 */
#include "game/ui/popups/confirm_cancel_view.h"

namespace game {

void ConfirmCancelView::init() {
    if (exitButton) exitButton->onClick.AddOnce(engine::Bind<&ConfirmCancelView::OnExit>(this));
    ConfirmView::init();
}

void ConfirmCancelView::SetParams(const engine::Value& parameters) {
    ConfirmView::SetParams(parameters);
    const auto given = parameters.Object<ConfirmCancelParameters>();
    // Without ConfirmCancelParameters the exit event, its data and the cancel label keep what they
    // had.
    if (!given) return;
    exitEventType = given->exitEventType;
    exitEventData = given->exitEventData;
    if (!given->buttonCancelLabel.empty()) Put(cancelText_, cancelLabel.Get(), given->buttonCancelLabel);
}

void ConfirmCancelView::OnExit() {
    Answer([this] { RaisePressed(exitEventType, exitEventData); });
}

}  // namespace game
