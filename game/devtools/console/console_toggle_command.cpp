/*
 * Running the command flips the console's state in LoaderModel, ignoring its arguments.
 */
#include "game/devtools/console/console_toggle_command.h"

#include "game/loader/loader_model.h"

namespace game {

void ConsoleToggleCommand::Exec(const std::vector<std::string>&) { LoaderModel::Instance().ToggleConsole(); }

}  // namespace game
