/*
 * Brings the module up and takes it down. The scene's root calls Start when it is created and
 * RemoveCommands when it is destroyed; Quit takes the commands back first and then has the module
 * removed. All of them share hasCommands_, which says whether there is anything to unregister.
 */
#include "game/ui/tutorial/tutorial_model.h"

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "game/core/console/console_register_service.h"
#include "game/core/modules/loading_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/ui/tutorial/tutorial_commands.h"

namespace game {

TutorialModel& TutorialModel::Instance() { return engine::Single<TutorialModel>(); }

void TutorialModel::Start() {
    engine::Log::Info("Starting {}", moduleName);
    // It was shown when the module was asked for.
    LoadingService::Instance().Hide();
    ConsoleRegisterService::Instance().RegisterAll(TutorialCommands());
    hasCommands_ = true;
}

void TutorialModel::Quit() {
    engine::Log::Info("Quitting {}", moduleName);
    RemoveCommands();
    ModuleManagerService::Instance().Remove("Tutorial");
}

void TutorialModel::RemoveCommands() {
    // The flag is cleared as it is read, so when Quit and the root's Destroyed both come here, the
    // second finds false and does nothing.
    if (std::exchange(hasCommands_, false)) ConsoleRegisterService::Instance().UnRegisterAll(TutorialCommands());
}

}  // namespace game
