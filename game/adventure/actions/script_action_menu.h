#pragma once

#include "game/adventure/actions/script_action_base.h"
#include "game/adventure/actions/script_action_param.h"
#include "game/ui/menus/menu_service.h"

namespace game {

/// "menu": shows or hides a menu. One that is shown may be waited for until the player has closed it.
class ScriptActionMenu : public ScriptActionBase {
public:
    static constexpr std::string_view ActionKey = "menu";

    explicit ScriptActionMenu(const ScriptActionArguments& arguments)
        : name(arguments.params[0].String), visible(arguments.params[1].Boolean),
          untilClosed(arguments.params[2].Boolean) {}

    bool ValidateParams() override { return MenuService::Instance().Contains(name); }
    bool Execute() override;
    /// A menu that is waited for goes.
    void Abort() override;

private:
    void FinishOnceClosed();

    std::string name;
    bool visible;
    bool untilClosed;
};

}  // namespace game
