/*
 * Checks how an item's unlock text decides whether it counts as owned, whether it can be bought
 * and at what price. The fixture registers coins, keys and medals with the shared model and gives
 * keys a way to be bought but medals none. A test sets the unlock text and the counts or flags
 * first, then asks the item.
 */
#include "game/learning/activities/progress.h"
#include "game/learning/expressions/global_var_service.h"
#include "game/learning/resources/bram_item_base_vo.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class BramItemTest : public GameTest {
public:
    BramItemTest() {
        for (const auto& resource : {coins, keys, medals}) model.createResource(resource);
        offer->softResource = coins;
        offer->softCount = 5;
        coins->iconURL = "icons/coins";
        // The first entry is the one expected as the item's offer. Medals get no such list, so a
        // lack of medals can't be bought away.
        keys->purchasables = {offer, std::make_shared<PurchasableVO>("other")};
    }

    ResourceModel& model = ResourceModel::Instance();
    const std::shared_ptr<ResourceVO> coins = std::make_shared<ResourceVO>("coins"),
                                      keys = std::make_shared<ResourceVO>("keys"),
                                      medals = std::make_shared<ResourceVO>("medals");
    const std::shared_ptr<PurchasableVO> offer = std::make_shared<PurchasableVO>("offer");
    BramItemBaseVO item{"a1"};
};

TEST_F(BramItemTest, WhatIsMissingDecidesHowItOpens) {
    // With "medals>=1&&keys>=1" the keys call for a purchase, but the medals would still be
    // missing afterwards, so the item isn't purchasable now.
    const struct {
        const char* unlock;
        bool isOwned, isPurchasableNow, requiresPurchase, hasOffer;
    } cases[] = {
        {"", true, false, false, false},
        {"keys>=1", false, true, true, true},
        {"keys>=0", true, false, false, false},
        {"medals>=1", false, false, false, false},
        {"medals>=1&&keys>=1", false, false, true, true},
        {"nothing>=1&&keys>=1", false, false, false, true},
        {"-1*keys", false, true, true, true},
        // A plain word is a flag, which a resource of that name may sell.
        {"lesson2", false, false, false, false},
        {"keys", false, true, true, true},
        {"open", true, false, false, false},
        {"not-yet", false, false, false, false},
        {"wide-open", true, false, false, false},
        // What can't be read stays locked.
        {"keys>=many", false, false, false, false},
        {"[nobody]>=3", false, false, false, false},
        {"[level]>=3", false, false, false, false},
        {"[level]>=2", true, false, false, false},
    };
    GlobalVarService::Instance().Set("level", 2);
    // A flag's state is read from the globals under its Progress key. The hyphen in "wide-open"
    // must not turn it into an amount.
    for (const char* flag : {"open", "wide-open"}) globals.Set(Progress::Resource(flag), 1);
    for (const auto& [unlock, isOwned, isPurchasableNow, requiresPurchase, hasOffer] : cases) {
        // One item serves the whole table, so its answers must follow the text just set, not the
        // one before.
        item.unlock = unlock;
        EXPECT_EQ(item.IsOwned(), isOwned) << unlock;
        EXPECT_EQ(item.IsPurchasableNow(), isPurchasableNow) << unlock;
        EXPECT_EQ(item.RequiresPurchase(), requiresPurchase) << unlock;
        EXPECT_EQ(item.getPurchasable(), hasOffer ? offer : nullptr) << unlock;
        EXPECT_EQ(item.cost(), hasOffer ? 5 : 0) << unlock;
        EXPECT_EQ(item.costIcon(), hasOffer ? std::optional<std::string>("icons/coins") : std::nullopt) << unlock;
    }
}

TEST_F(BramItemTest, AFlagIsOneRequirement) {
    item.unlock = "lesson2";
    const auto needed = item.GetNeededResources();
    ASSERT_EQ(needed.size(), 1u);
    EXPECT_EQ(needed[0].vo, nullptr);
    EXPECT_EQ(needed[0].amount, 1);
    EXPECT_EQ(needed[0].operation, ">=");
    // Granting meets lesson2>=1: it leaves the list of needed resources but stays among the unlock
    // requirements, marked as met.
    ResourceModel::GrantResource("lesson2", 1);
    EXPECT_THAT(item.GetNeededResources(), IsEmpty());
    EXPECT_TRUE(item.getUnlockRequirements()->front().isMet);
}

TEST_F(BramItemTest, AllLocksCanBeOff) {
    item.unlock = "keys>=1";
    // No key is held here, so ownership can come from this switch alone.
    PersistenceModel::main().SetNoLocks(true);
    EXPECT_TRUE(item.IsOwned());
}

TEST_F(BramItemTest, AnOfferIsAffordableWithEnoughOfItsSoftResource) {
    item.unlock = "keys>=1";
    // The offer costs 5 coins: 4 are too few, exactly 5 suffice.
    coins->SetCurrentCount(4);
    EXPECT_FALSE(item.canAfford());
    coins->SetCurrentCount(5);
    EXPECT_TRUE(item.canAfford());
    EXPECT_THAT(item.getPurchaseOptions(), ElementsAre(offer, keys->purchasables[1]));
}

}  // namespace
