#include "game/adventure/actions/script_action_menu.h"

#include "game/adventure/adv_analytics_service.h"

namespace game {

bool ScriptActionMenu::Execute() {
    if (visible) {
        AdvAnalyticsService::Instance().LogScreen(name);
        MenuService::Instance().Show(name);
    } else {
        MenuService::Instance().Hide(name);
    }
    Finish();
    return true;
}

}  // namespace game
