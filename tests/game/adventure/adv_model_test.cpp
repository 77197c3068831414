/*
 * Checks the adventure model on a loaded sheet rather than a hand-made script: how records are
 * looked up, which changes raise events, how scoped keys resolve, what the console commands do and
 * what reports contain. The fixture loads the sheet before each test, so the tests start from its
 * goals and actors. Effects are observed through counted events, the log, the global values and
 * the recorded reports.
 */
#include "game/adventure/adv_commands.h"
#include "game/core/console/console_register_service.h"
#include "game/core/console/shell_executer.h"
#include "game/learning/activities/progress.h"
#include "game/learning/game_config_model.h"
#include "tests/game/adventure/script_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

class AdvModelTest : public ScriptTest {
public:
    AdvModelTest() { Load("adv", Sheet("adv_breakfast")); }
    // Counts how often the event is dispatched while change runs. The listener refers to the local
    // count, so it has to be removed before the function returns.
    int CountOf(std::string_view event, const std::function<void()>& change) {
        int count = 0;
        const auto listener = Callback<void()>::Of([&] { ++count; });
        dispatcher.AddListener(event, listener);
        change();
        dispatcher.RemoveListener(event, listener);
        return count;
    }
    void Command(const std::string& line) { ShellExecuter::Instance().Execute(line); }
};

// The two lookups treat an unknown id differently: getVOByID returns null, while
// getScriptContentByID logs an error and returns a record with empty text, so its result can be
// used without a check. A table name that isn't known gives null as well.
TEST_F(AdvModelTest, RecordsAreFoundByTheirTablesNames) {
    const std::string goal = model.goals[1]->id();
    const std::string line = model.scriptContent.begin()->first;
    EXPECT_EQ(model.getVOByID(goal, "Goals"), model.goals[1]);
    EXPECT_EQ(model.getVOByID("PLAYER", "actor"), model.getActorByID("PLAYER"));
    EXPECT_EQ(model.getVOByID("player", "actor"), nullptr) << "letter case counts";
    EXPECT_EQ(model.getVOByID(line, "ScriptContent"), model.getScriptContentByID(line));
    EXPECT_EQ(model.getVOByID(line, "scriptcontents"), nullptr);
    EXPECT_EQ(model.getVOByID("nothing", "ScriptContent"), nullptr);
    // Empties the log, since the check below expects exactly one error.
    TakeLog(LogLevel::Error);
    EXPECT_EQ(model.getScriptContentByID("nothing")->textInstructed(), "");
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("ScriptContent does not contain id: nothing"));
    // The elements of the single goals must add up to the whole list, which fails if one is left
    // out or counted under two goals.
    size_t elements = 0;
    for (const auto& each : model.goals) elements += model.getScriptElementsForGoal(each->id()).size();
    EXPECT_EQ(elements, model.scriptElements.size());
}

// Setting the next goal raises its event even when the goal stays the same, which is why it is
// done twice. The active actor and the active goal raise theirs only on a real change, so their
// second setting counts 0.
TEST_F(AdvModelTest, EachPropertyTellsOfItsChange) {
    const auto goal = model.goals[0];
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(CountOf(AdvEvent::MODEL_NEXT_GOAL_CHANGED, [&] { model.SetNextGoal(goal); }), 1);
    const auto actor = model.actors[0];
    EXPECT_EQ(CountOf(AdvEvent::MODEL_ACTOR_CHANGED, [&] { model.SetActiveActor(actor); }), 1);
    EXPECT_EQ(CountOf(AdvEvent::MODEL_ACTOR_CHANGED, [&] { model.SetActiveActor(actor); }), 0);
    EXPECT_EQ(CountOf(AdvEvent::MODEL_SKYBOX_CHANGED, [&] { model.SetSkybox(std::make_shared<SkyboxVO>()); }), 1);
    EXPECT_EQ(model.ToString(), "[AdvModel: not initialized]");
    EXPECT_EQ(CountOf(AdvEvent::MODEL_GOAL_CHANGED, [&] { model.SetActiveGoal(goal); }), 1);
    EXPECT_EQ(CountOf(AdvEvent::MODEL_GOAL_CHANGED, [&] { model.SetActiveGoal(goal); }), 0);
    EXPECT_THAT(model.ToString(), HasSubstr("activeGoal=[GoalVO id=" + goal->id()));
}

