/*
 * Plays short scripts of camera, walk, animation, item, menu and highlight actions and checks when
 * they let the script go on. The tests build rows with Action(), hand them to Play(), let time
 * pass with app.Run() or app.Step() and read the index of the running element from Running(). The
 * fixture keeps the last focus and animation events from the dispatcher, and walks, touches and
 * ended movements are sent through that same dispatcher as if the scene had reported them. Actions
 * that need a body are passed over without one, so a test that places actors late has to reset the
 * goal to see them played.
 */
#include <thread>

#include "engine/physics/rigid_body.h"
#include "engine/widgets/touch/touch_area.h"
#include "game/characters/animation/actor_animate_params.h"
#include "game/content/bundles/bundle_manager.h"
#include "game/presentation/displays/place/script_item_view.h"
#include "game/presentation/displays/search_view.h"
#include "game/spots/art_code_contract_library.h"
#include "game/spots/art_labels.h"
#include "game/ui/input/button_press_view.h"
#include "game/ui/menus/menu_service.h"
#include "game/ui/tutorial/tutorial_service.h"
#include "game/ui/widget_service.h"
#include "tests/game/adventure/script_support.h"
#include "tests/support/course_bundle.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

using Row = ScriptTest::Row;

// An end stop for scripts. Its 1000 seconds are far longer than a test runs, so once Running()
// gives the index of this row, the elements before it have ended and the goal is still open for
// checks.
const Row kDelay{{"action_name", "delay"}, {"param1", "1000"}};

// Numbers the params from 1, because i grows before it is used: {"gate", "", "60"} fills param1,
// param2 and param3. An empty text still takes its number, so a cell can stay blank without
// shifting those behind it.
Row Action(const char* name, const char* actor, std::initializer_list<const char*> params) {
    Row row{{"action_name", name}, {"actor@Actors", actor}};
    int i = 0;
    for (const char* param : params) row.At("param" + std::to_string(++i)) = param;
    return row;
}

// Keeps the latest event of each of two kinds, so a test reads what the last action asked for and
// not a history. Both pointers are null until such an event was dispatched; reading them earlier
// would crash the test.
class SceneActionsTest : public ScriptTest {
public:
    SceneActionsTest() {
        dispatcher.AddListener(AdvEvent::CHANGE_FOCUS, Bind<&SceneActionsTest::OnFocus>(this));
        dispatcher.AddListener(AdvEvent::ACTOR_ANIMATE, Bind<&SceneActionsTest::OnAnimate>(this));
    }
    // The id serves as the object's name too. Label and id are set before Register() so that the
    // library gets a finished entry, and the returned reference lets a test move the spot or hang
    // a movement on its object.
    ArtCodeContract& Spot(std::string_view label, const std::string& id) {
        auto& spot = Object::New(id).Add<ArtCodeContract>();
        spot.label = label;
        spot.id = id;
        ArtCodeContractLibrary::Instance().Register(spot);
        return spot;
    }
    /// As if the place was set up.
    void PlaceActors() {
        // Makes a fresh body under the context for each actor, named by its id. What a test hangs
        // on a body, such as a hand, therefore has to be made after this call.
        for (const auto& actor : model.actors) actor->sceneObject = Object::New(actor->id(), &context);
        LeaveAndReturn();
    }
    // Reports progress without anybody moving, so a test decides the exact percentage at which a
    // walk is waited for. The actor's id counts: progress of somebody else must not end the wait.
    void Walked(const char* actor, float percent) {
        auto progress = std::make_shared<NavigateParams>();
        progress->actorID = actor;
        progress->progress = percent;
        dispatcher.Dispatch(AdvEvent::ACTOR_NAVIGATION_PROGRESS, progress);
    }

    std::shared_ptr<FocusParams> focus;
    std::shared_ptr<ActorAnimateParams> animation;

private:
    void OnFocus(const std::shared_ptr<FocusParams>& params) { focus = params; }
    void OnAnimate(const std::shared_ptr<ActorAnimateParams>& params) { animation = params; }
};

