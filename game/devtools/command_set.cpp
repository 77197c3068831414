/*
 * Running the command writes one error record to the log and ignores its words.
 */
#include "game/devtools/command_set.h"

#include "engine/core/log.h"

namespace game {

void ToggleTerminal::Execute(const List<std::string>&) { engine::Log::Error("Wooohooo! the command ran"); }

}  // namespace game
