/*
 * Tests how a goal gets its cast together before its script starts. StartGoal() sends the player
 * off, entering the goal engages the cast, and the script begins when those who walk have arrived.
 * Whoever is late, far off or without a way is moved behind a fade instead. The tests announce
 * arrivals and fades themselves, then read which goal plays, how far its script is and what was
 * reported. However a goal ends, the player has to be free again.
 */
#include "game/core/events/event_timer_service.h"
#include "game/menus/manager_config_model.h"
#include "game/presentation/displays/words/vocab_label_model.h"
#include "tests/game/adventure/place_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// A question holds the script until it is answered, which keeps a goal playing for as long as a
// test needs. The dummy below waits for nothing.
const ScriptTest::Row kQuestion{{"action_name", "input_choice"}, {"param1", "q"}, {"param2", "yes"}, {"param3", "no"}};
const ScriptTest::Row kDummy{{"action_name", "dummy"}};

class EngageTest : public PlaceTest {
public:
    EngageTest() {
        // With two questions a goal can be left halfway, at index 1.
        LoadGoals({kQuestion, kQuestion});
        // Shortens the wait for the cast, so that running for 6 seconds is sure to pass it.
        model.configValues.goal_engage_time_limit = 4;
    }
    std::shared_ptr<ActorVO> player() const { return model.getActorByID("PLAYER"); }
    std::shared_ptr<ActorVO> tom() const { return model.getActorByID("TOM"); }
    // True only when all six hold. A false result tells that at least one is off, not which.
    bool IsFree() const {
        return model.freeNavEnabled() && model.showGoalIndicators() && QuestModel::Instance().questIconVisible() &&
               VocabLabelModel::Instance().ShowButton() && VocabLabelModel::Instance().ShowLabels() &&
               ManagerConfigModel::Instance().enableGenderButton;
    }
};

TEST_F(EngageTest, AGoalBeginsOnceItsCastHasGathered) {
    // This alone engages nobody: the goal is merely the next one while the player walks.
    model.StartGoal("talk");
    EXPECT_EQ(model.nextGoal()->id(), "talk");
    EXPECT_TRUE(player()->navigate && model.isPlayerMoving);
    EXPECT_EQ(player()->currentPosition, "player_spot");
    EXPECT_FALSE(tom()->engaged);

    model.ActorGoalEntered("TOM");
    EXPECT_FALSE(tom()->engaged) << "only the player brings a goal about";
    model.ActorGoalEntered("PLAYER");
    // On entering, the goal stops being the next one and its cast is engaged. Only now does Tom
    // set off for his spot.
    EXPECT_FALSE(model.nextGoal());
    EXPECT_TRUE(player()->engaged && tom()->engaged && tom()->navigate);
    EXPECT_EQ(tom()->currentPosition, "tom_spot");
    EXPECT_FALSE(IsFree());

    Arrive("TOM");
    // Well within the limit of 4 seconds, so the goal goes on waiting and no fade comes.
    app.Run(1.5);
    EXPECT_EQ(Playing(), "");
    Arrive("PLAYER");
    EXPECT_EQ(Playing(), "talk");
    EXPECT_EQ(Running(), 0);
    EXPECT_EQ(fades, 0);
    EXPECT_EQ(Reported("GOAL/PLAY_START/talk"), 1);
    EXPECT_EQ(Reported("ADVENTURE/PLAY_START/talk"), 1);

    Arrive("TOM");
    // Longer than the limit: a wait that had outlived the start would show as a second report.
    app.Run(6);
    EXPECT_EQ(Reported("GOAL/PLAY_START/talk"), 1) << "nobody waits for the cast any more";
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
}

