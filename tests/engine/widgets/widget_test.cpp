/*
 * Checks where widgets stand and whether they are seen while the screen, their anchors, their
 * parents or an object they follow change. World places reach from -1 to 1 up the screen, and on a
 * screen 720 units high 360 units make 1, hence the factors of 360. Some tests read the result
 * right after a change and others let a frame pass first; anchors have to follow at once.
 */
#include "engine/widgets/label.h"
#include "engine/widgets/layout/upright.h"
#include "engine/widgets/touch/activation.h"
#include "engine/widgets/tween.h"
#include "tests/engine/widgets/widgets_support.h"

using namespace engine;
using testing::ElementsAre;

namespace {

using WidgetTest = WidgetsTest;

MATCHER_P3(Near, x, y, z, "") { return Distance(arg, Vec3(float(x), float(y), float(z))) < 1e-4f; }

TEST_F(WidgetTest, TheScreenIsTwoHighWhateverItsResolution) {
    Widget& widget = Make("w", {0, 0}, 720, 720);
    for (const auto& [width, height] : {std::pair(1280, 720), {640, 480}, {2000, 900}}) {
        Screen::Instance().Resize(width, height);
        // Corners run from the lower left over the upper left and the upper right to the lower
        // right; later tests rely on index 1 being at the top.
        EXPECT_THAT(widget.Corners(), ElementsAre(Near(-1, -1, 0), Near(-1, 1, 0), Near(1, 1, 0), Near(1, -1, 0)));
        EXPECT_NEAR(root.Get<UiRoot>()->Width(), 720.0 * width / height, 0.01);
    }
}

TEST_F(WidgetTest, ANarrowScreenHasUnitsEnoughForAPage) {
    // A wide screen is 720 units high as long as 960 fit across; a narrower one is 960 wide until
    // that makes it more than 1100 high. 600 x 800 would need 1280, so it gets 1100 and 825
    // across. At 1100 high, 420 x 840 would have 550 across, so it gets 640 instead and is 1280
    // high.
    const struct {
        int width, height;
        float unitsWide, unitsHigh;
    } screens[]{{1600, 500, 2304, 720}, {960, 720, 960, 720},   {800, 800, 960, 960},
                {600, 800, 825, 1100},  {640, 1100, 640, 1100}, {420, 840, 640, 1280}};
    for (const auto& [width, height, unitsWide, unitsHigh] : screens) {
        Screen::Instance().Resize(width, height);
        const Rect rect = root.Get<UiRoot>()->LocalRect();
        EXPECT_NEAR(rect.width, unitsWide, 0.5f) << width << " x " << height;
        EXPECT_NEAR(rect.height, unitsHigh, 0.5f) << width << " x " << height;
        app.Step();
        EXPECT_NEAR(Make("high", {0, 0}, 100, int(unitsHigh)).Corners()[1].y, 1, 1e-3f);
    }
}

TEST_F(WidgetTest, OnAnUprightScreenAWidgetLiesAsItsOtherFormSays) {
    Widget& page = Make("page", {0, 0}, 600, 400);
    Widget& card = Make("card", {0, 0}, 100, 50);
    card.object().SetParent(&page.object());
    card.leftAnchor = {page.object(), 0, 10};
    card.bottomAnchor = {page.object(), 0, 20};
    Upright& upright = card.object().Add<Upright>();
    upright.left = {page.object(), 0, 30};
    upright.right = {page.object(), 1, -30};
    upright.top = {page.object(), 1};
    upright.height = 80;
    // The rect counts from the pivot, so the object's position is added to get it in the parent's
    // space.
    const auto place = [&](const Widget& widget) {
        const Rect rect = widget.LocalRect();
        const Vec3 at = widget.object().LocalPosition();
        return Rect{rect.x + at.x, rect.y + at.y, rect.width, rect.height};
    };
    // The page reaches from -300 to 300 across and from -200 to 200 up. Wide, the card starts at
    // -300 + 10 and -200 + 20. Upright, it runs from -300 + 30 to 300 - 30, which is 540 across,
    // and 80 down from the top at 200.
    const Rect wide{-290, -180, 100, 50}, high{-270, 120, 540, 80};
    app.Step();
    EXPECT_EQ(place(card), wide);
    // The second round shows that turning there and back left both forms as they were.
    for (int turn = 0; turn < 2; ++turn) {
        Screen::Instance().Resize(420, 860);
        app.Step();
        EXPECT_EQ(place(card), high);
        // Made on the upright screen, it finds back too.
        Object& copy = Instantiate(card.object(), &page.object());
        app.Step();
        EXPECT_EQ(place(*copy.Get<Widget>()), high);
        Screen::Instance().Resize(1280, 720);
        app.Step();
        EXPECT_EQ(place(card), wide);
        EXPECT_EQ(place(*copy.Get<Widget>()), wide);
    }
}

TEST_F(WidgetTest, APageThatIsTurnedWhileItComesInStandsWhereItBelongs) {
    Widget& page = Make("page", {0, 7}, 600, 400);
    Object& object = page.object();
    Upright& upright = object.Add<Upright>();
    upright.bottom = {root, 0, 80};
    upright.top = {root, 1, -80};
    TweenPosition& entrance = object.Add<TweenPosition>();
    entrance.from = {0, -40, 0};
    entrance.to = {0, 7, 0};
    entrance.duration = 0.2f;
    app.Run(0.1);
    ASSERT_LT(object.LocalPosition().y, 7);
    Screen::Instance().Resize(420, 860);
    app.Run(0.3);
    EXPECT_NEAR(page.LocalRect().height, root.Get<UiRoot>()->Height() - 160, 1);
    Screen::Instance().Resize(1280, 720);
    app.Step();
    // The place to return to is 7, where the entrance ends, and not the height at which the turn
    // caught the page.
    EXPECT_NEAR(object.LocalPosition().y, 7, 0.01);
}

TEST_F(WidgetTest, EachPivotLiesAtTheObjectsPlace) {
    Widget& widget = Make("w", {30, 40}, 100, 60);
    const Vec3 center = widget.WorldCenter();
    for (int i = 0; i < 9; ++i) {
        widget.SetPivot(Pivot(i));
        // A new pivot moves the object and leaves the rectangle where it is: with an offset of 0
        // across, the object goes to 30 - 50 = -20.
        EXPECT_THAT(widget.WorldCenter(), Near(center.x, center.y, center.z));
        const Vec2 offset = PivotOffset(Pivot(i));
        EXPECT_THAT(widget.object().LocalPosition(),
                    Near(30 + (offset.x - 0.5f) * 100, 40 + (offset.y - 0.5f) * 60, 0));
        // A new size grows away from the pivot.
        widget.SetSize(200, 90);
        EXPECT_THAT(widget.object().LocalPosition(),
                    Near(30 + (offset.x - 0.5f) * 100, 40 + (offset.y - 0.5f) * 60, 0));
        EXPECT_EQ(widget.LocalRect(), (Rect{-offset.x * 200, -offset.y * 90, 200, 90}));
        // Back to the first size, or the next pivot would be checked against a shifted centre.
        widget.SetSize(100, 60);
    }
    widget.SetSize(0, -5);
    EXPECT_EQ(widget.Width(), 2);
    EXPECT_EQ(widget.Height(), 2);
}

TEST_F(WidgetTest, AnchoredSidesFollowInTheVeryCall) {
    Widget& page = Make("page", {0, 0}, 400, 300);
    Widget& close = Make("close", {0, 0}, 50, 50);
    close.rightAnchor = {.target = page.object(), .relative = 1, .absolute = -10};
    close.topAnchor = {.target = page.object(), .relative = 1, .absolute = -10};
    Widget& line = Make("line", {0, 7}, 10, 4);
    line.leftAnchor = {.target = close.object(), .relative = 0};
    line.rightAnchor = {.target = root, .relative = 1, .absolute = -20};
    // The right side of close is at 200 - 10 = 190 and its top at 150 - 10 = 140; half of its 50
    // less gives 165 and 115. Its left side at 140 is where line begins.
    EXPECT_THAT(close.WorldCenter() * 360, Near(165, 115, 0));
    EXPECT_EQ(line.Width(), 1280 / 2 - 20 - 140);
    EXPECT_FLOAT_EQ(line.object().LocalPosition().y, 7);

    // The target moves, another one further on follows, and the screen changes.
    page.SetWidth(600);
    page.object().SetLocalPosition({20, 0, 0});
    // The page now ends at 20 + 300 = 320 and close runs from 260 to 310. No frame has passed, yet
    // line has its new width.
    EXPECT_EQ(line.Width(), 1280 / 2 - 20 - 260);
    EXPECT_THAT(close.WorldCenter() * 360, Near(285, 115, 0));
    Screen::Instance().Resize(1600, 720);
    EXPECT_EQ(line.Width(), 1600 / 2 - 20 - 260);

    // Without its target it stays as it was.
    DestroyNow(&page.object());
    EXPECT_FALSE(close.IsAnchored());
    EXPECT_THAT(close.WorldCenter() * 360, Near(285, 115, 0));
}

TEST_F(WidgetTest, AnchorsInACircleEnd) {
    Widget& a = Make("a", {0, 0}, 100, 100);
    Widget& b = Make("b", {0, 0}, 100, 100);
    a.leftAnchor = {.target = b.object(), .relative = 1};
    b.leftAnchor = {.target = a.object(), .relative = 1};
    // Two widgets hang on each other and one on itself as well: reading a width has to come back
    // and find it unchanged.
    a.bottomAnchor = a.topAnchor = {.target = a.object()};
    EXPECT_EQ(a.Width(), 100);
    app.Step();
}

TEST_F(WidgetTest, ABoxGrowsWithItsText) {
    // The page is as wide as the screen allows, its text as wide as the page, and the page as high as its text.
    Widget& page = Make("page", {0, 0}, 100, 100);
    Label& text = Make<Label>("text", {0, 0}, 100, 100, &page.object());
    Widget& foot = Make("foot", {0, 0}, 100, 20, &page.object());
    page.leftAnchor = {.target = root, .relative = 0, .absolute = 400};
    page.rightAnchor = {.target = root, .relative = 1, .absolute = -400};
    page.heightBy = {.of = text.object(), .plus = 40, .least = 100};
    text.SetOverflow(TextOverflow::ResizeHeight);
    text.leftAnchor = {.target = page.object(), .relative = 0, .absolute = 20};
    text.rightAnchor = {.target = page.object(), .relative = 1, .absolute = -20};
    text.topAnchor = {.target = page.object(), .relative = 1, .absolute = -20};
    foot.topAnchor = {.target = page.object(), .relative = 0};

    const auto check = [&] {
        const float top = foot.Corners()[1].y * 360;
        // The page is centred, so its lower side is at minus half its height; the tolerance allows
        // for the half unit of an odd height.
        EXPECT_NEAR(top, -float(page.Height()) / 2, 0.51);
        EXPECT_EQ(page.Height(), std::max(100, text.Height() + 40));
        EXPECT_EQ(text.Width(), page.Width() - 40);
        return page.Height();
    };
    text.SetText("Tea");
    EXPECT_EQ(check(), 100);
    text.SetText(
        "A long text wraps; then its box grows; and only then it shrinks. This one has enough words for many lines of "
        "that kind, whatever letters they are set in.");
    const int high = check();
    EXPECT_GT(high, 150);
    // The screen gains 320 units across, and page and text with it; the text needs fewer lines and
    // the page gets lower.
    Screen::Instance().Resize(1600, 720);
    EXPECT_LT(check(), high);
}

TEST_F(WidgetTest, FollowsAThingOfTheScene) {
    Object& eye = Object::New("eye");
    eye.SetTag("MainCamera");
    eye.Add<Camera>().fieldOfView = 90;
    Object& thing = Object::New("thing");
    thing.SetPosition({5, 2.5f, 10});
    Widget& sign = Make("sign", {0, 0}, 40, 20);
    Widget& word = Make("word", {0, 0}, 40, 20, &sign.object());
    sign.FollowInScene(&thing);
    // Half as far up as the screen goes there, and half as far right as it would be at 1:1.
    EXPECT_THAT(sign.WorldCenter(), Near(0.5, 0.25, 0));
    EXPECT_TRUE(word.IsShown());
    // First behind the camera, then above its view: at 90 degrees it reaches 10 up at a depth of
    // 10, and 30 lies beyond. The sign's child is hidden along with it.
    thing.SetPosition({0, 0, -3});
    EXPECT_FALSE(word.IsShown());
    thing.SetPosition({0, 30, 10});
    EXPECT_FALSE(word.IsShown());
    sign.FollowInScene(nullptr);
    EXPECT_TRUE(word.IsShown());

    // An anchor to it reckons by what the player sees too.
    thing.SetPosition({5, 2.5f, 10});
    Widget& line = Make("line", {0, 0}, 40, 4);
    line.leftAnchor = {.target = thing, .absolute = 10};
    EXPECT_NEAR(line.Corners()[0].x, 0.5 + 10 / 360.0, 1e-4);
}

TEST_F(WidgetTest, AlphaIsThatOfAllAbove) {
    Widget& page = Make("page", {0, 0}, 400, 300);
    Widget& word = Make("word", {0, 0}, 40, 30, &page.object());
    page.SetAlpha(0.5f);
    word.SetAlpha(0.5f);
    root.Get<Panel>()->SetAlpha(0.5f);
    EXPECT_FLOAT_EQ(word.FinalAlpha(), 0.125f);
    // Moved away, it has other ones above.
    word.object().SetParent(&root);
    EXPECT_FLOAT_EQ(word.FinalAlpha(), 0.25f);
}

TEST_F(WidgetTest, SwitchingOnAnObjectWithoutActiveChildrenSwitchesThemOn) {
    Object& menu = Object::NewInactive("menu", &root);
    Object& a = Object::NewInactive("a", &menu);
    Object& deep = Object::NewInactive("deep", &a);
    widgets::SetActive(menu, true);
    EXPECT_TRUE(deep.IsActive());
    widgets::SetActive(menu, false);
    // Switching off leaves the children's own state alone. The menu then has an active child when
    // it is switched on again, so b stays off.
    EXPECT_TRUE(a.IsActiveSelf());
    Object::NewInactive("b", &menu);
    widgets::SetActive(menu, true);
    EXPECT_FALSE(menu.Child("b")->IsActiveSelf());
}

TEST_F(WidgetTest, AnAddedChildTakesItsParentsPlaceAndLayer) {
    Object& original = Object::New("row?text=x");
    original.SetLocalPosition({5, 5, 5});
    original.SetLocalScale({2, 2, 2});
    Object::New("leaf", &original);
    Object& child = widgets::AddChild(root, original);
    EXPECT_EQ(child.Name(), "row?text=x");
    EXPECT_EQ(child.LocalPosition(), Vec3());
    EXPECT_EQ(child.LocalScale(), Vec3::One());
    // The layer reaches the children too, while place and scale are checked on the added object
    // itself.
    EXPECT_EQ(child.Child("leaf")->Layer(), Layers::kUI);
}

}  // namespace
