#pragma once

#include <string_view>

namespace game {

/// The adventure's script variables, see `GlobalVarService`.
struct AdvGlobals {
    /// A bool: an expression has moved the script on by itself.
    static constexpr std::string_view ScriptElementIndexChanged = "SCRIPT_ELEMENT_INDEX_CHANGED";
    static constexpr std::string_view LastIncorrectAnswerIndex = "LAST_INCORRECT_ANSWER_INDEX";
    static constexpr std::string_view LastCorrectAnswer = "LAST_CORRECT_ANSWER";
    static constexpr std::string_view PlayerName = "PLAYER_NAME";
    /// A bool for each goal, with its id behind this: it was played to its end, also when it is played again.
    static constexpr std::string_view GoalDone = "DONE_";
    /// A bool for each thing that somebody asks for, with its id behind this: when the goal began, the player had it or
    /// had handed it over.
    static constexpr std::string_view ThingGot = "GOT_";
};

}  // namespace game
