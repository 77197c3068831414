/*
 * Checks the path of the script pointer: where rewind and ffwd lead, which elements count as done,
 * what is saved, and what happens at the end of the goal. Most scripts consist of waits too long
 * to end by themselves, so a test ends them with End(), and the next element begins with the
 * following step. Pointer() gives the position kept by the goal, Running() the element in
 * progress, and Done() draws the completed ones. The other tests evaluate single expressions
 * directly, without an element.
 */
#include "game/learning/game_config_model.h"
#include "tests/game/adventure/script_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

using Row = ScriptTest::Row;

// The 1000 seconds keep the element open until a test ends or skips it. The given cell is
// evaluated at that end.
Row Wait(const char* onComplete = "") {
    return {{"action_name", "delay"}, {"param1", "1000"}, {"on_complete_actions", onComplete}};
}
const Row kDummy{{"action_name", "dummy"}};

class ScriptRunTest : public ScriptTest {
public:
    int Pointer() const { return model.getGoalByID("g")->currentScriptElementIndex(); }
    // One sign for each element in script order: "xxx.." means that the first three of five are
    // complete.
    std::string Done() {
        std::string done;
        for (const auto& element : model.getGoalByID("g")->scriptElements) done += element->isComplete() ? 'x' : '.';
        return done;
    }
    /// Ends the running element as its action would.
    void End() { model.CompleteScriptElement(false); }
    std::optional<ExpressionResult> Run(const std::string& action) {
        return ExpressionEngine::Instance().evaluate(action, ExpressionOptions::ANY);
    }
};

TEST_F(ScriptRunTest, WhatIsDoneSavesTheTimeItTook) {
    Play({Wait(), Wait()});
    // The timer has to be started first, as the next line moves its starting point back by 30. The
    // fresh ActivityState below reads the time from what was saved and not from the running one.
    model.activityState->StartSpeedTimer();
    *model.activityState->measuredSince -= 30;
    End();
    EXPECT_EQ(ActivityState(model.activity).GetTimeSpent(), 30) << "the window may be closed before the talk's end";
}

// All five elements carry the same cell, and the one at "from" is ended. rewind(2) at 3 leads to 1
// and reopens what lies from there on, giving "x....". ffwd(2) at 1 leads to 3 and counts the
// element jumped over as done, giving "xxx..". Targets outside the list stop at its first or last
// element, also where the sum or the changed sign wouldn't fit into an int. A move that can't be
// made is ignored, and the script goes on to the next element.
TEST_F(ScriptRunTest, AScriptGoesWhereItsCellsSendIt) {
    const struct {
        const char* cell;
        int from;
        int to;
        const char* done;
        const char* warning;
    } cases[] = {
        {"rewind(2)", 3, 1, "x....", nullptr},
        {"rewind(9)", 2, 0, ".....", nullptr},
        {"ffwd(2)", 1, 3, "xxx..", nullptr},
        {"ffwd(2147483647)", 1, 4, "xxxx.", nullptr},
        {"rewind(-2147483648)", 0, 4, "xxxx.", nullptr},
        {"rewind(1)", 0, 1, "x....", "attempt to go before the beginning of the list of script items, ignoring."},
        {"ffwd(0)", 2, 3, "xxx..", "ignoring attempt to not move script element pointer."},
        {"rewind(soon)", 2, 3, "xxx..", nullptr},
        {"if_input_correct(rewind(1))", 2, 3, "xxx..", nullptr},
        {"set_global(again,true);if_global_matches([again]==true,rewind(1),ffwd(1))", 2, 1, "x....", nullptr},
    };
    for (const auto& [cell, from, to, done, warning] : cases) {
        Play(std::vector<Row>(5, Wait(cell)));
        model.ChangeScriptElement({.val = from, .absolute = true});
        model.RunScriptElement();
        // Takes out the warnings logged so far, so that the check below sees those of this cell's
        // move.
        TakeLog(LogLevel::Warning);
        End();
        app.Run(0.1);
        EXPECT_EQ(Running(), to) << cell;
        EXPECT_EQ(Pointer(), to) << cell;
        EXPECT_EQ(Done(), done) << cell;
        if (warning)
            EXPECT_THAT(TakeLog(LogLevel::Warning),
                        Contains(HasSubstr(engine::Format("Adventure: rewind/ffwd Action Expression: {}", warning))));
        model.DisengageGoal();
    }
}

// From the last element no move forward is left, so the goal ends and the pointer stays at 0.
// After that a rewind has no active goal and is logged as an error.
TEST_F(ScriptRunTest, AMoveBeyondTheEndEndsTheGoal) {
    Play({Wait("ffwd(1)")});
    End();
    EXPECT_TRUE(IsOver());
    EXPECT_THAT(TakeLog(LogLevel::Warning), Contains(HasSubstr("past the end of the list")));
    EXPECT_EQ(Pointer(), 0);
    EXPECT_EQ(Done(), "x");
    Run("rewind(1)");
    EXPECT_THAT(TakeLog(LogLevel::Error),
                Contains("Could not figure out active goal in rewind/ffwd Action Expression"));
}

// The second dummy sends the script back to the first without end. The loop has to give way to the
// frames, or app.Run() would not return and the goal could not be left.
TEST_F(ScriptRunTest, AScriptThatGoesRoundForeverLeavesTheGameAlive) {
    Play({kDummy, {{"action_name", "dummy"}, {"on_complete_actions", "rewind(1)"}}});
    app.Run(0.5);
    model.DisengageGoal();
    app.Run(0.5);
    EXPECT_TRUE(IsOver());
}

