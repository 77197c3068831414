#pragma once

#include "game/learning/expressions/expression.h"

namespace game {

/// The value of a script variable, "[score]", or a text with it: "Well done, [PLAYER_NAME]!". Only the first name in a
/// text is filled in. No result when there is no such variable.
class GlobalExpression : public BaseExpression {
public:
    /// Throws `ExpressionError` when the first "[" has no "]" behind it.
    explicit GlobalExpression(std::string_view expr);
    std::optional<ExpressionResult> execute(ExpressionOptions options) const override;

private:
    std::string origExpr_;
    std::string varName_;
    bool hasAdditionalStringContent_;
};

}  // namespace game
