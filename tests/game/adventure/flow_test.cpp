/*
 * Plays short chains of goals and checks which goal comes next, what a goal's end sets off and
 * what a later load remembers. The fixture rewrites the sheet of a real adventure, loads it as the
 * activity "adv" and then drives the model and its controller directly, without scenes or waiting.
 * Progress, globals and the quest model live on between loads, so the tests clear them where a
 * fresh start matters and rely on them where saving is checked.
 */
#include "game/adventure/adv_finite_controller.h"

#include "game/adventure/qa_ui_interface_model.h"
#include "game/core/console/console_register_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/modules/preserve.h"
#include "game/adventure/quest/quest_model.h"
#include "game/loader/dev_commands.h"
#include "game/map/map_model.h"
#include "tests/game/adventure/script_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class FlowTest : public ScriptTest {
public:
    /// Goals with one element each, that follow each other as `next` says.
    void LoadGoals(const std::vector<std::pair<std::string, std::string>>& next, const std::string& mode = "AUTO") {
        // A whole sheet is the base because only the goals, their elements and two settings matter
        // here; its other pages stay as they are.
        Json sheet = Sheet("adv_breakfast");
        Json::Array goals, elements;
        for (const auto& [id, following] : next) {
            goals.emplace_back(Row{{"id", id}, {"name_native", id}, {"on_complete_next_goal", following}});
            elements.emplace_back(Row{{"goal@Goals", id}, {"action_name", "delay"}, {"param1", "1000"}});
        }
        sheet.At("Goals") = std::move(goals);
        sheet.At("ScriptElements") = std::move(elements);
        // Config is a list of rows, so a setting is found by its id. The first goal is taken from
        // the front of `next`, which therefore must not be empty.
        for (Json& row : *sheet.At("Config").If<Json::Array>()) {
            if (row["id"].Text() == "first_goal") row.At("value") = next.front().first;
            if (row["id"].Text() == "questMode") row.At("value") = mode;
        }
        Load("adv", sheet);
    }
    void Complete(const std::string& goal) { model.getGoalByID(goal)->SetIsComplete(true); }
    /// What is played next, once some goals are complete.
    std::string Next(const std::string& complete) {
        // `complete` is searched for each id as a substring, which works because the ids are
        // single letters: "AC" marks A and C and leaves B open. Goals that aren't named are set
        // back to open, so calls don't build on each other.
        QuestModel::Instance().ClearState();
        for (const auto& goal : model.goals) goal->SetIsComplete(complete.contains(goal->id()));
        flow.ChooseFirstGoal();
        return model.currentGoal ? model.currentGoal->id() : "";
    }
    // With one element to each goal, completing that element ends the goal.
    void Play(const std::string& goal) {
        model.SetActiveGoal(model.getGoalByID(goal));
        model.CompleteScriptElement(false);
    }

    AdvFiniteController& flow = dynamic_cast<AdvFiniteController&>(AdvFiniteController::main());
};

// With A and C done, the chain is followed from A to B, and B is the first open one. With all
// three done there is no current goal, which Next gives as an empty string.
TEST_F(FlowTest, TheFirstGoalThatIsntDoneIsNext) {
    LoadGoals({{"A", "B"}, {"B", "C"}, {"C", ""}});
    TakeLog(LogLevel::Error);
    EXPECT_EQ(Next(""), "A");
    EXPECT_EQ(Next("A"), "B");
    EXPECT_EQ(Next("AC"), "B");
    EXPECT_EQ(Next("ABC"), "");
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());

    // A leads to B and B back to A. The loop is logged once, and A is still chosen. The log is
    // emptied after the load, so the line comes from the choice itself.
    LoadGoals({{"A", "B"}, {"B", "A"}});
    TakeLog(LogLevel::Error);
    EXPECT_EQ(Next(""), "A");
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Content contains infinite loop through goal.nextgoal"));
}

TEST_F(FlowTest, GoalsDoneOutOfTurnLeaveTheFirstOpenOneAsTheNext) {
    LoadGoals({{"A", "B"}, {"B", "C"}, {"C", ""}});
    model.ClearState();
    QuestModel::Instance().ClearState();
    Play("C");
    EXPECT_EQ(model.currentGoal->id(), "A");
    Play("A");
    EXPECT_EQ(model.currentGoal->id(), "B");
    // Done once more, and left in the middle.
    QuestModel::Instance().GoToActivity("A");
    // Leaving A halfway keeps the completion it had from before, so the choice passes over it and
    // comes to B again.
    model.DisengageGoal();
    EXPECT_TRUE(model.getGoalByID("A")->isComplete()) << "as if it hadn't been";
    flow.ChooseFirstGoal();
    EXPECT_EQ(model.currentGoal->id(), "B");
}

