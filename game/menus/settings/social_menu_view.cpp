/*
 * Prepares the screen for menus with a social sign-in and keeps their two buttons in step with the
 * login state. A tap changes the labels to their busy wording, disables both buttons and
 * dispatches the menu's own event. SetSocialLoggedIn ends that state: it shows the button that
 * fits, enables both and restores the labels.
 */
#include "game/menus/settings/social_menu_view.h"

#include "engine/device/screen.h"
#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "engine/widgets/layout/scroll_view.h"
#include "game/core/env_model.h"
#include "game/core/events/dispatcher.h"
#include "game/core/store/string_table.h"
#include "game/core/store/text_ids.h"
#include "game/ui/texts/label_text.h"

namespace game {

namespace {

void SetLabel(const engine::Button* button, const std::string& id) {
    if (!button) return;
    const auto text = StringTable::TextOf(id);
    LabelText().Show(button->object().GetBelow<engine::Label>(true), text, 0);
}

}  // namespace

void SocialMenuView::InitScreen() {
    engine::Screen::Instance().sleepTimeout = EnvModel::Instance().screenTimeOutSeconds;
    if (auto* scroll = object().GetBelow<engine::ScrollView>(true)) scroll->ResetPosition();
}

void SocialMenuView::SetSocialLoggedIn(bool isLoggedIn) {
    if (socialUI) socialUI->SetActive(true);
    const auto show = [](const engine::Ref<engine::Button>& button, bool isShown) {
        if (!button) return;
        button->object().SetActive(isShown);
        // The hidden button is enabled as well, because ToggleSocialLogin disables both.
        button->SetEnabled(true);
    };
    show(socialLoginBtn, !isLoggedIn);
    show(socialLogoutBtn, isLoggedIn);
    SetSocialLabels(true);
}

void SocialMenuView::SetSocialLabels(bool done) {
    SetLabel(socialLoginBtn.Get(), done ? TextIds::logIn : TextIds::loggingIn);
    SetLabel(socialLogoutBtn.Get(), done ? TextIds::logOut : TextIds::loggingOut);
}

void SocialMenuView::ToggleSocialLogin() {
    // The button says whether somebody is signed in.
    if (socialLogoutBtn && socialLogoutBtn->object().IsActiveSelf()) Run(ShowLoggedOut());
    SetSocialLabels(false);
    // Keeps a second tap from sending the event again. When signing in, the buttons stay off until
    // SetSocialLoggedIn is called from outside.
    for (const auto& button : {socialLoginBtn, socialLogoutBtn})
        if (button) button->SetEnabled(false);
    Dispatcher::Instance().Dispatch(ToggleEvent());
}

// Signing out does not wait for an answer: 0.2 seconds after the tap the menu offers to log in
// again.
engine::Routine SocialMenuView::ShowLoggedOut() {
    co_await engine::Seconds{0.2};
    SetSocialLoggedIn(false);
}

}  // namespace game