TEST_F(EngageTest, TheCompanionSetsOffWithThePlayer) {
    LoadGoals({kQuestion}, "PLAYER(player_spot),COMPANION(tom_spot)");
    const auto companion = model.getActorByID("COMPANION");
    companion->follow = true;
    model.StartGoal("talk");
    EXPECT_FALSE(companion->navigate) << "she comes along anyway";
    companion->follow = false;
    model.StartGoal("talk");
    EXPECT_TRUE(companion->navigate);
    EXPECT_EQ(companion->currentPosition, "tom_spot");

    // Who stands beside the player lets them go first.
    for (const bool isCancelled : {true, false}) {
        // The walk before has left this set; cleared, it shows what the new start does.
        companion->navigate = false;
        DestroyNow(companion->sceneObject.Get());
        // One unit from the player is near enough for the companion to hold back at first. She
        // follows within 1.5 seconds, unless a tap has cancelled the goal by then.
        Body("COMPANION", player()->sceneObject->Position() + Vec3(1, 0, 0));
        model.StartGoal("talk");
        EXPECT_FALSE(companion->navigate);
        if (isCancelled) model.MoveTo({.actorID = "PLAYER", .position = {5, 0, 5}});
        app.Run(1.5, 0.1);
        EXPECT_EQ(companion->navigate, !isCancelled);
    }
}

TEST_F(EngageTest, WhoGoesToTalkLooksForWordsNoLonger) {
    globals.Set("runtime.touchtag.enabled", true);
    model.StartGoal("talk");
    // It is switched off as soon as the goal is chosen, before anybody has arrived.
    EXPECT_FALSE(globals.Get<bool>("runtime.touchtag.enabled"));
}

TEST_F(EngageTest, TheWalkItselfMayEndAtTheGoal) {
    model.StartGoal("talk");
    Arrive("PLAYER");
    EXPECT_TRUE(player()->engaged) << "the goal is engaged within the notice of the player's arrival";
    EXPECT_EQ(Playing(), "") << "which is no news for the cast that begins to gather";
    // The first arrival was used up by engaging the goal, so the player has to arrive once more to
    // be counted with the cast.
    Arrive("PLAYER");
    Arrive("TOM");
    EXPECT_EQ(Playing(), "talk");
}

TEST_F(EngageTest, ATapElsewhereCancelsTheWalk) {
    model.StartGoal("talk");
    model.MoveTo({.actorID = "PLAYER", .position = {5, 0, 5}});
    EXPECT_FALSE(model.nextGoal());
    // This arrival belongs to the tap, so it must not engage the goal that was given up.
    Arrive("PLAYER");
    EXPECT_FALSE(player()->engaged || model.isPlayerMoving);

    // Now the goal is engaged, and the same request leaves the player without a target.
    Approach();
    model.MoveTo({.actorID = "PLAYER", .position = {5, 0, 5}});
    EXPECT_FALSE(player()->moveTo) << "in a talk nobody walks away";
}

TEST_F(EngageTest, WhoComesTooLateIsPutInPlaceBehindAFade) {
    Approach();
    Arrive("PLAYER");
    // 3.5 seconds are still in time; the second after that passes the limit of 4 and starts the
    // fade.
    app.Run(model.configValues.goal_engage_time_limit - 0.5);
    EXPECT_EQ(fades, 0);
    app.Run(1);
    EXPECT_EQ(fades, 1);
    // Whoever arrives while it is dark starts nothing.
    Arrive("TOM");
    EXPECT_EQ(Playing(), "");
    // Placing the late and starting the goal both belong to the fade, so Tom's own arrival above
    // mustn't start it a second time.
    Fade();
    EXPECT_EQ(Playing(), "talk");
    EXPECT_EQ(Reported("GOAL/PLAY_START/talk"), 1);
    app.Run(0.1);
    EXPECT_LT(Distance(tom()->sceneObject->Position(), {0, 0, 2}), 0.1f);

    // A goal that was left doesn't begin again.
    model.DisengageGoal();
    Arrive("TOM");
    Fade();
    // Neither a late arrival, nor a fade, nor the old time limit may bring the goal back.
    app.Run(6);
    EXPECT_EQ(Playing(), "");
    EXPECT_TRUE(IsFree());
}

