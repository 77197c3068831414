/*
 * Turns a wheel of twelve items by call, by finger and by mouse wheel, and checks which one is
 * centred and whether it comes to stand in the middle. A grid lays the items out in one column,
 * and the wheel moves them and reports to heard. Centered() names the new item at once, while its
 * place follows over the next frames, so the tests let time pass before they read where it stands.
 */
#include "engine/widgets/layout/wheel.h"

#include "engine/widgets/layout/grid.h"
#include "tests/engine/widgets/widgets_support.h"

using namespace engine;

namespace {

/// Twelve hours, 40 units each, of which three can be seen.
class WheelTest : public WidgetsTest {
public:
    WheelTest() {
        Panel& panel = content.Add<Panel>();
        panel.clips = true;
        panel.SetSize(100, 120);
        Grid& grid = items.Add<Grid>();
        grid.maxPerLine = 1;
        grid.cellHeight = 40;
        for (int hour = 1; hour <= 12; ++hour) Make(Format("{}", hour), {}, 100, 40, &items).object().Add<TouchArea>();
        wheel.onCentered.Add(Callback<void()>::Of([this] { heard.push_back(wheel.Centered()->Name()); }));
    }
    // The screen is 2 high and holds 720 units, so a factor of 360 gives the distance from the
    // middle in units.
    float At(const char* item) const { return items.Child(item)->Position().y * 360; }

    // The initialisers run in this order, so content must stand before wheel and items, which are
    // built on it.
    Object& content = Object::New("content", &root);
    Wheel& wheel = content.Add<Wheel>();
    Object& items = Object::New("items", &content);
    std::vector<std::string> heard;
};

TEST_F(WheelTest, StandsOnItsFirstItemAndTurnsToAnother) {
    app.Step();
    EXPECT_EQ(wheel.Centered()->Name(), "1");
    EXPECT_NEAR(At("1"), 0, 0.01);
    wheel.CenterOn(*items.Child("9"));
    EXPECT_EQ(wheel.Centered()->Name(), "9");
    app.Run(2);
    EXPECT_NEAR(At("9"), 0, 0.01);
    // Standing on the first item at the start isn't reported, nor are the items passed on the way.
    EXPECT_THAT(heard, testing::ElementsAre("9"));
}

TEST_F(WheelTest, CanBeSetBeforeItsItemsAreLaidOut) {
    wheel.CenterOn(*items.Child("5"));
    app.Run(2);
    EXPECT_EQ(wheel.Centered()->Name(), "5");
    EXPECT_NEAR(At("5"), 0, 0.01);
}

TEST_F(WheelTest, SnapsToTheNearestWhenItIsLetGo) {
    app.Step();
    Press({0, 0});
    Move({0, 50});
    Move({0, 90});
    // A drag of 90 is 90 / 40 = 2.25 items, nearest to the third.
    EXPECT_EQ(wheel.Centered()->Name(), "3");
    // The pause lets the finger come to rest, so that the release isn't taken for a flick.
    app.Run(0.5);
    Release({0, 90});
    app.Run(2);
    EXPECT_NEAR(At("3"), 0, 0.01);
    EXPECT_THAT(heard, testing::ElementsAre("2", "3"));

    // A flick goes further, but not past the last one.
    Press({0, 0});
    for (int i = 1; i <= 4; ++i) Move({0, 60.0f * float(i)});
    // The finger alone goes 240 / 40 = 6 items, from 3 to 9; the speed at the release has to carry
    // the wheel on to the end.
    Release({0, 240});
    app.Run(3);
    EXPECT_EQ(wheel.Centered()->Name(), "12");
    EXPECT_NEAR(At("12"), 0, 0.01);
    Input::Instance().FeedHover(Pixel({0, 0}));
    Input::Instance().FeedWheel(1);
    app.Run(2);
    EXPECT_NEAR(At("11"), 0, 0.01);
}

TEST_F(WheelTest, HoldsStillUnderAFingerAndThenSnaps) {
    app.Step();
    wheel.CenterOn(*items.Child("12"));
    app.Run(0.05);
    Press({0, 0});
    const float held = At("1");
    EXPECT_GT(held, 10);
    app.Run(0.5);
    EXPECT_EQ(At("1"), held);
    Release({0, 0});
    app.Run(2);
    EXPECT_NEAR(wheel.Centered()->Position().y, 0, 1e-4);
    EXPECT_NE(wheel.Centered()->Name(), "12");
}

TEST_F(WheelTest, AnItemThatGoesLeavesTheMiddleToAnother) {
    app.Step();
    wheel.CenterOn(*items.Child("12"));
    app.Run(2);
    Destroy(items.Child("12"));
    app.Run(1);
    EXPECT_EQ(wheel.Centered()->Name(), "11");
    EXPECT_NEAR(At("11"), 0, 0.01);
}

}  // namespace
