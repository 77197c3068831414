/*
 * Runs small scenes to check how ActorView settles on one move command from an actor's record, the
 * model's orders, the keys and a change of body, and how the driving controller and the body
 * follow it. A test lays out spots and boxes, gives orders through the model or the dispatcher and
 * lets simulated time pass. Arrivals and the player's progress come back as events, which the
 * fixture collects in lists that the tests compare with the command, the driver's name and the
 * body's place.
 */
#include "game/characters/actor_view.h"

#include "engine/device/input.h"
#include "engine/widgets/touch/touch_events.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/adventure/records/script_element_vo.h"
#include "game/characters/movement/engaged_in_place.h"
#include "game/characters/movement/movement_disabled.h"
#include "game/characters/movement/nav_hybrid.h"
#include "game/learning/game_config_model.h"
#include "game/presentation/displays/hint_view.h"
#include "game/presentation/displays/place/goal_indicator_view.h"
#include "game/presentation/displays/place/teleport_view.h"
#include "game/spots/art_code_contract_library.h"
#include "game/spots/art_labels.h"
#include "tests/game/characters/people_on_foot.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;
using MoveCMD = ActorView::MoveCMD;

namespace {

/// People whom the adventure sends about. "PLAYER" stands in the middle, "TOM" beside.
class ActorViewTest : public PeopleOnFootTest {
public:
    // The listeners are bound before there are any actors, so the lists also hold what happens
    // during the first run.
    ActorViewTest() {
        model.playerActorId = "PLAYER";
        model.id = "adv";
        dispatcher.AddListener(AdvEvent::NAVIGATION_COMPLETE, Bind<&ActorViewTest::OnArrived>(this));
        dispatcher.AddListener(AdvEvent::ACTOR_NAVIGATION_PROGRESS, Bind<&ActorViewTest::OnProgress>(this));
    }
    // Tests whose boxes are to shape the ways make them before this call, as MakeWays comes first.
    // The short run lets the views settle, so that a test starts from actors who already stand in
    // place.
    void Begin() {
        MakeWays();
        player = AddActor("PLAYER", {0, 0, 0});
        tom = AddActor("TOM", {3, 0, 0});
        app.Run(0.1);
    }
    std::shared_ptr<ActorVO> AddActor(const std::string& id, Vec3 position) {
        auto actor = std::make_shared<ActorVO>();
        actor->SetId(id);
        actor->runDistance = 10;
        actor->maxSpeed = 1;
        // All three point to the same body, so a change of gender has nothing to swap here.
        // TwoBodiesTest puts a second body into femaleObject afterwards.
        actor->maleObject = actor->femaleObject = actor->sceneObject = &AddBody(id, position);
        model.actors.push_back(actor);
        return actor;
    }
    // The view knows its actor by id alone. The body exists before AddActor puts the record into
    // the model, and two bodies may carry the same id.
    Object& AddBody(const std::string& id, Vec3 position) {
        Object& body = MakePerson(id, position);
        body.Add<ActorView>().actorID = id;
        return body;
    }
    void AddSpot(const std::string& id, Vec3 position, float yaw = 0) {
        auto& spot = Object::New(id).Add<ArtCodeContract>();
        spot.object().SetPosition(position);
        spot.object().SetLocalEuler({0, yaw, 0});
        spot.label = ArtLabels::ActorPosition;
        spot.id = id;
        // Label, id and place are complete before the spot is registered.
        spot.Register();
    }
    std::shared_ptr<GoalVO> AddGoal(const std::string& id, const List<GoalVO::CastMember>& cast) {
        auto goal = std::make_shared<GoalVO>();
        goal->SetId(id);
        goal->cast = cast;
        model.goals.push_back(goal);
        return goal;
    }

    static ActorView& ViewOf(const ActorVO& actor) { return *actor.sceneObject->Get<ActorView>(); }
    static Vec3 PlaceOf(const ActorVO& actor) { return actor.sceneObject->Position(); }
    static std::string DriverOf(const ActorVO& actor) {
        return actor.sceneObject->Get<ActorControllerCrossbar>()->GetControllerName();
    }
    void Send(const ActorVO& actor, const std::string& spot) {
        model.Navigate({.actorID = actor.id(), .destinationLocationLabel = spot});
    }

