/*
 * Holds popups in a queue sorted by band and keeps the front one switched on. addPopup sorts a
 * popup in and hooks its closing, and Present activates the front. A popup leaves through OnClosed
 * when its view closes, or through closePopup when other code takes the front one away; both
 * destroy it and present the next. ShowRetryPopup only fills parameters and goes through the
 * factory, which leads back to addPopup.
 */
#include "game/ui/popups/popup_manager_service.h"

#include <algorithm>
#include <ranges>

#include "engine/core/instances.h"
#include "engine/core/lists.h"
#include "engine/core/main_queue.h"
#include "engine/widgets/panel.h"
#include "game/core/i_analytics_service.h"
#include "game/core/store/globals.h"
#include "game/core/store/provided.h"
#include "game/core/store/string_table.h"
#include "game/core/store/text_ids.h"
#include "game/ui/popups/confirm_parameters.h"
#include "game/ui/popups/popup_events.h"
#include "game/ui/popups/popup_factory_service.h"

namespace game {

namespace {

/// Closes a popup that somebody has switched off instead: nobody could answer it any more, and the others would wait.
class QueuedPopup : public engine::Component {
protected:
    void Disabled() override {
        // A popup that is off only because a parent is off still counts as active itself and is
        // left alone.
        if (object().IsActiveSelf() || IsDoomed()) return;
        engine::MainQueue::Post([popup = engine::Ref<engine::Object>(object())] {
            // Checked again because by now the popup may have been destroyed or switched back on.
            if (popup && !popup->IsActiveSelf()) popup->Get<BaseMenuView>()->Close();
        });
    }
};

bool IsThere(const engine::Ref<engine::Object>& popup) { return popup && !popup->IsDoomed(); }

engine::Band BandOf(const engine::Ref<engine::Object>& popup) {
    const auto* panel = popup ? popup->Get<engine::Panel>() : nullptr;
    // Without a panel, or with the popup gone, it is sorted as an ordinary dialog.
    return panel ? panel->GetBand() : engine::Band::Dialogs;
}

}  // namespace

PopupManagerService& PopupManagerService::Instance() { return engine::Single<PopupManagerService>(); }

void PopupManagerService::addPopup(BaseMenuView& popup) {
    const Popup object = popup.object();
    popup.AddCloseCallback(BaseMenuView::Callback::Of([this, object] { OnClosed(object); }));
    object->Add<QueuedPopup>();
    // Goes in front of the first popup of a lower band, so equal bands keep their order of
    // arrival. With one dialog and one lower popup queued, a new dialog becomes the second of
    // three.
    popups_.insert(std::ranges::find_if(popups_, [&](const Popup& other) { return BandOf(other) < BandOf(object); }),
                   object);
    Present();
}

void PopupManagerService::Present() {
    ForgetDestroyed();
    // Only the front is switched on and nothing is switched off here, so a lower popup that was
    // overtaken stays visible.
    if (!popups_.empty() && !popups_.front()->IsActive()) popups_.front()->SetActive(true);
}

bool PopupManagerService::IsAnotherWaiting() const {
    // The front is skipped, and one behind it that is already active isn't waiting.
    return std::ranges::any_of(popups_ | std::views::drop(1),
                               [](const Popup& popup) { return IsThere(popup) && !popup->IsActive(); });
}

void PopupManagerService::OnClosed(const Popup& popup) {
    // Taken out by identity, since the popup that closes needn't be the front one.
    engine::TakeOut(popups_, popup);
    engine::Destroy(popup.Get());
    Present();
}

void PopupManagerService::closePopup() {
    // Done before the test for empty, so a queue of nothing but destroyed popups throws as well.
    ForgetDestroyed();
    if (popups_.empty()) throw std::logic_error("there is no popup to close");
    const Popup popup = popups_.front();
    popups_.pop_front();
    engine::Destroy(popup.Get());
    Present();
    // The callbacks come after Present, so they already find the next popup shown. If the
    // reference is empty by then, none run.
    if (BaseMenuView* view = popup ? popup->Get<BaseMenuView>() : nullptr) view->RunCloseCallbacks();
}

void PopupManagerService::ForgetDestroyed() {
    while (!popups_.empty() && !IsThere(popups_.front())) popups_.pop_front();
}

void PopupManagerService::ShowRetryPopup(const std::string& operationKey, bool cancelable) {
    const auto textOf = [](std::string_view id, const char* untranslated) {
        const std::string text = StringTable::TextOf(id);
        // A text with this mark is replaced by the English one: "[TEST] Retry" becomes "Retry".
        return text.contains("[TEST]") ? std::string(untranslated) : text;
    };
    const auto fill = [&](ConfirmParameters& parameters) {
        parameters.message = textOf(TextIds::operationFailedRetryPopupDefaultMsg,
                                    "Sorry, there's been an error while trying to load data.");
        parameters.buttonLabel = textOf(TextIds::operationFailedRetryPopupRetryMsg, "Retry");
        parameters.buttonCancelLabel = textOf(TextIds::operationFailedRetryPopupCancelMsg, "Cancel");
        parameters.confirmEventType = PopupEvents::ERROR_RETRY_POPUP_RESPONDED;
        // Both answers raise the same event and differ in the flag. For the key "levels" a retry
        // carries "levels" and true, a cancel "levels" and false.
        parameters.confirmEventData = std::make_shared<RetryPopupResponse>(operationKey, true);
    };
    PopupFactoryService& factory = PopupFactoryService::Instance();
    if (cancelable) {
        const auto parameters = std::make_shared<ConfirmCancelParameters>();
        fill(*parameters);
        parameters->exitEventType = PopupEvents::ERROR_RETRY_POPUP_RESPONDED;
        parameters->exitEventData = std::make_shared<RetryPopupResponse>(operationKey, false);
        // Neither window is registered here, so both templates must be known to the factory
        // beforehand.
        factory.createAndAddPopup("ErrorConfirmCancelWindow", parameters, true);
    } else {
        const auto parameters = std::make_shared<ConfirmParameters>();
        fill(*parameters);
        factory.createAndAddPopup("ErrorConfirmWindow", parameters, true);
    }
    Provided<IAnalyticsService>::Instance().LogException(
        engine::Format("Failed loading NECESSARY resource with key: {}, showing retry popup.", operationKey), false);
}

}  // namespace game
