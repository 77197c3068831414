/*
 * Checks the views that tie an object's visibility, its existence, the choice among its children
 * or a progress bar's value to a key in globals. A test makes an object, attaches a view with its
 * settings and calls app.Step() so that the view starts. After that it changes the key and looks
 * at the object, mostly without another step, because the views are expected to react inside
 * globals.Set. Where a view complains, the test also takes the log and compares it.
 */
#include "engine/widgets/touch/activation.h"
#include "game/ui/data/progress_view.h"
#include "game/ui/data/state_view.h"
#include "game/ui/data/visible_view.h"
#include "game/ui/menus/destroy_view.h"
#include "tests/game/ui/views_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class StateViewsTest : public ViewsTest {
public:
    // Reads each child's own flag, not whether its parents are active, and keeps the order of the
    // children. Names aren't merged, so two active children called "idle" give two entries.
    std::vector<std::string> Shown(const Object& object) {
        std::vector<std::string> names;
        for (const Object* child : object.Children())
            if (child->IsActiveSelf()) names.push_back(child->Name());
        return names;
    }
};

TEST_F(StateViewsTest, AnObjectShowsWhileItsKeyIsTrue) {
    globals.Set("runtime.news", false);
    // The part of the name after "?visible=" is the key, so the view needs no variable set in
    // code.
    Object& plain = Make("Badge?visible=runtime.news").object();
    With<VisibleView>(plain);
    Object& inverse = Make("Badge?visible=runtime.news").object();
    With<VisibleView>(inverse, [](VisibleView& v) { v.inverse = true; });
    Object& once = Make("Badge?visible=runtime.news").object();
    With<VisibleView>(once, [](VisibleView& v) { v.changeValueWhen = ChangeValueEvent::ON_START; });
    app.Step();
    EXPECT_FALSE(plain.IsActiveSelf());
    EXPECT_TRUE(inverse.IsActiveSelf());
    EXPECT_FALSE(once.IsActiveSelf());
    globals.Set("runtime.news", true);
    // No step lies between the change and this check: the view must have switched the object
    // before Set returned.
    EXPECT_TRUE(plain.IsActiveSelf());
    EXPECT_FALSE(inverse.IsActiveSelf());
    EXPECT_FALSE(once.IsActiveSelf());
    once.SetActive(true);
    EXPECT_TRUE(once.IsActiveSelf()) << "its key counted at the start alone";
}

TEST_F(StateViewsTest, AKeyThatTurnsFalseWhileTheMenuIsHiddenHoldsWhenTheMenuShowsAgain) {
    globals.Set("runtime.news", true);
    Object& menu = Make("Menu").object();
    Object& badge = Make("Badge?visible=runtime.news", &menu).object();
    With<VisibleView>(badge);
    app.Step();
    menu.SetActive(false);
    // The key changes while the badge is inactive through its parent. The checks follow the menu's
    // return without a step, so a view that waited for the next frame would fail. The second round
    // turns the key true, which shows that the badge can come back as well.
    globals.Set("runtime.news", false);
    menu.SetActive(true);
    EXPECT_FALSE(badge.IsActive());
    menu.SetActive(false);
    globals.Set("runtime.news", true);
    menu.SetActive(true);
    EXPECT_TRUE(badge.IsActive());
}

TEST_F(StateViewsTest, AMenuThatSwitchesItsChildrenOnShowsNoneAgainstItsKey) {
    globals.Set("runtime.news", false);
    Object& menu = Make("Menu").object();
    Object& badge = Make("Badge?visible=runtime.news", &menu).object();
    With<VisibleView>(badge);
    app.Step();
    // Unlike the menu's own SetActive in the test above, this helper may set the children's flags
    // too. The badge's own flag is therefore checked, which must follow the key even after the
    // helper has switched the menu on.
    widgets::SetActive(menu, false);
    widgets::SetActive(menu, true);
    EXPECT_FALSE(badge.IsActiveSelf());
    globals.Set("runtime.news", true);
    EXPECT_TRUE(badge.IsActive());
}

TEST_F(StateViewsTest, AnUnknownMomentIsSaid) {
    Object& object = Make().object();
    // The cast makes a value outside the handled moments. The failure must end up in the log and
    // not leave app.Step(), and the object stays active.
    With<VisibleView>(object, [](VisibleView& v) { v.changeValueWhen = ChangeValueEvent(7); });
    app.Step();
    EXPECT_THAT(TakeLog(LogLevel::Exception), ElementsAre(testing::HasSubstr("Unsupported change event 7")));
    EXPECT_TRUE(object.IsActive());
}

