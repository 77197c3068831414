/*
 * Checks how a list scrolls behind a clipping window: by calls, drags, wheel and bar, and when the
 * list or the window changes meanwhile. Ten rows of 50 in a window of 100 can scroll by 10 * 50 -
 * 100 = 400, the bound that many expectations come from. Tests move the view, let the app step or
 * run where something takes time, and compare the offset or the place of a row. SetRows only
 * replaces the rows, so a test then has to have them laid out or the view updated.
 */
#include "engine/widgets/layout/scroll_view.h"

#include "engine/widgets/layout/grid.h"
#include "tests/engine/widgets/widgets_support.h"

using namespace engine;

namespace {

/// A window of 200 by 100 round the middle of the screen, with rows of 50 units.
class ScrollViewTest : public WidgetsTest {
public:
    // The members below are already set up when this body runs, so the list is there to be filled.
    ScrollViewTest() { SetRows(10); }

    void SetRows(int count) {
        while (list.ChildCount() > 0) DestroyNow(list.Children().front());
        for (int i = 0; i < count; ++i) {
            Object& row = Make(Format("{}", i), {}, 200, 50, &list).object();
            // Lets a row be pressed, so that drags and taps can begin on it.
            row.Add<TouchArea>();
            row.SetLocalPosition({0, -50.0f * float(i), 0});
        }
    }
    /// Where a row's middle is on the screen.
    float RowAt(int row) const { return list.Children()[size_t(row)]->Position().y * 360; }
    static Panel& Window(Object& object) {
        Panel& panel = object.Add<Panel>();
        panel.clips = true;
        panel.SetSize(200, 100);
        return panel;
    }

