/*
 * Compares script variables with literals or with other variables. The constructor splits the text
 * and parses the sides through the engine; `execute` fetches their values anew on each run and
 * joins the outcomes. The type of the left value decides how the right side is read.
 */
#include "game/learning/expressions/global_bool_expression.h"

#include "engine/text/number.h"
#include "game/core/store/conversion.h"
#include "game/learning/expressions/expression_engine.h"
#include "game/learning/expressions/global_comparable.h"

namespace game {

namespace {

template <class T>
T Literal(const std::optional<T>& value, const std::string& text) {
    if (!value) throw ExpressionError(engine::Format("{} can't be compared with the variable", text));
    return *value;
}

}  // namespace

GlobalBoolExpression::GlobalBoolExpression(std::string_view expr) : dataMap_(expr, "Global Bool") {
    ExpressionEngine& engine = ExpressionEngine::Instance();
    for (const auto& [left, operation, right, number, isAlternative] : dataMap_) {
        // One entry for each comparison, in the same order. The right side is parsed when it has a
        // "["; otherwise the pointer stays null and the text serves as a literal, as "easy" does
        // in "[mode]==easy".
        Sides& sides = sides_.emplace_back(engine.parse(left), right.contains('[') ? engine.parse(right) : nullptr);
        if (!sides.left) throw ExpressionError(engine::Format("{} has no value to compare", left));
    }
}

std::optional<ExpressionResult> GlobalBoolExpression::execute(ExpressionOptions) const {
    ExpressionResult result;
    auto sides = sides_.begin();
    // The iterator keeps pace because `Join` calls this for each comparison, even when the outcome
    // is already settled. If `Join` skipped any, later comparisons would get the wrong sides.
    result.boolResult = dataMap_.Join([&](const auto& comparison) { return IsMet(comparison, *sides++); });
    return result;
}

bool GlobalBoolExpression::IsMet(const Comparisons::Comparison& comparison, const Sides& sides) const {
    const auto compare = [&](auto a, auto b) {
        return dataMap_.Compare(GlobalComparable(a), comparison.operation, GlobalComparable(b));
    };
    const std::string& text = comparison.right;
    const auto left = sides.left->execute(ExpressionOptions::ANY);
    if (!left) throw ExpressionError(engine::Format("{} has no value to compare", comparison.left));
    const auto right = sides.right ? sides.right->execute(ExpressionOptions::ANY) : std::nullopt;

    // The left value is tried as text, whole number, fraction and truth value, in this order. For
    // "[score]>=3" with a score of 7 there is no text and the whole number is set, so 7 is
    // compared with the 3 that was read at construction.
    if (left->stringResult) return compare(left->stringResult, right ? right->stringResult : text);
    if (left->intResult != ExpressionResult::kNoInt)
        return compare(left->intResult, right ? right->intResult : Literal(comparison.number, text));
    // `kNoInt` above meant another type. A literal is now read as a fraction, so "0.5" works here,
    // though it would throw against a whole number.
    if (left->floatResult != ExpressionResult::kNoFloat)
        return compare(left->floatResult, right ? right->floatResult : Literal(engine::text::ParseFloat(text), text));
    return compare(left->boolResult, right ? right->boolResult : Literal(ParseBool(text), text));
}

}  // namespace game
