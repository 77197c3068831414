#pragma once

#include "game/learning/expressions/expression.h"
#include "game/learning/resources/resource_model.h"

namespace game {

/// The base of what can be locked: activities and objectives.
class BramItemBaseVO : public Common::BaseVO {
public:
    using BaseVO::BaseVO;

    std::string name;
    std::string iconURL;
    /// Black and white, for as long as it is locked.
    std::string bwIconURL;
    /// None until a view loads it.
    std::shared_ptr<engine::Texture> icon;
    /// An expression, or the id of a flag: "lesson2" asks for "progress.resources.lesson2" above 0. One that can't be
    /// evaluated is logged, and asks for nothing.
    std::string unlock;
    std::string description;
    List<std::string> errors;
    float rating = 0;
    /// What it opens, and with what.
    std::string module;
    std::string moduleArgs;

    /// What is missing to unlock it. An expression like "5*coins" adds five coins each time.
    List<ResourceRequirement> GetNeededResources() const;
    /// Is nothing missing, or are all locks off?
    bool IsOwned() const;
    /// All that it asks for, tested as a price; none when it is open to everybody.
    std::optional<List<ResourceRequirement>> getUnlockRequirements() const;
    /// The offers for the first thing that is missing and can be bought.
    List<std::shared_ptr<PurchasableVO>> getPurchaseOptions() const;
    static List<std::shared_ptr<PurchasableVO>> getPurchaseOptions(const List<ResourceRequirement>& requirements);
    /// The first of these offers, or none.
    std::shared_ptr<PurchasableVO> getPurchasable() const;
    /// One thing is missing, and it can be bought.
    bool IsPurchasableNow() const;
    /// Does anything that can be bought stand in the way?
    bool RequiresPurchase() const;
    /// Of the first offer, in its soft resource.
    bool canAfford() const;
    int cost() const;
    std::optional<std::string> costIcon() const { return CostIcon(&ResourceVO::iconURL); }
    std::optional<std::string> disabledCostIcon() const { return CostIcon(&ResourceVO::disabledIconURL); }

protected:
    /// For an unlock cell that is the id of a flag.
    bool HasUnlockFlag() const;

private:
    std::optional<List<ResourceRequirement>> Evaluate(ExpressionOptions options) const;
    std::optional<std::string> CostIcon(std::string ResourceVO::*url) const;
};

}  // namespace game
