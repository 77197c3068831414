/*
 * Checks how touches, keys and hovering find their way to objects. Helpers feed input at places in
 * UI units, TouchEvents picks the object there, and a Witness on it notes the calls it gets as
 * strings in one shared list. The tests compare that list and empty it as they go, so the order of
 * calls counts as much as the calls themselves. The rest ask what lies under a point, which
 * depends on bands, panels, depths, the order in the tree, clipping and cameras.
 */
#include "engine/widgets/entrance.h"
#include "engine/widgets/sprite.h"
#include "engine/widgets/texture_view.h"
#include "tests/engine/widgets/widgets_support.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Lies outside the fixture because a Witness also writes to it while it is being switched off or
// destroyed.
std::vector<std::string> calls;

// Notes the calls it gets. With drags off it passes drags and scrolling on, so that an object
// further up can take them.
class Witness : public Component, public TouchTarget {
public:
    bool drags = false;

    void Note(const std::string& call) { calls.push_back(Name() + " " + call); }
    void OnClick() override { Note("click"); }
    void OnDoubleClick() override { Note("double"); }
    void OnPress(bool pressed) override { Note(pressed ? "down" : "up"); }
    void OnHover(bool over) override { Note(over ? "over" : "out"); }
    void OnSelect(bool selected) override { Note(selected ? "chosen" : "left"); }
    void OnDrag(Vec2 delta) override {
        if (!drags) return PassOn();
        Note(Format("drag {} {}", delta.x, delta.y));
    }
    void OnDragEnd() override { Note("drag end"); }
    void OnDrop(Object& dragged) override { Note("drop " + dragged.Name()); }
    void OnScroll(float steps) override { drags ? Note(Format("scroll {}", steps)) : PassOn(); }
    void OnKey(Key) override { Note("key"); }
    void OnText(const std::string& typed) override { Note(typed); }

protected:
    void Disabled() override { Note("off"); }
};

class EventsTest : public WidgetsTest {
public:
    // Objects of an earlier test may have noted "off" as they were torn down.
    EventsTest() { calls.clear(); }
    Witness& Area(std::string_view name, Vec2 place, int width, int height, Object* parent = nullptr) {
        Object& object = Make(name, place, width, height, parent).object();
        object.Add<TouchArea>();
        return object.Add<Witness>();
    }
    // Leaves the list empty, so the next look shows only what came since.
    static std::vector<std::string> Take() { return std::exchange(calls, {}); }
    // For places where a hit has an object. While a page blocks touches there is a hit without
    // one, and those tests ask At() themselves.
    std::string Under(Vec2 units) {
        const auto hit = TouchEvents::Instance().At(Pixel(units));
        return hit ? hit->object->Name() : "";
    }
};

TEST_F(EventsTest, ATapIsAClickAndASecondOneADoubleClick) {
    Area("a", {0, 0}, 100, 100);
    Tap({10, 10});
    EXPECT_THAT(Take(), ElementsAre("a down", "a up", "a chosen", "a click"));
    // Soon after the first tap, this one brings a click and then the double click. "chosen"
    // doesn't come again, as the object is already the chosen one.
    Tap({10, 10});
    EXPECT_THAT(Take(), ElementsAre("a down", "a up", "a click", "a double"));
    // A double click uses up both taps, so the third counts as a first one again.
    Tap({10, 10});
    EXPECT_THAT(Take(), ElementsAre("a down", "a up", "a click"));
    // A second is too long between two taps for a double click.
    app.Run(1);
    Tap({10, 10});
    EXPECT_THAT(Take(), ElementsAre("a down", "a up", "a click"));
    // Let go elsewhere.
    Press({0, 0});
    Release({300, 0});
    EXPECT_THAT(Take(), ElementsAre("a down", "a up"));
}

