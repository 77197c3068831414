#pragma once

#include "game/menus/ftm_model.h"

namespace game {

/// At the root of the scene "FirstTimeMenu": starts the module.
class FTMRoot : public engine::Component {
protected:
    void Created() override { FTMModel::Instance().Start(object()); }
};

}  // namespace game
