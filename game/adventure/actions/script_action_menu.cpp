/*
 * Shows or hides a menu by name and finishes at once, unless a shown menu is to be waited for;
 * then it polls until that menu is gone.
 */
#include "game/adventure/actions/script_action_menu.h"

#include "game/adventure/adv_analytics_service.h"

namespace game {

namespace {
/// Seconds between two looks at whether a menu is still there.
constexpr float kLookAgain = 0.1f;
}  // namespace

bool ScriptActionMenu::Execute() {
    if (visible) {
        AdvAnalyticsService::Instance().LogScreen(name);
        MenuService::Instance().Show(name);
    } else {
        MenuService::Instance().Hide(name);
    }
    if (visible && untilClosed)
        FinishOnceClosed();
    else
        Finish();
    return true;
}

// Schedules itself again every 0.1 seconds while the menu shows. A menu that Get doesn't find
// counts as closed.
void ScriptActionMenu::FinishOnceClosed() {
    const BaseMenuView* menu = MenuService::Instance().Get(name);
    if (menu && menu->Showing())
        DelayAndX(kLookAgain, engine::Bind<&ScriptActionMenu::FinishOnceClosed>(Shared()));
    else
        Finish();
}

// A menu shown without waiting stays open.
void ScriptActionMenu::Abort() {
    ScriptActionBase::Abort();
    if (visible && untilClosed) MenuService::Instance().Hide(name);
}

}  // namespace game
