#pragma once

#include "game/learning/expressions/expression_engine.h"

namespace game {

/// What the cells of an adventure's sheet can do to its script, beside the actions that all expressions have. The
/// adventure registers them under its module's name.
///
/// What can't be done is logged and gives false. The evaluation mode counts for none of them.
class AdvEEActions {
public:
    /// All of them by name.
    static std::shared_ptr<const EEActions> Table();

    /// Shows a message: a text, or a link to a line of the script.
    static std::optional<ExpressionResult> popup(const EEArguments& args);
    /// Sets a script variable: a truth value for "true", "t", "1", "yes" and "y", else a whole number or a text.
    static std::optional<ExpressionResult> set_global(const EEArguments& args);
    /// Not there yet.
    static std::optional<ExpressionResult> show_next_goal(const EEArguments& args);
    /// Goes so many elements back in the script, and runs the one there at once.
    static std::optional<ExpressionResult> rewind(const EEArguments& args);
    static std::optional<ExpressionResult> ffwd(const EEArguments& args);
    /// Evaluates an expression if the last answer was right.
    static std::optional<ExpressionResult> if_input_correct(const EEArguments& args);
    /// A condition, then what is evaluated when it holds and when it doesn't. False in any case.
    static std::optional<ExpressionResult> if_global_matches(const EEArguments& args);

private:
    static bool setExprPtr(int64_t delta);
};

}  // namespace game
