/*
 * Plays a small adventure to its end and checks what comes of it: which results page opens, what
 * is kept, paid and sent, and that quitting leaves nothing running. AdvEndTest registers a
 * readable page under the names of both results popups and answers web calls itself, collecting
 * their bodies in a list. A test usually calls Begin, plays goals or sets the activity state
 * directly, and then ends or quits the adventure through the model. Two parameterised suites
 * repeat one scenario from several moments, each given as a function that brings the fixture
 * there.
 */
#include "engine/net/web.h"
#include "game/adventure/adv_finite_controller.h"
#include "game/core/env.h"
#include "game/core/env_model.h"
#include "game/core/events/timing_service.h"
#include "game/learning/activities/mini_game_data_model.h"
#include "game/learning/game_config_model.h"
#include "game/map/map_model.h"
#include "game/menus/manager_config_model.h"
#include "game/presentation/displays/results/adventure_reward_popup_view.h"
#include "game/services/qa_model.h"
#include "tests/game/adventure/place_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

const ScriptTest::Row kQuestion{{"action_name", "input_choice"}, {"param1", "q"}, {"param2", "yes"}, {"param3", "no"}};

/// Shows its parameters to the test.
struct ResultsPage : AdventureRewardPopupView {
    const AdventureRewardPopupParameters& Shown() const { return *p; }

protected:
    void Start() override { init(); }
};

class AdvEndTest : public PlaceTest {
public:
    AdvEndTest() {
        ComponentTypes::Register<ResultsPage>("ResultsPage");
        // Both pages get the same component and differ in name alone, so a test tells a pass from
        // a failure by Page()->Name(). The doubled braces are escapes of the format string and
        // come out single.
        for (const char* page : {"AdventureRewardPage", "AdventureFailPage"}) {
            const std::string json = Format(R"({{"name": "{}", "components": [{{"type": "ResultsPage"}}]}})", page);
            popups.RegisterPrefab(page, Template::Read(json, page));
        }
        EnvModel::Instance();
        globals.Set(Env::dashboardSendAdventureData, "http://localhost/adventure");
        globals.Set("runtime.dashboard.session", "token");
        // A call is answered with 200 in any case, but its body is recorded only if it carries the
        // session token set above as its access_token header. A check of the size of sent
        // therefore also proves that the token went along.
        Web::Instance().answer = [this](const WebCall& call) {
            if (std::ranges::count(call.headers, std::pair<std::string, std::string>("access_token", "token")))
                sent.push_back(Json::Parse(call.body));
            return WebResponse{.status = 200};
        };
        auto& settings = GameConfigModel::Instance();
        settings.skillLevels.push_back(std::make_shared<SkillLevelVO>("beginner"));
        settings.SetSkillLevel(settings.skillLevels.back());
    }
    /// Three goals with a question each.
    void Begin(const std::string& mode = "NORMAL") {
        LoadGoals({kQuestion}, "PLAYER(player_spot),TOM(tom_spot)", mode);
        Enter();
        // As when the loading screen has gone.
        TimingService::Instance().Start("Adventure Play");
        TimingService::Instance().Start("Active Adventure Time");
    }

    ResultsPage* Page() { return World::Instance().FindFirst<ResultsPage>(); }
    // Makes the goal active directly, without the walk that StartGoal brings about, then answers
    // its question and lets 0.1 s pass for what follows. In these tests the answer -1 counts as
    // right and 0 as wrong.
    void PlayGoal(const char* goal, int answer) {
        model.SetActiveGoal(model.getGoalByID(goal));
        Answer(answer);
        app.Run(0.1);
    }
    // Focus on the map isn't enough: the adventure's module must be gone as well, not merely
    // covered.
    bool IsOnMap() const {
        return ModuleManagerService::Instance().focusedName() == "Map" &&
               !ModuleManagerService::Instance().Contains("Adventure");
    }

    std::vector<Json> sent;
};

