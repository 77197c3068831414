/*
 * Decides whether an offer can be paid for, and carries out the exchange by running the offer's
 * cells through the expression engine. A purchase checks the funds, then that the rewards can be
 * read, and only then takes the price and grants the rewards. A soft price is an expression that
 * the engine revokes, while a hard price is a number subtracted from the hard resource's count.
 * Neither purchase method looks at requirementMet(), which is a separate question for the caller.
 */
#include "game/learning/resources/purchasable_vo.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/text/text.h"
#include "game/learning/expressions/expression_engine.h"
#include "game/learning/expressions/resource_expression.h"

namespace game {

namespace {

std::optional<ExpressionResult> Evaluate(const std::string& cell, ExpressionOptions options) {
    return ExpressionEngine::Instance().tryEvaluate(cell, options);
}

// A price of 0 or less never suffices, so an offer whose hardCost stays at 0 can't be bought with
// hard currency.
bool Suffices(const std::shared_ptr<ResourceVO>& resource, int price) {
    return price > 0 && resource && resource->currentCount() >= price;
}

/// Can all that a cell promises be read, and are there such resources? What actions do is known only afterwards.
bool CanBeGiven(const std::string& rewards) {
    if (rewards.empty()) return true;
    bool isSound = false;
    engine::Guarded("the rewards of an offer", [&] {
        const auto expression = ExpressionEngine::Instance().parse(rewards);
        isSound = expression != nullptr;
        // An expression of another kind counts as sound once it is parsed. A null one leaves here
        // too, with isSound false.
        if (!dynamic_cast<const ResourceExpression*>(expression.get())) return;
        const auto result = expression->execute(ExpressionOptions::GET_AS_REQUIREMENTS);
        const auto& named = *result->requirementsResult;
        // Terms that can't be read are left out of it.
        const auto terms =
            engine::text::Split(engine::text::Replace(rewards, " ", ""), ";", engine::text::Empty::Drop);
        // "5*coins;2*keys" has two terms and must name two resources. If one term can't be read,
        // only one is named and the offer is refused before anything is paid.
        isSound = named.size() == terms.size() &&
                  std::ranges::all_of(named, [](const auto& one) { return one.vo != nullptr; });
    });
    if (!isSound) engine::Log::Error("An offer isn't sold, for its rewards can't be given: \"{}\"", rewards);
    return isSound;
}

}  // namespace

bool PurchasableVO::softAvailable() const { return Suffices(softResource, softCount); }
bool PurchasableVO::hardAvailable() const { return Suffices(hardResource, hardCost); }

bool PurchasableVO::requirementMet() const {
    if (requirements.empty()) return true;
    const auto result = Evaluate(requirements, ExpressionOptions::TEST);
    if (!result) return false;
    // A comparison of variables names no resources.
    if (!result->requirementsResult) return result->boolResult;
    return std::ranges::all_of(*result->requirementsResult, &ResourceRequirement::isMet);
}

void PurchasableVO::grantPurchase() const { Evaluate(rewards, ExpressionOptions::GRANT_RESOURCES); }

void PurchasableVO::SoftPurchase() const {
    if (!softAvailable() || softCost.empty() || !CanBeGiven(rewards)) return;
    // The check above used softCount, but what is taken is what softCost says. Rewards follow only
    // when the engine reports the payment as done.
    const auto paid = Evaluate(softCost, ExpressionOptions::REVOKE_RESOURCES);
    if (paid && paid->boolResult) grantPurchase();
}

void PurchasableVO::HardPurchase() const {
    if (!hardAvailable() || !CanBeGiven(rewards)) return;
    // Can't go below 0, as hardAvailable() has just compared the two. Listeners and milestones run
    // inside this call, before the rewards arrive.
    hardResource->SetCurrentCount(hardResource->currentCount() - hardCost);
    grantPurchase();
}

}  // namespace game
