/*
 * Tests how layouts place their children. With builds a Grid or Table over widgets of 40 by 20,
 * and Places reads their positions back in tree order. Some tests call Reposition and look at
 * once, others step app, which carries out the layouts that were asked for in one pass. y grows
 * upwards, so later rows have lower values.
 */
#include "engine/widgets/layout/grid.h"

#include "engine/widgets/layout/table.h"
#include "tests/engine/widgets/widgets_support.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class GridTest : public WidgetsTest {
public:
    template <class T>
    T& With(std::initializer_list<std::string_view> names) {
        T& layout = Object::New("layout", &root).Add<T>();
        for (const std::string_view name : names) Make(name, {}, 40, 20, &layout.object());
        return layout;
    }
    static std::vector<Vec2> Places(const Layout& layout) {
        std::vector<Vec2> places;
        for (const Object* child : layout.object().Children()) places.push_back(child->LocalPosition().XY());
        return places;
    }
};

TEST_F(GridTest, FillsLinesOfCells) {
    Grid& grid = With<Grid>({"a", "b", "c", "d", "e"});
    grid.cellWidth = 10;
    grid.cellHeight = 4;
    struct Case {
        Arrangement arrangement;
        int perLine;
        Pivot pivot;
        bool mirrored;
        std::vector<Vec2> places;
    };
    // With 0 per line the row never breaks. Five cells at three per line make steps of 10 over 20
    // across and of 4 over 4 down, so Pivot::Center shifts the places by (-10, 2) and BottomRight
    // by (-20, 4). Mirrored columns of two make three columns, and the first stands at x 20.
    for (const Case& test : {
             Case{Arrangement::Rows, 0, Pivot::TopLeft, false, {{0, 0}, {10, 0}, {20, 0}, {30, 0}, {40, 0}}},
             Case{Arrangement::Rows, 2, Pivot::TopLeft, false, {{0, 0}, {10, 0}, {0, -4}, {10, -4}, {0, -8}}},
             Case{Arrangement::Rows, 2, Pivot::TopLeft, true, {{10, 0}, {0, 0}, {10, -4}, {0, -4}, {10, -8}}},
             Case{Arrangement::Columns, 2, Pivot::TopLeft, false, {{0, 0}, {0, -4}, {10, 0}, {10, -4}, {20, 0}}},
             Case{Arrangement::Columns, 2, Pivot::TopLeft, true, {{20, 0}, {20, -4}, {10, 0}, {10, -4}, {0, 0}}},
             Case{Arrangement::Rows, 3, Pivot::Center, false, {{-10, 2}, {0, 2}, {10, 2}, {-10, -2}, {0, -2}}},
             Case{Arrangement::Rows, 3, Pivot::BottomRight, false, {{-20, 4}, {-10, 4}, {0, 4}, {-20, 0}, {-10, 0}}},
         }) {
        grid.arrangement = test.arrangement;
        grid.maxPerLine = test.perLine;
        grid.pivot = test.pivot;
        grid.mirrored = test.mirrored;
        grid.Reposition();
        EXPECT_EQ(Places(grid), test.places);
    }
}

TEST_F(GridTest, SortsAndSkips) {
    Grid& grid = With<Grid>({"b", "C", "a", "gone", "off"});
    Object& object = grid.object();
    grid.cellWidth = 1;
    object.Child("off")->SetActive(false);
    // A destroyed child drops out whatever hideInactive says; an inactive one comes back once that
    // is cleared.
    Destroy(object.Child("gone"));
    const auto order = [&] {
        std::string names;
        for (const Object* child : grid.Sorted()) names += child->Name();
        return names;
    };
    EXPECT_EQ(order(), "bCa");
    grid.sorting = Sorting::Name;
    EXPECT_EQ(order(), "abC");
    grid.hideInactive = false;
    EXPECT_EQ(order(), "abCoff");
    // Custom without isBefore keeps tree order. The callback below sorts downwards by byte, where
    // a capital comes before small letters, so C is last; Sorting::Name ignores case.
    grid.sorting = Sorting::Custom;
    EXPECT_EQ(order(), "bCaoff");
    grid.isBefore = Callback<bool(const Object&, const Object&)>::Of(
        [](const Object& a, const Object& b) { return a.Name() > b.Name(); });
    EXPECT_EQ(order(), "offbaC");
}