    AdvModel& model = AdvModel::Instance();
    std::shared_ptr<ActorVO> player, tom;
    std::vector<std::string> arrived;
    std::vector<float> progress;
    std::function<void()> onArrival;

private:
    void OnArrived(const std::string& actor) {
        arrived.push_back(actor);
        // The callback is taken out before it runs, so it works once. An order given inside it
        // leads to another arrival, which must not call it again.
        if (const auto next = std::exchange(onArrival, nullptr)) next();
    }
    void OnProgress(const std::shared_ptr<NavigateParams>& params) {
        // Progress of others would mix with the player's and spoil the check that the numbers
        // rise.
        if (params->actorID == "PLAYER") progress.push_back(params->progress);
    }
};

TEST_F(ActorViewTest, AnActorWalksRoundATableToItsSpotAndFacesAsItSays) {
    // The table covers x from -1.5 to 1.5 and z from 2 to 3, right across the straight line from
    // the origin to the desk.
    MakeBox("table", {-1.5f, 0, 2}, {1.5f, 0.7f, 3});
    AddSpot("desk", {0.2f, 0, 6}, 200);
    Begin();
    EXPECT_EQ(DriverOf(*player), "EngagedInPlace");
    Send(*player, "desk");
    EXPECT_EQ(ViewOf(*player).moveCMD(), MoveCMD::NAVIGATE);
    app.Run(9);
    EXPECT_THAT(arrived, ElementsAre("PLAYER"));
    EXPECT_NEAR(Distance(PlaceOf(*player), {0.2f, 0, 6}), 0, 0.01);
    // He arrives walking roughly along z, so a yaw of 200 needs a turn at the end. Comparing
    // directions avoids trouble with angles that wrap at 360.
    EXPECT_NEAR(AngleBetween(player->sceneObject->Forward(), Quat::FromEuler({0, 200, 0}) * Vec3::Forward()), 0, 0.5);
    EXPECT_EQ(ViewOf(*player).moveCMD(), MoveCMD::NONE);
    EXPECT_EQ(DriverOf(*player), "EngagedInPlace");
    EXPECT_FALSE(player->navigate);

    // On the way it told how far it was.
    EXPECT_GT(progress.size(), 20);
    EXPECT_TRUE(std::ranges::is_sorted(progress));
    // Sorted and without equal neighbours means strictly rising: the same value is never told
    // twice.
    EXPECT_EQ(std::ranges::adjacent_find(progress), progress.end());
    EXPECT_EQ(progress.back(), 100);
}

TEST_F(ActorViewTest, AFigureThatIsStillTurningLeavesTheActorInPlace) {
    AddSpot("desk", {0, 0, 2}, 90);
    MakeWays();
    player = AddActor("PLAYER", {0, 0, 0});
    // The figure is a child of the actor's body, and its state keeps a velocity of 0.5 and a turn
    // of 20 as long as it plays. If that reached the body after the arrival, the place would soon
    // be further off than the 0.01 allowed below and the facing would leave the spot's 90 degrees.
    auto& animator = Object::New("figure", player->sceneObject.Get()).Add<Animator>();
    auto clips = std::make_shared<ClipSet>();
    clips->clips.push_back({"turn", 1, {}});
    animator.clips = clips;
    std::shared_ptr<const AnimatorController> turning;
    ReadJson(Json::Parse(R"({"layers": [{"name": "Base", "states": [
                 {"name": "Turn", "clip": "turn", "velocity": [0, 0, 0.5], "turn": 20}]}]})"),
             turning);
    animator.SetController(turning);
    app.Run(0.1);
    Send(*player, "desk");
    app.Run(6);
    EXPECT_THAT(arrived, ElementsAre("PLAYER"));
    EXPECT_NEAR(Distance(PlaceOf(*player), {0, 0, 2}), 0, 0.01);
    EXPECT_NEAR(player->sceneObject->Forward().x, 1, 0.01);
}

TEST_F(ActorViewTest, WhatTheRecordSaysDecidesInThisOrder) {
    AddSpot("desk", {0, 0, 8});
    Begin();
    tom->leader = player;
    // Each row up to the fifth adds one flag to those before, so the new one has to win: follow,
    // then engaged, navigate and moveTo. The last row clears them all, which shows that no earlier
    // command sticks.
    for (const auto& [moveTo, navigate, engaged, follow, command, driver] :
         {std::tuple(false, false, false, false, MoveCMD::NONE, "EngagedInPlace"),
          {false, false, false, true, MoveCMD::FOLLOW, "NavFollow"},
          {false, false, true, true, MoveCMD::ENGAGED, "EngagedInPlace"},
          {false, true, true, true, MoveCMD::NAVIGATE, "NavHybrid"},
          {true, true, true, true, MoveCMD::MOVE, "NavHybrid"},
          {false, false, false, false, MoveCMD::NONE, "EngagedInPlace"}}) {
        // Written anew for each row, in case the view has changed the record. Both targets are too
        // far to reach in the single step of a row, which is why nobody arrives.
        tom->moveTarget = {8, 0, 8};
        tom->currentPosition = "desk";
        tom->moveTo = moveTo;
        tom->navigate = navigate;
        tom->engaged = engaged;
        tom->follow = follow;
        // The player's record has none of these flags, so his view must stay at NONE whatever
        // TOM's says. The commands are read right after the dispatch, so a view has to decide
        // within the event and not in a later step.
        dispatcher.Dispatch(ActorEvents::ENGAGED_CHANGED, player);
        dispatcher.Dispatch(ActorEvents::ENGAGED_CHANGED, tom);
        EXPECT_EQ(ViewOf(*tom).moveCMD(), command);
        EXPECT_EQ(DriverOf(*tom), driver);
        EXPECT_EQ(ViewOf(*player).moveCMD(), MoveCMD::NONE);
        app.Step();
    }
    EXPECT_THAT(arrived, IsEmpty());
}

