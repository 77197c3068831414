/*
 * Exercises a range of small view helpers: rolling counters, text measuring, turning, scrolling,
 * links, fading and the search for child objects. Each test builds the widgets it needs below the
 * UI root, adds the helper with its fields set, and advances the app so that the helper starts and
 * acts. Results are then read from the widgets themselves, from the log or from the browser.
 */
#include "engine/device/browser.h"
#include "engine/widgets/layout/scroll_view.h"
#include "game/ui/input/scroll_bar_helper.h"
#include "game/ui/loading_screen.h"
#include "game/ui/pictures/rotate_set_degrees.h"
#include "game/ui/pictures/transform_x.h"
#include "game/ui/popups/full_screen_collider.h"
#include "game/ui/popups/reset_message_list.h"
#include "game/ui/texts/auto_adjust_ui_label_background.h"
#include "game/ui/texts/hyper_link.h"
#include "game/ui/texts/tally_counter.h"
#include "game/ui/texts/ui_label_x.h"
#include "tests/game/ui/views_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;

namespace {

class WidgetUtilitiesTest : public ViewsTest {
public:
    TallyCounterPositions& MakeStrip(size_t digits) {
        auto& strip = Object::New("strip", &root).Add<TallyCounterPositions>();
        // Digit i stands at a height of 40 times i, so 9 is at 360 and an eleventh place, the
        // second zero, at 400.
        for (size_t i = 0; i < digits; ++i) strip.positions.push_back(int(i) * 40);
        strip.speed = 20;
        return strip;
    }
    static float Height(const TallyCounterPositions& strip) { return strip.object().LocalPosition().y; }
};

TEST_F(WidgetUtilitiesTest, ADigitStripRollsOnFromNineToTheSecondZero) {
    TallyCounterPositions& rolling = MakeStrip(11);
    TallyCounterPositions& plain = MakeStrip(10);
    for (TallyCounterPositions* strip : {&rolling, &plain}) strip->SetToPosition(9);
    app.Run(2);
    EXPECT_NEAR(Height(rolling), 360, 0.11f);
    // With eleven places the strip rolls on upward from 360 to the zero at 400; with ten it has to
    // go all the way back down.
    for (TallyCounterPositions* strip : {&rolling, &plain}) strip->SetToPosition(0);
    app.Step();
    EXPECT_GT(Height(rolling), 360);
    EXPECT_LT(Height(plain), 360);
    app.Run(2);
    // Exactly 0, unlike the other strip: from the second zero it is put back to the first, which
    // looks the same.
    EXPECT_EQ(Height(rolling), 0);
    EXPECT_NEAR(Height(plain), 0, 0.11f);
    // Ten places have indices 0 to 9, so both 10 and -1 are refused with an error.
    plain.SetToPosition(10);
    plain.SetToPosition(-1);
    EXPECT_THAT(TakeLog(LogLevel::Error),
                ElementsAre("Counter set to nonexistent index", "Counter set to nonexistent index"));
}

TEST_F(WidgetUtilitiesTest, ACounterShowsItsLastTwoDigits) {
    auto& counter = Object::New("counter", &root).Add<TallyCounter>();
    // Without its strips the counter logs an error and does nothing more.
    counter.SetValue(3);
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("TallyCounter missing assignments!"));
    counter.onesCounter = MakeStrip(11);
    counter.tensCounter = MakeStrip(11);
    app.Step();
    struct Case {
        int number;
        float tens, ones;
    };
    // Of 123 the last two digits show: 2 * 40 = 80 for the tens and 3 * 40 = 120 for the ones. A
    // number below ten shows a zero for its tens.
    for (const Case& one : {Case{7, 0, 280}, Case{123, 80, 120}, Case{40, 160, 0}}) {
        counter.setValue = one.number;
        app.Run(2);
        EXPECT_NEAR(Height(*counter.tensCounter), one.tens, 0.11f) << one.number;
        EXPECT_NEAR(Height(*counter.onesCounter), one.ones, 0.11f) << one.number;
    }
}

