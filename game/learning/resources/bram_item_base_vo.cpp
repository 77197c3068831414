/*
 * Tells whether an item is unlocked and, if it isn't, what is missing and which offer would
 * provide it. `Evaluate` turns the `unlock` cell into a list of requirements, and the other
 * answers are drawn from that list. Nothing is cached here, so each call evaluates the cell anew.
 */
#include "game/learning/resources/bram_item_base_vo.h"

#include <algorithm>

#include "engine/text/text.h"
#include "game/core/store/globals.h"
#include "game/learning/activities/progress.h"
#include "game/learning/expressions/expression_engine.h"

namespace game {

namespace {

using Requirements = List<ResourceRequirement>;

/// A word, which may have hyphens: only an amount before "*" makes a price of it.
bool IsFlag(const std::string& unlock) {
    return !ExpressionEngine::IsExpression(engine::text::Replace(unlock, "-", ""));
}

bool IsPurchasable(const ResourceRequirement& requirement) { return requirement.vo && requirement.vo->isPurchasable(); }

}  // namespace

std::optional<Requirements> BramItemBaseVO::Evaluate(ExpressionOptions options) const {
    if (unlock.empty()) return std::nullopt;
    // A plain word becomes a single requirement of amount 1, which is met when the flag's value is
    // above 0.
    if (IsFlag(unlock))
        return Requirements{{ResourceModel::Instance().getResourceByID(unlock), 1, ">=", HasUnlockFlag()}};
    const auto result = ExpressionEngine::Instance().tryEvaluate(unlock, options);
    if (result && result->requirementsResult) return result->requirementsResult;
    // A comparison of variables names no resources, and what can't be read is not met.
    return Requirements{{nullptr, 1, ">=", result && result->boolResult}};
}

bool BramItemBaseVO::HasUnlockFlag() const { return Globals::Instance().Get<int>(Progress::Resource(unlock)) > 0; }

List<ResourceRequirement> BramItemBaseVO::GetNeededResources() const {
    // An item without an unlock cell has no requirements, so nothing is needed and it counts as
    // owned.
    auto needed = Evaluate(ExpressionOptions::ANY).value_or(Requirements());
    std::erase_if(needed, &ResourceRequirement::isMet);
    return needed;
}

bool BramItemBaseVO::IsOwned() const { return PersistenceModel::main().no_locks() || GetNeededResources().empty(); }

std::optional<List<ResourceRequirement>> BramItemBaseVO::getUnlockRequirements() const {
    return Evaluate(ExpressionOptions::TEST);
}

List<std::shared_ptr<PurchasableVO>> BramItemBaseVO::getPurchaseOptions() const {
    return getPurchaseOptions(getUnlockRequirements().value_or(Requirements()));
}

List<std::shared_ptr<PurchasableVO>> BramItemBaseVO::getPurchaseOptions(const List<ResourceRequirement>& requirements) {
    // The first unmet requirement that can be bought decides; the offers of later ones aren't
    // looked at.
    for (const ResourceRequirement& requirement : requirements)
        if (!requirement.isMet && IsPurchasable(requirement)) return requirement.vo->purchasables;
    return {};
}

std::shared_ptr<PurchasableVO> BramItemBaseVO::getPurchasable() const {
    const auto options = getPurchaseOptions();
    return options.empty() ? nullptr : options.front();
}

bool BramItemBaseVO::IsPurchasableNow() const {
    const auto needed = GetNeededResources();
    // Exactly one thing may be missing, since one purchase can't fill two gaps.
    return needed.size() == 1 && IsPurchasable(needed.front());
}

bool BramItemBaseVO::RequiresPurchase() const {
    const auto needed = GetNeededResources();
    // The first missing entry that has no resource or can be bought settles it. One that has a
    // resource but isn't for sale is passed over, so such an entry followed by a purchasable one
    // gives true, while an entry without a resource in front gives false.
    const auto decisive = std::ranges::find_if(
        needed, [](const ResourceRequirement& requirement) { return !requirement.vo || IsPurchasable(requirement); });
    return decisive != needed.end() && decisive->vo;
}

bool BramItemBaseVO::canAfford() const {
    const auto offer = getPurchasable();
    return offer && offer->softAvailable();
}

int BramItemBaseVO::cost() const {
    const auto offer = getPurchasable();
    return offer ? offer->softCount : 0;
}

std::optional<std::string> BramItemBaseVO::CostIcon(std::string ResourceVO::*url) const {
    const auto offer = getPurchasable();
    if (!offer || !offer->softResource) return std::nullopt;
    // The unary star binds tighter than ".*", so the resource is dereferenced first and `url` then
    // picks one of its texts.
    return *offer->softResource.*url;
}

}  // namespace game