TEST_F(ActorViewTest, ASpotThatIsMissingIsLoggedAndTheActorGoesWhereItWasSentLast) {
    Begin();
    // With no spot found, the old moveTarget in the record decides, and the command becomes MOVE
    // instead of NAVIGATE.
    player->moveTarget = {0, 0, 2};
    Send(*player, "nowhere");
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Could not find position: nowhere"));
    EXPECT_EQ(ViewOf(*player).moveCMD(), MoveCMD::MOVE);
    app.Run(4);
    EXPECT_THAT(arrived, ElementsAre("PLAYER"));
    // A bare target is met less closely than a spot, which other tests check to 0.01.
    EXPECT_LT(Apart(PlaceOf(*player), {0, 0, 2}), 0.25f);
}

TEST_F(ActorViewTest, AnActorSentOnAtTheMomentItArrivesGoesThere) {
    AddSpot("desk", {0, 0, 2});
    AddSpot("door", {4, 0, 5});
    Begin();
    // This runs inside the arrival event, while the view is still ending the first walk. What the
    // view does after the event must not wipe out the new order.
    onArrival = [&] {
        model.SetNextGoal(AddGoal("talk at the door", {}));
        Send(*player, "door");
    };
    Send(*player, "desk");
    while (arrived.empty()) app.Step();
    // The step after the arrival is where the old spot could be mistaken for the new one. The door
    // is 4 across and 3 further on, so 5 away, and the goal must not be entered yet.
    app.Step();
    EXPECT_TRUE(model.nextGoal()) << "its spot is still far";
    app.Run(10);
    EXPECT_THAT(arrived, ElementsAre("PLAYER", "PLAYER"));
    EXPECT_NEAR(Distance(PlaceOf(*player), {4, 0, 5}), 0, 0.01);
}

TEST_F(ActorViewTest, WhoIsPutElsewhereOnTheWayArrivesAllTheSame) {
    AddSpot("desk", {0, 0, 8}, 90);
    Begin();
    Send(*player, "desk");
    app.Run(1.5);
    // The new place lies behind the start, about 17.9 from the desk. Shortly after, he must still
    // be near it, so the walk goes on from there and doesn't pull him back to the old way.
    player->sceneObject->Get<ActorMovement>()->Warp({-8, 0, -8}, Quat());
    app.Run(0.1);
    EXPECT_LT(Apart(PlaceOf(*player), {-8, 0, -8}), 0.3f);
    app.Run(14);
    EXPECT_THAT(arrived, ElementsAre("PLAYER"));
    EXPECT_NEAR(Distance(PlaceOf(*player), {0, 0, 8}), 0, 0.01);
}

TEST_F(ActorViewTest, ATargetOutOfReachEndsTheWalkBeforeIt) {
    // The wall cuts the ground between the player and z 8, so no way leads to the target.
    MakeBox("wall", {-12, 0, 3}, {12, 2, 3.2f});
    Begin();
    model.MoveTo({.actorID = "PLAYER", .position = {1, 0, 8}});
    EXPECT_TRUE(model.isPlayerMoving);
    app.Run(5);
    EXPECT_THAT(arrived, ElementsAre("PLAYER"));
    EXPECT_FALSE(model.isPlayerMoving);
    // He stops about 0.4 before the wall's face at z 3. The walk counts as complete, with the
    // arrival told and isPlayerMoving cleared, though the target was not reached.
    EXPECT_NEAR(PlaceOf(*player).z, 2.6f, 0.25);
}

TEST_F(ActorViewTest, AGoalIsEnteredWhenItsSpotIsNear) {
    AddSpot("desk", {0, 0, 6});
    Begin();
    model.SetNextGoal(AddGoal("talk", {}));
    Send(*player, "desk");
    app.Run(1.5);
    EXPECT_TRUE(model.nextGoal()) << "it is far yet";
    while (model.nextGoal() && PlaceOf(*player).z < 5.9f) app.Step();
    // The loop above also ends at z 5.9, so a goal that is never entered fails here and doesn't
    // hang the test.
    EXPECT_FALSE(model.nextGoal());
    // The goal begins about 1 before the spot at z 6, while he is still walking, so no arrival has
    // been told.
    EXPECT_NEAR(PlaceOf(*player).z, 5, 0.1);
    EXPECT_THAT(arrived, IsEmpty());
}

