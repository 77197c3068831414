/*
 * Decides whether an offer can be paid for and carries out the purchase. The soft price is charged
 * by evaluating its expression, the hard price by lowering the count of the resource. Both ways
 * check the balance first and end in `grantPurchase`.
 */
#include "game/learning/purchasable_vo.h"

#include <algorithm>

#include "game/learning/expression_engine.h"

namespace game {

namespace {

std::optional<ExpressionResult> Evaluate(const std::string& cell, ExpressionOptions options) {
    return ExpressionEngine::Instance().tryEvaluate(cell, options);
}

bool Suffices(const std::shared_ptr<ResourceVO>& resource, int price) {
    // A price of 0 means that the offer isn't sold for this resource, so it doesn't count as
    // affordable.
    return price > 0 && resource && resource->currentCount() >= price;
}

}  // namespace

bool PurchasableVO::softAvailable() const { return Suffices(softResource, softCount); }
bool PurchasableVO::hardAvailable() const { return Suffices(hardResource, hardCost); }

bool PurchasableVO::requirementMet() const {
    const auto result = Evaluate(requirements, ExpressionOptions::TEST);
    return result && std::ranges::all_of(result->requirementsResult.value_or(List<ResourceRequirement>()),
                                         &ResourceRequirement::isMet);
}

void PurchasableVO::grantPurchase() const { Evaluate(rewards, ExpressionOptions::GRANT_RESOURCES); }

void PurchasableVO::SoftPurchase() const {
    if (!softAvailable() || softCost.empty()) return;
    const auto paid = Evaluate(softCost, ExpressionOptions::REVOKE_RESOURCES);
    // The rewards follow only when the evaluator reports success, so a failed payment grants
    // nothing.
    if (paid && paid->boolResult) grantPurchase();
}

void PurchasableVO::HardPurchase() const {
    if (!hardAvailable()) return;
    hardResource->SetCurrentCount(hardResource->currentCount() - hardCost);
    grantPurchase();
}

}  // namespace game