// The third param is the time to look, here 2 seconds. At 1.8 the element still runs, and at 1.8 +
// 0.4 = 2.2 the delay has taken over.
TEST_F(SceneActionsTest, TheCameraLooksAtSomebodyForAWhile) {
    Play({Action("focus", "", {"TOM", "wallet", "2"}), kDelay});
    EXPECT_EQ(Running(), -1) << "nobody is there to look at";
    PlaceActors();
    // The focus element was already passed over while TOM had no body. Without the reset the
    // script would go on behind it and the camera would not be asked again.
    model.getGoalByID("g")->reset(true);
    LeaveAndReturn();
    ASSERT_TRUE(focus->actor);
    EXPECT_EQ(focus->actor->id(), "TOM");
    EXPECT_EQ(focus->camType, CamType::FACE);
    app.Run(1.8);
    EXPECT_EQ(Running(), 0);
    app.Run(0.4);
    EXPECT_EQ(Running(), 1);
}

// Four elements pass within 0.2 seconds, so none of them may wait for a movement. LEO follows and
// then stops, which is why his flag is checked at the end and not in between.
TEST_F(SceneActionsTest, FollowingTurningAndStayingEndAtOnce) {
    Play({Action("follow", "COMPANION", {"player"}), Action("look_at", "TOM", {"LEO"}),
          Action("follow", "LEO", {"TOM"}), Action("unfollow", "LEO", {}), kDelay});
    app.Run(0.2);
    EXPECT_EQ(Running(), 4);
    // The cell says "player" in small letters, while the actor found has the id "PLAYER". The
    // check of the warnings below makes sure that this spelling isn't reported as an unknown
    // actor.
    EXPECT_EQ(model.getActorByID("COMPANION")->leader.lock()->id(), "PLAYER");
    EXPECT_TRUE(model.getActorByID("COMPANION")->follow);
    EXPECT_FALSE(model.getActorByID("LEO")->follow);
    // The running delay names no actor, so the speaker is still the one from the rows before it.
    EXPECT_EQ(globals.Get<ActorVO>("runtime.adv.speaker")->id(), "LEO");
    EXPECT_THAT(TakeLog(LogLevel::Warning), Not(Contains(HasSubstr("Actor can not be found")))) << "it is the player";
}

// Goes through the mixes of seconds and percent: neither, time alone, both, way alone, and more
// than the whole way. Each stage sends what must not end the element before it sends what must.
TEST_F(SceneActionsTest, AWalkIsWaitedForByTimeOrByWay) {
    Spot(ArtLabels::ActorPosition, "gate");
    const auto walk = [](const char* seconds, const char* percent) {
        return Action("navigate", "TOM", {"gate", seconds, percent, "true"});
    };
    Play({walk("", ""), walk("3", ""), walk("3", "60"), walk("", "60"), walk("", "200"), kDelay});
    app.Step();
    ASSERT_EQ(Running(), 1) << "the first one waits for nothing";
    // The destination counts as the current position from the start of the walk, as no progress
    // has been reported up to here.
    EXPECT_EQ(model.getActorByID("TOM")->currentPosition, "gate");
    EXPECT_EQ(focus->camType, CamType::FOLLOW);
    // This walk has seconds but no percentage, so even a finished way doesn't end it. Its 3
    // seconds do, which the 3.2 below cover.
    Walked("TOM", 100);
    EXPECT_EQ(Running(), 1);
    app.Run(3.2);
    ASSERT_EQ(Running(), 2);
    // The wait for 60 percent has a small tolerance: 57 is too early and 58 is enough. LEO's 80 in
    // between would suffice if the actor weren't compared.
    Walked("TOM", 57);
    Walked("LEO", 80);
    EXPECT_EQ(Running(), 2);
    Walked("TOM", 58);
    app.Step();
    ASSERT_EQ(Running(), 3);
    // The element before was ended by its way, so its timer of 3 seconds is still pending. These 5
    // seconds let it run out while the next walk waits, and it must not end that one.
    app.Run(5);
    EXPECT_EQ(Running(), 3) << "neither the time of the one before nor its own ends it";
    Walked("TOM", 70);
    app.Step();
    ASSERT_EQ(Running(), 4);
    // The cell asks for 200 percent, which no walk can reach. The demand is capped at 100,
    // otherwise the script would hang here.
    Walked("TOM", 100);
    app.Step();
    EXPECT_EQ(Running(), 5) << "there is no more than the whole way";
}