TEST_F(ActorViewTest, AFollowerTakesItsOwnPlaceWhereTheGoalIsNear) {
    AddSpot("player_talk", {0, 0, 8});
    AddSpot("tom_talk", {2, 0, 9}, 180);
    Begin();
    // The first two goals are there to mislead: one has no place for the player, the other none
    // for TOM. They come first in the list, so taking the first goal that names TOM would go
    // wrong.
    AddGoal("elsewhere", {{tom, "tom_talk"}});
    AddGoal("without a spot", {{player, "player_talk"}, {tom, ""}});
    AddGoal("talk", {{player, "player_talk"}, {tom, "tom_talk"}});
    model.Follow({.actor = tom, .actorFollowTarget = player});
    app.Run(1);
    EXPECT_EQ(ViewOf(*tom).moveCMD(), MoveCMD::FOLLOW);
    // Half a unit short of the player's spot, so being near is enough for TOM to leave his leader.
    model.MoveTo({.actorID = "PLAYER", .position = {0, 0, 7.5f}});
    app.Run(12);
    EXPECT_EQ(ViewOf(*tom).moveCMD(), MoveCMD::FOLLOW_OVERRIDE);
    EXPECT_NEAR(Distance(PlaceOf(*tom), {2, 0, 9}), 0, 0.01);
    EXPECT_NEAR(tom->sceneObject->Forward().z, -1, 0.01);
    EXPECT_THAT(arrived, ElementsAre("PLAYER")) << "nobody sent TOM";

    // No new Follow is given: when the leader walks away from the goal, TOM has to fall back to
    // following by himself.
    model.MoveTo({.actorID = "PLAYER", .position = {0, 0, 0}});
    app.Run(10);
    EXPECT_EQ(ViewOf(*tom).moveCMD(), MoveCMD::FOLLOW);
    EXPECT_LT(Apart(PlaceOf(*tom), PlaceOf(*player)), 2.2f);
}

TEST_F(ActorViewTest, AFollowerStandsStillToSpeak) {
    AddSpot("far", {8, 0, 8});
    Begin();
    const auto search = AddGoal("search", {});
    auto element = std::make_shared<ScriptElementVO>();
    // The tests below switch this one element between "delay", which has no words, and "prompt",
    // which has, while the goal stays active.
    element->actionStr = "delay";
    element->actionParam1Str = "100";
    search->scriptElements.push_back(element);
    model.SetActiveGoal(search);
    // Also who is on the way to a spot for another talk.
    for (const bool isSent : {false, true}) {
        if (isSent)
            Send(*tom, "far");
        else
            model.Follow({.actor = tom, .actorFollowTarget = player});
        // The player goes out to z 9 in the first round and back to 0 in the second, so TOM has a
        // reason to be moving in both: behind his leader, then to his own spot.
        model.MoveTo({.actorID = "PLAYER", .position = {0, 0, isSent ? 0.0f : 9.0f}});
        app.Run(1.5);
        const MoveCMD before = ViewOf(*tom).moveCMD();
        // The first round leaves the element at "prompt", so the second has to put it back before
        // TOM becomes the active actor.
        element->actionStr = "delay";
        model.SetActiveActor(tom);
        app.Run(0.2);
        EXPECT_EQ(ViewOf(*tom).moveCMD(), before) << "he has nothing to say";
        const Vec3 place = PlaceOf(*tom);
        element->actionStr = "prompt";
        // The element was changed in place, which tells nobody, so the event is sent by hand. The
        // look at the player is checked before any step has run.
        dispatcher.Dispatch(AdvEvent::MODEL_ACTOR_CHANGED);
        const auto looksAtPlayer = [&] {
            return AngleBetween(tom->sceneObject->Forward(), PlaceOf(*player) - PlaceOf(*tom)) < 1;
        };
        EXPECT_TRUE(looksAtPlayer()) << "at once";
        app.Run(1);
        EXPECT_EQ(ViewOf(*tom).moveCMD(), MoveCMD::SPEAK);
        EXPECT_LT(Distance(PlaceOf(*tom), place), 0.05f);
        // When another actor is active, the command that speaking had covered comes back, and he
        // covers ground again without a new order.
        model.SetActiveActor(player);
        app.Run(3);
        EXPECT_EQ(ViewOf(*tom).moveCMD(), before);
        EXPECT_GT(Distance(PlaceOf(*tom), place), 0.3f);
    }
}

TEST_F(ActorViewTest, WhoAScriptSendsOffWalksAlsoFromATalkOfOthers) {
    AddSpot("far", {8, 0, 8});
    Begin();
    // TOM isn't in the cast, so the navigate element alone gives him a part in this talk.
    const auto talk = AddGoal("talk", {{player, ""}});
    for (const auto& [action, place, percent] :
         {std::array{"navigate", "far", "60"}, std::array{"delay", "1000", ""}}) {
        const auto& element = talk->scriptElements.emplace_back(std::make_shared<ScriptElementVO>());
        element->SetId(action);
        // Only "far" starts with an f, so TOM gets the navigate element and the delay has no
        // actor.
        if (*place == 'f') element->actor = tom;
        element->actionStr = action;
        element->actionParam1Str = place;
        element->actionParam3Str = percent;
    }
    const Vec3 start = PlaceOf(*tom);
    model.SetActiveGoal(talk);
    // Polls for up to 10 seconds and stops as soon as the script leaves its first element. From
    // (3, 0, 0) to the spot is about 9.4, so 60 percent of the way is about 5.7, well over the 3
    // asked for below.
    for (int i = 0; i < 100 && talk->currentScriptElementIndex() == 0; ++i) app.Run(0.1);
    ASSERT_EQ(talk->currentScriptElementIndex(), 1) << "the script waits for his way";
    EXPECT_GT(Distance(PlaceOf(*tom), start), 3);
    app.Run(10);
    EXPECT_LT(Distance(PlaceOf(*tom), {8, 0, 8}), 0.5f) << "and he walks on";
}

