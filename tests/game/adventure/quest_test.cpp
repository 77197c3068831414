/*
 * Loads small adventures and checks how the progress of a quest and its steps advances, is saved
 * and comes back. Begin builds a sheet with one element for each goal and loads it; as the quest
 * model and the save outlive that call, a second Begin plays the part of the next session.
 * States() puts the progress into a short string, which most tests compare after each action. The
 * others deal with the choice of a title, with playing a finished step again and with views that
 * arrive some time after they were asked for.
 */
#include "game/adventure/adventure.h"
#include "game/core/events/i_routine_host.h"
#include "game/core/modules/loading_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/store/provided.h"
#include "game/core/store/vars.h"
#include "game/learning/game_config_model.h"
#include "game/learning/qrt_model.h"
#include "game/adventure/quest/quest_model.h"
#include "tests/game/adventure/script_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class QuestTest : public ScriptTest {
public:
    /// An adventure with these goals, each with one element, and a quest unless the id is empty.
    void Begin(std::initializer_list<const char*> goals, const char* quest = "q", const std::string& mode = "NORMAL",
               const std::string& adventure = "adv") {
        Json sheet = Sheet("adv_breakfast");
        Json::Array goalRows, elements;
        for (const char* goal : goals) {
            goalRows.emplace_back(Row{{"id", goal}, {"name_native", std::string("Do ") + goal}});
            elements.emplace_back(
                Row{{"id", goal}, {"goal@Goals", goal}, {"action_name", "delay"}, {"param1", "1000"}});
        }
        sheet.At("Goals") = std::move(goalRows);
        sheet.At("ScriptElements") = std::move(elements);
        // An empty id leaves the sheet without a quest row, not with a row that lacks its id.
        sheet.At("Quest") = *quest ? Json::Array{Row{{"id", quest}, {"title_foreign", "Quest"}}} : Json::Array();
        Load(adventure, sheet, mode);
    }
    /// The quest's state, then those of its steps.
    std::string States() const {
        // The digits are the numbers of the states: "3:510" is a quest in state 3 whose first step
        // is done (5), whose second is open (1) and whose third hasn't had its turn (0).
        std::string states = Format("{}:", int(quests.selectedQuest->progress.state()));
        for (const auto& step : quests.selectedQuest->stepProgress) states += Format("{}", int(step.state()));
        return states;
    }
    // In these tests the result is true while steps are left and false for the one that finishes
    // the quest. The goal must have a step, as the pointer isn't checked.
    bool Complete(const char* goal) { return quests.getActiveQuestStep(goal)->completeAndAdvance(); }

    QuestModel& quests = QuestModel::Instance();
    const PersistenceModel& save = PersistenceModel::main();
};

// Finishing "a" opens "b", giving 510. Finishing "c" early marks only "c", and "b" stays the open
// one: 515. When "b" follows, nothing is left and the quest itself turns to 5.
TEST_F(QuestTest, EachStepOpensTheNextOne) {
    Begin({"a", "b", "c"});
    EXPECT_EQ(States(), "1:100");
    EXPECT_EQ(globals.Get<ActiveQuest>(Vars::Quest::CURRENT), quests.selectedQuest);

    EXPECT_TRUE(Complete("a"));
    EXPECT_EQ(States(), "3:510");
    EXPECT_EQ(globals.Get<QuestVO>(Vars::Quest::CURRENT), quests.QuestList[0]);
    EXPECT_TRUE(quests.questStatusVisible());
    EXPECT_FALSE(quests.questIconVisible());
    // Out of turn, it opens nothing.
    EXPECT_TRUE(Complete("c"));
    EXPECT_EQ(States(), "3:515");
    EXPECT_FALSE(Complete("b"));
    EXPECT_EQ(States(), "5:555");
    // The keys begin with mode and quest id, and steps are numbered from 0, so the next one
    // belongs to "c".
    EXPECT_EQ(save.getString("NORMALq_state"), "5");
    EXPECT_EQ(save.getString("NORMALq_2_stepstate"), "5");

    // The end screen's exit.
    quests.ClearState();
    EXPECT_EQ(States(), "1:100");
    // The saved state has to go along with the one in memory, or the step would be done again
    // after the next load.
    EXPECT_EQ(save.getString("NORMALq_1_stepstate"), "");
}

// The step is completed as usual; only the list, which otherwise opens by itself, stays shut.
TEST_F(QuestTest, WhoWantsItQuietOpensTheListAlone) {
    Begin({"a", "b"});
    quests.autoPopStatusOnNewGoal = false;
    EXPECT_TRUE(Complete("a"));
    EXPECT_FALSE(quests.questStatusVisible());
}

// The first ProgressViewed turns the quest from 3 to 2 and says so, the second finds nothing to
// change. After a spell in the other mode, which starts from scratch, the steps are still 51 but
// the quest is back at 1.
TEST_F(QuestTest, ASeenQuestIsNewInTheNextSessionAndEachModeHasItsOwn) {
    Begin({"a", "b"});
    Complete("a");
    EXPECT_TRUE(quests.selectedQuest->progress.ProgressViewed());
    EXPECT_FALSE(quests.selectedQuest->progress.ProgressViewed());
    EXPECT_EQ(States(), "2:51");
    Begin({"a", "b"}, "q", "ACCURACY");
    EXPECT_EQ(States(), "1:10");
    Begin({"a", "b"});
    EXPECT_EQ(States(), "1:51");
}