TEST_F(EngageTest, SomebodyFarAwayIsFetchedAtOnce) {
    // Tom's spot is at z = 2, so he is one unit farther from it than the teleport distance allows.
    tom()->sceneObject->SetPosition({0, 0, 3 + model.configValues.goal_engage_actor_teleport_distance});
    Approach();
    EXPECT_EQ(fades, 1);
    Fade();
    EXPECT_EQ(Playing(), "talk");
}

TEST_F(EngageTest, AGoalOnAnotherFloorIsReachedBehindAFade) {
    // Near enough to walk, if there were stairs.
    auto& upstairs = Object::New("upstairs").Add<BoxCollider>();
    // The box is 1 high around y = 3.5, so its top is at 4, just where the spot lies.
    upstairs.object().SetPosition({0, 3.5f, 0});
    upstairs.size = {8, 1, 8};
    Spot("upstairs", {0, 4, 0});
    // The surface is made anew after the upper floor was added, so that it can take that floor in.
    DestroyNow(World::Instance().FindByName("place"));
    Object::New("place").Add<NavigationSurface>();
    LoadGoals({kQuestion}, "PLAYER(upstairs),TOM(tom_spot)");
    const auto height = [this] { return player()->sceneObject->Position().y; };

    model.StartGoal("talk");
    // No way leads up, so the fade comes at once in place of a walk, and no goal is left waiting
    // as the next one.
    EXPECT_EQ(fades, 1);
    EXPECT_FALSE(model.nextGoal());
    EXPECT_FALSE(IsFree());
    EXPECT_LT(height(), 1) << "it isn't dark yet";
    Fade();
    EXPECT_EQ(Playing(), "talk");
    EXPECT_GT(height(), 3.5f);
    EXPECT_EQ(Reported("GOAL/PLAY_START/talk"), 1);

    // The way back down is as long.
    model.DisengageGoal();
    const auto talk = model.getGoalByID("talk");
    // The player is named first in the cast, so this moves the player's spot back to the ground
    // floor.
    talk->cast.front().spot = "player_spot";
    model.StartGoal("talk");
    EXPECT_EQ(fades, 2);
    Fade();
    EXPECT_EQ(Playing(), "talk");
    EXPECT_LT(height(), 1);
    // Where a way leads, the player walks.
    model.DisengageGoal();
    model.StartGoal("talk");
    // Still 2: player and spot are on the same floor now, so the goal waits for a walk as usual.
    EXPECT_EQ(fades, 2);
    EXPECT_EQ(model.nextGoal(), talk);

    // A search begins where the thing lies.
    const auto search = model.getGoalByID("search");
    // A search has no spot of its own in the other tests. Given one upstairs, it needs a fade too,
    // the third.
    search->cast = {{player(), "upstairs"}};
    model.StartGoal("search");
    Fade();
    EXPECT_EQ(Playing(), "search");
    EXPECT_GT(height(), 3.5f);
    EXPECT_EQ(fades, 3);
}

TEST_F(EngageTest, WhoStandsFarFromTheOthersIsBroughtTogetherWithThemForASearch) {
    model.getGoalByID("search")->cast = {{tom(), "tom_spot"}, {player(), "player_spot"}};
    model.StartGoal("search");
    EXPECT_EQ(Playing(), "search") << "they are near";
    model.DisengageGoal();
    // 20 units from the spot is too far for the search to begin where everybody stands.
    player()->sceneObject->SetPosition({20, 0, 0});
    model.StartGoal("search");
    EXPECT_EQ(Playing(), "") << "nobody speaks before they are there";
    Fade();
    EXPECT_EQ(Playing(), "search");
    EXPECT_LT(Distance(player()->sceneObject->Position(), {0, 0, 0}), 0.1f);
    EXPECT_LT(Distance(tom()->sceneObject->Position(), {0, 0, 2}), 0.1f);
    // Unlike a talk, a search leaves the player free to walk about.
    EXPECT_TRUE(model.freeNavEnabled());
    model.DisengageGoal();

    // Who goes elsewhere before it is dark stays there.
    player()->sceneObject->SetPosition({20, 0, 0});
    model.StartGoal("search");
    // The second goal takes the place of the first while its fade is under way. The darkness must
    // then move nobody, so x stays near 20.
    model.StartGoal("last");
    Fade();
    EXPECT_EQ(Playing(), "last");
    EXPECT_GT(player()->sceneObject->Position().x, 19);
}