TEST_F(AdvModelTest, WhoIsSpokenOfInAnotherWayLooksSoAtOnce) {
    // Returns the change instead of making it, so that CountOf can run it between adding and
    // removing its listener. The extra pair of brackets below runs it at once, to start from a
    // known value.
    const auto change = [](bool isMale) { return [isMale] { GameConfigModel::Instance().SetIsMale(isMale); }; };
    change(false)();
    EXPECT_EQ(CountOf(ActorEvents::GENDER_CHANGED, change(true)), 0) << "nobody stands there yet";
    model.getActorByID("PLAYER")->isPlaced = true;
    EXPECT_EQ(CountOf(ActorEvents::GENDER_CHANGED, change(false)), 1);
}

// A key that begins with "this" is completed with the current activity:
// this.runtime.reset_on_start reads runtime.activities.adv.reset_on_start.
TEST_F(AdvModelTest, KeysOfTheScopeAreTheActivitysOwn) {
    globals.Set("runtime.activities.adv.reset_on_start", true);
    EXPECT_TRUE(model.dataProvider->Get<bool>("this.runtime.reset_on_start"));
    EXPECT_EQ(model.dataProvider->Get<std::string>("this.mysheet.Config.player_actor.value"), "PLAYER");
}

// Switching on what is already on must not be reported again, so two commands leave one report.
// Translating goes back and forth between two states, and switching off while the tutorial is at
// CLOSE moves it on to DONE.
TEST_F(AdvModelTest, TouchTagsAreSwitchedByCommand) {
    ConsoleRegisterService::Instance().RegisterAll(AdvCommands());
    using Tutorials = Progress::Tutorials;
    const auto words = [&] { return globals.Get<std::string>("runtime.touchtag.state"); };
    // While their tutorial runs, they count as off.
    globals.Set("runtime.touchtag.enabled", std::string("Tutorial"));
    reports->all.clear();
    Command("touch_tag_enabled true");
    Command("touch_tag_enabled true");
    EXPECT_THAT(reports->all, ElementsAre("screen TouchTags"));
    EXPECT_EQ(words(), "w");
    Command("touch_tag_translate");
    EXPECT_EQ(words(), "nw");
    Command("touch_tag_translate");
    EXPECT_EQ(words(), "w");
    globals.Set(Tutorials::touch_tag, Tutorials::TagTutorialStates::CLOSE);
    Command("touch_tag_enabled false");
    EXPECT_EQ(globals.Get<Tutorials::TagTutorialStates>(Tutorials::touch_tag), Tutorials::TagTutorialStates::DONE);
}

// One answer is already wrong before the command, so the total must be filled up to the number of
// questions, not raised by it. An unknown goal and a missing argument must each end in a logged
// error.
TEST_F(AdvModelTest, ATesterFailsTheRunAtOnce) {
    ConsoleRegisterService::Instance().RegisterAll(AdvCommands());
    const int questions = model.activityState->GetNumberOfQuestions();
    ASSERT_GT(questions, 2);
    model.activityState->IncTotalWrong();
    Command("adv_fail");
    EXPECT_EQ(model.activityState->GetTotalWrong(), questions);
    EXPECT_TRUE(model.complete);
    Command("goal nosuchgoal");
    Command("goal");
    const auto errors = TakeLog(LogLevel::Error);
    EXPECT_THAT(errors, testing::Contains("TestStartGoalCommand: Could not find goal with id: nosuchgoal"));
    EXPECT_THAT(errors, testing::Contains(HasSubstr("Too few args")));
}

// Without an active goal only the activity and mode are reported. With one, the goal and script
// element are added, the index 0 as "1". The caller's own values win, so GOAL_ID stays "mine",
// while UNIQUE_GOAL_ID is still built from the active goal.
TEST_F(AdvModelTest, ReportsTellWhereThePlayerIs) {
    using Parameters = IAdvAnalyticsService::Parameters;
    EXPECT_EQ(AdvAnalyticsService::GetAdvParams(), (Parameters{{"ACTIVITY_ID", "adv"}, {"MOD_ID", "NORMAL"}}));
    const auto goal = model.goals[0];
    model.SetActiveGoal(goal);
    goal->SetCurrentScriptElementIndex(0);
    EXPECT_EQ(AdvAnalyticsService::GetAdvParams({{"GOAL_ID", "mine"}, {"POINTS", "5"}}),
              (Parameters{{"ACTIVITY_ID", "adv"},
                          {"MOD_ID", "NORMAL"},
                          {"GOAL_ID", "mine"},
                          {"UNIQUE_GOAL_ID", "adv_NORMAL_" + goal->id()},
                          {"SCRIPT_ELEMENT_INDEX_1_BASED", "1"},
                          {"POINTS", "5"}}));
}

}  // namespace
