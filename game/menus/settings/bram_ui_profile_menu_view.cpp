/*
 * Tells analytics when the profile menu becomes visible, and sends requests to open or close it
 * out as dispatcher events. The screen setup and the two callbacks are done before the base's
 * init. Start adds a listener on the game menu's key, so the same visibility handling also runs
 * when that key changes.
 */
#include "game/menus/settings/bram_ui_profile_menu_view.h"

#include "game/core/events/dispatcher.h"
#include "game/core/i_analytics_service.h"
#include "game/core/store/provided.h"
#include "game/menus/manager_model.h"

namespace game {

using engine::Bind;

void BramUIProfileMenuView::init() {
    InitScreen();
    hideMeCallback = Bind<&BramUIProfileMenuView::SelfHide>(this);
    showMeCallback = Bind<&BramUIProfileMenuView::SelfOpen>(this);
    SocialMenuView::init();
}

void BramUIProfileMenuView::Start() {
    SocialMenuView::Start();
    Globals::Instance().AddListener(Vars::UI::Menu::GAME_MENU_VISIBLE, Bind<&BramUIProfileMenuView::OnGameMenu>(this));
}

void BramUIProfileMenuView::OnVisibilityChange(bool visible) {
    SocialMenuView::OnVisibilityChange(visible);
    if (visible) Provided<IAnalyticsService>::Instance().LogScreen("ProfileMenu");
}
// Takes the state from the manager model, so a change of the game menu's key while showProfileMenu
// is true logs the screen again.
void BramUIProfileMenuView::OnGameMenu() { OnVisibilityChange(ManagerModel::Instance().showProfileMenu); }

void BramUIProfileMenuView::SelfOpen() { Dispatcher::Instance().Dispatch(OPEN); }
void BramUIProfileMenuView::SelfHide() { Dispatcher::Instance().Dispatch(CLOSE); }

}  // namespace game