// The goals are marked as done without touching their steps. The next load has to bring the steps
// into line, so "a" and "b" become 5 and "c" is opened.
TEST_F(QuestTest, TheQuestFollowsTheGoalsThatAreDone) {
    Begin({"a", "b", "c"});
    for (const char* goal : {"a", "b"}) model.getGoalByID(goal)->SetIsComplete(true);
    Begin({"a", "b", "c"});
    EXPECT_EQ(States(), "3:551");
    EXPECT_EQ(model.activityState->GetGoalsTotal(), 3);

    // Starting over forgets both.
    model.dataProvider->Set(Adventure::Activities::reset_on_start, true);
    Begin({"a", "b", "c"});
    EXPECT_EQ(States(), "1:100");
}

// The flag is on while nothing is done in this adventure, and loading it again with one finished
// goal turns it off.
TEST_F(QuestTest, ANewPlayerWhoComesBackSeesWhatIsDone) {
    const auto begin = [&] { Begin({"a", "b"}, "q", "ACCURACY", "new_user_adv"); };
    begin();
    EXPECT_TRUE(quests.showGoalStatusAsGreyUntilAGoalisComplete);
    model.getGoalByID("a")->SetIsComplete(true);
    begin();
    EXPECT_FALSE(quests.showGoalStatusAsGreyUntilAGoalisComplete);
}

// The missing quest is reported as an error and replaced by one named after the first goal, "Do
// a", which also serves as its id in the save. With no goals either, there is still a quest, just
// without steps.
TEST_F(QuestTest, AnAdventureWithoutAQuestHasOneOfItsGoals) {
    Begin({"a", "b"}, "");
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains("Quest doesn't have an id in activity 'adv'"));
    EXPECT_EQ(quests.selectedQuest->VO->title, "Do a");
    EXPECT_EQ(States(), "1:10");
    Complete("a");
    Complete("b");
    quests.ClearState();
    // Clearing opens the first step again, so its saved state is 1 and not empty.
    EXPECT_EQ(save.getString("NORMALDo a_0_stepstate"), "1");
    Begin({}, "");
    EXPECT_EQ(States(), "1:");
}

TEST_F(QuestTest, NamesFallBackToWhatThereIs) {
    // Checks a quest and a goal with the same names in one go, so that both keep to one rule: the
    // preferred language, then the other one, then the id. The quest has its own switch for the
    // language while the goal follows the configuration, so both are set.
    const auto name = [&](const char* native, const char* foreign, bool useNative) {
        GoalVO goal;
        goal.SetId("id");
        goal.name_native = native;
        goal.name_foreign = foreign;
        model.configValues.use_native_goals = useNative;
        QuestVO quest("id");
        quest.title_native = native;
        quest.title_foreign = foreign;
        quest.use_native_title = useNative;
        quest.ResolveData();
        EXPECT_EQ(quest.title, quests.GetGoalName(goal));
        return quest.title;
    };
    EXPECT_EQ(name("casa", "house", true), "casa");
    EXPECT_EQ(name("casa", "house", false), "house");
    EXPECT_EQ(name("", "house", true), "house");
    EXPECT_EQ(name("casa", "", false), "casa");
    EXPECT_EQ(name("", "", true), "id");
}

// Completing the only element finishes the goal. Going there again has to clear that, or the talk
// would be over before it began.
TEST_F(QuestTest, AStepThatIsDoneIsPlayedFromItsStart) {
    Begin({"a", "b"});
    quests.GoToActivity("a");
    model.CompleteScriptElement(false);
    EXPECT_TRUE(IsOver());
    EXPECT_EQ(States(), "3:51");
    quests.GoToActivity("a");
    EXPECT_EQ(model.activeGoal()->id(), "a");
    EXPECT_FALSE(model.activeGoal()->isComplete());
    EXPECT_THAT(reports->all, Contains("GOAL/CLICK_IN/a_adv/1 GOAL_ID=a"));
    EXPECT_THAT(reports->all, Contains("screen go_button"));
}

/// Where modules load their scenes.
struct Host : Component {};

// The views load over some time, so a quit can come before or after they arrive. In both cases
// neither the views nor the loading sign may stay behind.
TEST_F(QuestTest, TheViewsGoWithTheQuestAlsoWhenTheyComeLate) {
    QRTModel::Instance().root = &Object::New("Loader").Add<Host>();
    Object& adventure = Object::New("Adventure");
    adventure.KeepAcrossScenes();
    ModuleManagerService::Instance().Add("Adventure", adventure, {}, {}, {});
    // Looked up anew each time, as the object comes and goes during the test.
    const auto root = [] { return World::Instance().FindByName("Quest_Root"); };

    quests.StartUI();
    EXPECT_EQ(ModuleManagerService::Instance().focusedName(), "Adventure");
    app.Run(0.2);
    ASSERT_TRUE(root());
    EXPECT_FALSE(LoadingService::Instance().visible());
    quests.Quit();
    app.Run(0.2);
    EXPECT_FALSE(root());

    // Somebody quits before they are there.
    quests.StartUI();
    quests.Quit();
    quests.Clear();
    app.Run(0.2);
    EXPECT_FALSE(root());
    EXPECT_FALSE(LoadingService::Instance().visible());

    // The next adventure keeps its own, and its quest.
    quests.StartUI();
    // Added while the views are still on their way. The clean-up after the earlier quit must touch
    // neither this quest nor these views.
    quests.AddQuestVO(std::make_shared<QuestVO>("next"));
    app.Run(0.2);
    EXPECT_TRUE(root());
    EXPECT_TRUE(quests.Quests.Has("next"));
}

}  // namespace