TEST_F(WidgetUtilitiesTest, ABackgroundIsAsLargeAsItsText) {
    auto& label = Make<Label>();
    label.SetText("Good morning");
    auto& sprite = Make<Sprite>("back", &label.object());
    With<AutoAdjustUILabelBackground>(sprite.object(),
                                      [](AutoAdjustUILabelBackground& v) { v.backgroundMargin = {20, 10}; });
    app.Step();
    const Vec3 text = UILabelX::GetTextBounds(label).Size();
    // The margin is added once to each dimension, not once for each side.
    EXPECT_NEAR(float(sprite.Width()), text.x + 20, 0.5f);
    EXPECT_NEAR(float(sprite.Height()), text.y + 10, 0.5f);
    // Kept to show that the background also shrinks: "Good" is narrower than "Good morning".
    const int width = sprite.Width();
    label.SetText("");
    app.Step();
    EXPECT_FALSE(sprite.IsEnabled());
    label.SetText("Good");
    app.Step();
    EXPECT_TRUE(sprite.IsEnabled());
    EXPECT_LT(sprite.Width(), width);
}

TEST_F(WidgetUtilitiesTest, ATurnGoesStepByStepPastAnyAngle) {
    Object& hand = Object::New("hand", &root);
    With<UIRotateSetDegrees>(hand);
    Object& wheel = Object::New("wheel", &root);
    With<RotateSetDegrees>(wheel, [](RotateSetDegrees& v) { v.rotateDegStep = {50, 0, 0}; });
    // Too short for the first turn, so the hand hasn't moved yet.
    app.Step(0.05);
    EXPECT_EQ(hand.LocalRotation(), Quat());
    for (int i = 1; i <= 4; ++i) {
        // Each step of 0.11 seconds brings exactly one turn: 30 degrees about z for the hand by
        // default, 50 about x for the wheel.
        app.Step(0.11);
        // Whole rotations are compared, since the wheel gets to 200 degrees, where its Euler
        // angles may read differently.
        EXPECT_LT(AngleBetween(hand.LocalRotation(), Quat::FromEuler({0, 0, float(i) * 30})), 0.1f) << i;
        EXPECT_LT(AngleBetween(wheel.LocalRotation(), Quat::FromEuler({float(i) * 50, 0, 0})), 0.1f) << i;
    }
    // The turns follow scaled time, so at a scale of 0 nothing moves however long the app runs.
    Clock::Instance().timeScale = 0;
    const Quat still = hand.LocalRotation();
    app.Run(1);
    EXPECT_EQ(hand.LocalRotation(), still);
}

TEST_F(WidgetUtilitiesTest, AFullScreenColliderFollowsTheScreen) {
    auto& area = Object::New("blocker", &root).Add<TouchArea>();
    With<FullScreenCollider>(area.object());
    Screen::Instance().Resize(1600, 720);
    app.Step();
    // Twice the screen in both directions, so its edges lie well outside.
    EXPECT_EQ(area.size, (Vec2{3200, 1440}));
    // An object without a touch area gets an error in the log instead of a size.
    With<FullScreenCollider>(Object::New("bare", &root));
    app.Step();
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("This component is meant to be used with a box collider."));
}

TEST_F(WidgetUtilitiesTest, ArrowsMoveAScrollBarByTenths) {
    auto& bar = Make("bar").object().Add<ScrollBar>();
    auto& down = Make("down").object().Add<Button>();
    auto& up = Make("up").object().Add<Button>();
    With<ScrollBarHelper>(bar.object(), [&](ScrollBarHelper& v) {
        v.upArrow = up;
        v.downArrow = down;
    });
    app.Step();
    // Two steps down and one up leave 0.1. Of the two that follow, the first reaches 0 and the
    // second must not go below it.
    down.Click();
    down.Click();
    up.Click();
    EXPECT_NEAR(bar.Value(), 0.1f, 1e-5f);
    up.Click();
    up.Click();
    EXPECT_EQ(bar.Value(), 0);
}

TEST_F(WidgetUtilitiesTest, AListBeginsAtItsTopWheneverItIsShown) {
    Object& screen = Object::New("screen", &root);
    Object& list = Object::New("list", &screen);
    list.Add<Panel>().SetSize(400, 200);
    auto& view = list.Add<ScrollView>();
    // The content is 900 high in a panel of 200, so there is room to scroll to 300.
    Make("content", &list).SetSize(400, 900);
    With<ResetMessageList>(screen);
    app.Run(0.1);
    view.MoveTo({0, 300}, 0);
    EXPECT_NEAR(view.Offset().y, 300, 1);
    // Hidden and shown again with no frame between, which is still enough to bring the list back
    // to its top.
    screen.SetActive(false);
    screen.SetActive(true);
    app.Run(0.1);
    EXPECT_NEAR(view.Offset().y, 0, 1);
}

