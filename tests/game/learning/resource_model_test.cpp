/*
 * Checks the player's counted resources and what acts on them: milestones that run an action at a
 * threshold, and offers that trade a price for rewards. The model finds its records by table and
 * id, while each resource's count is written to the save under its bare id. Setting a count also
 * judges the milestones tied to it, so one write can change other counts. Prices, rewards,
 * requirements and actions are short texts such as "1*key" or "level>=3", and one that can't be
 * read must leave the counts untouched.
 */
#include "game/learning/resources/resource_model.h"

#include "game/core/store/vars.h"
#include "game/learning/activities/progress.h"
#include "game/learning/expressions/global_var_service.h"
#include "game/learning/qrt_model.h"
#include "game/learning/resources/inventory_doober_data.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class ResourceModelTest : public GameTest {
public:
    // Registers the resource first and then sets its count, so the resource is already in the
    // model when the change is announced.
    std::shared_ptr<ResourceVO> Add(const std::string& id, int count = 0) {
        const auto resource = std::make_shared<ResourceVO>(id);
        model.createResource(resource);
        resource->SetCurrentCount(count);
        return resource;
    }
    std::shared_ptr<PurchasableVO> AddOffer(const std::string& id) {
        // An offer added under an id that is already used replaces the former one.
        return model.purchasables[id] = std::make_shared<PurchasableVO>(id);
    }

    ResourceModel& model = ResourceModel::Instance();
};

TEST_F(ResourceModelTest, CountsNeverFallBelowZeroAndNeverOverflow) {
    const auto coins = Add("coins");
    // With isTest set, the call tells whether the change is possible and leaves the count alone. A
    // debt is refused whole: 3 less 5 stays 3 and doesn't become 0. A gain beyond INT_MAX is
    // capped and still counts as done. INT_MIN is there because it can't be negated within an int.
    const struct {
        int count, delta;
        bool isTest, isDone;
        int after;
    } cases[] = {{3, -5, true, false, 3},      {3, -5, false, false, 3}, {5, -5, true, true, 5},
                 {5, -5, false, true, 0},      {5, 2, false, true, 7},   {INT_MAX, INT_MAX, false, true, INT_MAX},
                 {0, INT_MIN, false, false, 0}};
    for (const auto& [count, delta, isTest, isDone, after] : cases) {
        coins->SetCurrentCount(count);
        EXPECT_EQ(model.modifyResource("coins", delta, isTest), isDone) << count << " " << delta;
        EXPECT_EQ(PersistenceModel::main().getInt("coins"), after) << count << " " << delta;
    }
    EXPECT_FALSE(model.modifyResource("nothing", 1, false));
    // An unknown resource gives -1, which can't be confused with a count of zero.
    EXPECT_EQ(model.getResourceValue("nothing"), -1);
    EXPECT_THAT(TakeLog(LogLevel::Error),
                ElementsAre("Could not find resource: nothing", "Could not find resource: nothing"));
}

TEST_F(ResourceModelTest, ChangesOfTheInventoryAreShown) {
    Add("coins");
    const auto key = Add("key");
    key->isInventory = true;
    model.modifyResource("coins", 1, false);
    // Neither a change of a resource outside the inventory nor a mere test of one inside it may be
    // shown.
    model.modifyResource("key", 2, true);
    EXPECT_EQ(globals.Get<InventoryDooberData>(Vars::Inventory::DOOBER)->resource, nullptr);
    model.modifyResource("key", 2, false);
    const auto shown = globals.Get<InventoryDooberData>(Vars::Inventory::DOOBER);
    EXPECT_EQ(shown->resource, key);
    EXPECT_EQ(shown->count, 2);
}

TEST_F(ResourceModelTest, RecordsAreFoundByTable) {
    const auto coins = Add("coins");
    // The id is taken, so the second attempt is refused.
    EXPECT_FALSE(model.createResource(coins));
    // Ids need to be unique within a table only, so a progression may share the id of a resource.
    const auto progression = model.progressions.emplace_back(std::make_shared<ProgressionVO>("coins"));
    EXPECT_EQ(model.getVOByID("coins", "resource"), coins);
    EXPECT_EQ(model.getVOByID("coins", "resources"), coins);
    EXPECT_EQ(model.getVOByID("coins", "progression"), progression);
    // Table names are matched with their case, and an unknown one gives null without an error.
    EXPECT_EQ(model.getVOByID("coins", "Resources"), nullptr);
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
    EXPECT_EQ(model.getVOByID("", "resource"), nullptr);
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("getVOByID(): Table ID and Table Name must not be empty"));
    // Despite its name, this call empties the resources too.
    model.ClearPurchasables();
    EXPECT_EQ(model.getVOByID("coins", "resource"), nullptr);
}

