/*
 * Watches the sign-up's state in the store and closes the menu view beside it on success. The
 * listener only sets a flag, and Frame does the closing. Typing in the address field switches the
 * button.
 */
#include "game/services/engagement/mailing_list_popup_view.h"

#include "game/core/analytics_const.h"
#include "game/services/all_analytics_services.h"
#include "game/services/customer_engagement.h"
#include "game/ui/menus/base_menu_view.h"

namespace game {

void MailingListPopupView::Created() {
    Globals::Instance().AddListener(CustomerEngagement::MAILING_LIST_STATE,
                                    engine::Bind<&MailingListPopupView::OnStateChanged>(this));
    AllAnalyticsServices::Instance().LogEvent(BramAnalyticsConst::Category::MAP, BramAnalyticsConst::GameAction::MAILING_LIST,
                                             "opened", 1);
}

void MailingListPopupView::Start() {
    if (!address) return;
    address->onChange.Add(engine::Bind<&MailingListPopupView::OnAddressChanged>(this));
    address->SetText(Globals::Instance().Get<std::string>(CustomerEngagement::EMAIL));
    // Called by hand so that the button fits the first text whether or not SetText raises
    // onChange.
    OnAddressChanged();
}

void MailingListPopupView::OnAddressChanged() {
    if (sendButton) sendButton->SetEnabled(!address->Text().empty());
}

// The flag only ever gets set: a later "submitting" or "error" doesn't take a success back.
void MailingListPopupView::OnStateChanged(const std::string& state) { doneProcessing_ |= state == "success"; }

void MailingListPopupView::Frame() {
    if (!doneProcessing_) return;
    // The second call doesn't wait for the page to fade.
    if (auto* view = Get<BaseMenuView>()) view->Close();
}

}  // namespace game
