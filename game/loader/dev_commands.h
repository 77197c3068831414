#pragma once

#include "game/core/console/command_table.h"

namespace game::Loader {

/// The commands that are there for the whole run, for content, buttons and the console.
CommandTable DevCommands();

}  // namespace game::Loader