TEST_F(ActorViewTest, AFollowerStaysWithItsLeaderWhereNoWayLeadsToItsPlace) {
    // The pane stands between the two spots. TOM's is only about 1.6 from the player's in a
    // straight line, so distance alone would send him there.
    MakeBox("glass", {-12, 0, 8.5f}, {12, 3, 8.6f});
    AddSpot("player_talk", {0, 0, 8});
    AddSpot("tom_talk", {1, 0, 9.2f}, 180);
    Begin();
    AddGoal("talk", {{player, "player_talk"}, {tom, "tom_talk"}});
    model.Follow({.actor = tom, .actorFollowTarget = player});
    model.MoveTo({.actorID = "PLAYER", .position = {0, 0, 7.5f}});
    app.Run(12);
    EXPECT_EQ(ViewOf(*tom).moveCMD(), MoveCMD::FOLLOW);
    // Still on the near side of the pane, whose face is at z 8.5.
    EXPECT_LT(PlaceOf(*tom).z, 8.3f);
}

TEST_F(ActorViewTest, ActorsLookAtEachOtherWhenAsked) {
    Begin();
    const auto ask = [&](std::shared_ptr<ActorVO> actor, std::shared_ptr<ActorVO> target) {
        dispatcher.Dispatch(AdvEvent::LOOK_AT,
                            std::make_shared<FollowParams>(std::move(actor), std::move(target)));
        app.Run(0.1);
    };
    ask(player, tom);
    // TOM stands at x 3, so the player turns towards +x. TOM keeps looking along z: only the one
    // who was asked turns.
    EXPECT_NEAR(player->sceneObject->Forward().x, 1, 0.01);
    EXPECT_NEAR(tom->sceneObject->Forward().z, 1, 0.01);
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
    ask(nullptr, tom);
    // The message may come more than once, but no other error may be among them.
    EXPECT_THAT(TakeLog(LogLevel::Error), testing::Each("ActorMediator: Error: Look at data missing"));
}

TEST_F(ActorViewTest, TouchTagsStopThePlayerWithoutAWord) {
    AddSpot("desk", {0, 0, 8});
    Begin();
    Send(*player, "desk");
    Send(*tom, "desk");
    app.Run(1);
    globals.Set("runtime.touchtag.enabled", true);
    // Read with no step in between, so setting the global is enough to stop him. TOM is on his way
    // to the same spot and walks on.
    EXPECT_EQ(ViewOf(*player).moveCMD(), MoveCMD::NONE);
    EXPECT_EQ(ViewOf(*tom).moveCMD(), MoveCMD::NAVIGATE);
    const Vec3 place = PlaceOf(*player);
    app.Run(1);
    EXPECT_LT(Apart(PlaceOf(*player), place), 0.1f);
    // A walk that was broken off isn't told as an arrival.
    EXPECT_THAT(arrived, IsEmpty());
}

TEST_F(ActorViewTest, WhoHasSomethingToDoInPlaceIsHeldThere) {
    // Set before Begin, so the entries are there when the bodies are made. Only "wait" names an
    // actor, and "lean" holds nobody.
    globals.Set("sheet.adventure_activities.adv.data.AmbientAnimations",
                Share(Set<std::string>{"lean", "wait"}));
    globals.Set("sheet.adventure_activities.adv.data.AmbientAnimations.wait.actor@Actors", "TOM");
    Begin();
    EXPECT_EQ(DriverOf(*tom), "MovementDisabled");
    EXPECT_EQ(DriverOf(*player), "EngagedInPlace");
}

TEST_F(ActorViewTest, AnOrderThatCameBeforeTheFirstPhysicsStepHolds) {
    AddSpot("desk", {0, 0, 3});
    // Begin isn't used, since its run would give the actor time to settle. The order is written
    // straight into the record, with no event to tell of it, and the first step is very short.
    MakeWays();
    player = AddActor("PLAYER", {0, 0, 0});
    player->currentPosition = "desk";
    player->navigate = true;
    app.Step(0.001);
    app.Run(6);
    EXPECT_THAT(arrived, ElementsAre("PLAYER"));
}

/// The scene behind all widgets, for whom keys are.
class Scene : public Component, public TouchTarget {
    // As the fallback target this gives the keys to the scene. When its object is made inactive,
    // the player is no longer led.
    KeyUse UseOfKeys() const override { return KeyUse::Own; }
};

