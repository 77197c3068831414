#pragma once

#include "game/core/console/command_table.h"

namespace game {

/// What a learner does in scenes, as commands for play scripts:
///
///     finish_activity ACTIVITY MODE WRONG SECONDS    a run of ten questions with its stars and its reward
///     use_energy CHARGES
///     buy OFFER                                      for the soft currency
///     evaluate EXPRESSION                            as content would
///     check CONDITION                                logs an error when it doesn't hold
///     start_goal GOAL                                of the running adventure, from wherever the player is
CommandTable LearnerCommands();

}  // namespace game
