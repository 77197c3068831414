/*
 * Feeds touches and keys to sliders and a scroll bar and checks the value that comes out. The
 * fixture puts a touch area, the bar under test and a foreground child on one object; places count
 * in units from the middle of the screen. The expected values follow from how far the finger can
 * travel along the bar.
 */
#include "engine/widgets/slider.h"

#include "engine/widgets/layout/scroll_bar.h"
#include "tests/engine/widgets/widgets_support.h"

using namespace engine;

namespace {

class SliderTest : public WidgetsTest {
public:
    template <class T>
    T& Bar(Vec2 place, int width, int height) {
        Object& object = Make("bar", place, width, height).object();
        object.Add<TouchArea>();
        T& bar = object.Add<T>();
        bar.foreground = Make("front", {}, 10, 10, &object);
        return bar;
    }
    void PressKey(Key key) {
        // Press and release each get a frame, so the next call counts as a fresh press.
        Input::Instance().FeedKey(key, true);
        app.Step();
        Input::Instance().FeedKey(key, false);
        app.Step();
    }
};

TEST_F(SliderTest, FollowsTheFinger) {
    Slider& slider = Bar<Slider>({100, 0}, 220, 40);
    slider.inset = 10;
    slider.thumb = Make("thumb", {}, 30, 50, &slider.object());
    // The inset leaves 200 of the 220 units, from x = 0 to 200, so 50 gives 0.25. A finger beyond
    // either end is held to 0 or 1.
    Press({50, 0});
    EXPECT_NEAR(slider.Value(), 0.25f, 1e-3);
    Move({150, 300});
    EXPECT_NEAR(slider.Value(), 0.75f, 1e-3);
    EXPECT_NEAR(WidgetBounds(slider.thumb->object(), root)->Center().x, 150, 0.51);
    Move({900, 0});
    EXPECT_EQ(slider.Value(), 1);
    Release({0, 0});
    EXPECT_EQ(slider.Value(), 0);
    slider.SetDirection(BarDirection::RightToLeft);
    Tap({50, 0});
    EXPECT_NEAR(slider.Value(), 0.75f, 1e-3);
    slider.SetEnabled(false);
    Tap({100, 0});
    EXPECT_NEAR(slider.Value(), 0.75f, 1e-3);
}

TEST_F(SliderTest, FollowsTheKeysWhileItIsSelected) {
    Slider& slider = Bar<Slider>({}, 200, 40);
    slider.steps = 4;
    PressKey(Key::Right);
    EXPECT_EQ(slider.Value(), 0);
    // The tap selects the slider and sets it to 0.5; with 4 steps a key then moves it by 0.25.
    Tap({0, 0});
    PressKey(Key::Right);
    EXPECT_EQ(slider.Value(), 0.75f);
    PressKey(Key::Left);
    PressKey(Key::Left);
    PressKey(Key::Up);
    EXPECT_EQ(slider.Value(), 0.25f);
    slider.SetDirection(BarDirection::RightToLeft);
    PressKey(Key::Left);
    EXPECT_EQ(slider.Value(), 0.5f);
}

TEST_F(SliderTest, AScrollBarIsHeldByItsHandle) {
    ScrollBar& bar = Bar<ScrollBar>({}, 20, 200);
    EXPECT_FALSE(bar.Get<Widget>()->IsEnabled()) << "all is in sight";
    Tap({0, -50});
    EXPECT_EQ(bar.Value(), 0);
    bar.SetSize(0.25f);
    EXPECT_TRUE(bar.Get<Widget>()->IsEnabled());
    const auto handle = [&] { return *WidgetBounds(bar.foreground->object(), root); };
    EXPECT_NEAR(handle().Top(), 100, 0.51);
    EXPECT_NEAR(handle().height, 50, 0.51);
    // Taken near its lower end, it stays under the finger.
    Press({0, 60});
    EXPECT_EQ(bar.Value(), 0);
    // The handle is 0.25 * 200 = 50 high, and its middle travels 150 units, from 75 down to -75.
    // Taken at 60, it keeps the finger 15 below its middle, so a finger at 0 puts the middle at
    // 15: (75 - 15) / 150 = 0.4.
    Move({0, 0});
    EXPECT_NEAR(handle().y, -10, 0.51);
    EXPECT_NEAR(bar.Value(), 0.4f, 1e-3);
    Release({0, -200});
    EXPECT_EQ(bar.Value(), 1);
    EXPECT_NEAR(handle().y, -100, 0.51);
    // Beside it, its middle jumps there.
    Tap({0, 0});
    EXPECT_NEAR(bar.Value(), 0.5f, 1e-3);
    // The smallest handle can still be held.
    bar.SetSize(0.001f);
    EXPECT_NEAR(handle().height, 20, 0.51);
}

}  // namespace