class KeyboardWalkTest : public ActorViewTest {
public:
    // Begin runs in here, so the boxes and spots that a test adds come after the ways were made.
    KeyboardWalkTest() {
        TouchEvents::Instance().fallback = Object::New("scene").Add<Scene>().object();
        model.SetFreeNavEnabled(true);
        AddSpot("desk", {0, 0, 8});
        Begin();
    }
    // A key stays down through later runs until it is let go with false.
    void Hold(Key key, bool down = true) { Input::Instance().FeedKey(key, down); }
    bool IsLed() const { return ViewOf(*player).moveCMD() == MoveCMD::LED; }
    /// The goal to do now, which goes on for long, with its mark over this place.
    std::shared_ptr<GoalVO> Call(const std::string& id, const List<GoalVO::CastMember>& cast, Vec3 place) {
        // The goal is current but not yet active. Its long delay keeps it from ending by itself,
        // so a test can still see it in activeGoal once it has begun.
        const auto goal = model.currentGoal = AddGoal(id, cast);
        const auto& wait = goal->scriptElements.emplace_back(std::make_shared<ScriptElementVO>());
        wait->actionStr = "delay";
        wait->actionParam1Str = "1000";
        model.SetShowGoalIndicators(true);
        auto& mark = Object::New("mark").Add<GoalIndicatorView>();
        mark.goalID = id;
        mark.present = Object::New("present", &mark.object());
        mark.anchor = Object::New("over their head");
        // The anchor hangs 2.3 above the place, so for a caller on a floor at 2.7 it is at 5.
        mark.anchor->SetPosition(place + Vec3{0, 2.3f, 0});
        return goal;
    }
};

TEST_F(KeyboardWalkTest, ThePlayerGoesWhereTheKeysLead) {
    model.SetNextGoal(AddGoal("talk", {}));
    Hold(Key::W);
    app.Run(1);
    EXPECT_TRUE(IsLed());
    // About 2 units for each second of walking; the distances in the tests below count on it.
    EXPECT_NEAR(PlaceOf(*player).z, 2, 0.3);
    EXPECT_TRUE(model.isPlayerMoving);
    EXPECT_FALSE(model.nextGoal()) << "who goes elsewhere has given up the way to a talk";
    EXPECT_EQ(DriverOf(*tom), "EngagedInPlace");
    EXPECT_THAT(arrived, IsEmpty());
    Hold(Key::W, false);
    app.Run(0.1);
    // Letting go of the key ends the walk like any other, with one arrival, though no order was
    // given.
    EXPECT_THAT(arrived, ElementsAre("PLAYER"));
    EXPECT_FALSE(model.isPlayerMoving);
    EXPECT_EQ(DriverOf(*player), "EngagedInPlace");
}

TEST_F(KeyboardWalkTest, WhoWalksUpToACallerTalksToThem) {
    const auto talk = Call("talk", {}, {0.5f, 0, 5});
    Object& caller = *tom->sceneObject;
    const auto walk = [&](Key key, double seconds) {
        Hold(key);
        app.Run(seconds);
        Hold(key, false);
        app.Run(0.1);
    };
    // The mark is up, but TOM still stands at (3, 0, 0), so the walk ends near z 4 beside an empty
    // place.
    player->sceneObject->Get<ActorMovement>()->Place({0, 0, 2}, Quat());
    walk(Key::W, 1);
    EXPECT_FALSE(model.activeGoal()) << "nobody is there yet";
    caller.Get<ActorMovement>()->Place({0.5f, 0, 5}, Quat());
    // From here a second of walking ends near z 2, about 3 short of the caller.
    player->sceneObject->Get<ActorMovement>()->Place({0, 0, 0}, Quat());
    walk(Key::W, 1);
    EXPECT_FALSE(model.activeGoal()) << "it is far yet";
    // Past them, without a look.
    player->sceneObject->Get<ActorMovement>()->Place({2, 0, 5}, Quat());
    walk(Key::W, 0.5);
    EXPECT_FALSE(model.activeGoal());
    player->sceneObject->Get<ActorMovement>()->Place({0, 0, 2}, Quat());
    const auto other = AddGoal("other", {});
    // Shares the long delay of the talk, so this goal is still running when the walk ends.
    other->scriptElements = talk->scriptElements;
    model.SetActiveGoal(other);
    walk(Key::W, 1);
    EXPECT_EQ(model.activeGoal(), other) << "a search goes on";
    // The same walk follows as before, this time with no other goal active, so it was the running
    // goal that held the talk back.
    model.SetActiveGoal(nullptr);
    player->sceneObject->Get<ActorMovement>()->Place({0, 0, 2}, Quat());
    walk(Key::W, 1);
    EXPECT_EQ(model.activeGoal(), talk);
}