    // The order of these members matters: the panel and the view are added to the content, which
    // has to exist first.
    Object& content = Object::New("content", &root);
    Panel& panel = Window(content);
    ScrollView& view = content.Add<ScrollView>();
    Object& list = Object::New("list", &content);
};

TEST_F(ScrollViewTest, AWindowOfAnotherSizeShowsWhatWasSeen) {
    view.ResetPosition();
    // The window is resized both while its page is open and while it is closed, larger and then
    // back again.
    for (const bool isClosed : {false, true})
        for (const int height : {300, 100}) {
            content.SetActive(!isClosed);
            panel.SetSize(200, height);
            content.SetActive(true);
            app.Step();
            EXPECT_NEAR(view.Offset().y, 0, 0.01) << "the list still begins at its top";
        }
    view.MoveBy({0, 130});
    app.Step();
    panel.SetSize(200, 200);
    app.Step();
    // A window of 200 allows offsets up to 500 - 200 = 300, so 130 can stay.
    EXPECT_NEAR(view.Offset().y, 130, 0.01);
    panel.SetSize(200, 450);
    app.Step();
    // A window of 450 allows only 500 - 450 = 50, so the 130 has to give way.
    EXPECT_NEAR(view.Offset().y, 50, 0.01) << "its end isn't left";
}

TEST_F(ScrollViewTest, WhatComesIntoAnEmptyListLiesAtItsBeginning) {
    SetRows(0);
    Grid& rows = list.Add<Grid>();
    rows.cellHeight = 50;
    rows.maxPerLine = 1;
    // It was placed for a window that ends elsewhere.
    list.SetLocalPosition({0, 32, 0});
    app.Step();
    // The second round begins with a list that was scrolled before it was emptied, and it has to
    // start at the top all the same.
    for (int time = 0; time < 2; ++time) {
        SetRows(10);
        rows.RepositionSoon();
        app.Step();
        EXPECT_NEAR(RowAt(0), 25, 0.01);
        view.MoveBy({0, 130});
        // The rows are removed and made again within one frame, so no step sees the list empty and
        // the offset is kept.
        SetRows(10);
        rows.RepositionSoon();
        app.Step();
        EXPECT_NEAR(view.Offset().y, 130, 0.01) << "one that is filled anew stays where it was";
        // Here a step does pass while the list is empty, so the next filling counts as a new one.
        SetRows(0);
        rows.RepositionSoon();
        app.Step();
    }
}

TEST_F(ScrollViewTest, AWindowThatMovesTakesItsListAlong) {
    Widget& area = Make("area", {0, 0}, 200, 100);
    panel.area = area;
    view.ResetPosition();
    view.MoveBy({0, 130});
    app.Step();
    area.object().SetLocalPosition({0, -60, 0});
    app.Step();
    // The offset is measured against the window, so it stays the same only if the list went down
    // by 60 too.
    EXPECT_NEAR(view.Offset().y, 130, 0.01);
}

TEST_F(ScrollViewTest, MovesItsContentBehindTheSameWindow) {
    view.ResetPosition();
    EXPECT_NEAR(RowAt(0), 25, 0.01);
    view.MoveBy({0, 130});
    EXPECT_NEAR(RowAt(0), 155, 0.01);
    EXPECT_EQ(view.Offset(), Vec2(0, 130));
    // The content moved up by 130, but the panel's corners are still 50 above and below the
    // middle.
    for (const Vec3 corner : panel.Corners()) EXPECT_NEAR(std::abs(corner.y * 360), 50, 0.01);
    // 0.1 is 36 units up, inside the window's 50; 0.2 is 72 and outside.
    EXPECT_TRUE(panel.Shows({0, 0.1f, 0}));
    EXPECT_FALSE(panel.Shows({0, 0.2f, 0}));
    view.MoveByInWorld({0, -30 / 360.0f, 0});
    EXPECT_NEAR(view.Offset().y, 100, 0.01);

    // MoveBy itself may go past the end. UpdatePosition then brings the offset back to 400, where
    // the last row's middle is 25 above the window's lower edge.
    view.MoveBy({0, 900});
    view.UpdatePosition();
    EXPECT_NEAR(RowAt(9), -25, 0.01);
    SetRows(1);
    view.UpdatePosition();
    EXPECT_NEAR(RowAt(0), 25, 0.01) << "what fits lies at the beginning";
    SetRows(10);
    view.start = Pivot::Bottom;
    view.ResetPosition();
    EXPECT_NEAR(RowAt(9), -25, 0.01);
}

TEST_F(ScrollViewTest, AListThatIsLaidOutAnewStaysInSight) {
    Grid& rows = list.Add<Grid>();
    rows.cellHeight = 50;
    rows.maxPerLine = 1;
    view.ResetPosition();
    view.MoveBy({0, 300});
    SetRows(3);
    rows.Reposition();
    // Three rows are 150 high and allow an offset of 50, so the 300 is cut back: 25 - 2 * 50 + 50
    // = -25. The grid's layout alone brings this about, with no call to the view.
    EXPECT_NEAR(RowAt(2), -25, 0.01);
    SetRows(1);
    rows.Reposition();
    EXPECT_NEAR(RowAt(0), 25, 0.01);
}

TEST_F(ScrollViewTest, ADragScrollsAndATapClicks) {
    view.ResetPosition();
    Press({0, 0});
    // Three units are too few to count as a drag, so nothing scrolls yet.
    Move({0, 3});
    EXPECT_NEAR(view.Offset().y, 0, 0.01);
    Move({0, 40});
    Move({50, 60});
    // The offset is the whole way of the finger; the first few units that didn't scroll aren't
    // lost.
    EXPECT_NEAR(view.Offset().y, 60, 0.01) << "under the finger, and not to the side";
    EXPECT_EQ(view.Offset().x, 0);
    EXPECT_TRUE(view.IsDragged());
    // Held still, it doesn't slide on.
    app.Run(0.5);
    Release({50, 60});
    app.Run(0.5);
    EXPECT_NEAR(view.Offset().y, 60, 0.01);
    EXPECT_FALSE(view.IsMoving());
    // A press that turned into a drag doesn't select the row it began on.
    EXPECT_EQ(TouchEvents::Instance().Selected(), nullptr);
    Tap({0, 0});
    // At an offset of 60 row 2 has its middle at 25 - 100 + 60 = -15 and reaches from -40 to 10,
    // so it lies under the tap at 0.
    EXPECT_EQ(TouchEvents::Instance().Selected(), list.Children()[2]);
}

TEST_F(ScrollViewTest, SlidesOnWhenItIsLetGoAndStopsUnderAFinger) {
    view.ResetPosition();
    const auto flick = [&] {
        // Five quick moves of 20 give the list speed, and it is let go without a pause that would
        // take the speed away.
        Press({0, 0});
        for (int i = 1; i <= 5; ++i) Move({0, 20.0f * float(i)});
        Release({0, 100});
    };
    flick();
    EXPECT_NEAR(view.Offset().y, 100, 20);
    app.Run(0.1);
    const float sliding = view.Offset().y;
    EXPECT_GT(sliding, 130);
    // Touching the sliding list stops it, and it stays stopped after the finger is lifted.
    Press({0, 0});
    const float held = view.Offset().y;
    app.Run(0.5);
    EXPECT_EQ(view.Offset().y, held);
    Release({0, 0});
    app.Run(0.5);
    EXPECT_EQ(view.Offset().y, held);
    EXPECT_EQ(TouchEvents::Instance().Selected(), nullptr) << "that was no click";

    flick();
    app.Run(5);
    // However fast it slides, it comes to rest within the bound of 400.
    EXPECT_LE(view.Offset().y, 400);
    EXPECT_FALSE(view.IsMoving());
    view.ResetPosition();
    view.momentum = false;
    flick();
    const float there = view.Offset().y;
    app.Run(1);
    EXPECT_EQ(view.Offset().y, there);
}

TEST_F(ScrollViewTest, AListThatIsPutBackUnderAFingerStaysThere) {
    view.ResetPosition();
    Press({0, 0});
    for (const float y : {20.0f, 40.0f, 60.0f, 80.0f}) Move({0, y});
    // The reset comes in the middle of a drag and has to drop the speed gathered so far, or the
    // release would send the list off again.
    view.ResetPosition();
    Release({0, 80});
    app.Run(0.5);
    EXPECT_NEAR(view.Offset().y, 0, 0.01);
}

TEST_F(ScrollViewTest, SpringsBackFromBeyondItsBounds) {
    view.ResetPosition();
    Press({0, 0});
    Move({0, -80});
    EXPECT_NEAR(view.Offset().y, -40, 0.01) << "half the way";
    // The list doesn't spring back as long as the finger holds it.
    app.Run(0.5);
    EXPECT_NEAR(view.Offset().y, -40, 0.01);
    Release({0, -80});
    const float beyond = view.Offset().y;
    app.Run(1);
    EXPECT_NEAR(view.Offset().y, 0, 0.001);
    EXPECT_FALSE(view.IsMoving());
    // Also when its page was closed on the way.
    view.MoveBy({0, beyond});
    view.OnDragEnd();
    content.SetActive(false);
    content.SetActive(true);
    app.Step();
    EXPECT_NEAR(view.Offset().y, 0, 0.001);
}

TEST_F(ScrollViewTest, LeavesDragsThatItHasNoUseFor) {
    // Across, on a page that scrolls that way.
    Object& outer = Object::New("outer", &root);
    Window(outer).SetSize(1000, 700);
    ScrollView& page = outer.Add<ScrollView>();
    page.movement = Scrolling::Horizontal;
    Make("wide", {}, 3000, 10, &outer);
    page.ResetPosition();
    content.SetParent(&outer, true);
    view.ResetPosition();
    // Read from where the content now lies, so that the touches land on it.
    const float x = content.Position().x * 360;
    Press({x, 0});
    Move({x - 60, 0});
    // The inner view scrolls only up and down, so a drag across goes on to the page around it. A
    // drag upwards stays with the inner view.
    EXPECT_NEAR(page.Offset().x, -60, 0.01);
    EXPECT_FALSE(view.IsDragged());
    Release({x - 60, 0});
    page.ResetPosition();
    Press({x, 0});
    Move({x, 60});
    EXPECT_NEAR(page.Offset().x, 0, 0.01);
    EXPECT_NEAR(view.Offset().y, 60, 0.01);
    Release({x, 60});

    // Two rows are 100 high, exactly the window, so there is nothing to scroll until stillWhenFits
    // is off.
    SetRows(2);
    view.ResetPosition();
    Press({x, 0});
    Move({x, 60});
    EXPECT_FALSE(view.IsDragged()) << "all fits";
    Release({x, 60});
    view.stillWhenFits = false;
    Press({x, 0});
    Move({x, 60});
    EXPECT_TRUE(view.IsDragged());
}

TEST_F(ScrollViewTest, GlidesToAnOffsetWithinTheBounds) {
    view.ResetPosition();
    view.MoveTo({0, 150});
    // The call only sets the goal; the way there is made as time passes.
    EXPECT_EQ(view.Offset().y, 0);
    app.Run(0.1, 0.01);
    // In 0.1 seconds the distance left falls to 1/e of what it was, so about 95 of the 150 are
    // done. Small steps of 0.01 keep the result near the curve.
    EXPECT_NEAR(view.Offset().y, 150 * (1 - std::exp(-1.0f)), 1);
    app.Run(2);
    EXPECT_EQ(view.Offset().y, 150);
    // With a duration of 0 it is there at once, and 5000 is held to the bound of 400.
    view.MoveTo({30, 5000}, 0);
    EXPECT_NEAR(view.Offset().y, 400, 0.01);
    // The pointer has to be over the view for the wheel to reach it. One notch goes back by 80,
    // from 400 to 320.
    Input::Instance().FeedHover(Pixel({0, 0}));
    Input::Instance().FeedWheel(1);
    app.Run(2);
    EXPECT_NEAR(view.Offset().y, 320, 0.01);
}

TEST_F(ScrollViewTest, AGlideEndsWithinTheBoundsThatAreThereThen) {
    Grid& rows = list.Add<Grid>();
    rows.cellHeight = 50;
    rows.maxPerLine = 1;
    const auto end = [&] {
        view.ResetPosition();
        view.MoveTo({0, 400});
        // One step sets the glide going, so the change that follows meets it on its way.
        app.Step();
    };
    struct Case {
        const char* what;
        std::function<void()> change;
        float offset;
    };
    // The expected offsets are the new bounds: four rows give 200 - 100 = 100, one row fits and
    // gives 0, and a window of 300 gives 500 - 300 = 200. A list that was empty in between starts
    // over at 0.
    for (const auto& [what, change, offset] : {
             Case{"shorter", [&] { SetRows(4); }, 100},
             Case{"so short that it fits", [&] { SetRows(1); }, 0},
             Case{"a larger window", [&] { panel.SetSize(200, 300); }, 200},
             Case{"empty for a while",
                  [&] {
                      SetRows(0);
                      rows.Reposition();
                      app.Run(0.1);
                      SetRows(10);
                  },
                  0},
         }) {
        // Undoes what the case before left behind, so that each begins with ten rows and a bound
        // of 400.
        SetRows(10);
        panel.SetSize(200, 100);
        rows.Reposition();
        end();
        change();
        rows.RepositionSoon();
        app.Run(2);
        EXPECT_NEAR(view.Offset().y, offset, 0.01) << what;
        EXPECT_FALSE(view.IsMoving()) << what;
    }
}

TEST_F(ScrollViewTest, WhatIsPlacedInItIsBroughtInSight) {
    Grid& rows = list.Add<Grid>();
    rows.cellHeight = 50;
    rows.maxPerLine = 1;
    app.Step();
    for (const int row : {8, 1}) {
        rows.OnItemPlaced(*list.Children()[size_t(row)]);
        app.Run(1);
        // A row is 50 high and the window reaches 50 either way, so a middle within 25 means the
        // row is wholly in sight. Row 8 needs a way down and row 1 the way back.
        EXPECT_LE(std::abs(RowAt(row)), 25) << row;
    }
    // Wherever it glides to, and wherever the row lies by then.
    view.MoveTo({0, 400});
    app.Step();
    // Takes the place of the glide to 400. The rows then move apart to 80, so the view has to
    // follow the row rather than aim at where it was.
    view.BringInSight(*list.Children()[1]);
    rows.cellHeight = 80;
    rows.RepositionSoon();
    app.Run(1);
    EXPECT_LE(std::abs(RowAt(1)), 25);
}

TEST_F(ScrollViewTest, ItsBarShowsAndMovesIt) {
    ScrollBar& bar = Make("bar", {200, 0}, 20, 100).object().Add<ScrollBar>();
    view.verticalBar = bar;
    view.ResetPosition();
    EXPECT_EQ(bar.Value(), 0);
    // The bar's size is the part in sight, 100 of 500. Its value is the part of the way scrolled,
    // so an offset of 100 of 400 gives 0.25.
    EXPECT_NEAR(bar.Size(), 0.2f, 1e-4);
    view.MoveBy({0, 100});
    app.Step();
    EXPECT_NEAR(bar.Value(), 0.25f, 1e-4);
    bar.SetValue(bar.Value() + 0.25f);
    EXPECT_NEAR(view.Offset().y, 200, 0.01);
    bar.SetValue(1);
    EXPECT_NEAR(view.Offset().y, 400, 0.01);
    bar.SetDirection(BarDirection::BottomToTop);
    app.Step();
    // The view is still at its end, but the bar now counts from the bottom, which turns 1 into 0.
    EXPECT_EQ(bar.Value(), 0);
    SetRows(1);
    view.ResetPosition();
    EXPECT_EQ(bar.Size(), 1);
}

TEST_F(ScrollViewTest, DragsOnTheGroundReachItThroughADragScroll) {
    view.ResetPosition();
    // Lies at 250 to 350, outside the window's 100 to either side, so the drag can reach the view
    // only through the DragScroll.
    Object& ground = Make("ground", {300, 0}, 100, 100).object();
    ground.Add<TouchArea>();
    DragScroll& scroll = ground.Add<DragScroll>();
    scroll.view = view;
    Press({300, 0});
    Move({300, 40});
    EXPECT_NEAR(view.Offset().y, 40, 0.01);
    Release({300, 40});
    view.ResetPosition();
    scroll.SetEnabled(false);
    Press({300, 0});
    Move({300, 40});
    EXPECT_NEAR(view.Offset().y, 0, 0.01);
}

TEST_F(ScrollViewTest, KeysScrollFromTheGroundAndNotFromEachLine) {
    view.ResetPosition();
    DragScroll& ground = Make("ground", {300, 0}, 100, 100).object().Add<DragScroll>();
    ground.view = view;
    const auto rows = list.Children();
    for (Object* row : rows) row->Add<DragScroll>().view = view;
    EXPECT_EQ(ground.UseOfKeys(), TouchTarget::KeyUse::Own);
    // A row's DragScroll lies inside the view it scrolls and leaves the keys alone, so a line
    // isn't a stop for them.
    EXPECT_EQ(rows.front()->Get<DragScroll>()->UseOfKeys(), TouchTarget::KeyUse::None);
    rows.back()->Add<Button>();
    EXPECT_EQ(ground.UseOfKeys(), TouchTarget::KeyUse::None) << "the focus goes from button to button";
}

}  // namespace
