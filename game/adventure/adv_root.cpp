#include "game/adventure/adv_root.h"

#include "game/core/modules/loading_service.h"
#include "game/core/modules/module_manager_service.h"

namespace game {

void AdvRoot::Created() {
    AdvModel& model = AdvModel::Instance();
    ModuleManagerService& modules = ModuleManagerService::Instance();
    if (modules.Contains(model.moduleName)) {
        engine::Log::Error("An adventure is running already: it goes on");
        engine::Destroy(&object());
        LoadingService::Instance().Hide();
        return modules.Focus(model.moduleName);
    }
    try {
        model.Start();
    } catch (...) {
        model.FailLoading(std::current_exception(), "starting the adventure");
    }
}

}  // namespace game
