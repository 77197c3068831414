#pragma once

#include "game/learning/resources/resource_vo.h"

namespace game {

/// An offer: resources for a price in another resource, or in the hard currency.
class PurchasableVO : public Common::BaseVO {
public:
    using BaseVO::BaseVO;

    /// The text itself.
    std::string description;
    /// An expression with one resource, such as "50*coins", and what it says.
    std::string softCost;
    int softCount = 0;
    std::shared_ptr<ResourceVO> softResource;
    int hardCost = 0;
    std::shared_ptr<ResourceVO> hardResource;
    /// Expressions.
    std::string rewards;
    std::string requirements;
    std::string iconURL;
    bool best_value = false;

    /// Does the player have what it costs?
    bool softAvailable() const;
    bool hardAvailable() const;
    bool requirementMet() const;
    void grantPurchase() const;
    /// Without enough to pay with they do nothing.
    void SoftPurchase() const;
    void HardPurchase() const;
};

}  // namespace game
