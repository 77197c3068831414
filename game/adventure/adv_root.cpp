/*
 * Ties the model's start, its saving and its console commands to the life of a scene object,
 * provided that the module manager admits the module.
 */
#include "game/adventure/adv_root.h"

#include "game/adventure/adv_commands.h"
#include "game/core/console/console_register_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/store/vars.h"

namespace game {

void AdvRoot::Created() {
    AdvModel& model = AdvModel::Instance();
    ModuleManagerService& modules = ModuleManagerService::Instance();
    if (!modules.Admit(model.moduleName, object()))
        return Globals::Instance().Set(Vars::Adventure::IN_ADVENTURE, modules.Contains(model.moduleName));
    // Set before the start, so that Destroyed takes the commands back even when Start throws.
    isRunning_ = true;
    ConsoleRegisterService::Instance().RegisterAll(AdvCommands());
    try {
        model.Start();
    } catch (...) {
        model.FailLoading(std::current_exception(), "starting the adventure");
    }
}

void AdvRoot::Quit() { AdvModel::Instance().SaveRun(); }

void AdvRoot::Destroyed() {
    if (isRunning_) ConsoleRegisterService::Instance().UnRegisterAll(AdvCommands());
}

}  // namespace game
