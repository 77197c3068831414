#pragma once

#include "game/learning/expressions/expression_engine.h"

namespace game {

/// Actions, one after another: "grant_resources(5*coins,1*key);goto_quest(q2)". The first table that has the name
/// decides: the actions here, then those that are registered with the engine. One that there isn't, or that fails, is
/// logged and skipped; the result is that of the last one that ran, and false without any.
class ActionExpression : public BaseExpression {
public:
    /// Throws `ExpressionError` for a statement without parentheses.
    explicit ActionExpression(std::string_view expr);
    /// Throws `ExpressionError` when actions have run actions that run actions, and so on, for too long.
    std::optional<ExpressionResult> execute(ExpressionOptions options) const override;

    /// Each argument is an expression of amounts, which the player gets.
    static std::optional<ExpressionResult> grant_resources(const EEArguments& args);
    /// A hidden resource, of which the player has none. False when it is there already.
    static std::optional<ExpressionResult> create_resource(const EEArguments& args);
    /// A resource and its new count. False when there is no such resource.
    static std::optional<ExpressionResult> set_resource(const EEArguments& args);
    /// A condition, then what is evaluated when it holds and when it doesn't. False in any case.
    static std::optional<ExpressionResult> if_resource_matches(const EEArguments& args);
    /// Does nothing.
    static std::optional<ExpressionResult> goto_quest(const EEArguments& args);

private:
    void Parse(const std::string& statement);

    /// The name, then the arguments.
    List<EEArguments> dataMap_;
};

}  // namespace game
