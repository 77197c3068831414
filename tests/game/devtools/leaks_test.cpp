/*
 * Plants large texts in globals, registries, singletons and components and checks that the leak
 * search reports them. Most tests follow one order: plant, empty the info log, call FindLeaks,
 * read its reports by position. The first report covers globals and single instances, the second
 * covers components. Expected sizes give only the leading digits, because the containers add a
 * little: a text counts two per character, so 50,000 characters appear as 1000 and two more
 * digits. The last tests cover the log flood and the sample quests.
 */
#include "engine/scene/world.h"
#include "game/adventure/quest/quest_model.h"
#include "game/core/events/engine_callbacks.h"
#include "game/devtools/devtools_types.h"
#include "game/devtools/leaks/leak_finder.h"
#include "game/devtools/leaks/log_leak_detector.h"
#include "game/devtools/scaffolding/quest_scene_test_suite_root.h"
#include "game/devtools/scaffolding/temp_views.h"
#include "game/map/map_model.h"
#include "game/speech/lessons/data.h"
#include "game/ui/texts/ui_word_cloud.h"
#include "game/ui/widget_service.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::HasSubstr;
using testing::SizeIs;

namespace game {

namespace {

/// Tells nobody what it keeps.
class Hoard {
public:
    // Everything goes into one list under a single key, so the text lies below a dictionary, a
    // list and a private struct.
    void Add(std::string what) { kept_["a"].push_back({std::move(what)}); }

private:
    struct Piece {
        std::string what;
    };
    Dictionary<std::string, List<Piece>> kept_;
};

}  // namespace

/// Searches while it comes, and while it goes after all others.
class Curious {
public:
    // Runs while the single instance is still being built, so the search must cope with one that
    // is not finished.
    Curious() { LeakFinder::FindLeaks(); }
    void Begin() { LeakFinder::FindLeaks(); }
    ~Curious() {
        LeakFinder::FindLeaks();
        leavesWorld = engine::Instances::Exists<engine::World>();
    }
    // Static because it is read after the object is gone. It starts as true so that the test fails
    // if the destructor never runs.
    static inline bool leavesWorld = true;
};

}  // namespace game

