#pragma once

#include "game/learning/expressions/expression.h"

namespace game {

/// "intro@strings": a text of the sheet, empty when there is none; "coins@resource": the record of another table, or no
/// result.
class LinkExpression : public BaseExpression {
public:
    explicit LinkExpression(std::string_view expr);
    std::optional<ExpressionResult> execute(ExpressionOptions options) const override;

private:
    std::string linkID_;
    std::string tableName_;
};

}  // namespace game