TEST_F(WidgetUtilitiesTest, ATappedLinkOpensInTheBrowser) {
    auto& label = Make<Label>();
    label.SetText("Read [url=https://example.org/terms]the terms[/url]");
    label.SetAlignment(TextAlignment::Left);
    label.object().Add<TouchArea>();
    With<HyperLink>(label.object());
    app.Step();
    const auto middle = [&](int index) { return label.CharacterRect(index)->Center(); };
    Tap(middle(1));
    EXPECT_FALSE(Browser::Instance().IsOpen());
    // The bracket matters: in the address "terms" is followed by "]", so this finds the word that
    // is shown.
    Tap(middle(int(label.Text().find("terms["))));
    EXPECT_EQ(Browser::Instance().Address(), "https://example.org/terms");
}

TEST_F(WidgetUtilitiesTest, ALoadingScreenFadesOutAndIsGone) {
    auto& cover = Make<Sprite>();
    auto& fade = cover.object().Add<TweenAlpha>();
    // The fade stays off until FadeOut turns it on; otherwise the cover would begin to vanish at
    // once.
    fade.SetEnabled(false);
    fade.to = 0;
    fade.duration = 0.5f;
    auto& screen = With<LoadingScreen>(cover.object());
    app.Run(1);
    EXPECT_EQ(cover.Alpha(), 1);
    screen.FadeOut();
    // 0.3 of the 0.5 seconds leave the cover partly faded and still active. The next 0.3 pass the
    // end, and the object is switched off.
    app.Run(0.3);
    EXPECT_TRUE(cover.object().IsActive());
    EXPECT_LT(cover.Alpha(), 0.9f);
    app.Run(0.3);
    EXPECT_FALSE(cover.object().IsActive());
}

TEST_F(WidgetUtilitiesTest, ADescendantIsFoundByNameNearestFirst) {
    // One "hat" lies two levels down under "off", the other three levels down under "middle".
    Object& top = Object::New("top", &root);
    Object& off = Object::New("off", &top);
    Object& on = Object::New("on", &top);
    Object& inOff = Object::New("hat", &off);
    Object& middle = Object::New("middle", &on);
    Object& inOn = Object::New("hat", &middle);
    off.SetActive(false);
    middle.SetActive(false);
    EXPECT_EQ(TransformX::FindChildRecursively(top, "hat"), &inOff);
    // With the flag the inactive "off" is passed over, though "middle", inactive too but a level
    // deeper, is still searched.
    EXPECT_EQ(TransformX::FindChildRecursively(top, "hat", true), &inOn);
    EXPECT_EQ(TransformX::FindChildRecursively(top, "scarf"), nullptr);
    // A direct child wins over both deeper ones.
    Object& direct = Object::New("hat", &top);
    EXPECT_EQ(TransformX::FindChildRecursively(top, "hat", true), &direct);
}

TEST_F(WidgetUtilitiesTest, CharactersAreMeasuredWhereTheyAreDrawn) {
    auto& label = Make<Label>();
    label.SetAlignment(TextAlignment::Left);
    label.SetText("abc");
    const Bounds a = UILabelX::GetCharacterBoundsAtIndex(label, 0), c = UILabelX::GetCharacterBoundsAtIndex(label, 2);
    // The label is 400 wide around its own middle, so text aligned left begins at -200.
    EXPECT_NEAR(a.min.x, -200, 0.5f);
    EXPECT_LT(a.max.x, c.min.x);
    const Bounds all = UILabelX::GetCharacterBoundsBetweenIndices(label, 0, 2);
    EXPECT_EQ(all.min, a.min);
    EXPECT_EQ(all.max, c.max);
    EXPECT_NEAR(UILabelX::GetTextBounds(label).Size().x, all.Size().x, 0.5f);
    // The text has only three characters; an index past its end gives empty bounds at the origin
    // instead of failing.
    EXPECT_EQ(UILabelX::GetCharacterBoundsAtIndex(label, 9).Size(), Vec3());
    EXPECT_EQ(UILabelX::GetCharacterBoundsAtIndex(label, 9).Center(), Vec3());

    // Moving the label parts local from world places, so world bounds that ignored its position
    // would now be wrong.
    label.object().SetLocalPosition({100, 0, 0});
    const Vec3 world = UILabelX::GetCharacterWorldBoundsBetweenIndices(label, 0, 2).Center();
    EXPECT_LT(Distance(world, label.object().ToWorld(all.Center())), 1e-4f);
}

}  // namespace
