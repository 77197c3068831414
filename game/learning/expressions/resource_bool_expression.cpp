/*
 * Compares the current counts of resources with fixed numbers and reports both the joint answer
 * and the single requirements behind it. The constructor refuses a right side without a number,
 * which lets each execution read the number without a test. `Join` combines the answers, and a
 * requirement is listed for each comparison that it asks about.
 */
#include "game/learning/expressions/resource_bool_expression.h"

#include "game/learning/resources/resource_model.h"

namespace game {

ResourceBoolExpression::ResourceBoolExpression(std::string_view expr) : resourceMap_(expr, "Resource Bool") {
    for (const auto& comparison : resourceMap_)
        if (!comparison.number) throw ExpressionError(engine::Format("{} is no whole number", comparison.right));
}

std::optional<ExpressionResult> ResourceBoolExpression::execute(ExpressionOptions) const {
    const ResourceModel& model = ResourceModel::Instance();
    std::optional result = ExpressionResult();
    auto& requirements = result->requirementsResult.emplace();
    result->boolResult = resourceMap_.Join([&](const Comparisons::Comparison& comparison) {
        const int threshold = *comparison.number;
        const auto resource = model.getResourceByID(comparison.left);
        const int count = resource ? resource->currentCount() : model.getResourceValue(comparison.left);
        // With 4 coins, "coins>=5" compares 4 with 5: the requirement is listed all the same, with
        // threshold 5 and not met.
        const bool isMet = resourceMap_.Compare(count, comparison.operation, threshold);
        if (!resource) engine::Log::Error("comparison requiremnt VO missing :: {}", comparison.left);
        // The resource is null here when there is no record, so readers of the list have to expect
        // that.
        requirements.push_back({resource, threshold, comparison.operation, isMet});
        return isMet;
    });
    return result;
}

}  // namespace game