// Progress that arrives while the goal is left is lost on the script. After the return the walk
// runs as element 0 again and needs a report of its own.
TEST_F(SceneActionsTest, AWalkThatWasLeftEndsNothing) {
    Spot(ArtLabels::ActorPosition, "gate");
    Play({Action("navigate", "TOM", {"gate", "", "60"}), kDelay});
    model.DisengageGoal();
    Walked("TOM", 100);
    Engage();
    EXPECT_EQ(Running(), 0);
    Walked("TOM", 100);
    app.Step();
    EXPECT_EQ(Running(), 1);
}

// No progress is sent in this test. The three walks wait for the whole way to the gate and are
// ended by a direct move, by a walk to another place and by the end of the navigation, in this
// order.
TEST_F(SceneActionsTest, WhoIsSentElsewhereIsWaitedForNoLonger) {
    Spot(ArtLabels::ActorPosition, "gate");
    Spot(ArtLabels::ActorPosition, "door");
    const Row walk = Action("navigate", "PLAYER", {"gate", "", "100"});
    Play({walk, walk, walk, kDelay});
    const auto player = model.getActorByID("PLAYER");
    int running = 0;
    // Each ending uses up one walk of the script, so a further ending needs a further walk in
    // Play(). The first entry spells out std::function because the type of the list is deduced
    // from it; the braced ones are converted.
    for (const auto& end : {std::function([&] { model.MoveTo({.actorID = "PLAYER", .position = {1, 0, 0}}); }),
                            {[&] { model.Navigate({.actorID = "PLAYER", .destinationLocationLabel = "door"}); }},
                            {[&] { model.NavigationComplete("PLAYER"); }}}) {
        // Moving TOM must leave the wait for the player alone. The second of running time gives a
        // wrong ending the chance to show before the check.
        model.MoveTo({.actorID = "TOM", .position = {1, 0, 0}});
        app.Run(1);
        ASSERT_EQ(Running(), running);
        end();
        app.Step();
        EXPECT_EQ(Running(), ++running);
    }
}

// First nobody has a body, and the three movements are passed over even where the third param asks
// to wait. In the second round the unknown movement is passed over again, and the first wave holds
// the script at index 1.
TEST_F(SceneActionsTest, AMovementIsPlayedAndMayBeWaitedFor) {
    AddMovement(Spot(ArtLabels::GoalTriggeredAnimation, "wave").object(), "wave");

    Play({Action("play_animation", "", {"nothing", "TOM"}), Action("play_animation", "", {"wave", "TOM", "true"}),
          Action("play_animation", "", {"wave", "TOM", "true"}), kDelay});
    app.Run(0.2);
    EXPECT_EQ(Running(), 3) << "who has no body ends no movement";
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains(HasSubstr("controller on Animator for animation id: nothing")));
    PlaceActors();
    model.getGoalByID("g")->reset(true);
    LeaveAndReturn();
    app.Run(1);
    ASSERT_EQ(Running(), 1);
    EXPECT_EQ(animation->clip->name, "wave");
    EXPECT_EQ(animation->type, ActorAnimateType::TRIGGERED);
    // LEO comes first on purpose: the check at the top of TOM's round shows that the end of LEO's
    // movement left the element running.
    for (const char* id : {"LEO", "TOM"}) {
        EXPECT_EQ(Running(), 1);
        auto ended = std::make_shared<ActorAnimateParams>();
        ended->actor = model.getActorByID(id);
        dispatcher.Dispatch(AdvEvent::ACTOR_ANIMATION_COMPLETE, ended);
        app.Step();
    }
    EXPECT_EQ(Running(), 2);
}

