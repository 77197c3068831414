/*
 * Hides the loading screen on creation, and registers its object with ModuleManagerService only if
 * it has a module name, under which Leave removes it again.
 */
#include "game/loader/planned_module.h"

#include "game/core/loading_service.h"
#include "game/core/module_manager_service.h"

namespace game {

void PlannedModule::Created() {
    if (!module.empty())
        ModuleManagerService::Instance().Add(module, object(), engine::Bind<&PlannedModule::Leave>(this), {}, {});
    LoadingService::Instance().Hide();
}

void PlannedModule::Leave() { ModuleManagerService::Instance().Remove(module); }

}  // namespace game