TEST_F(ResourceModelTest, AMilestoneRunsItsActionOnceItIsReached) {
    const auto stamps = Add("stamps"), level = Add("level");
    // The steps are added out of order on purpose.
    for (const auto& [id, threshold] : {std::pair("rank_2", 3), {"rank_1", 1}, {"rank_3", 6}}) {
        const auto step = model.progressions.emplace_back(std::make_shared<ProgressionVO>(id));
        step->sourceResourceValue = "stamps";
        step->sourceThreshold = threshold;
        // The sixth character of the id is its digit, so rank_2 gets the action
        // "set_resource(level,2)".
        step->onCompleteActions = std::string("set_resource(level,") + id[5] + ")";
    }
    // Going from 1 to 7 passes the thresholds 3 and 6 in one step. The level must end at 3, so the
    // action of rank_3 has to run after that of rank_2.
    for (const auto& [count, expected] : {std::pair(0, 0), {1, 1}, {7, 3}}) {
        stamps->SetCurrentCount(count);
        EXPECT_EQ(level->currentCount(), expected) << count;
    }
    // The 9 is a marker: any milestone that ran again on the way from 0 to 8 would overwrite it.
    level->SetCurrentCount(9);
    stamps->SetCurrentCount(0);
    stamps->SetCurrentCount(8);
    EXPECT_EQ(level->currentCount(), 9) << "they were reached before";
}

TEST_F(ResourceModelTest, AMilestoneWhoseConditionChangesCountsIsReachedOnce) {
    const auto stamps = Add("stamps"), level = Add("level");
    const auto step = model.progressions.emplace_back(std::make_shared<ProgressionVO>("first"));
    step->sourceResourceValue = "stamps";
    step->sourceThreshold = 1;
    // This criterion has the form of a grant, not of a comparison, so judging the milestone can
    // change the very count that set it off. The level must still end at 1, which means that the
    // action ran a single time.
    step->validCriteria = "1*stamps";
    step->onCompleteActions = "1*level";
    stamps->SetCurrentCount(1);
    EXPECT_TRUE(step->isAchieved());
    EXPECT_EQ(level->currentCount(), 1);
}

TEST_F(ResourceModelTest, AFlagIsGrantedAndSaved) {
    ResourceModel::GrantResource("lesson2", 1);
    EXPECT_EQ(globals.Get<int>("progress.resources.lesson2"), 1);
    // A flag is saved as text under its full key, whereas a count is saved as a number under the
    // bare id.
    EXPECT_EQ(PersistenceModel::main().getString("progress.resources.lesson2"), "1");
    EXPECT_EQ(PersistenceModel::main().getInt("lesson2"), 0) << "it is no count";
}

TEST_F(ResourceModelTest, TagsSetAResourceUp) {
    const auto p1 = AddOffer("p1"), p3 = AddOffer("p3");
    const auto coins = Add("coins"), gems = Add("gems");
    const auto& qrt = QRTModel::Instance();
    // The ids are split at the bars, trimmed, and the empty piece between the two bars is skipped.
    // A space before the parentheses of a tag does no harm.
    qrt.SetupResourceTags({"purchasable(p1| p3 ||p2) inventory ()", coins});
    EXPECT_THAT(coins->purchasables, ElementsAre(p1, p3));
    EXPECT_TRUE(coins->isInventory);
    EXPECT_EQ(model.hard, nullptr);
    // Setting up a resource again starts afresh, which is why its earlier offers are gone below.
    qrt.SetupResourceTags({"hard()", coins});
    // The first hard currency stays and the second is refused with an error.
    qrt.SetupResourceTags({"hard()", gems});
    EXPECT_THAT(coins->purchasables, IsEmpty());
    EXPECT_EQ(model.hard, coins);
    EXPECT_FALSE(gems->isInventory);
    qrt.SetupResourceTags({"hard", nullptr});
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Cannot have 2 hard currencies. Existing: coins New: gems",
                                                      "ResourceTagSet must contain valid ResourceVO"));
}

TEST_F(ResourceModelTest, ACurrencyAndWhatSellsItGoTogether) {
    const auto add = [&]() -> std::weak_ptr<ResourceVO> {
        const auto gold = Add("gold");
        gold->purchasables = {AddOffer("gold10")};
        // The currency now holds the offer and the offer holds the currency. Two shared pointers
        // in a ring keep each other alive until one of them is cut.
        gold->purchasables[0]->hardResource = gold;
        return gold;
    };
    // The weak pointer watches without owning, so it expires only if clearing the model really
    // breaks the ring.
    const auto gone = add();
    model.ClearPurchasables();
    EXPECT_TRUE(gone.expired());
    // This one goes with the application, or the leak check finds it.
    add();
}

