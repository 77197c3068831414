/*
 * Passes a console command on to LoaderModel's ToggleStats, whatever its arguments.
 */
#include "game/loader/stats_toggle_command.h"

#include "game/loader/loader_model.h"

namespace game {

void StatsToggleCommand::Exec(const std::vector<std::string>&) { LoaderModel::Instance().ToggleStats(); }

}  // namespace game