// Each row sets up a finished run and names the page and figures expected of it. Stars don't
// follow the percentage alone: one wrong of three gives 3 stars at 66%, three wrong of ten only 2
// at 70%. NORMAL earns no stars, so it fails as soon as one is required, unless there were no
// questions at all. Accuracy is hidden without questions, and on a replay in NORMAL or SPEED.
// Percentages are rounded down, as 2/3 shows.
TEST_F(AdvEndTest, TheResultsSayHowItWentInEachMode) {
    const struct {
        const char* mode;
        int completions, questions, wrong, required;
        // What comes of it.
        const char* page;
        int stars;
        const char* ratio;
        const char* best;
        bool showAccuracy;
    } cases[] = {
        {"NORMAL", 1, 10, 3, 0, "AdventureRewardPage", 0, "", "", true},
        {"", 1, 10, 3, 0, "AdventureRewardPage", 0, "", "", true},
        {"NORMAL", 2, 10, 3, 0, "AdventureRewardPage", 0, "", "", false},
        {"NORMAL", 1, 10, 0, 1, "AdventureFailPage", 0, "", "", true},
        {"NORMAL", 1, 0, 0, 1, "AdventureRewardPage", 0, "", "", false},
        {"ACCURACY", 1, 10, 3, 1, "AdventureRewardPage", 2, "7/10 = 70%", "70", true},
        {"ACCURACY", 2, 10, 4, 3, "AdventureFailPage", 2, "6/10 = 60%", "60", true},
        {"ACCURACY", 2, 3, 1, 3, "AdventureRewardPage", 3, "2/3 = 66%", "66", true},
        {"DUAL", 2, 10, 10, 1, "AdventureFailPage", 0, "0/10 = 0%", "", true},
        {"ACCURACY", 1, 0, 0, 3, "AdventureRewardPage", 3, "0/0 = 100%", "100", false},
        {"SPEED", 2, 10, 3, 0, "AdventureRewardPage", 0, "", "", false},
        {"SPEED", 2, 10, 3, 1, "AdventureRewardPage", 0, "", "", false},
    };
    Begin();
    // All rows share one model and one activity state, so each row has to undo what the row before
    // it left behind.
    for (const auto& [mode, completions, questions, wrong, required, page, stars, ratio, best, showAccuracy] : cases) {
        const std::string name = Format("{}, {} of {} wrong", mode, wrong, questions);
        ActivityState& state = *model.activityState;
        state.SetActiveMod(mode);
        // Without this the counts of right and wrong answers would add up from row to row.
        state.clearModState();
        state.SetAdvCompleteCount(completions);
        state.SetNumberOfQuestions(questions);
        // The first answers are the wrong ones: with 10 questions and 3 wrong, i = 0 to 2 count as
        // wrong and 3 to 9 as correct.
        for (int i = 0; i < questions; ++i) i < wrong ? state.IncTotalWrong() : state.IncTotalCorrect();
        globals.Set("sheet.config.required_stars_to_pass.value", required);
        // A kept result gives way only to a better one, so the 70 of an earlier row would
        // otherwise hide the 60 expected later.
        for (const char* key : {"temp.endAdventure.ratio_perc", "progress.activities.adv.perc"}) globals.Delete(key);

        model.ShowEndAdventureUI();
        app.Step();
        ASSERT_TRUE(Page()) << name;
        EXPECT_EQ(Page()->Name(), page) << name;
        EXPECT_EQ(Page()->Shown().failed, Page()->Name() == "AdventureFailPage");
        EXPECT_EQ(Page()->Shown().accuracyStarsCount, stars) << name;
        const bool isTimed = state.IsSpeedActive();
        EXPECT_EQ(Page()->Shown().showSpeed, isTimed) << name;
        // No accuracy stars are expected in SPEED; its three stars are for speed, which is why its
        // row with one star required still passes.
        EXPECT_EQ(Page()->Shown().speedStarsCount, isTimed ? 3 : 0) << name;
        EXPECT_EQ(Page()->Shown().showTrophy, state.GetActiveMod() == "DUAL") << name;
        EXPECT_EQ(Page()->Shown().showAccuracy, showAccuracy) << name;
        EXPECT_EQ(Page()->Shown().conversationsNum, 3);
        EXPECT_EQ(globals.Get<std::string>("temp.endAdventure.ratio_perc"), ratio) << name;
        // A run of 0% leaves this empty although its ratio text is written, as the DUAL row shows.
        EXPECT_EQ(globals.Get<std::string>("progress.activities.adv.perc"), best) << name;
        // Page() returns the first page it finds, so the old one must be gone before the next row
        // opens its own.
        Page()->Close();
        app.Step();
    }
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

// The weaker second result changes neither value, while the third replaces both. Note the order:
// SetStars takes the stars first, but kept() puts the percentage first, so SetStars(2, 70) reads
// as "70/2".
TEST_F(AdvEndTest, OnlyTheBestResultIsKept) {
    Begin();
    const auto kept = [&] {
        return globals.Get<std::string>("progress.activities.adv.perc") + "/" +
               globals.Get<std::string>("progress.activities.adv.stars");
    };
    model.SetStars(2, 70);
    model.SetStars(1, 40);
    EXPECT_EQ(kept(), "70/2");
    model.SetStars(3, 95);
    EXPECT_EQ(kept(), "95/3");
}

TEST_F(AdvEndTest, OnlyAPassIsRewardedAndOnlyAReplayIsTimed) {
    Begin("SPEED");
    ResourceModel& resources = ResourceModel::Instance();
    resources.createResource(std::make_shared<ResourceVO>("SOFT"));
    resources.createResource(std::make_shared<ResourceVO>("ACCRUE"));
    ActivityState& state = *model.activityState;
    state.StartSpeedTimer();
    app.Run(5, 0.5);
    // Ends the run once more with the given number of completions and required stars, closes the
    // page and returns the SOFT owned so far. The sum carries over between calls, so a second
    // reward of 10 shows as 20.
    const auto end = [&](int completions, int required) {
        state.SetAdvCompleteCount(completions);
        globals.Set("sheet.config.required_stars_to_pass.value", required);
        model.ShowEndAdventureUI();
        Page()->Close();
        app.Step();
        return resources.getResourceValue("SOFT");
    };
    // NORMAL gives no stars here, so with one required the run fails and pays nothing.
    state.SetActiveMod("NORMAL");
    EXPECT_EQ(end(1, 1), 0);
    state.SetActiveMod("SPEED");
    EXPECT_EQ(end(1, 0), 10);
    // A first completion is paid but its time isn't recorded; only the second run below stores the
    // 5 seconds that passed above.
    EXPECT_EQ(state.GetRecordedTime(), 0);
    EXPECT_EQ(end(2, 0), 20);
    EXPECT_EQ(state.GetRecordedTime(), 5);
}

// Follows one run from the first goal to the map. One of the three answers is wrong, which gives
// the score of 2/3 = 66 and the single entry among the incorrect answers. The results must be sent
// when the last goal ends, and neither the repeated calls nor the exit may send them again.
TEST_F(AdvEndTest, AWholeAdventureEndsWithItsResultsAndLeavesForTheMap) {
    Begin("ACCURACY");
    globals.Set("sheet.config.required_stars_to_pass.value", 1);
    PlayGoal("talk", -1);
    EXPECT_FALSE(Page());
    EXPECT_TRUE(QuestModel::Instance().questStatusVisible()) << "there is more to do";
    // Makes up most of the reported time: 2 s here and 0.1 s for each of the three goals come to
    // 2.3, within 2.5 ± 0.5.
    app.Run(2);
    PlayGoal("search", 0);
    PlayGoal("last", -1);
    ASSERT_TRUE(Page());
    EXPECT_TRUE(model.complete);
    // As testers' commands do, which would pay again.
    model.ShowEndAdventureUI();
    model.QA_FailAdventure();
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0]["id"].Text(), "adv");
    EXPECT_EQ(sent[0]["type"].Text(), "adventure");
    EXPECT_TRUE(sent[0]["completed"].Bool());
    EXPECT_NEAR(sent[0]["time"].Number(), 2.5, 0.5);
    EXPECT_EQ(sent[0]["score"].Integer(), 66);
    EXPECT_EQ(sent[0]["stars"].Integer(), 3);
    EXPECT_EQ(sent[0]["incorrect_answers"].Dump(), R"({"Yes?":["No."]})");
    EXPECT_EQ(Reported("ADVENTURE/PLAY_COMPLETE/adv/3"), 1);
    const auto& save = PersistenceModel::main();
    EXPECT_TRUE(save.getBool("ACCURACYadvsearch_SE_1"));

    // The settings show the tester's overlay as it is when its switch goes off.
    QAModel::Instance().SetQaUIVisible(true);
    // Begins as true and is written by the listener alone, so the check below fails if no event
    // comes, and also if the event comes before the model's value has changed.
    bool isOverlayShown = true;
    Dispatcher::Instance().AddListener(
        ManagerConfigEvents::ENABLE_QA_UI_CHANGED,
        Callback<void()>::Of([&] { isOverlayShown = QAModel::Instance().qaUIVisible(); }));
    AdvFiniteController::main().state().CompleteExit(false);
    EXPECT_FALSE(isOverlayShown);
    EXPECT_TRUE(IsOnMap());
    EXPECT_EQ(Reported("ADVENTURE/COMPLETE_EXIT/adv"), 1);
    app.Run(0.5);
    EXPECT_EQ(sent.size(), 1u) << "the results aren't sent again";
    EXPECT_FALSE(save.getBool("ACCURACYadvsearch_SE_1")) << "the next run begins at its start";
    // Unlike the progress within the run, the count of completions and the best percentage outlive
    // the exit.
    EXPECT_EQ(globals.Get<int>("progress.activities.adv.complete_count"), 1);
    EXPECT_EQ(globals.Get<int>("progress.activities.adv.perc"), 66);
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