TEST_F(ResourceModelTest, AnOfferTradesAllOrNothing) {
    const auto coins = Add("coins"), gems = Add("gems"), keys = Add("key"), level = Add("level", 2);
    const auto offer = AddOffer("offer");
    offer->softCost = "50*coins";
    offer->softCount = 50;
    offer->softResource = coins;
    offer->hardCost = 5;
    offer->hardResource = gems;
    offer->rewards = "1*key;10*level";
    // Each row gives both balances, the way of paying and what is left. 60 coins less the price of
    // 50 leave 10 and bring a key. With 40 coins the soft purchase does nothing, and the 9 gems
    // aren't used in their place.
    const struct {
        int coins, gems;
        void (PurchasableVO::*purchase)() const;
        int coinsAfter, gemsAfter, keysAfter;
    } cases[] = {{60, 0, &PurchasableVO::SoftPurchase, 10, 0, 1},
                 {40, 9, &PurchasableVO::SoftPurchase, 40, 9, 0},
                 {0, 5, &PurchasableVO::HardPurchase, 0, 0, 1},
                 {99, 4, &PurchasableVO::HardPurchase, 99, 4, 0}};
    for (const auto& one : cases) {
        coins->SetCurrentCount(one.coins);
        gems->SetCurrentCount(one.gems);
        keys->SetCurrentCount(0);
        (*offer.*one.purchase)();
        EXPECT_EQ(coins->currentCount(), one.coinsAfter);
        EXPECT_EQ(gems->currentCount(), one.gemsAfter);
        EXPECT_EQ(keys->currentCount(), one.keysAfter);
    }

    EXPECT_TRUE(offer->requirementMet());
    // The purchases above also granted levels, 10 each time, so the count is set back before the
    // requirement is tried.
    level->SetCurrentCount(2);
    offer->requirements = "level>=3";
    EXPECT_FALSE(offer->requirementMet());
    level->SetCurrentCount(3);
    EXPECT_TRUE(offer->requirementMet());
    offer->requirements = "level>=three";
    EXPECT_FALSE(offer->requirementMet()) << "what can't be read isn't met";
    // A name in brackets is read from the global variables and not from the resources. The
    // resource stands at 3 and the variable at 2, so "[level]>=3" fails where "level>=3" was met.
    GlobalVarService::Instance().Set("level", 2);
    offer->requirements = "[level]>=3";
    EXPECT_FALSE(offer->requirementMet());
    offer->requirements = "[level]>=2";
    EXPECT_TRUE(offer->requirementMet());
}

TEST_F(ResourceModelTest, NobodyPaysForWhatCantBeGiven) {
    const auto coins = Add("coins", 60), gems = Add("gems", 5), keys = Add("key");
    const auto offer = AddOffer("offer");
    offer->softCost = "50*coins";
    offer->softCount = 50;
    offer->softResource = coins;
    offer->hardCost = 5;
    offer->hardResource = gems;
    // In turn: an unknown id, a count that is no number, a missing sign, the same reward twice, a
    // missing count, and a good reward followed by an unknown one. The whole list has to be
    // readable before anything is paid or given, so even the good part of the last brings no key.
    for (const char* rewards : {"1*kye", "one*key", "1*key;2gems", "1*key;1*key", "key", "1*key;1*lock"}) {
        SCOPED_TRACE(rewards);
        offer->rewards = rewards;
        offer->SoftPurchase();
        offer->HardPurchase();
        EXPECT_EQ(coins->currentCount(), 60);
        EXPECT_EQ(gems->currentCount(), 5);
        EXPECT_EQ(keys->currentCount(), 0);
    }
    // A listener that fails when it hears of the price doesn't cost the reward.
    dispatcher.AddListener(ResourceVO::COUNT_CHANGED,
                           Globals::BlindOnChange::Of([] { throw std::runtime_error("a listener failed"); }));
    // The blank piece after the last semicolon is ignored and doesn't spoil the list.
    offer->rewards = "1*key; ";
    offer->SoftPurchase();
    EXPECT_EQ(coins->currentCount(), 10);
    EXPECT_EQ(keys->currentCount(), 1);
}

TEST_F(ResourceModelTest, AProgressionTiesTwoResources) {
    const auto coins = Add("coins", 5);
    ProgressionVO progression("p");
    progression.sourceResourceValue = "coins";
    progression.targetResourceValue = "nothing";
    EXPECT_EQ(progression.sourceResource(), coins);
    EXPECT_EQ(progression.targetResource(), nullptr);
    // No criterion at all counts as met, while a bare name without a comparison doesn't.
    for (const auto& [criteria, isValid] :
         {std::pair("", true), {"coins>=5", true}, {"coins>5", false}, {"coins", false}}) {
        progression.validCriteria = criteria;
        EXPECT_EQ(progression.isValid(), isValid) << criteria;
    }
    EXPECT_FALSE(progression.isAchieved());
    progression.SetIsAchieved(true);
    // The achievement is saved under the progression's own id, so it outlasts the session.
    EXPECT_EQ(PersistenceModel::main().getInt("p"), 1);
    // Without an action this does nothing; the second call, with one, sets the coins to 1.
    progression.performOnCompleteActions();
    progression.onCompleteActions = "set_resource(coins,1)";
    progression.performOnCompleteActions();
    EXPECT_EQ(coins->currentCount(), 1);
}

}  // namespace