TEST_F(KeyboardWalkTest, WhoCallsFromAnotherFloorIsntMet) {
    Call("talk", {{tom, ""}}, {0, 2.7f, 5});
    // TOM stands on top of this at 2.7, and the player walks beneath. Seen from above they come
    // close, so only the height keeps them apart.
    MakeBox("roof", {-2, 2.5f, 3}, {2, 2.7f, 7});
    tom->sceneObject->Get<ActorMovement>()->Place({0, 2.7f, 5}, Quat());
    Hold(Key::W);
    app.Run(3);
    EXPECT_GT(PlaceOf(*player).z, 4);
    EXPECT_NEAR(PlaceOf(*tom).y, 2.7f, 0.1f);
    EXPECT_FALSE(model.activeGoal());
}

TEST_F(KeyboardWalkTest, ASearchIsBegunOnceWhileItsPeopleAreBroughtTogether) {
    // Nobody can walk up there, so TOM has to be brought by a teleport, whose fade is counted.
    AddSpot("tower", {0, 30, 0});
    Call("search", {{tom, "tower"}}, {0, 0, 4});
    tom->sceneObject->Get<ActorMovement>()->Place({0, 0, 4}, Quat());
    int fades = 0;
    // The same callback object is needed to take the listener off again, and that has to happen
    // before the counter it refers to goes out of scope.
    const auto onFade = Callback<void()>::Of([&] { ++fades; });
    dispatcher.AddListener(AdvEvent::TELEPORT_FADE_OUT, onFade);
    // The key stays down for the whole run, so the player keeps walking at the caller while the
    // fade goes on. That must not begin the goal again.
    Hold(Key::W);
    app.Run(3);
    dispatcher.RemoveListener(AdvEvent::TELEPORT_FADE_OUT, onFade);
    EXPECT_EQ(fades, 1);
}

TEST_F(KeyboardWalkTest, WhoWalksIntoALiftsDoorsIsTakenAndWhoPassesIsnt) {
    MakeBox("doors", {-1, 0, 4}, {1, 2.2f, 4.2f});
    auto& area = Object::New("area").Add<BoxCollider>();
    area.object().SetPosition({0, 1, 3.5f});
    // The trigger reaches from z 3.25 to 3.75, just in front of the doors at z 4.
    area.size = {1.3f, 2, 0.5f};
    area.isTrigger = true;
    area.object().Add<TeleportView>().teleportTag = "up";
    // Made by hand because AddSpot gives another label. Its id is the same as the teleportTag
    // above.
    auto& spot = Object::New("up").Add<ArtCodeContract>();
    spot.label = ArtLabels::TeleporterDestination;
    spot.id = "up";
    spot.Register();
    player->sceneObject->SetTag("Player");
    int rides = 0;
    const auto onRide = Callback<void()>::Of([&] { ++rides; });
    dispatcher.AddListener(AdvEvent::TELEPORT_FADE_OUT, onRide);
    // With a yaw of 90 the key leads along x, through the trigger but alongside the doors, so
    // being inside isn't enough for a ride.
    player->sceneObject->Get<ActorMovement>()->Place({-3, 0, 3.5f}, Quat::FromEuler({0, 90, 0}));
    Hold(Key::W);
    app.Run(3);
    EXPECT_GT(PlaceOf(*player).x, 2);
    EXPECT_EQ(rides, 0);
    Hold(Key::W, false);
    app.Run(0.1);
    // Now he faces the doors and walks straight at them. The key is held for 3 seconds, yet there
    // must be one ride only.
    player->sceneObject->Get<ActorMovement>()->Place({0, 0, 1}, Quat());
    Hold(Key::W);
    app.Run(3);
    dispatcher.RemoveListener(AdvEvent::TELEPORT_FADE_OUT, onRide);
    EXPECT_EQ(rides, 1);
}

TEST_F(KeyboardWalkTest, WhoLooksForWordsIsToldHowToWalkOn) {
    globals.Set("runtime.touchtag.enabled", true);
    Hold(Key::W);
    app.Run(0.1);
    EXPECT_EQ(globals.Get<std::string>(HintView::HINT), "tags_end");
    // The hint is cleared while the key is still down, so it would show up again if the held key
    // asked for it a second time.
    HintView::Show("");
    app.Run(0.5);
    EXPECT_EQ(globals.Get<std::string>(HintView::HINT), "") << "once";
    EXPECT_FALSE(IsLed());
}

TEST_F(KeyboardWalkTest, KeysLeadNobodyOffTheGroundButAlongItsEdge) {
    // The heading of 30 degrees meets the edge at a slant. Going straight on to x 3 would take him
    // to about z 15.2; where the ground ends before that, he has to slide along it instead of
    // stopping or falling.
    player->sceneObject->Get<ActorMovement>()->Place({0, 0, 10}, Quat::FromEuler({0, 30, 0}));
    Hold(Key::W);
    Hold(Key::Shift);
    app.Run(3);
    EXPECT_NEAR(PlaceOf(*player).y, 0, 0.05);
    EXPECT_GT(PlaceOf(*player).z, 11);
    EXPECT_GT(PlaceOf(*player).x, 3);
}