TEST_F(EventsTest, TheFrontmostTakesTheTouch) {
    Area("low", {0, 0}, 300, 300);
    Area("small", {0, 0}, 100, 100);
    EXPECT_EQ(Under({0, 0}), "small");
    EXPECT_EQ(Under({100, 0}), "low");
    // A higher depth outweighs the later place in the tree.
    root.Child("low")->Get<Widget>()->SetDepth(1);
    EXPECT_EQ(Under({0, 0}), "low");

    Object& popup = Object::New("popup", &root);
    // The panel's depth counts before that of the widgets: "low" has a widget depth of 1 and is
    // still behind the page.
    popup.Add<Panel>().SetDepth(1);
    Witness& page = Area("page", {0, 0}, 200, 200, &popup);
    EXPECT_EQ(Under({0, 0}), "page");
    page.Get<TouchArea>()->SetEnabled(false);
    EXPECT_EQ(Under({0, 0}), "low");
    page.Get<TouchArea>()->SetEnabled(true);
    popup.Get<Panel>()->clips = true;
    // The panel now reaches from -25 to 25 in height. The page itself reaches to 100, but at 60 it
    // is cut away and "low" gets the touch.
    popup.Get<Panel>()->SetSize(200, 50);
    EXPECT_EQ(Under({0, 0}), "page");
    EXPECT_EQ(Under({0, 60}), "low");

    // A size of its own, and no widget at all.
    page.Get<TouchArea>()->size = {20, 20};
    // The area's own size of 20 reaches only 10 from the centre, so at 15 it is missed although
    // the widget is 200 wide.
    EXPECT_EQ(Under({15, 0}), "low");
    // Without a camera for events nothing can be hit.
    root.Get<EventCamera>()->SetEnabled(false);
    EXPECT_EQ(Under({0, 0}), "");
}

TEST_F(EventsTest, APictureTakesTouchesOnlyWhereItIsDrawn) {
    // A post, 8 units wide, in the left quarter of a clear picture.
    std::vector<uint8_t> pixels(25 * 25 * 4);
    // Sets the alpha of column 6 in each row. A pixel is 200 / 25 = 8 units wide, so the post
    // reaches from -100 + 6 * 8 = -52 to -44. The rest stays clear.
    for (size_t row = 0; row < 25; ++row) pixels[(row * 25 + 6) * 4 + 3] = 255;
    Area("house", {50, 0}, 60, 200);
    Area("cat", {-35, 80}, 10, 10);
    auto& post = Make<TextureView>("post", {0, 0}, 200, 200);
    post.SetTexture(Texture::FromPixels(25, 25, std::move(pixels)));
    // In front of all else, so a touch reaches the others only if the clear part lets it through.
    post.SetDepth(5);
    post.object().Add<TouchArea>().onlyDrawn = true;
    struct Case {
        const char* name;
        Vec2 place;
        std::string there, pressed;
    };
    // At() is exact, while a press forgives a near miss: -54 is 2 units beside the post and -34 is
    // 10, and both press it. -80 is 28 away and presses nothing. At {-34, 80} the cat is hit
    // directly, which outweighs the post nearby.
    for (const Case& tried : {Case{"on it", {-48, 0}, "post", "post"},
                              Case{"on what shows through", {50, 0}, "house", "house"},
                              Case{"in a clear corner", {-80, 0}, "", ""},
                              Case{"a little to its left", {-54, 0}, "", "post"},
                              Case{"a little to its right", {-34, 0}, "", "post"},
                              Case{"just as near, on something else", {-34, 80}, "cat", "cat"}}) {
        EXPECT_EQ(Under(tried.place), tried.there) << tried.name;
        Press(tried.place);
        const Object* pressed = TouchEvents::Instance().LastHit().object.Get();
        EXPECT_EQ(pressed ? pressed->Name() : "", tried.pressed) << tried.name;
        Release(tried.place);
    }
}

TEST_F(EventsTest, OfOneDepthTheLaterOneInTheTreeIsInFront) {
    Object& left = Make("left box", {0, 0}, 300, 300).object();
    Object& right = Make("right box", {0, 0}, 300, 300).object();
    Witness& word = Area("word", {0, 0}, 100, 100, &left);
    // Its box comes after the left one, so the whole content of the right box is in front of the
    // word.
    Area("ground", {0, 0}, 300, 300, &right);
    EXPECT_EQ(Under({0, 0}), "ground");
    // As a word that was dragged to the other box.
    word.object().SetParent(&right);
    app.Step();
    EXPECT_EQ(Under({0, 0}), "word");
    // As the first child it lies behind "ground" again, and this needs no step.
    word.object().SetSiblingIndex(0);
    EXPECT_EQ(Under({0, 0}), "ground");
}

