#pragma once

#include "game/learning/expressions/comparisons.h"
#include "game/learning/expressions/expression.h"

namespace game {

/// Script variables compared with each other or with what is written there: "[score]>=3||[mode]==easy". The left side
/// says as what they are compared.
class GlobalBoolExpression : public BaseExpression {
public:
    /// Throws `ExpressionError` for a left side that is no expression.
    explicit GlobalBoolExpression(std::string_view expr);
    /// Throws `ExpressionError` when a left side has no value, or a right side doesn't read as what the left one is.
    std::optional<ExpressionResult> execute(ExpressionOptions options) const override;

private:
    struct Sides {
        std::shared_ptr<const BaseExpression> left;
        /// None for what is written there.
        std::shared_ptr<const BaseExpression> right;
    };

    bool IsMet(const Comparisons::Comparison& comparison, const Sides& sides) const;

    Comparisons dataMap_;
    /// Of each comparison.
    List<Sides> sides_;
};

}  // namespace game
