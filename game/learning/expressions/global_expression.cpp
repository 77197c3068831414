/*
 * Finds the name between the first brackets once, when the expression is built, and looks the
 * variable up again at each execution, so a result follows the value that the service holds at
 * that moment. Text around the brackets decides the form of the result. With such text the value
 * is written into it; without it the value keeps its type and fills the matching field.
 */
#include "game/learning/expressions/global_expression.h"

#include "engine/core/format.h"
#include "engine/text/number.h"
#include "engine/text/text.h"
#include "game/learning/expressions/global_var_service.h"

namespace game {

namespace {

using Type = GlobalVar::Type;

// A string variable without a text gives "" here, while an expression that is nothing but the name
// passes the missing text on as none.
std::string TextOf(const GlobalVar& variable) {
    if (variable.theType == Type::Bool) return variable.boolVar ? "True" : "False";
    if (variable.theType == Type::Int) return engine::text::FromNumber(variable.intVar);
    if (variable.theType == Type::Float) return engine::text::FromNumber(variable.floatVar);
    return variable.stringVar.value_or("");
}

}  // namespace

GlobalExpression::GlobalExpression(std::string_view expr) : origExpr_(expr) {
    const size_t open = expr.find('[');
    const size_t close = expr.find(']');
    if (open == std::string_view::npos || close == std::string_view::npos || close < open)
        throw ExpressionError(engine::Format("There is no name in brackets in \"{}\"", expr));
    varName_ = expr.substr(open + 1, close - open - 1);
    // The 2 stands for the brackets: "[score]" has 7 characters, 5 + 2, so there is nothing but
    // the name; "[score]!" has 8 and is a text.
    hasAdditionalStringContent_ = expr.size() > varName_.size() + 2;
}

std::optional<ExpressionResult> GlobalExpression::execute(ExpressionOptions) const {
    const GlobalVar* variable = GlobalVarService::Instance().Get(varName_);
    if (!variable) return std::nullopt;
    // Both numbers start at their marks for "no number", so that a reader can tell which field was
    // filled below.
    std::optional result =
        ExpressionResult{.intResult = ExpressionResult::kNoInt, .floatResult = ExpressionResult::kNoFloat};
    if (hasAdditionalStringContent_)
        result->stringResult = engine::text::Replace(origExpr_, engine::Format("[{}]", varName_), TextOf(*variable));
    else if (variable->theType == Type::Bool)
        result->boolResult = variable->boolVar;
    else if (variable->theType == Type::Int)
        result->intResult = variable->intVar;
    else if (variable->theType == Type::Float)
        result->floatResult = variable->floatVar;
    else
        result->stringResult = variable->stringVar;
    return result;
}

}  // namespace game
