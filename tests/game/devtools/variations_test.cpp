/*
 * Covers the panel that forces a segment of an A/B test and the self test of the variation rules.
 * The panel tests hand over a list of tests, click through pages and options, and compare the
 * marks and the status line with what is stored in the preferences. A forced segment counts only
 * after a restart, so the panel has to show the running and the chosen option apart.
 */
#include "game/devtools/variations/ab_test_qa_object_view.h"
#include "game/devtools/variations/variation_test_main.h"
#include "tests/game/devtools/devtools_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::Each;
using testing::EndsWith;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

class SwitcherTest : public DevtoolsTest {
public:
    SwitcherTest() {
        globals.Set("debug.ab_tests.show", true);
        panel = &Open("AbTests");
        view = panel->Get<ABTestQAObjectView>();
    }
    // Ids and texts are the same here. The active option counts from 0, while Choose and IsMarked
    // count from 1, so active 1 is Option2.
    static ABTestQAObject Test(const std::string& title, const List<std::string>& options, int active) {
        return {.title = title, .optionIDs = options, .optionText = options, .activeOption = active};
    }
    std::string Title() { return TextOf(*panel, "Out/In/Page/Title"); }
    std::string Status() { return TextOf(*panel, "Out/In/Page/Status"); }
    void Choose(int option) { Click(*panel, "Out/In/Page/Options/Option" + std::to_string(option)); }
    bool IsMarked(int option, const std::string& mark) {
        return At(*panel, "Out/In/Page/Options/Option" + std::to_string(option) + "/" + mark).IsActive();
    }
    // Reads the stored preferences and not the panel, so it shows what a restart would find. An
    // empty result means that nothing is forced.
    static std::string Forced(const std::string& test) {
        const auto all = GetPatchesHelper::getDictFromPrefKey(GetPatchesHelper::FORCED_ABTEST_KEY);
        const std::string* segment = all.Find(test);
        return segment ? *segment : "";
    }

    Object* panel = nullptr;
    ABTestQAObjectView* view = nullptr;
};

TEST_F(SwitcherTest, WithoutTestsNothingCanBeChosen) {
    EXPECT_EQ(Title(), "Null Test");
    EXPECT_EQ(TextOf(*panel, "Out/In/Page/Options/Option1/Text"), "No tests Loaded");
    EXPECT_EQ(view->currentTest(), nullptr);
    // With no test loaded, paging and choosing must do nothing: no status appears and nothing is
    // stored.
    Click(*panel, "Out/In/Page/Next");
    Choose(1);
    EXPECT_EQ(Status(), "");
    EXPECT_THAT(GetPatchesHelper::getDictFromPrefKey(GetPatchesHelper::FORCED_ABTEST_KEY), IsEmpty());
}

TEST_F(SwitcherTest, ItForcesASegmentAndTakesThatBack) {
    view->SetTests({Test("price", {"cheap", "dear"}, 1), Test("frenzy", {"on", "off", "rare"}, 0)});
    EXPECT_TRUE(IsMarked(2, "Runs"));
    // This test has two options, so the third button is hidden.
    EXPECT_FALSE(At(*panel, "Out/In/Page/Options/Option3").IsActive());
    Choose(1);
    EXPECT_EQ(Forced("price"), "cheap");
    // Option 2 is still running but will be replaced, so it changes its mark while option 1 gets
    // the one for the choice.
    EXPECT_TRUE(IsMarked(1, "Chosen") && IsMarked(2, "Replaced") && !IsMarked(2, "Runs"));
    EXPECT_EQ(Status(), "You need to restart the app to see changes");

    // Going back from the first test leads round to the last.
    Click(*panel, "Out/In/Page/Previous");
    EXPECT_EQ(Title(), "frenzy");
    Choose(3);
    // Option 1 is the one already running, so choosing it removes the force set just before
    // instead of storing another.
    Choose(1);
    EXPECT_EQ(Forced("frenzy"), "");
    EXPECT_NE(Status(), "") << "the other test has a mark";
    Click(*panel, "Out/In/Page/Next");
    EXPECT_EQ(Title(), "price");
    // This takes back the last remaining force, so the request to restart disappears as well.
    Choose(2);
    EXPECT_EQ(Forced("price"), "");
    EXPECT_EQ(Status(), "");

    Choose(1);
    Click(*panel, "Out/In/Page/Reset");
    EXPECT_EQ(Forced("price"), "");
    // Reset removes the force but leaves a message of its own, since a restart is still needed.
    EXPECT_EQ(Status(), "Restart App to Reset AB Tests");
}

TEST_F(DevtoolsTest, TheSegmentsSelfTestPasses) {
    Object::New("self test", &root).Add<VariationTestMain>();
    app.Step();
    auto lines = TakeLog(LogLevel::Info);
    // Other code may log too, so only the self test's own lines are kept; ten must remain, each
    // ending in True.
    std::erase_if(lines, [](const std::string& line) { return !line.starts_with("VariationTestMain "); });
    EXPECT_THAT(lines, SizeIs(10));
    EXPECT_THAT(lines, Each(EndsWith(": True")));
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
}

TEST_F(DevtoolsTest, TheSelfTestSeesWhatIsWrong) {
    using Main = VariationTestMain;
    const VariationVO definition = Main::get2varVO(1, 0, 1, 0);
    // The definition is compared with no result, with one of the two names and with one name
    // beyond them. Each is refused and logs one error, which makes the three counted below.
    EXPECT_FALSE(Main::testit(definition, {}, 0));
    EXPECT_FALSE(Main::testit(definition, {{"quest1", {"justQuest1_cheap"}}}, 0)) << "one too many";
    EXPECT_FALSE(Main::testit(definition, {{"quest1", {"justQuest1_cheap", "justQuest1_enabled", "more"}}}, 0));
    EXPECT_THAT(TakeLog(LogLevel::Error), SizeIs(3));
}

}  // namespace