// Adds the wallet's bundle and the place where it lies. The bench at {1, 2, 3} is the point from
// which the distances in the tests below are reckoned; tests that want the wallet in a hand set
// its spawnLocation to "TOM" instead.
class ItemsTest : public SceneActionsTest {
public:
    ItemsTest() {
        CopyCourseBundle("wallet.bundle", folder.Path());
        BundleManager::Instance().Initialize();
        Spot(ArtLabels::ItemLocation, "bench").object().SetPosition({1, 2, 3});
    }
    const std::shared_ptr<ScriptItemVO> Wallet() { return model.getScriptItemByID("wallet"); }
    // Gravity is off so that the player stays at the given height while the app runs. With it, the
    // body would fall out of reach of the thing before the check.
    static Object& NewPlayer(Vec3 place) {
        Object& player = Object::New("player");
        player.SetTag("Player");
        player.Add<SphereCollider>().radius = 0.2f;
        player.Add<RigidBody>().useGravity = false;
        player.SetPosition(place);
        return player;
    }
    // Reports the pickup directly, without a player or a collision. The short run afterwards lets
    // the script move on, so Running() can be read at once.
    void Touch(const char* id) {
        dispatcher.Dispatch(AdvEvent::SCRIPT_ITEM_TRIGGERED, std::string(id));
        app.Run(0.1);
    }
};

// The first element has "false" and 5 seconds but is over within 0.2, so the time counts just with
// "true". The second one holds for its 2 seconds and finds the wallet already there, hence a
// single view in the context.
TEST_F(ItemsTest, AThingLiesWhereItBelongsAndOnlyOnce) {
    Play({Action("spawn_item", "", {"wallet", "false", "5"}), Action("spawn_item", "", {"wallet", "true", "2"}),
          kDelay});
    app.Run(0.2);
    EXPECT_EQ(Running(), 1);
    ASSERT_TRUE(Wallet()->sceneObject);
    EXPECT_EQ(Wallet()->sceneObject->Name(), "wallet");
    EXPECT_EQ(Wallet()->sceneObject->Position(), (Vec3{1, 2, 3}));
    EXPECT_EQ(Wallet()->sceneObject->Parent(), &context);
    EXPECT_EQ(context.GetAllBelow<ScriptItemView>().size(), 1u);
    EXPECT_EQ(focus->item, Wallet());
    EXPECT_EQ(focus->camType, CamType::OBJECT);
    app.Run(2);
    EXPECT_EQ(Running(), 2);
}