namespace {

class LeaksTest : public GameTest {};

TEST_F(LeaksTest, TheLargestComeFirst) {
    // The limit of 2 drops a, the smallest; b with 3 and c with 2 remain, one line each.
    EXPECT_EQ(LeakFinder::GetTop({{"a", 1}, {"b", 3}, {"c", 2}}, 2), "b\t3\nc\t2\n");
    EXPECT_EQ(LeakFinder::GetTop({}, 2), "");
}

TEST_F(LeaksTest, TheSearchSeesWhatStays) {
    const std::string large(100'000, 'x');
    // The same text is tried plain, in a list and in a set within a dictionary. Each stands under
    // the same global name and replaces the one before, so the size begins with 2 every time:
    // 100,000 characters at two each.
    for (const Value& leak : {Value(large), Value(Share(List<std::string>{large})),
                              Value(Share(Dictionary<std::string, Set<std::string>>{{"a", {large}}}))}) {
        globals.Set("runtime.leak", leak);
        // Throws away earlier lines, so that the two reports counted below come from this search
        // alone.
        TakeLog(LogLevel::Info);
        LeakFinder::FindLeaks();
        const auto reports = TakeLog(LogLevel::Info);
        ASSERT_THAT(reports, SizeIs(2));
        EXPECT_THAT(reports[0], testing::StartsWith("Globals\t2"));
    }
}

TEST_F(LeaksTest, WhatIsForgottenInARegistryIsSeen) {
    const std::string forgotten(500'000, 'x');
    // The long text is the name of a widget here and an adventure in the map below; 500,000
    // characters make a little over 1,000,000 in both.
    WidgetService::Instance().Add(forgotten, nullptr);
    MapModel::Instance().SetAdventures({forgotten});
    TakeLog(LogLevel::Info);
    LeakFinder::FindLeaks();
    const std::string sizes = TakeLog(LogLevel::Info)[0];
    EXPECT_THAT(sizes, HasSubstr("WidgetService\t1000"));
    EXPECT_THAT(sizes, HasSubstr("MapModel\t1000"));
}

TEST_F(LeaksTest, WhoeverKeepsSomethingIsFoundByItself) {
    Single<Hoard>().Add(std::string(50'000, 'x'));
    pronunciation::Data::AddAnimation("line", std::string(2'000'000, 'x'));
    TakeLog(LogLevel::Info);
    LeakFinder::FindLeaks();
    const std::string sizes = TakeLog(LogLevel::Info)[0];
    // The pattern has to match the whole report from its start, so the animation cache must be the
    // first and largest entry: 2,000,000 characters count as 4,000,000. Hoard may stand anywhere
    // after it.
    EXPECT_THAT(sizes, testing::MatchesRegex("pronunciation::[^\t]*Caches\t4000.*"));
    EXPECT_THAT(sizes, HasSubstr("Hoard\t1000"));
}

TEST(LeakFinderTest, ItMakesNobodyWhoIsGone) {
    // There is no fixture here, so the test itself clears the instances before it starts.
    Instances::Clear();
    Single<Curious>();
    Single<Hoard>();
    Instances::Clear();
    // The destructor of Curious searches once more during the clearing. If that search created the
    // instances it asks about, a World would exist again and this would be true.
    EXPECT_FALSE(Curious::leavesWorld);
}

TEST_F(LeaksTest, EveryKindOfComponentTellsWhatItHolds) {
    RegisterDevtoolsTypes();
    Object::New("Button").Add<Temp_LoadLevel>().levelToLoad = std::string(50'000, 'x');
    TakeLog(LogLevel::Info);
    LeakFinder::FindLeaks();
    // Components are in the second report, hence index 1.
    EXPECT_THAT(TakeLog(LogLevel::Info)[1], testing::StartsWith("Temp_LoadLevel\t1000"));
}

TEST_F(LeaksTest, WhatAComponentKeepsToItselfCountsToo) {
    auto& cloud = Object::New("Cloud").Add<UIWordCloud>();
    // The same object is kept 10,000 times. A size beginning with 80 fits eight bytes for each
    // kept pointer, so the references count and not the object behind them.
    for (int i = 0; i < 10'000; ++i) cloud.KeepPlace(cloud.object());
    TakeLog(LogLevel::Info);
    LeakFinder::FindLeaks();
    EXPECT_THAT(TakeLog(LogLevel::Info)[1], testing::StartsWith("UIWordCloud\t80"));
}

TEST_F(LeaksTest, AFloodIsOfAllLevelsAndEndsWithItsOwner) {
    TakeLog(LogLevel::Info);
    EngineCallbacks::Instance().StartRoutine(LogLeakDetector::DetectLeaks());
    // The first hundred lines, 34 + 33 + 33, are there as soon as the routine starts, before any
    // frame. The next frame brings as many info lines again.
    EXPECT_THAT(TakeLog(LogLevel::Info), SizeIs(34));
    EXPECT_THAT(TakeLog(LogLevel::Warning), SizeIs(33));
    EXPECT_THAT(TakeLog(LogLevel::Error), SizeIs(33));
    app.Step();
    EXPECT_THAT(TakeLog(LogLevel::Info), SizeIs(34));
}

TEST_F(LeaksTest, TheSampleQuestsAreThere) {
    Object::New("Quests").Add<QuestSceneTestSuiteRoot>();
    EXPECT_THAT(TakeLog(LogLevel::Info), testing::Contains("Starting Quest Pack Viewer"));
    // The greeting is logged as soon as the component is added, but the quests are looked at only
    // after a frame.
    app.Step();
    const QuestModel& quests = QuestModel::Instance();
    EXPECT_THAT(quests.Quests, SizeIs(4));
    EXPECT_THAT(quests.QuestSteps, SizeIs(68));
    EXPECT_THAT(quests.active, SizeIs(3));
    // All four quests are loaded, but the fourth is not active, hence 4 and 3 above.
    EXPECT_FALSE(quests.active.Has("Sample Quest Four"));
    EXPECT_TRUE(quests.questIconVisible() && !quests.questStatusVisible());
    EXPECT_THAT(quests.Quests.Find("Sample Quest One")->get()->description, HasSubstr("Sample Quest Oneof the quest"));
}

}  // namespace
