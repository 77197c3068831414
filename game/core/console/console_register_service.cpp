/*
 * Walks a table and passes its entries one by one to `ConsoleService`, which keeps them, so this
 * class has no state. Removal goes by name alone and ignores the entry's command.
 */
#include "game/core/console/console_register_service.h"

#include "engine/core/instances.h"
#include "game/core/console/console_service.h"

namespace game {

ConsoleRegisterService& ConsoleRegisterService::Instance() { return engine::Single<ConsoleRegisterService>(); }

void ConsoleRegisterService::RegisterAll(const CommandTable& table) {
    for (const auto& [name, command] : table) ConsoleService::Instance().Register(name, command);
}

void ConsoleRegisterService::UnRegisterAll(const CommandTable& table) {
    for (const auto& [name, command] : table) ConsoleService::Instance().UnRegister(name);
}

}  // namespace game