TEST_F(GridTest, LaysOutOnceAPassDeepestFirst) {
    Table& outer = Object::New("outer", &root).Add<Table>();
    outer.columns = 1;
    Grid& inner = Object::New("inner", &outer.object()).Add<Grid>();
    inner.cellWidth = inner.cellHeight = 50;
    inner.maxPerLine = 1;
    for (const char* name : {"a", "b", "c"}) Make(name, {}, 50, 50, &inner.object());
    Widget& last = Make("last", {}, 50, 50, &outer.object());
    std::vector<std::string> heard;
    for (Layout* layout : {static_cast<Layout*>(&outer), static_cast<Layout*>(&inner)})
        layout->onReposition.Add(Callback<void()>::Of([&heard, layout] { heard.push_back(layout->Name()); }));
    // The inner grid has to come first because the table measures it: three cells of 50 make 150,
    // and last, with its origin in its middle, lands at -(150 + 25). With d it is -(200 + 25).
    app.Step();
    EXPECT_THAT(heard, ElementsAre("inner", "outer"));
    EXPECT_EQ(last.object().LocalPosition(), Vec3(25, -175, 0));

    app.Step();
    EXPECT_EQ(heard.size(), 2u);
    heard.clear();
    Make("d", {}, 50, 50, &inner.object());
    // Asking in the wrong order and twice must still give one layout of each, the inner one first.
    outer.RepositionSoon();
    inner.RepositionSoon();
    inner.RepositionSoon();
    EXPECT_TRUE(heard.empty());
    app.Step();
    EXPECT_THAT(heard, ElementsAre("inner", "outer"));
    EXPECT_EQ(last.object().LocalPosition(), Vec3(25, -225, 0));

    // Off, it waits.
    heard.clear();
    inner.SetEnabled(false);
    inner.RepositionSoon();
    app.Step();
    EXPECT_TRUE(heard.empty());
    inner.SetEnabled(true);
    app.Step();
    EXPECT_THAT(heard, ElementsAre("inner"));
    // One that asks for itself again runs once a frame.
    inner.onReposition.Add(Callback<void()>::Of([&] { inner.RepositionSoon(); }));
    heard.clear();
    inner.RepositionSoon();
    // Three frames of 0.1 give three layouts: a request made inside the notice has to wait for the
    // next pass, or the first pass would never end.
    app.Run(0.3, 0.1);
    EXPECT_EQ(heard.size(), 3u);
}

TEST_F(GridTest, SmoothChildrenGlideButForTheFirstTime) {
    Grid& grid = With<Grid>({"a", "b"});
    grid.smooth = true;
    grid.cellWidth = 100;
    app.Step();
    EXPECT_EQ(Places(grid)[1], Vec2(100, 0));
    grid.cellWidth = 300;
    // For children that were placed before, Reposition only sets the goal; the frames after it
    // move them there.
    grid.Reposition();
    EXPECT_EQ(Places(grid)[1], Vec2(100, 0));
    app.Run(0.05, 0.05);
    EXPECT_GT(Places(grid)[1].x, 150);
    EXPECT_LT(Places(grid)[1].x, 250);
    app.Run(1);
    EXPECT_EQ(Places(grid)[1], Vec2(300, 0));
}

TEST_F(GridTest, ATableTakesItsChildrensSizes) {
    Table& table = With<Table>({"a", "b", "c"});
    const Object& object = table.object();
    const auto at = [&](const char* name) { return *WidgetBounds(*object.Child(name), object); };
    object.Child("a")->Get<Widget>()->SetSize(100, 50);
    object.Child("b")->SetLocalScale({2, 2, 1});
    object.Child("c")->Get<Widget>()->SetPivot(Pivot::BottomRight);
    table.padding = {5, 2};
    table.columns = 2;
    table.Reposition();
    // Padding counts on both sides, so the columns are 110 and 90 wide and the rows 54 and 24
    // high. b, scaled to 80 by 40, starts at 110 + 5, and c ends at -(54 + 2 + 20). Rect takes the
    // lower left corner.
    EXPECT_EQ(at("a"), Rect(5, -52, 100, 50));
    EXPECT_EQ(at("b"), Rect(115, -42, 80, 40));
    EXPECT_EQ(at("c"), Rect(5, -76, 40, 20));

    table.mirrored = true;
    table.Reposition();
    // The whole is 200 wide and the first column now lies at the right, with c against its right
    // edge: 200 - 5 - 40 = 155.
    EXPECT_EQ(at("a"), Rect(95, -52, 100, 50));
    EXPECT_EQ(at("b"), Rect(5, -42, 80, 40));
    EXPECT_EQ(at("c"), Rect(155, -76, 40, 20));

    table.mirrored = false;
    table.pivot = Pivot::Center;
    table.cellPivot = Pivot::Center;
    table.Reposition();
    // Half of 200 by 78 is taken off, so a moves by (-100, 39). c is also centred in its column of
    // 110: 55 - 20 - 100 = -65.
    EXPECT_EQ(at("a"), Rect(-95, -13, 100, 50));
    EXPECT_EQ(at("c"), Rect(-65, -37, 40, 20));
}

TEST_F(GridTest, StaysInItsPanelIfAskedTo) {
    Object& page = Object::New("page", &root);
    page.Add<Panel>().SetSize(200, 200);
    Table& table = Object::New("table", &page).Add<Table>();
    table.keepWithinPanel = true;
    table.object().SetLocalPosition({90, 0, 0});
    Make("a", {}, 50, 50, &table.object());
    // The panel reaches to x 100, and a would span 90 to 140, so the table itself is moved left by
    // 40.
    table.Reposition();
    EXPECT_NEAR(table.object().LocalPosition().x, 50, 1e-3);
}

/// As the game does: all children on one spot.
class Heap : public Table {
public:
    // The override doesn't raise onReposition itself, yet the test hears it once.
    void Reposition() override {
        BeginLayout();
        for (Object* child : Sorted()) Put(*child, {7, 7});
        EndLayout();
    }
};

TEST_F(GridTest, TheLayoutCanBeReplaced) {
    Heap& heap = With<Heap>({"a", "b"});
    int heard = 0;
    heap.onReposition.Add(Callback<void()>::Of([&] { ++heard; }));
    app.Step();
    EXPECT_THAT(Places(heap), ElementsAre(Vec2(7, 7), Vec2(7, 7)));
    EXPECT_EQ(heard, 1);
}

}  // namespace