// The results are open but never closed, so CompleteExit hasn't run when the goals are loaded
// again. Loading must therefore drop the completed goals itself, or the quest would begin as
// already finished.
TEST_F(AdvEndTest, WhoClosesTheGameOverTheResultsBeginsAnew) {
    Begin();
    for (const char* goal : {"talk", "search", "last"}) PlayGoal(goal, -1);
    ASSERT_TRUE(Page());
    // The next start of the game.
    LoadGoals({kQuestion});
    EXPECT_THAT(model.completedGoals(), IsEmpty());
    EXPECT_FALSE(QuestModel::Instance().selectedQuest->AllGaolsComplete());
}

// Quitting with true goes to the map first and leaves a flag that makes the next start a fresh
// one. The launch follows a moment later; the logged error is the proof that it was asked for.
TEST_F(AdvEndTest, ARestartBeginsTheSameAdventureAnewFromTheMap) {
    Begin();
    model.QuitAdventure(true);
    EXPECT_TRUE(IsOnMap());
    EXPECT_TRUE(globals.Get<bool>("runtime.activities.adv.reset_on_start"));
    app.Run(0.2);
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains("Cannot find adventure: adv"))
        << "the map is asked to launch it, which knows no adventures here";
}

TEST_F(AdvEndTest, AResetSaveRestartsARunningAdventureOnly) {
    // Clears earlier reports, sent results and the flag before it dispatches the event, so that
    // what is found afterwards comes from this reset alone. A deleted flag reads as false.
    const auto reset = [&] {
        reports->all.clear();
        sent.clear();
        globals.Delete("runtime.activities.adv.reset_on_start");
        dispatcher.Dispatch(BramblewickEvent::RESTART);
        app.Run(0.2);
        return globals.Get<bool>("runtime.activities.adv.reset_on_start");
    };
    Begin();
    EXPECT_TRUE(reset());
    EXPECT_FALSE(ModuleManagerService::Instance().Contains("Adventure"));
    EXPECT_EQ(Reported("ADVENTURE/EARLY_EXIT/adv"), 1);

    // The next time the player is on the map, and the adventure long over.
    EXPECT_FALSE(reset());
    // Quitting an adventure that is already over must do nothing. Both lists were last cleared at
    // the start of the second reset, so the checks below cover that reset and this call together.
    model.QuitAdventure(false);
    app.Run(0.2);
    EXPECT_THAT(reports->all, IsEmpty());
    EXPECT_THAT(sent, IsEmpty());
}