// The listener looks at the model in the middle of A's end: B is already the current goal and the
// count is 1, but A is still active. Only after the event is the active goal gone.
TEST_F(FlowTest, AGoalStaysTheActiveOneUntilAllOfItsEndHasHappened) {
    LoadGoals({{"A", "B"}, {"B", ""}});
    const auto onCompleted = Callback<void(const std::shared_ptr<GoalVO>&)>::Of([&](const auto& goal) {
        EXPECT_EQ(goal, model.activeGoal());
        EXPECT_EQ(model.currentGoal->id(), "B");
        EXPECT_EQ(model.activityState->GetGoalsCompleted(), 1);
        notes.push_back("completed " + goal->id());
    });
    dispatcher.AddListener(AdvEvent::MODEL_GOAL_COMPLETED, onCompleted);
    reports->all.clear();
    Play("A");
    EXPECT_THAT(notes, Contains("completed A"));
    EXPECT_FALSE(model.activeGoal());
    EXPECT_THAT(reports->all, Contains(HasSubstr("GOAL/PLAY_COMPLETE/A/0")));
    EXPECT_EQ(QAUIInterfaceModel::Instance().goalID(), std::nullopt);
    EXPECT_FALSE(model.complete);
}

// The wish to begin anew is used up by the load that follows it. The second load starts at A; the
// third, with nothing set again, goes on at B.
TEST_F(FlowTest, WhatHasBegunAnewGoesOnTheNextTime) {
    LoadGoals({{"A", "B"}, {"B", ""}});
    Play("A");
    globals.Set("runtime.activities.adv.reset_on_start", true);
    LoadGoals({{"A", "B"}, {"B", ""}});
    EXPECT_EQ(model.currentGoal->id(), "A");
    Play("A");
    LoadGoals({{"A", "B"}, {"B", ""}});
    EXPECT_EQ(model.currentGoal->id(), "B");
}

TEST_F(FlowTest, EachGoalsEndSavesTheTimeSoFar) {
    LoadGoals({{"A", "B"}, {"B", ""}});
    model.activityState->StartSpeedTimer();
    *model.activityState->measuredSince -= 30;
    Play("A");
    // A new ActivityState is asked, so the 30 has to come from what was saved and not from the
    // object that measured it.
    EXPECT_EQ(ActivityState(model.activity).GetTimeSpent(), 30) << "the window may be closed before the next one";
}

TEST_F(FlowTest, OnlyTheFirstCompletionIsRewardedAndMovesTheMap) {
    ConsoleRegisterService::Instance().RegisterAll(Loader::DevCommands());
    std::vector<std::string> focused;
    const auto onFocus = Callback<void(const std::string&)>::Of([&](const std::string& id) { focused.push_back(id); });
    dispatcher.AddListener(MapEvent::FOCUS_INSTANT, onFocus);
    // Command lines, as everywhere else in the sheets.
    globals.Set("sheet.activities.adv.first_time_reward", std::string("set_var runtime.reward given"));
    // The reward's variable is deleted after each run, so its being empty in the second run shows
    // that the reward wasn't given again, while the counts still go up to 2.
    for (int count = 1; count <= 2; ++count) {
        LoadGoals({{"A", ""}});
        model.ClearState();
        Play("A");
        EXPECT_TRUE(model.complete);
        EXPECT_EQ(globals.Get<int>("progress.activities.adv.complete_count"), count);
        EXPECT_EQ(model.activityState->GetAdvCompleteCount(), count);
        EXPECT_EQ(globals.Get<std::string>("runtime.reward"), count == 1 ? "given" : "");
        globals.Delete("runtime.reward");
    }
    EXPECT_THAT(focused, IsEmpty()) << "the player isn't on the map yet";
    Object& root = Object::New("Map_Root");
    root.Add<Preserve>();
    ModuleManagerService& modules = ModuleManagerService::Instance();
    modules.Add("Map", root, {}, Bind<&MapModel::OnFocus>(&MapModel::Instance()), {});
    // The focus on the map is what lets the move out: two completions while the map was away give
    // a single "adv".
    modules.Focus("Map");
    app.Run(0.1);
    EXPECT_THAT(focused, ElementsAre("adv"));
}

// The quest model is shared by all adventures, so the second load must turn on again what "never"
// turned off.
TEST_F(FlowTest, TheQuestModeCountsForItsAdventureOnly) {
    QuestModel& quests = QuestModel::Instance();
    LoadGoals({{"A", ""}}, "never");
    model.LoadAdventure();
    EXPECT_FALSE(quests.autoPopStatusOnNewGoal);
    EXPECT_FALSE(quests.questIconVisible());
    LoadGoals({{"A", ""}}, "AUTO");
    model.LoadAdventure();
    EXPECT_TRUE(quests.autoPopStatusOnNewGoal);
    EXPECT_TRUE(quests.questIconVisible());
}

TEST_F(FlowTest, ARunThatIsToBeginAnewForgetsItsProgress) {
    LoadGoals({{"A", "B"}, {"B", ""}});
    Complete("A");
    // Another sheet comes in between, so A's completion has to come back from the save when the
    // chain is loaded again.
    model.ParseSheet(Sheet("adv_breakfast").Dump());
    LoadGoals({{"A", "B"}, {"B", ""}});
    EXPECT_EQ(model.currentGoal->id(), "B") << "it is saved";
    globals.Set("runtime.activities.adv.reset_on_start", true);
    LoadGoals({{"A", "B"}, {"B", ""}});
    EXPECT_EQ(model.currentGoal->id(), "A");
}

}  // namespace
