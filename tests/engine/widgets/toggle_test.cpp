/*
 * Turns toggles by touch, by key and by call, and checks their state and what they report. Each
 * toggle made here writes its name with + or - into heard from its change notice, so the order of
 * changes within a group can be compared too.
 */
#include "engine/widgets/toggle.h"

#include "tests/engine/widgets/widgets_support.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class ToggleTest : public WidgetsTest {
public:
    // Hides the base class's Make, which is why that one is called by its full name. The notice
    // asks Toggle::Current() who changed, so one and the same callback serves whichever toggle is
    // made.
    Toggle& Make(std::string_view name, Vec2 place, int group) {
        Object& object = WidgetsTest::Make(name, place, 50, 50).object();
        object.Add<TouchArea>();
        Toggle& toggle = object.Add<Toggle>();
        toggle.group = group;
        toggle.onChange.Add(Callback<void()>::Of(
            [this] { heard.push_back(Toggle::Current()->Name() + (Toggle::Current()->IsSet() ? "+" : "-")); }));
        return toggle;
    }
    std::vector<std::string> heard;
};

TEST_F(ToggleTest, AClickTurnsIt) {
    Toggle& toggle = Make("a", {}, 0);
    toggle.onLook = Object::New("on", &toggle.object());
    toggle.offLook = Object::New("off", &toggle.object());
    Tap({0, 0});
    EXPECT_TRUE(toggle.IsSet());
    EXPECT_TRUE(toggle.onLook->IsActive());
    EXPECT_FALSE(toggle.offLook->IsActive());
    Input::Instance().FeedKey(Key::Space, true);
    app.Step();
    EXPECT_FALSE(toggle.IsSet());
    EXPECT_FALSE(toggle.onLook->IsActive());
    Input::Instance().FeedKey(Key::Space, true);
    app.Step();
    EXPECT_THAT(heard, ElementsAre("a+", "a-")) << "a key that is held turns it once";
    // It is already off, so nothing is reported.
    toggle.Set(false);
    EXPECT_EQ(heard.size(), 2u);
}

TEST_F(ToggleTest, InAGroupAtMostOneIsOn) {
    Toggle& a = Make("a", {-100, 0}, 1);
    Toggle& b = Make("b", {0, 0}, 1);
    Toggle& other = Make("other", {100, 0}, 2);
    other.Set(true);
    a.Set(true);
    // Drops the reports of the setup, so that the list shows the tap alone.
    heard.clear();
    Tap({0, 0});
    EXPECT_THAT(heard, ElementsAre("a-", "b+"));
    EXPECT_TRUE(other.IsSet());
    Tap({0, 0});
    EXPECT_TRUE(b.IsSet()) << "a tab stays chosen";
    b.canBeNone = true;
    Tap({0, 0});
    EXPECT_FALSE(b.IsSet());
    // One on a hidden page gives way too.
    b.Set(true);
    b.object().SetActive(false);
    a.Set(true);
    b.object().SetActive(true);
    EXPECT_FALSE(b.IsSet());
}

}  // namespace