TEST_F(EngageTest, ASpotWithoutGroundIsReachedBehindAFade) {
    // At a height of 9 with no floor below, the spot can't be walked to. Tom doesn't set off, and
    // the fade starts without waiting for the limit.
    Spot("balcony", {0, 9, 0});
    LoadGoals({kQuestion}, "PLAYER(player_spot),TOM(balcony)");
    Approach();
    EXPECT_FALSE(tom()->navigate);
    EXPECT_EQ(fades, 1);
    // The darkness moves only Tom. The player has a way and keeps walking, so the goal can't begin
    // yet.
    dispatcher.Dispatch(AdvEvent::TELEPORT_FADE_OUT_COMPLETE);
    app.Run(0.05);
    EXPECT_GT(tom()->sceneObject->Position().y, 8.5f);
    EXPECT_EQ(Playing(), "") << "the player is still on the way";
}

TEST_F(EngageTest, WhoHasNoPlaceInTheCastTakesPartFromWhereTheyAre) {
    // One cast gives Tom no spot, the other names one that doesn't exist. In both he is engaged
    // where he stands, and the player's arrival is enough to begin.
    for (const char* cast : {"PLAYER(player_spot),TOM", "PLAYER(player_spot),TOM(nowhere)"}) {
        LoadGoals({kQuestion}, cast);
        Approach();
        EXPECT_TRUE(tom()->engaged);
        EXPECT_FALSE(tom()->navigate);
        Arrive("PLAYER");
        EXPECT_EQ(Playing(), "talk") << cast;
        model.DisengageGoal();
    }
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains("There is no place nowhere for TOM in the goal talk"));
}

TEST_F(EngageTest, RequestsThatCantBeMetSayWhy) {
    // Each request must log exactly this one error, letter for letter, and leave no goal waiting
    // or playing.
    const auto expect = [this](const std::string& message, auto&& request) {
        request();
        EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre(message));
        EXPECT_FALSE(model.nextGoal() || model.activeGoal());
    };
    expect("Please pass a goal id string to GoalStartCommand", [&] { model.StartGoal(""); });
    expect("PCould not find goal with id: fly", [&] { model.StartGoal("fly"); });
    expect("Pass a goal to the engage command please", [&] { model.EngageGoal(nullptr); });
    expect("Navigate data missing", [&] { model.Navigate({}); });
    expect("Follower data missing", [&] { model.Follow({}); });
    expect("TestStartGoalCommand: Could not find goal with id: fly", [&] { model.StartTestGoal("fly"); });
    // The last two need a cast that fails: first one without the player, then one whose player
    // spot isn't in the place.
    LoadGoals({kDummy}, "TOM(tom_spot)");
    expect("Could not find PLAYER in cast for here", [&] { model.StartGoal("talk"); });
    LoadGoals({kDummy}, "PLAYER(nowhere)");
    expect("Could not find ArtCodeContract goal player position for here", [&] { model.StartGoal("talk"); });
}

TEST_F(EngageTest, ABodyThatIsGoneEndsTheEngagementOnly) {
    Approach();
    Arrive("PLAYER");
    DestroyNow(tom()->sceneObject.Get());
    int ticks = 0;
    const auto tick = Callback<void()>::Of([&] { ++ticks; });
    // Eight ticks, due from 0.25 to 2 seconds. With steps of 0.5 several fall due together, so an
    // exception in the engagement would cost some of them if it stopped the other timers.
    for (int i = 1; i < 9; ++i) EventTimerService::RunOnce(tick, i * 0.25);
    app.Run(2.5, 0.5);
    EXPECT_EQ(ticks, 8) << "what else was due has run";
    EXPECT_THAT(TakeLog(LogLevel::Exception),
                ElementsAre(HasSubstr("Engage Command: Actor TOM state is corrupt or not set up correctly.) "
                                      "activity: adv mod: NORMAL goal: talk gender: female")));
    // The failure must also undo the engagement, or the player would be stuck in a goal that can't
    // begin.
    EXPECT_TRUE(IsFree());
    EXPECT_FALSE(player()->engaged);
}