TEST_F(KeyboardWalkTest, WhateverElseWantsThePlayerHasThemUntilAKeyIsPressedAnew) {
    // Two orders to walk, an event about the player's record, the touch tags, and a scene that no
    // longer takes keys.
    const std::function<void()> wishes[]{[&] { model.MoveTo({.actorID = "PLAYER", .position = {-8, 0, 0}}); },
                                         [&] { Send(*player, "desk"); },
                                         [&] { dispatcher.Dispatch(ActorEvents::ENGAGED_CHANGED, player); },
                                         [&] { globals.Set("runtime.touchtag.enabled", true); },
                                         [&] { TouchEvents::Instance().fallback->SetActive(false); }};
    for (const auto& wish : wishes) {
        // A fresh press has to win even over a walk that the round before left going.
        Hold(Key::D);
        app.Run(0.2);
        EXPECT_TRUE(IsLed());
        wish();
        app.Run(0.2);
        EXPECT_FALSE(IsLed());
        // What took the player away is undone, so the key being held since before is all that
        // keeps him from being led again.
        globals.Set("runtime.touchtag.enabled", false);
        TouchEvents::Instance().fallback->SetActive(true);
        app.Run(0.2);
        EXPECT_FALSE(IsLed()) << "the key is still held";
        Hold(Key::D, false);
        app.Run(0.1);
    }
}

class TwoBodiesTest : public ActorViewTest {
public:
    // Begin isn't used, as the second body has to be there before the first run. TOM is never
    // added, so tom stays null in these tests.
    TwoBodiesTest() {
        GameConfigModel::Instance().SetIsMale(true);
        AddSpot("desk", {0, 0, 6}, 90);
        MakeWays();
        player = AddActor("PLAYER", {0, 0, 0});
        player->femaleObject = &AddBody("PLAYER", {0, 0, 0});
        app.Run(0.1);
    }
    void Change(bool isMale) {
        GameConfigModel::Instance().SetIsMale(isMale);
        // Setting the model isn't enough: the views are told by this event, which the test sends
        // itself.
        dispatcher.Dispatch(ActorEvents::GENDER_CHANGED, player);
    }
};

TEST_F(TwoBodiesTest, OneBodyShowsAndTheOtherTakesOverWhatItWasDoing) {
    EXPECT_TRUE(player->maleObject->IsActive());
    EXPECT_FALSE(player->femaleObject->IsActive());
    Send(*player, "desk");
    app.Run(1.5);
    const Vec3 place = PlaceOf(*player);
    const float yaw = player->sceneObject->Rotation().Euler().y;
    EXPECT_GT(place.z, 0.5f);
    // In the middle of the walk. The checks up to the driver's name come before any step, so
    // place, facing and command have to pass over within the event.
    Change(false);
    EXPECT_EQ(player->sceneObject, player->femaleObject);
    EXPECT_FALSE(player->maleObject->IsActive());
    EXPECT_TRUE(player->femaleObject->IsActive());
    EXPECT_NEAR(Distance(PlaceOf(*player), place), 0, 1e-3);
    EXPECT_NEAR(player->sceneObject->Rotation().Euler().y, yaw, 0.1);
    EXPECT_EQ(DriverOf(*player), "NavHybrid");
    app.Run(5);
    // One arrival for both bodies together: the second ends the walk that the first began.
    EXPECT_THAT(arrived, ElementsAre("PLAYER"));
    EXPECT_NEAR(Distance(PlaceOf(*player), {0, 0, 6}), 0, 0.01);
    EXPECT_NEAR(player->sceneObject->Forward().x, 1, 0.01);

    // Back again, in the last approach, and what the controllers know goes along.
    player->sceneObject->Get<EngagedInPlace>()->GetAnimatorContext()->raiseHand = true;
    Change(true);
    EXPECT_TRUE(player->maleObject->Get<EngagedInPlace>()->GetAnimatorContext()->raiseHand);
    // The male body was left behind half way, so it has to be brought to the spot when it shows
    // again.
    EXPECT_NEAR(Distance(PlaceOf(*player), {0, 0, 6}), 0, 0.01);
    EXPECT_EQ(DriverOf(*player), "EngagedInPlace");
}

TEST_F(TwoBodiesTest, TheBodyThatThePlayerChoseStandsThereFromTheStart) {
    GameConfigModel::Instance().SetIsMale(false);
    // AddActor makes its body at x 4 the sceneObject, and the female one is put at the origin. The
    // first run has to choose the female body and move it to where the actor was placed.
    auto rosie = AddActor("ROSIE", {4, 0, 0});
    rosie->femaleObject = &AddBody("ROSIE", {0, 0, 0});
    app.Run(0.1);
    EXPECT_EQ(rosie->sceneObject, rosie->femaleObject);
    EXPECT_FALSE(rosie->maleObject->IsActive());
    EXPECT_NEAR(Distance(PlaceOf(*rosie), {4, 0, 0}), 0, 0.01);
}

}  // namespace