TEST_F(EventsTest, OfOneDepthTheLaterOneInTheTreeIsDrawnLast) {
    Object& left = Object::New("left", &root);
    Object& right = Object::New("right", &root);
    Sprite& word = Make<Sprite>("word", {0, 0}, 100, 100, &left);
    Sprite& ground = Make<Sprite>("ground", {0, 0}, 300, 300, &right);
    for (Sprite* each : {&word, &ground}) each->SetTexture(Texture::FromPixels(1, 1, {255, 255, 255, 255}));
    // Asks for both queues and steps, twice over, so that a changed order can settle before the
    // two are compared.
    const auto isOver = [&] {
        for (int i = 0; i < 2; ++i) {
            word.RenderQueue(), ground.RenderQueue();
            app.Step();
        }
        return word.RenderQueue() > ground.RenderQueue();
    };
    EXPECT_FALSE(isOver());
    word.object().SetParent(&right);
    EXPECT_TRUE(isOver());
}

TEST_F(EventsTest, BandsNeverMeetHoweverDeepTheirPanelsAre) {
    const auto panel = [&](std::string_view name, Band band, int depth) -> Object& {
        Object& object = Object::New(name, &root);
        object.Add<Panel>().SetBand(band);
        object.Get<Panel>()->SetDepth(depth);
        return object;
    };
    Object& dialog = panel("dialog", Band::Dialogs, 0);
    // However high, the depth only orders panels within a band: the menu's 5000 stays behind the
    // dialog's 0.
    Object& menu = panel("menu", Band::Menus, 5000);
    Area("answer", {0, 0}, 100, 100, &dialog);
    Area("row", {0, 0}, 300, 300, &menu);
    EXPECT_EQ(Under({0, 0}), "answer");
    EXPECT_EQ(Under({100, 0}), "row");
    // A list on a page is in the page's band.
    Object& list = Object::New("list", &dialog);
    // Given no band of its own, the list takes the dialog's. Otherwise the menu's row, which
    // reaches to 150, would be in front at 100.
    list.Add<Panel>().SetDepth(1);
    Area("item", {100, 0}, 50, 50, &list);
    EXPECT_EQ(Under({100, 0}), "item");
}

TEST_F(EventsTest, APageThatComesOrGoesHearsNothingAndLetsNothingThrough) {
    Area("behind", {0, 0}, 300, 300);
    Object& page = Make("page", {0, 0}, 300, 300).object();
    Area("answer", {0, 0}, 100, 100, &page);
    auto& tween = page.Add<TweenAlpha>();
    tween.from = 0;
    tween.duration = 0.2f;
    auto& entrance = page.Add<Entrance>();
    // The page swallows the tap: neither its answer nor "behind", which lies under all of it,
    // hears anything.
    Tap({0, 0});
    EXPECT_THAT(Take(), IsEmpty());
    // The fade of 0.2 seconds is over by now, but the page still waits a moment so that it can be
    // looked at.
    app.Run(0.3);
    Tap({0, 0});
    EXPECT_THAT(Take(), IsEmpty()) << "nobody could see it yet";
    // A finger that came down too early doesn't count later either.
    Press({0, 0});
    // The page is ready when the finger lifts, but the press came before that, so there is no
    // click.
    app.Run(0.3);
    Release({0, 0});
    EXPECT_THAT(Take(), IsEmpty());
    Tap({0, 0});
    EXPECT_THAT(Take(), ElementsAre("answer down", "answer up", "answer chosen", "answer click"));
    // Starts the wait anew. There is a hit, so nothing behind is reached, but it has no object.
    entrance.Renew();
    EXPECT_FALSE(TouchEvents::Instance().At(Pixel({0, 0}))->object);
    app.Run(0.4);
    EXPECT_TRUE(TouchEvents::Instance().At(Pixel({0, 0}))->object);
    // With no time to look there is no wait, and the page takes touches at once.
    entrance.glance = 0;
    entrance.Renew();
    EXPECT_TRUE(TouchEvents::Instance().At(Pixel({0, 0}))->object) << "a tap there only goes on";
    Destroy(&page);
    // Destroy only marks the page, which is still there until later. Going away, it keeps blocking
    // touches without taking them.
    EXPECT_FALSE(TouchEvents::Instance().At(Pixel({0, 0}))->object);
}

