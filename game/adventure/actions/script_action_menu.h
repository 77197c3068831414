#pragma once

#include "game/adventure/actions/script_action_base.h"
#include "game/adventure/actions/script_action_param.h"
#include "game/ui/menus/menu_service.h"

namespace game {

/// "menu": shows or hides a menu.
class ScriptActionMenu : public ScriptActionBase {
public:
    static constexpr std::string_view ActionKey = "menu";

    explicit ScriptActionMenu(const ScriptActionArguments& arguments)
        : name(arguments.params[0].String), visible(arguments.params[1].Boolean) {}

    bool ValidateParams() override { return MenuService::Instance().Contains(name); }
    bool Execute() override;

private:
    std::string name;
    bool visible;
};

}  // namespace game
