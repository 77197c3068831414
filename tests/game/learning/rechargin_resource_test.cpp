/*
 * Checks an energy store that refills with time and whose state is one saved number, the moment at
 * which it will be full. Charges, the wait for the next one and the displayed texts are worked out
 * from that moment and the clock, so the tests set the two and read the rest. Until the sheet says
 * otherwise, there are 5 charges of 1800 seconds each.
 */
#include "game/learning/resources/rechargin_resource.h"

#include "game/learning/resources/resource_model.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;

namespace {

constexpr int kNow = 1'700'000'000;

class RecharginResourceTest : public GameTest {
public:
    RecharginResourceTest() {
        // The extra half second shows that fractions are dropped: 65 seconds to go still read as
        // 65.
        Clock::Instance().SetWallClock(DateTime::FromUnixSeconds(kNow + 0.5));
        globals.Set("sheet.strings.energy_full.text", "full");
    }
    void SetFullIn(int seconds) { globals.Set("game.energy_recharge_time", kNow + seconds); }
    std::string Text(const char* name) { return globals.Get<std::string>(std::string("game.energy.") + name); }

    RecharginResource& energy = *ResourceModel::Instance().Energy;
};

TEST_F(RecharginResourceTest, EverythingFollowsFromTheMomentAtWhichItIsFull) {
    EXPECT_TRUE(energy.IsFull()) << "a fresh save";
    // Charges are 5 less the started spans of 1800 seconds, and the next wait is the remainder.
    // For 2000 seconds two spans have started, leaving 3 charges and a wait of 200, shown as "3 :
    // 20". A distant moment isn't clamped: 100 spans give -95.
    const struct {
        int seconds, charges, next;
        const char* text;
    } cases[] = {
        {-1, 5, 0, "full"},     {0, 5, 0, "full"},        {65, 4, 65, "1 : 05"},         {1799, 4, 1799, "29 : 59"},
        {1800, 4, 0, "0 : 00"}, {2000, 3, 200, "3 : 20"}, {100 * 1800, -95, 0, "0 : 00"}};
    for (const auto& [seconds, charges, next, text] : cases) {
        SetFullIn(seconds);
        EXPECT_EQ(energy.value(), charges) << seconds;
        EXPECT_EQ(Text("value"), std::to_string(charges)) << seconds;
        EXPECT_EQ(energy.GetTimeToNextCharge(), next) << seconds;
        EXPECT_EQ(Text("seconds"), text) << seconds;
        EXPECT_EQ(globals.Get<bool>("game.energy.isNotFull"), seconds > 0) << seconds;
    }
    EXPECT_EQ(PersistenceModel::main().getInt("game.energy_recharge_time"), kNow + 100 * 1800);
}

TEST_F(RecharginResourceTest, ItRechargesWithTimeAndAwards) {
    SetFullIn(2000);
    // One charge brings the moment 1800 seconds nearer, from 2000 to 200.
    energy.award(1);
    EXPECT_EQ(energy.timeWhenFullEpochSeconds(), kNow + 200);
    EXPECT_EQ(energy.value(), 4);
    std::vector<std::string> heard;
    globals.AddListener(
        "game.energy.value",
        Callback<void(const std::string&)>::Of([&](const std::string& value) { heard.push_back(value); }), false);
    Clock::Instance().SetWallClock(DateTime::FromUnixSeconds(kNow + 201));
    // No key was written, only time has passed, so it takes a poll for the listener to hear the
    // new value.
    globals.Poll();
    EXPECT_THAT(heard, ElementsAre("5"));
    energy.award(1);
    EXPECT_EQ(energy.timeWhenFullEpochSeconds(), kNow + 200) << "it is full";
}

TEST_F(RecharginResourceTest, FillingIsAnnounced) {
    int heard = 0;
    dispatcher.AddListener(RecharginResource::CHANGE, Callback<void()>::Of([&] { ++heard; }));
    SetFullIn(9000);
    energy.Fill();
    EXPECT_TRUE(energy.IsFull());
    EXPECT_EQ(heard, 1);
}

TEST_F(RecharginResourceTest, TheSheetSetsItsLimits) {
    // "0" and the empty text are no usable limits, so the 3 set before them stays.
    for (const auto& [setting, max] : {std::pair("3", 3), {"0", 3}, {"", 3}, {"7", 7}}) {
        globals.Set("sheet.config.adv_energy_max.value", setting);
        EXPECT_EQ(energy.value(), max) << setting;
    }
    globals.Set("sheet.config.adv_energy_seconds.value", 60);
    SetFullIn(61);
    // 61 seconds are two started spans of 60, and 7 less 2 is 5.
    EXPECT_EQ(energy.value(), 5);
    // The full moment is still 61 seconds ahead, but with no time per charge it must count as full
    // and nothing may be divided by the zero.
    energy.setParams(4, 0);
    EXPECT_TRUE(energy.IsFull()) << "no time a charge";
    EXPECT_EQ(energy.value(), 4);
    EXPECT_EQ(energy.GetTimeToNextCharge(), 0);
    EXPECT_EQ(Text("seconds"), "full");
}

}  // namespace
