/*
 * Reads amounts of resources from a text and applies them to the model in two passes. The first
 * tries each change without making it; the second makes them, if every trial succeeded and the
 * option asks for more than an answer. The option also decides the sign of the amounts, so both
 * passes derive them by the same function.
 */
#include "game/learning/expressions/resource_expression.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/text/number.h"
#include "engine/text/text.h"
#include "game/learning/resources/resource_model.h"

namespace game {

using engine::Log;
using engine::text::Empty;

namespace {

/// The change that a written amount stands for.
int AmountFor(int written, ExpressionOptions options) {
    using enum ExpressionOptions;
    // Widened first, since the absolute value of INT_MIN doesn't fit an int. The negative price
    // does: 5 and -5 both give -5.
    const int64_t price = -std::abs(int64_t(written));
    if (options == REVOKE_RESOURCES || options == TEST) return int(price);
    // INT_MIN turned positive is one more than INT_MAX, so it is capped there.
    if (options == GRANT_RESOURCES) return int(std::min<int64_t>(-price, INT_MAX));
    // The other options keep the sign as written: "5*coins" adds 5, "-1*key" takes 1.
    return written;
}

}  // namespace

ResourceExpression::ResourceExpression(std::string_view expr) {
    for (const std::string& term : engine::text::Split(expr, ";", Empty::Drop)) {
        const auto sides = engine::text::Split(engine::text::Replace(term, " ", ""), "*");
        if (sides.size() < 2) {
            Log::Error("Error in parsing Resource Expression: needs 2 operands");
            continue;
        }
        const auto amount = engine::text::ParseInt(sides[0]);
        if (!amount) throw ExpressionError(engine::Format("{} is no whole number", sides[0]));
        // Without this check the later amount would silently replace the earlier one.
        if (resourceMap_.Has(sides[1])) throw ExpressionError(engine::Format("{} is named twice", sides[1]));
        resourceMap_.insert_or_assign(sides[1], *amount);
    }
}

std::optional<ExpressionResult> ResourceExpression::execute(ExpressionOptions options) const {
    using enum ExpressionOptions;
    ResourceModel& model = ResourceModel::Instance();
    ExpressionResult result{.boolResult = true};
    auto& requirements = result.requirementsResult.emplace();
    for (const auto& [id, written] : resourceMap_) {
        const int amount = AmountFor(written, options);
        const bool isMet = model.modifyResource(id, amount, true);
        // The loop goes on after a failure, so that the requirements name every resource and not
        // just those up to the first one that is short.
        result.boolResult &= isMet;
        // A grant leaves the list of requirements empty, but present.
        if (options == GRANT_RESOURCES) continue;
        const auto resource = model.getResourceByID(id);
        if (!resource) Log::Error("requiremnt VO missing :: {}", id);
        requirements.push_back({resource, amount, "", isMet});
    }
    if (result.boolResult && options != TEST && options != GET_AS_REQUIREMENTS)
        for (const auto& [id, written] : resourceMap_) model.modifyResource(id, AmountFor(written, options), false);
    return result;
}

}  // namespace game