// The second cell would set the variable if it ran; "none" shows that it was never set. The flag
// is set after Play() but before the first end, which is when cells are evaluated.
TEST_F(ScriptRunTest, AnExamRunsNoCellsAtItsElementsEnds) {
    Play({Wait("rewind(1)"), Wait("set_global(done,yes)"), Wait()});
    model.activity->is_assesment = true;
    End();
    app.Step();
    End();
    app.Step();
    EXPECT_EQ(Running(), 2);
    EXPECT_EQ(Variable("done"), "none");
}

// Skipping still runs the cells, so the variable is set; its "1" is read as a Bool and comes back
// as "true". Elements that end by themselves must not be ended a second time by the skipping.
TEST_F(ScriptRunTest, ASkippedGoalRunsToItsEnd) {
    // Some of its elements end by themselves as soon as they begin.
    Play({Wait("set_global(done,1)"), kDummy, Wait(), kDummy, kDummy, Wait(), kDummy});
    model.SkipCurrentGoal();
    app.Run(0.5);
    EXPECT_TRUE(IsOver());
    EXPECT_EQ(Done(), "xxxxxxx");
    EXPECT_EQ(Variable("done"), "true");
    EXPECT_THAT(TakeLog(LogLevel::Error), Not(Contains(HasSubstr("Fatal message"))));
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

TEST_F(ScriptRunTest, ImpossibleRequestsAreSaidToThePlayer) {
    const auto expect = [this](const char* message, auto&& request) {
        request();
        EXPECT_THAT(TakeLog(LogLevel::Error), Contains(engine::Format("Fatal message! - {}", message)));
    };
    expect("Could not find active goal!", [&] { model.CompleteScriptElement(false); });
    expect("Could not find active goal!", [&] { model.ChangeScriptElement({.val = 1}); });
    expect("SkipCurrentScriptElementCommand: Could not find active goal", [&] { model.SkipCurrentElement(); });
    Play({Wait(), Wait()});
    // After this end and before the next step no element is active. Ending once more is an error
    // in this gap, while skipping is silently ignored.
    End();
    expect("ScriptElementCompleteCommand: Could not find active script element!", [&] { End(); });
    // Between two elements there is nothing to skip, which is nobody's fault.
    model.SkipCurrentElement();
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
    app.Step();
    EXPECT_EQ(Running(), 1);
}

// The key starts with the play mode, so ACCURACY begins at 0 although NORMAL has saved 2. The main
// key holds the index reached, and the _SE_ keys count the elements from 1.
TEST_F(ScriptRunTest, ProgressIsSavedForEachPlayMode) {
    const auto& save = PersistenceModel::main();
    for (const char* mode : {"NORMAL", "ACCURACY"}) {
        Play({Wait(), Wait(), Wait()}, mode);
        EXPECT_EQ(Running(), 0) << mode;
        End();
        app.Step();
        End();
        app.Step();
        const std::string key = std::string(mode) + "advg";
        EXPECT_EQ(save.getString(key), "2");
        EXPECT_EQ(save.getString(key + "_SE_1"), "1");
        EXPECT_EQ(save.getString(key + "_SE_2"), "1");
        EXPECT_EQ(save.getString(key + "_SE_3"), "");
        model.DisengageGoal();
    }
}

TEST_F(ScriptRunTest, TheCheatNeedsPermission) {
    Play({Wait(), Wait()});
    model.CHEAT_FinishGoal();
    EXPECT_FALSE(IsOver());
    model.cheatsEnabled = true;
    model.CHEAT_FinishGoal();
    EXPECT_TRUE(IsOver());
    EXPECT_THAT(model.completedGoals(), Contains(model.getGoalByID("g")));
}

// "1" becomes a Bool although it is a number, and "false" stays a String although "yes" is a Bool.
// A set_global without a value fails.
TEST_F(ScriptRunTest, VariablesTakeTheTypeOfTheirText) {
    for (const auto& [value, kind] : {std::pair{"42", GlobalVar::Type::Int}, {"-7", GlobalVar::Type::Int},
                                      {"yes", GlobalVar::Type::Bool}, {"1", GlobalVar::Type::Bool},
                                      {"false", GlobalVar::Type::String}, {"4.5", GlobalVar::Type::String}}) {
        EXPECT_TRUE(Run(engine::Format("set_global(mood,{})", value))->boolResult);
        EXPECT_EQ(variables.Get("mood")->theType, kind) << value;
    }
    EXPECT_FALSE(Run("set_global(mood)")->boolResult);
    EXPECT_FALSE(Run("show_next_goal()")->boolResult);
    EXPECT_THAT(TakeLog(LogLevel::Warning), Contains("show_next_goal() is not implemented yet."));
}

TEST_F(ScriptRunTest, AMessageIsATextOrALineOfTheScript) {
    Play({{{"action_name", "prompt"}, {"param1", "greeting|silence"}}});
    model.DisengageGoal();
    *model.scriptContent["silence"] = ScriptContentVO();
    // The prompt has left its own popups open. They are closed and the errors taken out, so that
    // what follows comes from the expressions alone. The line "silence" was emptied and so has no
    // text to show.
    while (ClosePopup()) {}
    TakeLog(LogLevel::Error);

    EXPECT_TRUE(Run("popup(Well done)")->boolResult);
    ASSERT_TRUE(ClosePopup());
    EXPECT_TRUE(Run("popup(greeting@scriptcontent)")->boolResult);
    ASSERT_TRUE(ClosePopup());
    EXPECT_FALSE(Run("popup(nobody@actors)")->boolResult);
    EXPECT_THAT(TakeLog(LogLevel::Error),
                Contains("Could not parse popup content from Expression Engine, original expression: nobody@actors"));
    EXPECT_FALSE(Run("popup(silence@scriptcontent)")->boolResult);
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains(HasSubstr("Could not identify proper text for ScriptContent")));
    EXPECT_FALSE(ClosePopup());
}

}  // namespace
