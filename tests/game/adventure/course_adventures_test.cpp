/*
 * Plays each adventure of the sample course to its end several times, with goals in different
 * orders and with or without mistakes. After every visit all goals must be complete and the bag
 * must hold the same as after the first. The elements that ran are gathered over all visits, since
 * one visit may pass over some that another plays.
 */
#include <ranges>

#include "tests/game/adventure/course_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

class CourseAdventuresTest : public AdventurePlayer, public testing::WithParamInterface<std::string> {};
// Each test is named after its adventure. GoogleTest takes only letters, digits and underscores
// there, so the ids have to keep to them.
INSTANTIATE_TEST_SUITE_P(All, CourseAdventuresTest, testing::ValuesIn(CourseAdventures()),
                         [](const auto& test) { return test.param; });

std::map<std::string, int> Bag() {
    std::map<std::string, int> bag;
    for (const auto& resource : ResourceModel::Instance().resources)
        if (resource->isInventory) bag[resource->id()] = resource->currentCount();
    return bag;
}

TEST_P(CourseAdventuresTest, ComesToItsEndWithAndWithoutMistakesWhicheverTalkComesFirst) {
    struct Visit {
        bool withMistakes = false, remembers = false, goesBackwards = false;
        // Index of the goal to take first; 0 leaves the expected order alone.
        size_t first = 0;
    };
    const Json sheet = Sheet(GetParam());
    std::vector<Visit> visits{{}, {.goesBackwards = true}, {.withMistakes = true, .remembers = true}};
    // One more visit for each goal after the first: a sheet with four goals gets 3 + 3 = 6 visits.
    for (size_t first = 1; first < sheet["Goals"].Items().size(); ++first) visits.push_back({.first = first});
    std::map<std::string, int> left;
    for (const auto& [withMistakes, remembers, goesBackwards, first] : visits) {
        // Who has been elsewhere is told other things, and so is who takes a later talk first.
        for (const char* memory : {"tips_seen", "search_seen", "tags_seen", "met_ingrid", "met_amina"})
            ResourceModel::Instance().getResourceByID(memory)->SetCurrentCount(remembers);
        // PlayOn() stops as soon as this is true, so the mark of the previous visit would end the
        // new one unplayed.
        model.complete = false;
        ASSERT_TRUE(Begin(GetParam(), sheet));
        // The end tidies the bag up, which would hide what was given twice.
        QuestModel::Instance().selectedQuest->VO->onFinishActionsList.clear();
        // Each goal is queued twice, the last one first. NextGoal() resets a goal that is already
        // complete, so the second turn repeats it.
        if (goesBackwards)
            for (const auto& goal : std::views::reverse(model.goals)) chosen.insert(chosen.end(), 2, goal);
        else if (first > 0)
            chosen.push_back(model.goals[first]);
        // Every visit starts with an empty bag, or the counts at the end couldn't be compared.
        for (const auto& [id, count] : Bag()) ResourceModel::Instance().getResourceByID(id)->SetCurrentCount(0);
        ASSERT_TRUE(PlayOn(3600, withMistakes)) << "it is stuck at " << Where();
        EXPECT_TRUE(std::ranges::all_of(model.goals, &GoalVO::isComplete));
        // The first visit sets the measure for the others.
        if (left.empty()) left = Bag();
        EXPECT_EQ(Bag(), left) << "what was handed over is back";
        chosen.clear();
        AdvFiniteController::main().state().CompleteExit(false);
        app.Run(0.2);
        EXPECT_EQ(modules.focusedName(), "Map");
    }
    for (const auto& element : model.scriptElements) EXPECT_TRUE(ran.contains(element->id())) << element->id();
    EXPECT_THAT(TakeLog(LogLevel::Warning), Not(Contains(HasSubstr("CONTENT WARNING"))));
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

}  // namespace