TEST_F(EngageTest, AGoalWithoutAPlaceBeginsAtOnceAndMakesWayForAnother) {
    model.StartGoal("search");
    EXPECT_EQ(Playing(), "search");
    EXPECT_FALSE(QuestModel::Instance().questIconVisible());
    // Kept so that the question of the new goal can be told from the one that was left.
    const auto question = shown;

    Approach();
    EXPECT_EQ(Reported("GOAL/EARLY_EXIT/search"), 1);
    EXPECT_FALSE(IsFree());
    Arrive("PLAYER");
    Arrive("TOM");
    EXPECT_NE(shown, question);
    Answer(-1);
    app.Run(0.1);
    // The answer moves the talk from 0 to 1, while the search stays at 0.
    EXPECT_EQ(Running(), 1) << "the question that was left hears no answer";
    EXPECT_EQ(model.getGoalByID("search")->currentScriptElementIndex(), 0);
}

TEST_F(EngageTest, TheGoalThatWasChosenLastIsPlayed) {
    model.StartGoal("talk");
    model.StartGoal("search");
    EXPECT_FALSE(model.isPlayerMoving);
    // The player still enters the first goal's place, but the search has taken over, so this may
    // engage nobody.
    model.ActorGoalEntered("PLAYER");
    Arrive("PLAYER");
    EXPECT_FALSE(player()->engaged);
    EXPECT_EQ(Playing(), "search");
}

TEST_F(EngageTest, AGoalThatWasLeftGoesOnWhereItStopped) {
    Talk();
    Answer(-1);
    app.Run(0.1);
    EXPECT_EQ(Running(), 1);
    model.DisengageGoal();
    EXPECT_TRUE(IsFree());
    EXPECT_FALSE(player()->engaged || tom()->engaged);
    EXPECT_EQ(Reported("GOAL/EARLY_EXIT/talk/0 POINTS="), 1);
    // So it does after another start of the game, but not in another play mode.
    LoadGoals({kQuestion, kQuestion}, "PLAYER(player_spot),TOM(tom_spot)", "ACCURACY");
    Talk();
    EXPECT_EQ(Running(), 0);
    model.DisengageGoal();
    LoadGoals({kQuestion, kQuestion});
    Talk();
    EXPECT_EQ(Running(), 1);
    // The second of two answers, so the script is through and the goal counts as complete instead
    // of left early.
    Answer(-1);
    app.Run(0.1);
    EXPECT_EQ(Playing(), "");
    EXPECT_EQ(Reported("GOAL/COMPLETE_EXIT/talk"), 1);
    EXPECT_EQ(Reported("GOAL/PLAY_COMPLETE/talk"), 1);
}

TEST_F(EngageTest, AGoalThatEndsAtOnceLeavesThePlayerFree) {
    LoadGoals({kDummy});
    Talk();
    EXPECT_EQ(Playing(), "talk");
    // The goal is active for a moment and ends by itself in the next steps, with no answer given.
    app.Run(0.1);
    EXPECT_EQ(Playing(), "");
    EXPECT_TRUE(IsFree());
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

TEST_F(EngageTest, AGoalWithoutAScriptIsLeftAgain) {
    // No rows at all: the goal is still entered, then left with an error in the log, but without
    // an exception.
    LoadGoals({});
    Talk();
    app.Run(0.1);
    EXPECT_EQ(Playing(), "");
    EXPECT_TRUE(IsFree());
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains(HasSubstr("talk has no script element")));
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

}  // namespace
