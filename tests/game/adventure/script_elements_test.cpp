/*
 * Checks how a script gets from one element to the next: by timers, by skipping, by bad cells and
 * by exceptions. The scripts are made of delays, which hold for a known time, and dummies, which
 * end at once, so Running() tells how far a script has come. Timers outlive the run that started
 * them, so several tests let an old one run out and make sure that it ends nothing.
 */
#include "game/adventure/actions/script_action_base.h"
#include "tests/game/adventure/script_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

using ScriptElementsTest = ScriptTest;
using Row = ScriptTest::Row;

Row Delay(const char* seconds) { return {{"action_name", "delay"}, {"param1", seconds}}; }
const Row kDummy{{"action_name", "dummy"}};

// An empty cell counts like 0 seconds. The last two delays therefore add nothing to the 2.5 of the
// first, and the goal is over at 2.4 + 0.3 = 2.7.
TEST_F(ScriptElementsTest, ElementsRunOneAfterAnother) {
    Play({Delay("2.5"), Delay("0"), Delay("")});
    app.Run(2.4);
    EXPECT_EQ(Running(), 0);
    app.Run(0.3);
    EXPECT_TRUE(IsOver());
    EXPECT_TRUE(Element(2)->isComplete());
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

// The cases are an element that ends at once, a menu nobody registered, a condition that isn't met
// and an unknown action. The goal must be open right after Play() and over a moment later.
TEST_F(ScriptElementsTest, AGoalThatEndsWithinItsStartGivesTheControlsBack) {
    // Neither a last element that ends at once nor one that is passed over may end the goal while it is announced.
    const std::vector<Row> cases[] = {{kDummy},
                                      {{{"action_name", "menu"}, {"param1", "nobody"}}},
                                      {{{"action_name", "dummy"}, {"conditional_expr", "1*keys"}}},
                                      {{{"action_name", "nothing like it"}}}};
    for (const auto& elements : cases) {
        Play(elements);
        EXPECT_FALSE(IsOver());
        app.Run(0.1);
        EXPECT_TRUE(IsOver());
        EXPECT_TRUE(model.freeNavEnabled());
        EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
    }
}

// The first run's timer is due 1 second after the return, and the new one after 3. At 2 the first
// delay still runs, at 3.2 the second does, and at 5.7 it does so still, as it is due at about 6.
TEST_F(ScriptElementsTest, WhatAnEarlierRunLeftWaitingEndsNothing) {
    Play({Delay("3"), Delay("3"), Delay("3")});
    app.Run(2);
    LeaveAndReturn();
    app.Run(2);
    EXPECT_EQ(Running(), 0) << "the first run's timer is over, this one's isn't";
    app.Run(1.2);
    EXPECT_EQ(Running(), 1);
    app.Run(2.5);
    EXPECT_EQ(Running(), 1) << "nor is there a second timer for the next element";
}

// Two skips before the next step count as one. Finishing the ended action by hand must not touch
// element 1, which then takes its own 3 seconds.
TEST_F(ScriptElementsTest, ASkippedElementEndsOnceAndAnEndedOneNotAgain) {
    Play({Delay("3"), Delay("3"), Delay("3")});
    model.SkipCurrentElement();
    model.SkipCurrentElement();
    app.Step();
    EXPECT_EQ(Running(), 1);
    const auto first = Element(0)->action();
    first->Finish();
    EXPECT_EQ(Running(), 1);
    app.Run(3.2);
    EXPECT_EQ(Running(), 2);
}

TEST_F(ScriptElementsTest, AnActionOutlivesItsSheet) {
    Play({Delay("1")});
    const std::weak_ptr<ScriptActionBase> action = Element(0)->action();
    // Goal, active element and sheet let go of the action one after the other. The pending timer
    // still holds it until it fires, so the callback can't reach a destroyed object.
    model.DisengageGoal();
    model.SetActiveScriptElement(nullptr);
    model.ZeroOut();
    EXPECT_FALSE(action.expired()) << "the timer has it";
    app.Run(1.5);
    EXPECT_TRUE(action.expired());
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

// Each faulty row stands before a good delay, so Running() must reach 1. The warnings count rows
// from 1, while Running() counts from 0. "Delay" fails because action names depend on their case.
TEST_F(ScriptElementsTest, AMistakeInACellCostsThatCell) {
    const struct {
        Row element;
        const char* warning;
    } cases[] = {
        {{{"action_name", "delay"}, {"param1", "soon"}},
         "float can not be found from param: soon (adv, ScriptElements, row 1, column param1)"},
        {{{"action_name", "delay"}, {"param1", "[nothing"}}, "ScriptElements, row 1, column param1"},
        {{{"action_name", "delay"}, {"param1", "-1"}},
         "element 1 (action ScriptActionDelay) says that it has invalid parameters"},
        {{{"action_name", "Delay"}, {"param1", "1"}},
         "There is no action \"Delay\" (adv, ScriptElements, row 1, column action_name)"},
        {{{"action_name", "look_at"}, {"actor@Actors", "TOM"}, {"param1", "NOBODY"}},
         "Actor can not be found from param: NOBODY"},
        {{{"action_name", "dummy"}, {"conditional_expr", "perhaps"}}, "row 1, column conditional_expr"},
        {{{"action_name", "dummy"}, {"on_complete_actions", "rewind(1"}}, "row 1, column on_complete_actions"},
        {{{"action_name", "dummy"}, {"disable_speakup", "perhaps"}}, "row 1, column disable_speakup"},
        {{{"action_name", "dummy"}, {"camera_type", "FRONT"}}, "row 1, column camera_type"},
    };
    for (const auto& [element, warning] : cases) {
        Play({element, Delay("1")});
        app.Run(0.1);
        EXPECT_EQ(Running(), 1) << warning;
        EXPECT_THAT(TakeLog(LogLevel::Warning), Contains(HasSubstr(warning)));
        EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty()) << warning;
        model.DisengageGoal();
    }
}

// The exception from the listener is logged and costs this one element; it doesn't reach the test.
// The last answer then counts as correct, though nobody has answered.
TEST_F(ScriptElementsTest, AnElementThatFailsIsSkipped) {
    // The page can't show the question.
    dispatcher.AddListener(AdvEvent::SHOW_CONVERSATION_UI,
                           Callback<void()>::Of([] { throw std::runtime_error("no page"); }));
    Play({{{"action_name", "input_choice"}, {"param1", "q"}, {"param2", "yes"}, {"param3", "no"}}, Delay("1")});
    app.Run(0.1);
    EXPECT_EQ(Running(), 1);
    EXPECT_THAT(TakeLog(LogLevel::Exception), Contains(HasSubstr("no page")));
    EXPECT_EQ(Variable(AdvGlobals::LastCorrectAnswer), "true") << "nothing is there to correct";
}

}  // namespace
