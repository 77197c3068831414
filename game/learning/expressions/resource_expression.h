#pragma once

#include "game/learning/expressions/expression.h"

namespace game {

/// Amounts of resources: "5*coins;-1*key". They change together or not at all.
class ResourceExpression : public BaseExpression {
public:
    /// What has no two sides is logged and left out. Throws `ExpressionError` for an amount that is no whole number,
    /// and for a resource that is named twice.
    explicit ResourceExpression(std::string_view expr);
    std::optional<ExpressionResult> execute(ExpressionOptions options) const override;

private:
    Dictionary<std::string, int> resourceMap_;
};

}  // namespace game
