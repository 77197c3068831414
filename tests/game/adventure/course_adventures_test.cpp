#include "tests/game/adventure/course_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

class CourseAdventuresTest : public AdventurePlayer, public testing::WithParamInterface<std::string> {};
INSTANTIATE_TEST_SUITE_P(All, CourseAdventuresTest, testing::ValuesIn(CourseAdventures()),
                         [](const auto& test) { return test.param; });

TEST_P(CourseAdventuresTest, ComesToItsEndWithoutAMistakeAndWithEveryOne) {
    for (const bool withMistakes : {false, true}) {
        model.complete = false;
        ASSERT_TRUE(Begin(GetParam(), Sheet(GetParam())));
        ASSERT_TRUE(PlayOn(3600, withMistakes)) << "it is stuck at " << Where();
        EXPECT_TRUE(std::ranges::all_of(model.goals, &GoalVO::isComplete));
        AdvFiniteController::main().state().CompleteExit(false);
        app.Run(0.2);
        EXPECT_EQ(modules.focusedName(), "Map");
        // Who has been elsewhere is told other things.
        for (const char* memory : {"tips_seen", "tags_seen", "met_ingrid", "met_amina"})
            ResourceModel::Instance().getResourceByID(memory)->SetCurrentCount(1);
    }
    for (const auto& element : model.scriptElements) EXPECT_TRUE(ran.contains(element->id())) << element->id();
    EXPECT_THAT(TakeLog(LogLevel::Warning), Not(Contains(HasSubstr("CONTENT WARNING"))));
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

}  // namespace
