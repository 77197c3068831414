#pragma once

#include "game/core/console/command_table.h"

namespace game {

/// Registers the commands of whole tables; see `command_table.h`.
class ConsoleRegisterService {
public:
    static ConsoleRegisterService& Instance();

    void RegisterAll(const CommandTable& table);
    void UnRegisterAll(const CommandTable& table);
};

}  // namespace game
