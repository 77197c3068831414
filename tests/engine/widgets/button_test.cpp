/*
 * Checks a Button from touch to callback: how pointers lead to clicks, and how its state shows in
 * the colour and shift of its widget. Touches go in through the helpers of WidgetsTest at places
 * in UI units, and callbacks note what they hear in the fixture. A button here sits at the centre
 * and is 100 units wide, so {0, 0} hits it and {300, 0} misses it.
 */
#include "engine/widgets/button.h"
#include "tests/engine/widgets/widgets_support.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class ButtonTest : public WidgetsTest {
public:
    // Gives three states a colour of their own, so the colour alone tells which one shows. The
    // normal state has none: it is the widget's own colour.
    Button& Add(std::string_view name) {
        Object& object = Make(name, {0, 0}, 100, 100).object();
        object.Add<TouchArea>();
        Button& button = object.Add<Button>();
        button.hover = Color::Hex(0x111111);
        button.pressed = Color::Hex(0x222222);
        button.disabled = Color::Hex(0x333333);
        return button;
    }
    std::vector<std::string> clicked;
    // Button::Current() is set only while a click is being delivered. It says which button was
    // clicked and is null again afterwards.
    void First() { clicked.push_back("first " + Button::Current()->Name()); }
    void Second() { clicked.push_back("second"); }
};

TEST_F(ButtonTest, CallsItsListInOrder) {
    Button& button = Add("ok");
    button.onClick.Add(Bind<&ButtonTest::First>(this));
    button.onClick.AddOnce(Bind<&ButtonTest::Second>(this));
    // The same method of the same object counts as the same callback, so "second" is heard once
    // per click.
    button.onClick.AddOnce(Bind<&ButtonTest::Second>(this));
    Tap({0, 0});
    EXPECT_THAT(clicked, ElementsAre("first ok", "second"));
    EXPECT_EQ(Button::Current(), nullptr);
    // Set replaces the whole list, so "first" is no longer heard.
    button.onClick.Set(Bind<&ButtonTest::Second>(this));
    clicked.clear();
    Tap({0, 0}, -1);
    // Pointer -1 clicks and pointer -2 doesn't, so two taps give one "second".
    Tap({0, 0}, -2);
    EXPECT_THAT(clicked, ElementsAre("second"));
    button.SetEnabled(false);
    Tap({0, 0});
    // Disabled, the button ignores a click from code as well as a tap.
    button.Click();
    EXPECT_EQ(clicked.size(), 1u);
}

TEST_F(ButtonTest, ShowsItsState) {
    Button& button = Add("ok");
    Widget& widget = *button.Get<Widget>();
    const Color first = widget.GetColor();
    EXPECT_EQ(button.GetState(), Button::State::Normal);
    Input::Instance().FeedHover(Pixel({0, 0}));
    app.Step();
    EXPECT_EQ(button.GetState(), Button::State::Hover);
    EXPECT_EQ(widget.GetColor(), button.hover);
    button.sink = 4;
    Press({0, 0}, -1);
    app.Run(0.1);
    EXPECT_EQ(button.GetState(), Button::State::Pressed);
    EXPECT_EQ(widget.GetColor(), button.pressed);
    EXPECT_EQ(widget.ContentShift(), Vec2(0, -4));
    // Disabling it while it is held takes effect at once, without a step, and the content goes
    // back up from its shift of -4.
    button.SetEnabled(false);
    EXPECT_EQ(button.GetState(), Button::State::Disabled);
    EXPECT_EQ(widget.GetColor(), button.disabled);
    EXPECT_EQ(widget.ContentShift(), Vec2());
    Release({0, 0}, -1);
    // The pointer has to leave first; otherwise the enabled button would show its hover colour and
    // not its own.
    Input::Instance().FeedHover(Pixel({300, 0}));
    app.Step();
    button.SetEnabled(true);
    EXPECT_EQ(widget.GetColor(), first);
    // Hidden and shown again, it isn't held any more.
    Press({0, 0});
    button.object().SetActive(false);
    button.object().SetActive(true);
    EXPECT_EQ(button.GetState(), Button::State::Normal);
}

TEST_F(ButtonTest, LooksAsItIsWhenItIsSeenAgain) {
    Button& button = Add("ok");
    for (const bool isOn : {false, true}) {
        button.object().SetActive(false);
        // The change happens while the button is hidden, so it has to take on the right colour
        // when it is shown.
        button.SetEnabled(isOn);
        button.object().SetActive(true);
        EXPECT_EQ(button.Get<Widget>()->GetColor(), isOn ? Color() : Color::Hex(0x333333));
    }
}

TEST_F(ButtonTest, LooksPressedOnlyWhileLettingGoWouldClickIt) {
    Button& button = Add("ok");
    Press({0, 0});
    EXPECT_EQ(button.GetState(), Button::State::Pressed);
    // Far outside its 100 units, letting go would not click. The press isn't lost, though: back at
    // 10 it looks pressed again.
    Move({400, 0});
    EXPECT_NE(button.GetState(), Button::State::Pressed);
    Move({10, 0});
    EXPECT_EQ(button.GetState(), Button::State::Pressed);
    Release({10, 0});
    EXPECT_NE(button.GetState(), Button::State::Pressed);
}

TEST_F(ButtonTest, MayDestroyItsScreen) {
    Button& button = Add("close");
    // Destroys the button and its list of callbacks while that list is being called. Nothing of
    // the button may be used after the callback returns.
    button.onClick.Add(Callback<void()>::Of([&] { DestroyNow(&root); }));
    Tap({0, 0});
    app.Step();
    EXPECT_TRUE(TakeLog(LogLevel::Exception).empty());
}

}  // namespace
