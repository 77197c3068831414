#pragma once

#include "game/ui/menus/base_menu_view.h"

namespace game {

/// A menu that needs nothing beyond what the names below it say.
class MenuView : public BaseMenuView {
protected:
    void Start() override { init(); }
};

}  // namespace game
