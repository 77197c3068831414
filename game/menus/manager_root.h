#pragma once

#include "game/menus/manager_model.h"

namespace game {

/// At the root of the scene "Manager": starts the menus.
class ManagerRoot : public engine::Component {
protected:
    void Created() override { ManagerModel::Instance().StartUI(); }
};

}  // namespace game
