/*
 * Each press of the button on the same object opens the next entry of `dialogs`, with the first
 * following the last.
 */
#include "game/devtools/sample_dialogs.h"

#include "game/ui/popups/confirm_parameters.h"
#include "game/ui/popups/popup_factory_service.h"

namespace game {

void SampleDialogs::Start() {
    if (auto* button = Get<engine::Button>()) button->onClick.Add(engine::Bind<&SampleDialogs::ShowNext>(this));
}

void SampleDialogs::ShowNext() {
    if (dialogs.empty()) return;
    // Binds by the order of the fields in Dialog, not by name. With three entries the presses show
    // 0, 1, 2, 0.
    const auto& [popup, message, yes, no] = dialogs[next_++ % dialogs.size()];
    const auto parameters = std::make_shared<ConfirmCancelParameters>();
    parameters->message = message;
    parameters->buttonLabel = yes;
    parameters->buttonCancelLabel = no;
    PopupFactoryService& factory = PopupFactoryService::Instance();
    factory.RegisterResource(popup);
    factory.createAndAddPopup(popup, parameters, false);
}

}  // namespace game
