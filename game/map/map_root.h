#pragma once

#include "game/core/modules/module_manager_service.h"
#include "game/map/map_model.h"

namespace game {

/// At the root of the scene "Map": starts the module.
class MapRoot : public engine::Component {
protected:
    void Created() override {
        MapModel& model = MapModel::Instance();
        if (ModuleManagerService::Instance().Admit(model.moduleName, object())) model.Start(object());
    }
};

}  // namespace game