TEST_F(ItemsTest, AThingThatCantBeHadDoesntHoldTheScriptUp) {
    for (const char* pack : {"https://example.com/../secret", "missing", "..", ""}) {
        Play({Action("spawn_item", "", {"wallet"}), Action("item_pickup_trigger", "", {"wallet", "", "true"}), kDelay});
        // Play() has already begun with the proper wallet. The goal is left before template and
        // object are dropped, then reset, so that spawn_item has to ask for the pack named here.
        model.DisengageGoal();
        Wallet()->objectTemplate = nullptr;
        Wallet()->sceneObject = nullptr;
        Wallet()->objectPackURL = pack;
        model.getGoalByID("g")->reset(true);
        Engage();
        // Whether there is such a bundle is asked in the background.
        for (int i = 0; i < 2000 && Running() != 2; ++i) {
            // A step moves the app's clock but gives a background thread no time, so the loop
            // sleeps in real time as well. The limit of 2000 rounds makes a hanging script fail
            // the check below instead of blocking the test run.
            app.Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_EQ(Running(), 2) << pack;
        model.DisengageGoal();
    }
}

// Touching another thing leaves the search open. Picking up the right one ends the element and
// takes the wallet from both the model and the scene.
TEST_F(ItemsTest, TheScriptWaitsUntilTheThingIsPickedUp) {
    Play({Action("spawn_item", "", {"wallet"}), Action("item_pickup_trigger", "", {"wallet", "true", "true"}), kDelay});
    app.Run(0.2);
    ASSERT_EQ(Running(), 1);
    EXPECT_EQ(model.activeGoal()->currentItemTrigger.lock(), Wallet());
    // The search has begun with the earlier name. The TRANSLATED event has to bring the new one to
    // the text shown to the player.
    model.activeGoal()->name_native = "Encuentra la cartera";
    dispatcher.Dispatch(AdvEvent::TRANSLATED);
    EXPECT_EQ(globals.Get<std::string>(SearchView::SOUGHT), "Encuentra la cartera");
    Touch("map");
    EXPECT_EQ(Running(), 1);
    Touch("wallet");
    EXPECT_EQ(Running(), 2);
    EXPECT_FALSE(Wallet()->sceneObject);
    EXPECT_FALSE(context.Child("wallet"));
}

// Approaches the bench at z = 3 from both sides. The starts are 2.5 and 2 away along z and must
// not count; the ends are 1 and 0.8 away and must.
TEST_F(ItemsTest, ThePlayerWalksIntoIt) {
    const struct {
        Vec3 from, to;
    } ways[] = {{{1, 2.5f, 5.5f}, {1, 2.5f, 4}}, {{1, 2.5f, 1}, {1, 2.5f, 2.2f}}};
    for (const auto& [from, to] : ways) {
        Play({Action("spawn_item", "", {"wallet"}), Action("item_pickup_trigger", "", {"wallet", "true", "true"}),
              kDelay});
        app.Run(0.2);
        Object& player = NewPlayer(from);
        app.Run(0.5);
        EXPECT_EQ(Running(), 1) << "it is still ahead";
        player.SetPosition(to);
        app.Run(0.5);
        EXPECT_EQ(Running(), 2);
        model.DisengageGoal();
        // The old player stands within reach of the bench. Left there, it would pick up the wallet
        // of the next round before the check that it is still ahead.
        DestroyNow(&player);
    }
}

// The player stands 1 away from the bench before the wallet appears and doesn't move after that.
// When the search begins a second later, no new contact can be expected, so being there already
// has to do.
TEST_F(ItemsTest, WhoStandsThereAlreadyHasIt) {
    NewPlayer({1, 2.5f, 4});
    Play({Action("spawn_item", "", {"wallet"}), Action("delay", "", {"1"}),
          Action("item_pickup_trigger", "", {"wallet", "true", "true"}), kDelay});
    app.Run(0.5);
    ASSERT_EQ(Running(), 1);
    app.Run(1);
    EXPECT_EQ(Running(), 3);
}

TEST_F(ItemsTest, WhatSomebodyHoldsIsHandedOver) {
    for (const bool isShownFirst : {true, false}) {
        // The first delay leaves time to set up body, hand and spawnLocation before spawn_item
        // runs. The dummy keeps the indices alike: after 1.5 seconds the second delay runs at
        // index 2, and after 2.5 the search at index 3 is over.
        Play({Action("delay", "", {"1"}), isShownFirst ? Action("spawn_item", "", {"wallet"}) : Action("dummy", "", {}),
              Action("delay", "", {"1"}), Action("item_pickup_trigger", "", {"wallet", "true", "true"}), kDelay});
        PlaceActors();
        Object& hand = Object::New("RightHand", model.getActorByID("TOM")->sceneObject.Get());
        Wallet()->spawnLocation = "TOM";
        app.Run(1.5);
        ASSERT_EQ(Running(), 2);
        EXPECT_EQ(hand.Child("wallet") != nullptr, isShownFirst);
        app.Run(1);
        EXPECT_EQ(Running(), 4) << "nobody has to walk there";
        EXPECT_FALSE(hand.Child("wallet"));
        model.DisengageGoal();
    }
}

// TOM gets the wallet from the player at index 2 and shows it in his hand at index 3. The test
// then starts the place anew during the run and after it, plays the goal again, and leaves that
// second run halfway. The hand must be full after each of these, as the first run left it.
TEST_F(ItemsTest, PeopleHoldWhatTheyWereGivenHoweverOftenItIsPlayed) {
    ObjectivesModel::Instance().OverrideJSON(Sheet("objectives").Dump());
    const auto thing = ResourceModel::Instance().getResourceByID("wallet");
    // Once more, TOM gives it back and is given it again.
    Play({Action("item_pickup_trigger", "", {"wallet", "", "true"}), Action("dummy", "", {}),
          Action("inventory_choice", "TOM", {"ask", "no", "wallet", "1"}), Action("spawn_item", "", {"wallet"}),
          Action("delay", "", {"1"})});
    Wallet()->spawnLocation = "TOM";
    PlaceActors();
    const auto hold = [&] { return model.getActorByID("TOM")->sceneObject->Child("RightHand")->Child("wallet"); };
    Object::New("RightHand", model.getActorByID("TOM")->sceneObject.Get());
    // Brings the script to the question at index 2 with one wallet in the bag and TOM's hand
    // empty. A failing ASSERT returns from this lambda and not from the test.
    const auto begin = [&] {
        app.Run(0.2);
        model.FillBag([&] { thing->SetCurrentCount(1); });
        ASSERT_EQ(Running(), 2);
        EXPECT_FALSE(hold());
    };
    EXPECT_EQ(Variable("GOT_wallet"), "false");
    begin();
    model.DisengageGoal();
    EXPECT_EQ(thing->currentCount(), 1) << "it isn't given yet";
    Engage();
    EXPECT_EQ(Variable("GOT_wallet"), "true");
    // Plays the player's part: the wallet leaves the bag and the global names it as the thing
    // chosen. The waiting inventory_choice takes this as its answer.
    thing->SetCurrentCount(0);
    globals.Set("runtime.inventory.added_item", std::string("wallet"));
    app.Run(0.2);
    EXPECT_EQ(Running(), 4);
    EXPECT_TRUE(hold());

    // The place begins anew.
    const auto enter = [&] {
        // The object is destroyed and the pointer cleared, so the wallet in the hand afterwards
        // can't be the old one. HandOutThings() has to make it anew, without spawn_item being
        // played.
        DestroyNow(Wallet()->sceneObject.Get());
        Wallet()->sceneObject = nullptr;
        model.HandOutThings();
        app.Run(0.2);
    };
    enter();
    EXPECT_TRUE(hold());
    app.Run(2);
    ASSERT_TRUE(IsOver());
    enter();
    EXPECT_TRUE(hold());

    QuestModel::Instance().GoToActivity("g");
    EXPECT_EQ(Variable("GOT_wallet"), "true") << "it was handed over";
    begin();
    // The second run stops at the question, where TOM has given the wallet back. Leaving there
    // restores what the finished run had reached: wallet in his hand, none in the bag, goal
    // complete.
    model.DisengageGoal();
    app.Run(0.2);
    EXPECT_TRUE(hold());
    EXPECT_EQ(thing->currentCount(), 0);
    EXPECT_TRUE(model.getGoalByID("g")->isComplete());
}

// Starting from 3 wallets, no map and 7 SOFT, the two ends grant 2, 1 and 1, which gives 5, 1 and
// 8. Clearing takes back the 2 wallets alone, and clearing once more must not take them twice.
TEST_F(ItemsTest, ARunThatBeginsAnewLooksForItsThingsAgain) {
    ObjectivesModel::Instance().OverrideJSON(Sheet("objectives").Dump());
    // Within the first one's end the second one runs to its own.
    Row first = Action("dummy", "", {}), second = first;
    first.At("on_complete_actions") = "grant_resources(1*wallet,1*map,1*SOFT);ffwd(1)";
    second.At("on_complete_actions") = "grant_resources(1*wallet)";
    const auto thing = [](const char* id) { return ResourceModel::Instance().getResourceByID(id); };
    const auto counts = [&] {
        return std::vector{thing("wallet")->currentCount(), thing("map")->currentCount(),
                           thing("SOFT")->currentCount()};
    };
    // What the player has from elsewhere.
    thing("wallet")->SetCurrentCount(3);
    thing("SOFT")->SetCurrentCount(7);
    Play({first, second, Action("inventory_choice", "TOM", {"ask", "no", "SOFT", "1"})});
    app.Run(0.2);
    ASSERT_EQ(Running(), 2);
    EXPECT_THAT(counts(), ElementsAre(5, 1, 8));
    for (int i = 0; i < 2; ++i) {
        model.ClearState();
        EXPECT_THAT(counts(), ElementsAre(3, 1, 8)) << "the map isn't found here, and coins were earned";
    }
}

// Leaving removes the wallet and empties the sought text; returning brings both back while the
// script stays at the search. The second round shows that this can be repeated before the wallet
// is finally touched.
TEST_F(ItemsTest, WhoLeavesASearchFindsTheThingOnItsSpotAgain) {
    Play({Action("spawn_item", "", {"wallet"}), Action("item_pickup_trigger", "", {"wallet", "true", "true"}), kDelay});
    for (int i = 0; i < 2; ++i) {
        app.Run(0.2);
        EXPECT_EQ(Running(), 1);
        EXPECT_TRUE(Wallet()->sceneObject);
        EXPECT_EQ(globals.Get<std::string>("runtime.adv.ui.sought"), "g");
        model.DisengageGoal();
        EXPECT_FALSE(Wallet()->sceneObject);
        EXPECT_EQ(globals.Get<std::string>("runtime.adv.ui.sought"), "");
        Engage();
    }
    app.Run(0.2);
    Touch("wallet");
    EXPECT_EQ(Running(), 2);
}

TEST_F(ItemsTest, WhoComesBackToASearchIsToldAgainWhereToLook) {
    const Row line{{"action_name", "prompt"}, {"actor@Actors", "TOM"}, {"param1", "near the pond"}};
    Play({kDelay, line, Action("follow", "COMPANION", {}), Action("spawn_item", "", {"wallet"}),
          Action("item_pickup_trigger", "", {"wallet", "true", "true"}), kDelay});
    // Jumps to the search without playing the line or spawn_item, so there is no wallet yet.
    // Returning at index 4 goes back to the line at index 1, and closing its popup leads through
    // the follow and the spawn to the search again.
    model.ChangeScriptElement({.val = 4, .absolute = true});
    for (int i = 0; i < 2; ++i) {
        LeaveAndReturn();
        EXPECT_EQ(Running(), 1);
        EXPECT_EQ(model.subtitle(), "near the pond.");
        app.Run(0.5);
        ASSERT_TRUE(ClosePopup());
        app.Run(0.5);
        EXPECT_EQ(Running(), 4);
        EXPECT_TRUE(Wallet()->sceneObject);
    }
    Touch("wallet");
    EXPECT_EQ(Running(), 5);
}

// The script resumes at the search, behind the spawn_item that made the first wallet. The thing
// must be put back all the same, or the search could not be ended.
TEST_F(ItemsTest, AThingIsThereAgainInTheNextSession) {
    Play({Action("spawn_item", "", {"wallet"}), Action("item_pickup_trigger", "", {"wallet", "true", "true"}), kDelay});
    app.Run(0.2);
    // The save knows the element, and the place begins anew.
    model.SetActiveGoal(nullptr);
    DestroyNow(Wallet()->sceneObject.Get());
    Engage();
    app.Run(0.2);
    ASSERT_EQ(Running(), 1);
    EXPECT_TRUE(Wallet()->sceneObject);
    Touch("wallet");
    EXPECT_EQ(Running(), 2);
}

// Registers the button under the name that the cells use. The TouchArea is needed because a mask
// isn't shown over a button that takes no touch.
class HighlightsTest : public SceneActionsTest {
public:
    HighlightsTest() {
        WidgetService::Instance().Add("button", &button);
        button.object().Add<TouchArea>();
    }
    TutorialService& tutorial = TutorialService::Instance();
    Widget& button = Make("button");
};

// The third param makes the script wait. Ten seconds don't end the element; hiding the menu does.
TEST_F(SceneActionsTest, AMenuCanBeReadUntilThePlayerClosesIt) {
    auto& book = Make("book").object().Add<BaseMenuView>();
    MenuService::Instance().Add("book", book);
    book.Hide();
    Play({Action("menu", "", {"book", "true", "true"}), kDelay});
    app.Run(10);
    EXPECT_TRUE(book.Showing());
    EXPECT_EQ(Running(), 0);
    book.Hide();
    app.Run(0.3);
    EXPECT_EQ(Running(), 1);
}

// Highlights don't hold the script up, and the style may be written "Arrow" or in small letters.
// In the second script clear removes the arrow, and the last block, without "true", lifts the one
// before it.
TEST_F(HighlightsTest, AHighlightIsThereOrGoesAndTheScriptGoesOn) {
    Play({Action("highlight", "", {"button", "Arrow", "90", "1"}),
          Action("highlight", "", {"button", "label", "0", "1", "look"}), kDelay});
    app.Run(0.1);
    EXPECT_TRUE(tutorial.highlights(HighlightStyle::ARROW).Has(&button));
    const auto& label = std::get<TextBoxVO>(*tutorial.highlights(HighlightStyle::LABEL).Find(&button));
    EXPECT_EQ(label.text, "look. ");
    model.DisengageGoal();
    EXPECT_TRUE(tutorial.highlights(HighlightStyle::ARROW).empty()) << "who leaves the talk isn't shown its buttons";

    Play({Action("highlight", "", {"button", "arrow"}), Action("highlight", "", {"button", "clear"}), Action("highlight", "", {"", "block"}),
          Action("highlight", "", {"", "block", "true"}), Action("highlight", "", {"", "block"}), kDelay});
    app.Run(0.1);
    EXPECT_TRUE(tutorial.highlights(HighlightStyle::ARROW).empty());
    EXPECT_FALSE(tutorial.blockClicks());
    EXPECT_EQ(Running(), 5);
}

// A direction that is no number, an unknown style and an unknown button each cost their own
// element. None of them may raise an exception or leave a mask behind.
TEST_F(HighlightsTest, OneThatMakesNoSenseIsPassedOver) {
    Play({Action("highlight", "", {"button", "arrow", "ninety"}), Action("highlight", "", {"button", "sparkle"}),
          Action("highlight", "", {"nobody", "modal"}), kDelay});
    app.Run(0.1);
    EXPECT_EQ(Running(), 3);
    EXPECT_TRUE(tutorial.highlights(HighlightStyle::MODAL).empty()) << "a mask would stay for ever";
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

// Two equal masks in a row: the press that ends the first must not count for the second, so each
// round needs its own press.
TEST_F(HighlightsTest, AMaskWaitsForItsButton) {
    Play({Action("highlight", "", {"button", "modal"}), Action("highlight", "", {"button", "modal"}), kDelay});
    for (int i = 0; i < 2; ++i) {
        app.Run(1);
        ASSERT_EQ(Running(), i);
        EXPECT_TRUE(tutorial.highlights(HighlightStyle::MODAL).Has(&button));
        button.object().Get<ButtonPressView>()->SignalPress();
        app.Run(0.1);
    }
    EXPECT_EQ(Running(), 2);
    EXPECT_TRUE(tutorial.highlights(HighlightStyle::MODAL).empty());
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

TEST_F(HighlightsTest, AMaskOverAButtonThatNobodyCouldPressIsntThere) {
    const auto expectNone = [&](const char* why) {
        Play({Action("highlight", "", {"button", "modal"}), kDelay});
        app.Run(0.1);
        EXPECT_EQ(Running(), 1) << why;
        EXPECT_TRUE(tutorial.highlights(HighlightStyle::MODAL).empty()) << why;
        model.DisengageGoal();
    };
    button.object().SetActive(false);
    expectNone("it is hidden");
    // The button is shown again first, so that in the second case the lacking TouchArea is the
    // sole reason for the missing mask.
    button.object().SetActive(true);
    DestroyNow(button.object().Get<TouchArea>());
    expectNone("it takes no touch");
}

// Hiding a menu that isn't shown is no event for the reports, so the list holds one entry, from
// the showing.
TEST_F(HighlightsTest, AMenuIsShownAndHidden) {
    auto& menu = Make("menu").object().Add<BaseMenuView>();
    MenuService::Instance().Add("lexicon", menu);
    Play({Action("menu", "", {"lexicon", "false"}), Action("menu", "", {"lexicon", "true"}), kDelay});
    EXPECT_FALSE(menu.Showing());
    EXPECT_THAT(reports->all, IsEmpty());
    app.Run(0.1);
    EXPECT_TRUE(menu.Showing());
    EXPECT_THAT(reports->all, ElementsAre("screen lexicon"));
}

}  // namespace
