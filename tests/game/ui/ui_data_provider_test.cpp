/*
 * Checks that keys beginning with "this." are rewritten by the nearest scope and that listeners
 * move when the scope changes. A view gets its provider when it starts, in the first step, and
 * registers its listeners there; later changes of a path reach it at once, without another step.
 * The tests read what the view heard since the last look.
 */
#include "game/ui/data/ui_data_provider_test.h"

#include "game/ui/util.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// Notes everything that it hears.
class NameView : public Component, public IDataListener {
public:
    void OnName(const std::string& name) { heard.push_back(name); }
    void OnChange() { ++changes; }

    std::vector<std::string> heard;
    int changes = 0;

protected:
    void Start() override {
        // Has to come first, as it sets the dataProvider used below.
        Util::InjectProvider(*this);
        dataProvider->AddListener("this.name", Bind<&NameView::OnName>(this));
        // With false the listener isn't called on being added, only on later changes; OnName hears
        // the present value right away.
        dataProvider->AddListener("this.name", Bind<&NameView::OnChange>(this), false);
    }
};

class ProviderTest : public GameTest {
public:
    ProviderTest() {
        globals.Set("a.name", "Ann");
        globals.Set("b.name", "Ben");
    }
    std::vector<std::string> Take() { return std::exchange(view.heard, {}); }

    Object& screen = Object::New("screen");
    UIDataProviderParent& scope = screen.Add<UIDataProviderParent>();
    Object& row = Object::New("row", &screen);
    NameView& view = row.Add<NameView>();
};

TEST_F(GameTest, AProviderRewritesOnlyKeysOfItsScope) {
    const UIDataProvider none, path("a.b");
    // The key "a.b" is there to lose: only the part up to the next dot is looked up, so
    // "this.a.b.c" becomes "first.b.c". Without a further dot, as in "this.sheet", nothing is
    // replaced.
    const UICompositeDataProvider map({{"sheet", "sheet.activities.a1"}, {"a", "first"}, {"a.b", "second"}});
    const struct {
        const UIDataProvider& provider;
        const char *key, *expected;
    } cases[]{
        {none, "this.x", "this.x"},
        {path, "this.x", "a.b.x"},
        {path, "this.", "a.b."},
        {path, "this", "this"},
        {path, "This.x", "This.x"},
        {path, "other.this.x", "other.this.x"},
        {map, "this.sheet.title", "sheet.activities.a1.title"},
        {map, "this.mysheet.title", "this.mysheet.title"},
        {map, "this.sheet", "this.sheet"},
        {map, "this.a.b.c", "first.b.c"},
    };
    for (const auto& [provider, key, expected] : cases) EXPECT_EQ(provider.Key(key), expected) << key;
}

TEST_F(ProviderTest, ListenersMoveWithTheScope) {
    scope.SetPath("a");
    app.Step();
    EXPECT_THAT(Take(), ElementsAre("Ann"));

    scope.SetPath("b");
    EXPECT_THAT(Take(), ElementsAre("Ben"));
    globals.Set("a.name", "nobody listens");
    EXPECT_THAT(Take(), IsEmpty());
    globals.Set("b.name", "Bea");
    EXPECT_THAT(Take(), ElementsAre("Bea"));
    // The move to "b" and the new value "Bea" count; the first value "Ann" doesn't, because
    // OnChange was added with false.
    EXPECT_EQ(view.changes, 2);

    scope.SetPath("b");
    EXPECT_THAT(Take(), IsEmpty()) << "the same path again changes nothing";
}

TEST_F(ProviderTest, AListenerThatFailsMovesAndHoldsUpNobody) {
    scope.SetPath("a");
    NameView& next = Object::New("next row", &screen).Add<NameView>();
    app.Step();
    // Added with false, so it throws when the scope moves and not already here.
    view.dataProvider->AddListener("this.age", Callback<void()>::Of([] { throw std::runtime_error("no age"); }), false);
    view.dataProvider->AddListener("this.name", Bind<&NameView::OnChange>(&next), false);
    Take();
    scope.SetPath("b");
    EXPECT_THAT(Take(), ElementsAre("Ben"));
    EXPECT_EQ(next.heard.back(), "Ben");
    globals.Set("a.name", "nobody listens");
    EXPECT_THAT(Take(), IsEmpty());
}

TEST_F(ProviderTest, AListenerThatMovesToItsOwnKeyStaysRegisteredOnce) {
    scope.SetPath("a");
    app.Step();
    Take();
    // Moves each listener to the key it already has. It hears its value again, but a later change
    // must reach it once, not twice.
    scope.UpdateChildren();
    EXPECT_THAT(Take(), ElementsAre("Ann"));
    globals.Set("a.name", "Amy");
    EXPECT_THAT(Take(), ElementsAre("Amy"));
}

TEST_F(ProviderTest, AMapComesBeforeThePathUntilThePathChanges) {
    scope.SetPath("a");
    app.Step();
    Take();
    scope.SetKeys({{"sheet", "sheet"}});
    EXPECT_THAT(Take(), ElementsAre("")) << "no scope of the map fits";
    // The path is still "a", so this changes nothing and the map stays in force; only "b" replaces
    // it.
    scope.SetPath("a");
    EXPECT_EQ(view.dataProvider->Key("this.sheet.x"), "sheet.x");
    scope.SetPath("b");
    EXPECT_THAT(Take(), ElementsAre("Ben"));
}

TEST_F(ProviderTest, TheNearestScopeCountsAndViewsThatAreHiddenFollowToo) {
    scope.SetPath("a");
    app.Step();
    row.SetActive(false);
    Take();
    // Puts a scope on the row itself, nearer than the screen's. From then on the path "c" above it
    // no longer matters, though the view hears its value again.
    Util::SetDataProviderParent(row, "b");
    EXPECT_THAT(Take(), ElementsAre("Ben"));
    scope.SetPath("c");
    EXPECT_THAT(Take(), ElementsAre("Ben"));
}

TEST_F(ProviderTest, RemovingTakesOneOfTwoEqualListeners) {
    app.Step();
    Take();
    UIDataProvider& provider = *view.dataProvider;
    provider.AddListener("x", Bind<&NameView::OnName>(&view));
    provider.AddListener("x", Bind<&NameView::OnName>(&view));
    provider.RemoveListener("x", Bind<&NameView::OnName>(&view));
    // Drops the calls that came with adding, so that only the change below is counted.
    Take();
    globals.Set("x", "once");
    EXPECT_THAT(Take(), ElementsAre("once"));
    provider.RemoveAll();
    globals.Set("x", "never");
    EXPECT_THAT(Take(), IsEmpty());
}

TEST_F(ProviderTest, ThousandsOfScopesAFrameLeaveOneListener) {
    screen.Add<game::UIDataProviderTest>();
    app.Step();
    // A single step brought this many moves, each heard at once.
    ASSERT_GT(view.heard.size(), 2000);
    const std::string last = Take().back();
    EXPECT_THAT(last, testing::StartsWith("data"));
    EXPECT_EQ(globals.Get<std::string>(scope.Path() + ".name"), last);
    // Stops the moves, so the scope stays put. One "new" shows that none of the earlier
    // registrations is left on this key.
    screen.Get<game::UIDataProviderTest>()->SetEnabled(false);
    globals.Set(scope.Path() + ".name", "new");
    EXPECT_THAT(Take(), ElementsAre("new"));
}

}  // namespace