// Does by hand what Begin does, but leaves out the two timers. Quitting must still send one
// result, with a time of 0, and must not log a warning about the timer that was never started.
TEST_F(AdvEndTest, BeforeItHasBegunThereIsNoTimeToReport) {
    LoadGoals({kQuestion});
    Enter();
    model.QuitAdventure(false);
    app.Run(0.1);
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0]["time"].Number(), 0);
    EXPECT_THAT(TakeLog(LogLevel::Warning), Not(Contains(HasSubstr("Adventure Play"))));
}

// The model still says complete from an earlier adventure. Start must clear that before the
// adventure ends, or an unplayed one would be sent as completed.
TEST_F(AdvEndTest, AnAdventureThatIsLeftIsUnfinishedWhateverWasPlayedBefore) {
    model.complete = true;
    ObjectivesModel::Instance().activities["adv"] = std::make_shared<ActivityVO>("adv");
    MiniGameDataModel::Instance().activity = "adv";
    // It has no sheet, and so it ends at once.
    model.Start();
    EXPECT_EQ(Reported("ADVENTURE/EARLY_EXIT/adv"), 1);
    app.Run(0.1);
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_FALSE(sent[0]["completed"].Bool());
}

/// Where the player is when the adventure is quit.
struct Moment {
    const char* name;
    // A plain function pointer, so the lambdas below can't capture anything and reach the fixture
    // through their argument.
    void (*reach)(AdvEndTest& test);
};
struct AdvQuitTest : AdvEndTest, testing::WithParamInterface<Moment> {};