TEST_F(StateViewsTest, AnObjectGoesForGoodWhenItsKeySaysSo) {
    const auto make = [&](bool inverse) {
        Object& object = Make("Offer?visible=runtime.bought").object();
        With<DestroyView>(object, [&](DestroyView& v) { v.inverse = inverse; });
        // A Ref can be asked whether its object still exists. A plain reference would dangle once
        // the view has destroyed the object.
        return Ref<Object>(object);
    };
    const Ref<Object> plain = make(false), inverse = make(true);
    app.Step();
    EXPECT_TRUE(plain);
    // Nothing has set runtime.bought yet, and an unset key counts as false. The inverse view
    // therefore destroys its object at the start, while the plain one waits for true.
    EXPECT_FALSE(inverse);
    globals.Set("runtime.bought", true);
    app.Step();
    EXPECT_FALSE(plain);
}

TEST_F(StateViewsTest, OneStateShowsAtATime) {
    Object& object = Make().object();
    for (const char* name : {"idle", "busy", "default", "idle"}) Object::New(name, &object);
    With<StateView>(object, [](StateView& v) { v.variable = "runtime.state"; });
    struct Case {
        const char* state;
        std::vector<std::string> shown;
    };
    globals.Set("runtime.state", "busy");
    app.Step();
    // Every child with the matching name shows, hence "idle" twice. Matching minds the case:
    // "Busy" finds no child, so the one named "default" steps in.
    for (const Case& one : {Case{"busy", {"busy"}}, Case{"idle", {"idle", "idle"}}, Case{"Busy", {"default"}},
                            Case{"", {"default"}}, Case{"default", {"default"}}}) {
        globals.Set("runtime.state", one.state);
        EXPECT_EQ(Shown(object), one.shown) << one.state;
    }
}

TEST_F(StateViewsTest, PrechargedChildrenStartBeforeTheFirstStateHidesThem) {
    struct Started : Component {
        void Start() override { ++count; }
        int count = 0;
    };
    Object& object = Make().object();
    std::vector<Started*> children;
    for (const char* name : {"idle", "busy"}) {
        // The children begin inactive, and "idle" is never the chosen state here. Its Start can
        // run only if precharge switches it on for a while, and the checks below want that done,
        // and the child hidden again, within one step.
        Object& child = Object::NewInactive(name, &object);
        children.push_back(&child.Add<Started>());
    }
    globals.Set("runtime.state", "busy");
    With<StateView>(object, [](StateView& v) {
        v.variable = "runtime.state";
        v.precharge = true;
    });
    app.Step();
    EXPECT_EQ(children[0]->count, 1);
    EXPECT_EQ(children[1]->count, 1);
    EXPECT_THAT(Shown(object), ElementsAre("busy"));
}

TEST_F(StateViewsTest, ABarFollowsItsKeyAndKeepsItsValueForABadOne) {
    auto& bar = Make().object().Add<ProgressBar>();
    With<ProgressView>(bar.object(), [](ProgressView& v) { v.variable = "runtime.progress"; });
    app.Step();
    globals.Set("runtime.progress", 1);
    EXPECT_EQ(bar.Value(), 1);
    globals.Set("runtime.progress", 0.25);
    globals.Set("runtime.progress", 1.5);
    // A value out of range is refused, not clamped: 1.5 leaves the bar at 0.25 and doesn't fill
    // it. The 1 set before it is still in range.
    EXPECT_EQ(bar.Value(), 0.25f);
    EXPECT_THAT(TakeLog(LogLevel::Warning),
                ElementsAre("Progress value should be between 0.0 and 1.0; received value of 1.5"));

    // A video that isn't ready says so in every frame, and mustn't drive all else out of the log.
    for (int i = 0; i < 10; ++i) globals.Set("runtime.progress", NAN);
    EXPECT_THAT(TakeLog(LogLevel::Warning),
                ElementsAre("Progress value should be between 0.0 and 1.0; received value of NaN"));
    // A good value in between makes the next NaN worth a warning again, whereas the ten in a row
    // above gave one. The bar keeps 0.5.
    globals.Set("runtime.progress", 0.5);
    globals.Set("runtime.progress", NAN);
    EXPECT_THAT(TakeLog(LogLevel::Warning), testing::SizeIs(1));
    EXPECT_EQ(bar.Value(), 0.5f);
}

}  // namespace