TEST_F(EventsTest, ADragGoesToTheNearestThatWantsIt) {
    Witness& list = Area("list", {0, 0}, 400, 400);
    list.drags = true;
    Witness& row = Area("row", {0, 0}, 200, 100, &list.object());
    Area("bin", {300, 0}, 100, 100);
    Press({0, 0});
    // Five units are too little for a drag, so only the press is heard.
    Move({5, 0});
    EXPECT_THAT(Take(), ElementsAre("row down"));
    // Now the drag begins and reports the whole way from the press, 20 and not 15. The row passes
    // it on to the list, but the release still goes to the row that was pressed, without a click.
    Move({20, 0});
    Move({20, 30});
    Release({20, 30});
    EXPECT_THAT(Take(), ElementsAre("list drag 20 0", "list drag 0 30", "row up", "list drag end"));

    row.drags = true;
    Press({0, 0});
    Move({300, 0});
    Release({300, 0});
    // The object under the finger hears of the drop before the dragged one hears that its drag is
    // over.
    EXPECT_THAT(Take(), ElementsAre("row down", "row drag 300 0", "row up", "bin drop row", "row drag end"));

    // Nobody wants it: a finger that strays on a button still clicks.
    Press({300, 0});
    // 330 is still on the bin, which reaches to 350. As nobody took the drag, the 30 units don't
    // spoil the click.
    Release({330, 0});
    EXPECT_THAT(Take(), ElementsAre("bin down", "bin up", "bin chosen", "bin click"));
    row.drags = false;
    Input::Instance().FeedHover(Pixel({0, 0}));
    Input::Instance().FeedWheel(1);
    app.Step();
    // Hovering goes to the object itself, while the scroll is passed on to the list.
    EXPECT_THAT(Take(), ElementsAre("row over", "list scroll 1"));
}

TEST_F(EventsTest, WhatGoesIsLetGoFirst) {
    struct Case {
        const char* name;
        void (*go)(Object&);
    };
    for (const Case& test : {Case{"hidden", [](Object& object) { object.Parent()->SetActive(false); }},
                             Case{"destroyed", [](Object& object) { DestroyNow(&object); }},
                             Case{"area off", [](Object& object) { object.Get<TouchArea>()->SetEnabled(false); }}}) {
        SCOPED_TRACE(test.name);
        Object& page = Object::New("page", &root);
        Object& object = Area("a", {0, 0}, 100, 100, &page).object();
        Press({0, 0});
        // Drops the "down", so that the next look begins with what the going itself causes.
        Take();
        test.go(object);
        const std::vector<std::string> told = Take();
        ASSERT_FALSE(told.empty());
        // "up" must come before "off", as an object has to be let go while it can still hear it.
        // Only the first call is checked because what follows differs with the way of going.
        EXPECT_EQ(told.front(), "a up");
        // The finger lifts later, but its press has already ended, so no second "up" may come.
        Release({0, 0});
        EXPECT_THAT(Take(), IsEmpty());
        DestroyNow(&page);
        Take();
    }
}

TEST_F(EventsTest, WhatNoWidgetTakesGoesToTheFallback) {
    Area("a", {0, 0}, 100, 100);
    Object& world = Object::New("world");
    world.Add<Witness>().drags = true;
    // Takes what misses all widgets. Unlike a widget it isn't "chosen" by a tap.
    TouchEvents::Instance().fallback = world;
    std::vector<std::string> presses;
    TouchEvents::Instance().onPress.Add(Callback<void(Object*, bool)>::Of([&](Object* object, bool down) {
        // The listener gets null for touches that no widget took, even though the fallback hears
        // them.
        presses.push_back((object ? object->Name() : "none") + (down ? "+" : "-"));
    }));
    Tap({300, 0});
    EXPECT_THAT(Take(), ElementsAre("world down", "world up", "world click"));
    Press({300, 0});
    Move({300, 100});
    Release({300, 100});
    EXPECT_THAT(Take(), ElementsAre("world down", "world drag 0 100", "world up", "world drag end"));
    Tap({0, 0});
    EXPECT_THAT(presses, ElementsAre("none+", "none-", "none+", "none-", "a+", "a-"));
    EXPECT_EQ(TouchEvents::Instance().LastPosition(), Pixel({0, 0}));
}

