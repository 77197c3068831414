#pragma once

#include "game/learning/expressions/comparisons.h"
#include "game/learning/expressions/expression.h"

namespace game {

/// Counts of resources compared with numbers: "coins>=5&&keys>=1". The mode makes no difference, and nothing changes. A
/// resource that there isn't counts as -1.
class ResourceBoolExpression : public BaseExpression {
public:
    /// Throws `ExpressionError` for a right side that is no whole number.
    explicit ResourceBoolExpression(std::string_view expr);
    std::optional<ExpressionResult> execute(ExpressionOptions options) const override;

private:
    Comparisons resourceMap_;
};

}  // namespace game