// Quits at the given moment, checks that the model is back to its idle state, and then plays out
// everything the adventure might have been waiting for. A step that was still pending would show
// as a report, a note, a popup or an active goal.
TEST_P(AdvQuitTest, NothingIsLeftOfIt) {
    Begin();
    GetParam().reach(*this);
    model.QuitAdventure(false);
    EXPECT_TRUE(IsOnMap());
    EXPECT_FALSE(model.activeGoal() || model.nextGoal() || model.activeScriptElement() || model.isPlayerMoving);
    EXPECT_TRUE(model.freeNavEnabled());
    EXPECT_EQ(model.id, "");

    // Whatever was under way doesn't go on.
    reports->all.clear();
    // Throws away the notes made up to here, as the line above does with the reports, so that only
    // what happens after the quit is counted.
    TakeNotes();
    // Goes round several times, because one event may only lead to the wait for the next.
    for (int i = 0; i < 8; ++i) {
        Arrive("PLAYER");
        Arrive("TOM");
        Fade();
        Answer(-1);
        dispatcher.Dispatch(AdvEvent::RESPONSE_AUDIO_COMPLETE);
        app.Run(1);
    }
    EXPECT_FALSE(model.activeGoal());
    EXPECT_THAT(reports->all, IsEmpty());
    EXPECT_THAT(TakeNotes(), IsEmpty());
    EXPECT_FALSE(Popup());
    EXPECT_THAT(globals.ListFrom("sheet.adventure_activities.adv.data"), IsEmpty());
    EXPECT_THAT(globals.ListFrom("runtime.adv.current."), IsEmpty());
    EXPECT_THAT(globals.ListFrom("temp.endAdventure."), IsEmpty());
    EXPECT_THAT(TakeLog(LogLevel::Error), Not(Contains(HasSubstr("Fatal message"))));
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

// The moments follow the course of a goal, from the walk towards it to the results. The last
// argument names each test after its moment; GoogleTest wants such names unique and without
// spaces.
INSTANTIATE_TEST_SUITE_P(
    Moments, AdvQuitTest,
    testing::Values(
        Moment{"OnTheWay", [](AdvEndTest& test) { test.model.StartGoal("talk"); }},
        Moment{"WhileTheCastGathers",
               [](AdvEndTest& test) {
                   // The two moments after an approach differ only in the time let pass: 1.5 s
                   // here, 8 s for the dark.
                   test.Approach();
                   test.app.Run(1.5);
               }},
        Moment{"InTheDark",
               [](AdvEndTest& test) {
                   test.Approach();
                   test.app.Run(8);
               }},
        Moment{"InAQuestion", [](AdvEndTest& test) { test.Talk(); }},
        Moment{"RightAfterAGoal",
               [](AdvEndTest& test) {
                   // No time is run after the answer, so the quit comes before anything that
                   // follows from it.
                   test.Talk();
                   test.Answer(-1);
               }},
        Moment{"BeforeAGoalsDelayedEnd",
               [](AdvEndTest& test) {
                   test.model.getGoalByID("search")->scriptElements[0]->actionConditional = "1*keys";
                   test.model.StartGoal("search");
               }},
        Moment{"AtTheResults",
               [](AdvEndTest& test) {
                   for (const char* goal : {"talk", "search", "last"}) test.PlayGoal(goal, 0);
               }}),
    [](const auto& info) { return std::string(info.param.name); });

/// What the player sets out for while the last goal is on.
struct AdvResultsTest : AdvEndTest, testing::WithParamInterface<Moment> {};

// Finishes two goals, opens the question of the third and sends the player off meanwhile. The
// answer then completes the last goal while the player is still on the way. The results must
// cancel the walk, and a late arrival must not start a talk behind the page.
TEST_P(AdvResultsTest, NobodyGetsAnywhereBehindThem) {
    Begin();
    for (const char* goal : {"talk", "last"}) PlayGoal(goal, -1);
    model.SetActiveGoal(model.getGoalByID("search"));
    GetParam().reach(*this);
    // Without this the checks for a stopped player would also pass if the walk had never begun.
    ASSERT_TRUE(model.isPlayerMoving);
    Answer(-1);
    app.Run(0.1);
    ASSERT_TRUE(Page());
    const auto player = model.getActorByID("PLAYER");
    EXPECT_FALSE(model.isPlayerMoving || player->navigate || player->moveTo);
    // Whoever was nearly there.
    for (const char* actor : {"PLAYER", "TOM", "PLAYER"}) Arrive(actor);
    app.Run(1.5);
    EXPECT_EQ(Playing(), "");
    EXPECT_FALSE(player->engaged);
}

// The two ways differ in what waits at the end: a goal that would begin a talk, or a bare position
// with no goal to it.
INSTANTIATE_TEST_SUITE_P(
    Ways, AdvResultsTest,
    testing::Values(Moment{"ToATalk",
                           [](AdvEndTest& test) {
                               // The place that was loading meanwhile has forgotten them.
                               test.Spot("player_spot", {0, 0, 0});
                               test.Spot("tom_spot", {0, 0, 2});
                               test.model.StartGoal("talk");
                           }},
                    Moment{"Somewhere",
                           [](AdvEndTest& test) {
                               test.model.MoveTo({.actorID = "PLAYER", .position = {5, 0, 5}});
                           }}),
    [](const auto& info) { return std::string(info.param.name); });

}  // namespace