TEST_F(EventsTest, KeysGoToWhatWasClickedLast) {
    Area("a", {0, 0}, 100, 100);
    Area("b", {200, 0}, 100, 100);
    Tap({0, 0});
    Take();
    Input::Instance().FeedKey(Key::Enter, true);
    // A letter outside ASCII, to show that typed text arrives whole.
    Input::Instance().FeedText("é");
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("a key", "a é"));
    Tap({200, 0});
    // The old one is left before the new one is chosen, and both come before the click.
    EXPECT_THAT(Take(), ElementsAre("b down", "b up", "a left", "b chosen", "b click"));
    // A tap on nothing leaves the last one, so keys then go to no widget.
    Tap({0, 300});
    EXPECT_THAT(Take(), ElementsAre("b left"));
}

TEST_F(EventsTest, TwoFingersPressTwoThings) {
    Area("a", {0, 0}, 100, 100);
    Area("b", {200, 0}, 100, 100);
    Press({0, 0}, 0);
    Press({200, 0}, 1);
    Release({0, 0}, 0);
    // A cancelled touch still ends with "up", so nothing stays pressed, but it is no click and
    // chooses nothing.
    Touch(Touch::Phase::Cancelled, {200, 0}, 1);
    EXPECT_THAT(Take(), ElementsAre("a down", "b down", "a up", "a chosen", "a click", "b up"));
}

TEST_F(EventsTest, AFingerLeavesNoHoverBehind) {
    Area("a", {0, 0}, 100, 100);
    Tap({0, 0});
    app.Step();
    // A lifted finger points at nothing, so no object may stay lit after a tap.
    EXPECT_EQ(TouchEvents::Instance().Hovered(), nullptr);
    Input::Instance().FeedHover(Pixel({1, 0}));
    app.Step();
    EXPECT_NE(TouchEvents::Instance().Hovered(), nullptr);
    // A mouse stays where it is after its click.
    Tap({1, 0}, -1);
    app.Step();
    EXPECT_NE(TouchEvents::Instance().Hovered(), nullptr);
}

TEST_F(EventsTest, AMouseThatRestsWhileKeysLeadPointsToNothing) {
    Area("a", {0, 0}, 100, 100);
    Input::Instance().FeedHover(Pixel({0, 0}));
    app.Step();
    EXPECT_NE(TouchEvents::Instance().Hovered(), nullptr);
    // The mouse hasn't moved. Once a key is used its place stops counting, until the smallest
    // move, here of one unit, brings it back.
    Input::Instance().FeedKey(Key::Tab, true);
    app.Step();
    app.Step();
    EXPECT_EQ(TouchEvents::Instance().Hovered(), nullptr);
    Input::Instance().FeedHover(Pixel({1, 0}));
    app.Step();
    EXPECT_NE(TouchEvents::Instance().Hovered(), nullptr);
}

TEST_F(EventsTest, SignsInTheSceneAreTouchedThroughAPerspectiveCamera) {
    Object& eye = Object::New("eye");
    // At 90 degrees half the height of the view equals the distance. A sign of 4 units, 5 away,
    // reaches 2 / 5 = 0.4 of the half height, which is 360 UI units here. So 0.39 hits it and 0.41
    // misses; the far one reaches only 0.2.
    eye.Add<Camera>().fieldOfView = 90;
    eye.Add<EventCamera>();
    const auto sign = [&](std::string_view name, float distance) {
        Object& stand = Object::New(name);
        stand.SetPosition({0, 0, distance});
        stand.Add<Panel>();
        stand.Add<Widget>().SetSize(4, 4);
        stand.Add<TouchArea>();
    };
    sign("near", 5);
    sign("far", 10);
    EXPECT_EQ(Under({0, 0}), "near");
    EXPECT_EQ(Under({0, 360 * 0.39f}), "near");
    EXPECT_EQ(Under({0, 360 * 0.41f}), "");
    // What stands behind the camera can't be touched, and the UI lies over the scene.
    sign("behind", -5);
    EXPECT_EQ(Under({0, 0}), "near");
    Area("button", {0, 0}, 50, 50);
    // The button is hit although the near sign is at the same place.
    EXPECT_EQ(Under({0, 0}), "button");
}

}  // namespace
