/*
 * Builds confirm parameters with the button hidden and hands them to the popup factory, which also
 * reports the popup as a screen.
 */
#include "game/ui/popups/fatal_message_window.h"

#include "engine/core/instances.h"
#include "game/ui/popups/confirm_parameters.h"
#include "game/ui/popups/popup_factory_service.h"

namespace game {

FatalMessageWindow& FatalMessageWindow::Instance() { return engine::Single<FatalMessageWindow>(); }

void FatalMessageWindow::Show(const std::string& message, const std::string& buttonLabel) {
    static constexpr char kPopup[] = "AdvConfirmWindow";
    auto parameters = std::make_shared<ConfirmParameters>();
    parameters->message = message;
    parameters->buttonLabel = buttonLabel;
    parameters->hideButton = true;
    PopupFactoryService& popups = PopupFactoryService::Instance();
    // Creation only looks among registered templates, so this comes first; on later calls the
    // template is already there.
    popups.RegisterResource(kPopup);
    popups.createAndAddPopup(kPopup, parameters, true);
}

}  // namespace game
