#include "game/devtools/leaks/leak_finder.h"

#include "engine/scene/world.h"
#include "game/core/engine_callbacks.h"
#include "game/devtools/devtools_types.h"
#include "game/devtools/leaks/log_leak_detector.h"
#include "game/devtools/scaffolding/quest_scene_test_suite_root.h"
#include "game/learning/quest/quest_model.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::HasSubstr;
using testing::SizeIs;

namespace {

class LeaksTest : public GameTest {
public:
    LeakFinder finder;
};

struct Pair {
    int first = 0, second = 0;
    static constexpr auto Fields() { return std::tuple(Field("first", &Pair::first), Field("second", &Pair::second)); }
};

TEST_F(LeaksTest, WhatIsSharedCountsInFullOnce) {
    constexpr int64_t kReference = LeakFinder::PTR;
    EXPECT_EQ(finder.ReportFieldRecursively(std::string("0123456789")), kReference + 24);
    EXPECT_EQ(finder.ReportFieldRecursively(true), 1);
    EXPECT_EQ(finder.ReportFieldRecursively(LogLevel::Info), kReference);
    EXPECT_EQ(finder.ReportFieldRecursively(Pair()), kReference + 8);
    const auto list = std::make_shared<List<int>>(List<int>{1, 2, 3});
    EXPECT_EQ(finder.ReportFieldRecursively(list), kReference + 12);
    EXPECT_EQ(finder.ReportFieldRecursively(list), kReference);
    EXPECT_EQ(finder.ReportFieldRecursively(std::shared_ptr<Pair>()), kReference);
    EXPECT_EQ(LeakFinder::GetTop({{"a", 1}, {"b", 3}, {"c", 2}}, 2), "b\t3\nc\t2\n");
}

TEST_F(LeaksTest, TheSearchSeesWhatStays) {
    globals.Set("runtime.leak", std::string(100'000, 'x'));
    TakeLog(LogLevel::Info);
    LeakFinder::FindLeaks();
    const auto reports = TakeLog(LogLevel::Info);
    ASSERT_THAT(reports, SizeIs(2));
    EXPECT_THAT(reports[0], testing::StartsWith("Globals\t2"));
}

TEST_F(LeaksTest, AFloodIsOfAllLevelsAndEndsWithItsOwner) {
    TakeLog(LogLevel::Info);
    EngineCallbacks::Instance().StartRoutine(LogLeakDetector::DetectLeaks());
    EXPECT_THAT(TakeLog(LogLevel::Info), SizeIs(34));
    EXPECT_THAT(TakeLog(LogLevel::Warning), SizeIs(33));
    EXPECT_THAT(TakeLog(LogLevel::Error), SizeIs(33));
    app.Step();
    EXPECT_THAT(TakeLog(LogLevel::Info), SizeIs(34));
}

TEST_F(LeaksTest, TheSampleQuestsAreThere) {
    Object::New("Quests").Add<QuestSceneTestSuiteRoot>();
    app.Step();
    const QuestModel& quests = QuestModel::Instance();
    EXPECT_THAT(quests.Quests, SizeIs(4));
    EXPECT_THAT(quests.QuestSteps, SizeIs(68));
    EXPECT_THAT(quests.active, SizeIs(3));
    EXPECT_FALSE(quests.active.Has("Sample Quest Four"));
    EXPECT_TRUE(quests.questIconVisible() && !quests.questStatusVisible());
    EXPECT_THAT(quests.Quests.Find("Sample Quest One")->get()->description, HasSubstr("Sample Quest Oneof the quest"));
}

}  // namespace
