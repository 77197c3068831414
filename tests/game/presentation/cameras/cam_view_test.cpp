/*
 * Checks how the adventure's camera chooses its rig and what a tap on the world means. A talk, a
 * focus event or the end of a goal switches the rig, and Rigs() names those that are on. A tap may
 * name a tagged thing, send the player to a person, an item or the ground, or do neither,
 * depending on what lies nearest under it and on whether the player is exploring. The results are
 * read from globals, from events counted during an act, and from the player's moveTarget. The last
 * test lays out pages and bags and checks that the face keeps to the free part of the screen.
 */
#include "engine/widgets/touch/key_focus.h"
#include "game/characters/actor_view.h"
#include "game/core/store/vars.h"
#include "game/learning/activities/progress.h"
#include "game/learning/game_config_model.h"
#include "game/presentation/cameras/see_through.h"
#include "game/presentation/conversation/conversation_page.h"
#include "game/presentation/displays/hint_view.h"
#include "game/presentation/displays/hud_part.h"
#include "game/presentation/displays/place/script_item_view.h"
#include "tests/game/presentation/cameras/camera_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Adds to the rig's fixture the shorthand for focus events, tagged boxes, a floor to walk on and
// the counting of events.
class CamViewTest : public RigTest {
public:
    // Counts just what is sent while change runs. The listener refers to a local variable, so it
    // must be removed before the return.
    int CountOf(std::string_view event, const std::function<void()>& change) {
        int count = 0;
        const auto listener = Callback<void()>::Of([&] { ++count; });
        dispatcher.AddListener(event, listener);
        change();
        dispatcher.RemoveListener(event, listener);
        return count;
    }
    void Focus(const char* actor, CamType type) {
        auto focus = std::make_shared<FocusParams>();
        // With nullptr the params carry no actor, which means whoever the adventure is with. That
        // differs from sending no params at all.
        if (actor) focus->actor = model.getActorByID(actor);
        focus->camType = type;
        dispatcher.Dispatch(AdvEvent::CHANGE_FOCUS, focus);
    }
    BoxCollider& Tag(Vec3 position, const std::vector<std::string>& ids) {
        // A box with edges of 1, so its front lies half a unit nearer than the given position.
        // Several ids make several tags on the same box.
        BoxCollider& thing = Wall(position, {1, 1, 1});
        for (const std::string& id : ids) {
            auto& spot = thing.object().Add<ArtCodeContract>();
            spot.label = ArtLabels::Touchtag;
            spot.id = id;
        }
        return thing;
    }
    /// On a wide floor, where the player goes about.
    void EnterOnFloor() {
        Enter();
        model.configValues.free_navigation_enabled = true;
        // The box is 1 high with its middle at -0.5, so its upper side, the ground, lies at height
        // 0.
        Wall({0, -0.5f, 0}, {60, 1, 60});
        app.Step(0.02);
    }
    /// Where a tap so far below the middle leads.
    Vec3 Tapped(float below) {
        // Gives the target as it stands after the tap. A tap that sends nobody leaves the old one,
        // so the tests compare places or look at moveTo.
        Tap({0, -below});
        return model.getActorByID("PLAYER")->moveTarget;
    }
};

TEST_F(CamViewTest, EachLineOfATalkNamesItsCamera) {
    Spot(ArtLabels::GoalCameraPosition, "wide", {3, 2, 1});
    // Builds a line of talk. Type and spot together make its id, so lines that differ in neither
    // would share one.
    const auto line = [](const char* type, const char* spot, const char* actor = "TOM") {
        return Row{{"id", std::string(type) + spot}, {"action_name", "prompt"}, {"param1", "hi"},
                   {"actor@Actors", actor},          {"camera_type", type},     {"camera_position", spot}};
    };
    // The first line names no camera, the third a spot that doesn't exist, and the last has the
    // player speak. ClosePopup below leads from one line to the next.
    Enter(kPlainRig, {line("", ""), line("STATIONARY", "wide"), line("SIMPLE", "gone"), line("OBJECT", ""),
                      line("FOLLOW", ""), line("FACE", "", "PLAYER")});
    EXPECT_EQ(Rigs(), "orbit collision") << "as the template has them";
    Engage();
    EXPECT_EQ(Rigs(), "face") << "who speaks is shown when nothing else is said";
    EXPECT_EQ(control->target(), &Body("TOM"));
    ClosePopup();
    EXPECT_EQ(Rigs(), "stationary");
    EXPECT_EQ(control->camPosition, Vec3(3, 2, 1));
    // Empties the log, so the warning about the missing spot is from the next line alone.
    TakeLog(LogLevel::Warning);
    ClosePopup();
    EXPECT_EQ(Rigs(), "simple");
    EXPECT_EQ(control->camPosition, Vec3(3, 2, 1)) << "the last spot holds";
    EXPECT_THAT(TakeLog(LogLevel::Warning), Contains("Could not find ArtCodeContract goal camera position for gone"));
    ClosePopup();
    // OBJECT brings up the rig that Rigs() calls "first".
    EXPECT_EQ(Rigs(), "first");
    ClosePopup();
    EXPECT_EQ(Rigs(), "follow");
    ClosePopup();
    EXPECT_EQ(Rigs(), "face");
    EXPECT_EQ(control->target(), &Body("PLAYER"));
    // The end of the goal gives the camera back to the player, whoever spoke last.
    model.DisengageGoal();
    EXPECT_EQ(Rigs(), "orbit collision");
    EXPECT_EQ(control->target(), &Body("PLAYER"));
}

// The goal opens with a focus and not with a line of talk, and the camera has to turn to the one
// it names.
TEST_F(CamViewTest, ATalkMayBeginWithALookAtSomebody) {
    Enter(kPlainRig, {{{"id", "look"}, {"action_name", "focus"}, {"param1", "TOM"}, {"param3", "2"}}});
    Engage();
    EXPECT_EQ(Rigs(), "face");
    EXPECT_EQ(control->target(), &Body("TOM"));
}

TEST_F(CamViewTest, AFocusChangesOnlyWhatIsNew) {
    Enter();
    Focus("TOM", CamType::FACE);
    EXPECT_EQ(Rigs(), "face");
    // Switched off by hand as a marker: if the second focus set the rig up again, it would be on.
    rig->Get<FaceCam>()->SetEnabled(false);
    Focus("TOM", CamType::FACE);
    EXPECT_EQ(Rigs(), "") << "the same one isn't switched to";
    Focus(nullptr, CamType::FACE);
    EXPECT_EQ(Rigs(), "orbit collision") << "nobody: whoever the adventure is with, which is nobody here";
    TakeLog(LogLevel::Error);
    dispatcher.Dispatch(AdvEvent::CHANGE_FOCUS);
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("CamMediator: onChangeFocus: could not get FocusParams"));
}

TEST_F(CamViewTest, TellsOnceThatThePlayerDoesNothing) {
    Enter();
    // A talk that is over has opened the list of what is to be done.
    globals.Set(Vars::Quest::UI::STATUS_VISIBLE, false);
    view->OnClick();
    // Runs in steps of a quarter second and counts how often the player is reported idle
    // meanwhile.
    const auto idles = [&](double seconds) {
        return CountOf(BramblewickEvent::UI_IDLE, [&] { app.Run(seconds, 0.25); });
    };
    EXPECT_EQ(idles(8.25), 0) << "it takes more than 8 seconds";
    EXPECT_EQ(idles(0.25), 1);
    // Having told once, it keeps quiet until the player does something, here the press below.
    EXPECT_EQ(idles(20), 0);
    Press({0, 0});
    EXPECT_EQ(idles(8), 0);
    EXPECT_EQ(idles(1), 1);
    // Walking keeps the report away for as long as it lasts, even with no finger on the screen.
    model.isPlayerMoving = true;
    EXPECT_EQ(idles(20), 0);
    model.isPlayerMoving = false;
    globals.Set(Vars::Quest::UI::STATUS_VISIBLE, true);
    EXPECT_EQ(idles(20), 0) << "who reads the list does something";
    globals.Set(Vars::Quest::UI::STATUS_VISIBLE, false);
    EXPECT_EQ(idles(9), 1);
}

// One long walk through what can lie under a tap, nearest first. Each step adds or removes a thing
// in front of the same eye and looks at which one now counts.
TEST_F(CamViewTest, ATapPicksATagOrTheSky) {
    Enter();
    model.configValues.level_name = "park";
    globals.Set("runtime.adv.level_name", std::string("park"));
    globals.Set("runtime.touchtag.enabled", true);
    globals.Set(Progress::Tutorials::touch_tag, Progress::Tutorials::TagTutorialStates::EXPLAIN);
    Tag({0, 50, 5}, {"bench", "seat"});
    // The eye stands at a height of 50, far above the ground, so that nothing but what the test
    // places gets in the way.
    const auto tap = [&](Vec2 at) { TapFrom({0, 50, 0}, {}, at); };
    // One box with two tags sends two events. The id that stays is that of the last, which is the
    // one entered as found.
    EXPECT_EQ(CountOf("SHOW_TOUCH_TAG", [&] { tap({640, 360}); }), 2);
    EXPECT_EQ(globals.Get<std::string>("runtime.touchtag.id"), "seat");
    // The place is where the tap meets the box: its middle is at 5 and its front half a unit
    // nearer, at 4.5.
    EXPECT_THAT(globals.Get<Vec3>("runtime.touchtag.3dpos"), Near(Vec3(0, 50, 4.5f), 0.01f));
    EXPECT_FALSE(globals.Get<bool>("progress.exploreit.park.bench.found")) << "only the last one counts as found";
    EXPECT_TRUE(globals.Get<bool>("progress.exploreit.park.seat.found"));
    EXPECT_EQ(globals.Get<Progress::Tutorials::TagTutorialStates>(Progress::Tutorials::touch_tag),
              Progress::Tutorials::TagTutorialStates::CLOSE);
    // Two tags were shown, but the first touch is reported once.
    EXPECT_EQ(std::ranges::count(reports->all, "screen TouchTagFirstTouch"), 1);

    // A tap in the corner, past the box and into nothing, which counts as the sky.
    EXPECT_EQ(CountOf("SHOW_TOUCH_TAG", [&] { tap({20, 700}); }), 1);
    EXPECT_TRUE(globals.Get<bool>("progress.exploreit.park.sky_n.found"));
    Object& houses = Draw("backdrop", {0, 50, 60}, {200, 200, 1});
    EXPECT_EQ(CountOf("SHOW_TOUCH_TAG", [&] { tap({20, 700}); }), 0) << "far houses aren't the sky";
    DestroyNow(&houses);
    // The first size is small and the second reaches over the tapped corner. Where nothing is
    // drawn it still counts as sky.
    Draw("station", {0, 50, 40}, {1, 1, 1}, {200, 200, 1});
    EXPECT_EQ(CountOf("SHOW_TOUCH_TAG", [&] { tap({20, 700}); }), 1) << "over the roof is the sky";
    // The basket has a shape but no collider of its own here, so the tap must find it by what is
    // drawn. At 3 it lies before the seat at 5.
    Object& basket = Object::New("basket");
    basket.SetPosition({0, 50, 3});
    basket.Add<ScriptItemView>().itemID = "basket";
    Object::New("shape", &basket).Add<MeshRenderer>().mesh = Mesh::Box({0.5f, 0.5f, 0.5f});
    model.configValues.free_navigation_enabled = true;
    tap({640, 360});
    EXPECT_EQ(globals.Get<std::string>("runtime.touchtag.id"), "basket") << "what is looked for lies before the seat";
    EXPECT_THAT(model.getActorByID("PLAYER")->moveTarget, Near(basket.Position(), 0.01f)) << "and is fetched";
    EXPECT_TRUE(globals.Get<bool>("progress.exploreit.park.basket.found"));
    DestroyNow(&basket);
    // The same place as the basket before, but without a tag. It covers the seat, so the shown tag
    // is hidden in place of a new one.
    Draw("wall", {0, 50, 3}, {1, 1, 1});
    EXPECT_EQ(CountOf("HIDE_TOUCH_TAG", [&] { tap({640, 360}); }), 1);
    EXPECT_EQ(globals.Get<std::string>(HintView::HINT), "tags_end") << "perhaps to walk there";
}

// Follows the ring through which the keyboard names things: when it shows, which keys work on it,
// and what takes it away or brings it back.
TEST_F(CamViewTest, TheKeyboardNamesWhatLiesInTheRing) {
    Enter();
    model.configValues.free_navigation_enabled = true;
    globals.Set("runtime.adv.ui.exploring", true);
    // The tag has to be among those available, besides standing in front of the camera.
    globals.Set("runtime.adv.available_tags", Share(Set<std::string>{"bench"}));
    Tag(rig->ToWorld({0, 0, 8}), {"bench"});
    Resources::Instance().LoadTemplate("theme/Focus")->Instantiate(&root);
    const Object& tags = Resources::Instance().LoadTemplate("adventure/TouchTags")->Instantiate(&root);
    const auto isThere = [&] { return tags.Child("Exploring/Ring")->IsActive(); };
    // The type is written with its namespace because the fixture has a method of the same name. In
    // front of :: the compiler looks for types alone, so Key::Enter needs no such help.
    const auto named = [&](engine::Key key) { return CountOf("SHOW_TOUCH_TAG", [&] { Key(key); }); };
    app.Step(0.02);
    Key(Key::Tab);
    ASSERT_TRUE(KeyFocus::HasFocus());
    EXPECT_FALSE(isThere());
    globals.Set("runtime.touchtag.enabled", true);
    app.Step(0.02);
    EXPECT_TRUE(isThere()) << "it has the keys at once";
    EXPECT_EQ(named(Key::Enter), 1);
    EXPECT_EQ(globals.Get<std::string>("runtime.touchtag.id"), "bench");
    EXPECT_EQ(named(Key::Space), 1);
    // Feeds Enter as pressed again and again with no release between, as a key held down does.
    for (int i = 0; i < 3; ++i) {
        Input::Instance().FeedKey(Key::Enter, true);
        app.Step(0.02);
    }
    Input::Instance().FeedKey(Key::Enter, false);
    app.Step(0.02);
    EXPECT_FALSE(KeyFocus::HasFocus()) << "held on, it leads to no button";

    // Once a button has the focus, the ring gives way, so that Enter can't mean two things. Escape
    // takes the focus from the button again.
    Key(Key::Tab);
    EXPECT_FALSE(isThere()) << "a button has Enter now";
    Key(Key::Escape);
    EXPECT_TRUE(isThere());
    Tap({300, -100});
    EXPECT_FALSE(isThere()) << "a finger needs none";
    // The first press after a tap just brings the ring back, and the second names what lies in it.
    // The player sees what is meant before it is named.
    EXPECT_EQ(named(Key::Enter), 0) << "it was out of sight";
    EXPECT_EQ(named(Key::Enter), 1);
    globals.Set("runtime.adv.ui.exploring", false);
    EXPECT_EQ(named(Key::Enter), 0) << "somebody talks";
}

TEST_F(CamViewTest, WhatBearsTwoWordsShowsBoth) {
    Enter();
    globals.Set("runtime.touchtag.enabled", true);
    // Put together while inactive and switched on below, so that tags, shape and PlaceParts are
    // complete when the place wakes.
    Object& place = Object::NewInactive("place");
    Object::New("awning_2", &place).Add<MeshRenderer>().mesh = Mesh::Box({1, 1, 1});
    for (const char* word : {"awning", "kiosk"}) {
        auto& spot = Object::New(word, &place).Add<ArtCodeContract>();
        spot.label = ArtLabels::Touchtag;
        spot.id = word;
    }
    // One drawn shape belongs to two words, so a tap on it has to show both, though neither tag
    // has a shape of its own.
    place.Add<PlaceParts>().belongsTo = {{"awning", "kiosk"}};
    place.SetPosition({0, 50, 5});
    place.SetActive(true);
    std::vector<std::string> shown;
    const auto listener =
        Callback<void()>::Of([&] { shown.push_back(globals.Get<std::string>("runtime.touchtag.id")); });
    dispatcher.AddListener("SHOW_TOUCH_TAG", listener);
    TapFrom({0, 50, 0}, {});
    dispatcher.RemoveListener("SHOW_TOUCH_TAG", listener);
    // The order matters, since the id that stays in the globals is the last one shown.
    EXPECT_THAT(shown, ElementsAre("kiosk", "awning"));
}

TEST_F(CamViewTest, AThinThingIsMeantAndNotTheDoorBehindIt) {
    Enter();
    globals.Set("runtime.touchtag.enabled", true);
    const auto tapped = [&] {
        TapFrom({0, 50, 0}, {});
        return globals.Get<std::string>("runtime.touchtag.id");
    };
    // The door is a trigger, and a tap for a tag must find it all the same.
    Tag({0, 50, 5}, {"door"}).isTrigger = true;
    EXPECT_EQ(tapped(), "door");
    // A finger's width beside the tap.
    BoxCollider& wheel = Tag({0.05f, 50, 3}, {"bicycle"});
    // It reaches from 0.03 to 0.07 beside the line of the tap, which misses it. At a distance of 3
    // that is close enough to be meant.
    wheel.size = {0.04f, 1, 0.04f};
    EXPECT_EQ(tapped(), "bicycle");
    // Now its edge is 0.06 aside at a distance of 8, which looks even closer to the tap than
    // before. But the door at 5 stands in front, so the door is meant.
    wheel.object().SetPosition({0.08f, 50, 8});
    EXPECT_EQ(tapped(), "door");
}

TEST_F(CamViewTest, ATapSendsThePlayerOnlyWhileTheyExplore) {
    Enter();
    model.configValues.free_navigation_enabled = true;
    // This isn't on yet: the tutorial comes first.
    globals.Set("runtime.touchtag.enabled", std::string("Tutorial"));
    Wall({0, -0.5f, 0}, {60, 1, 60});
    // A trigger across the way to the ground. For walking it must not stop the tap, unlike a tag
    // that is a trigger.
    Wall({0, 1, 11}, {9, 9, 0.2f}).isTrigger = true;
    app.Step(0.02);
    const auto player = model.getActorByID("PLAYER");
    Tap({0, -250});
    EXPECT_TRUE(player->moveTo);
    EXPECT_NEAR(player->moveTarget.y, 0, 0.01) << "through the trigger, to the ground";
    EXPECT_GT(player->moveTarget.z, 10);
    // The same place and size as the trigger, but solid and drawn. The target now lies on its
    // front, before 11.
    Object& tree = Draw("tree", {0, 1, 11}, {9, 9, 0.2f}, {9, 9, 0.2f});
    Tap({0, -250});
    EXPECT_LT(player->moveTarget.z, 11);
    // The tree is still there but hidden by SeeThrough, and the tap reaches the ground behind it
    // again.
    tree.GetBelow<SeeThrough>()->Hide(true);
    Tap({0, -250});
    EXPECT_GT(player->moveTarget.z, 12) << "what has vanished stops no tap";
    // Cleared by hand, since the taps above have set it. What stays false afterwards was left
    // alone by the last tap.
    player->moveTo = false;
    Focus("TOM", CamType::FACE);
    Tap({0, -250});
    EXPECT_FALSE(player->moveTo);
}

TEST_F(CamViewTest, ATapBesideSomebodysLegsMeansTheGroundBehindThem) {
    EnterOnFloor();
    const auto tapped = [&] { return Tapped(250); };
    // Measured while nobody is there, as the point to compare with.
    const Vec3 ground = tapped();
    Object& person = Object::New("person");
    person.Add<ActorView>();
    auto& hull = person.Add<CapsuleCollider>();
    // The hull is 0.25 wide to each side. At 0.21 aside the tap still goes through it, but beside
    // the legs, so the ground has to be meant.
    hull.radius = 0.25f;
    hull.height = 1.85f;
    hull.center = {0, 0.925f, 0};
    for (const auto& [aside, isMet] : {std::pair{0.0f, true}, {0.21f, false}}) {
        person.SetPosition(ground + Vec3{aside, 0, -0.5f});
        EXPECT_EQ(Distance(tapped(), ground) > 0.1f, isMet) << aside;
    }
}

TEST_F(CamViewTest, ATapOnAPostMeansTheGroundBehindIt) {
    EnterOnFloor();
    // The post stands two units nearer than the ground that was tapped, so a target more than 1
    // away from that ground means the post was hit.
    const Vec3 ground = Tapped(100), post = ground - Vec3{0, 0, 2};
    // At 0.06 the post is too thin to be meant, at 0.6 it is a wall. The height is the same in
    // both.
    for (const auto& [width, isMet] : {std::pair{0.06f, false}, {0.6f, true}}) {
        BoxCollider& wall = Wall(post, {width, 4, 0.06f});
        app.Step(0.02);
        EXPECT_EQ(Distance(Tapped(100), ground) > 1, isMet) << width;
        // Removed before the next width is tried, or both would stand in the same place.
        DestroyNow(&wall.object());
    }
}

TEST_F(CamViewTest, PeopleAreWalkedToAlsoInASearchButWhoGoesAlongIsInNobodysWay) {
    // A delay keeps an element active without a talk, so the camera stays in orbit and the player
    // may still walk. The ASSERT below makes sure of that.
    Enter(kPlainRig, {{{"id", "look"}, {"action_name", "delay"}, {"param1", "100"}}});
    model.configValues.free_navigation_enabled = true;
    Wall({0, -0.5f, 0}, {60, 1, 60});
    Engage();
    ASSERT_EQ(Rigs(), "orbit collision");
    const Vec3 ground = Tapped(250);
    const auto tom = model.getActorByID("TOM");
    Body("TOM").SetPosition(ground - Vec3{0, 0, 0.5f});
    Body("TOM").Add<ActorView>().actorID = "TOM";
    auto& hull = Body("TOM").Add<CapsuleCollider>();
    hull.radius = 0.25f;
    hull.height = 1.85f;
    hull.center = {0, 0.925f, 0};
    const auto search = std::make_shared<ScriptElementVO>(), step = model.activeScriptElement();
    // Turns an empty element into a search by its action alone. The pairs of step and search with
    // follows on and off give four cases.
    search->actionStr = "item_pickup_trigger";
    for (const auto& element : {step, search}) {
        model.SetActiveScriptElement(element);
        for (const bool follows : {false, true}) {
            tom->follow = follows;
            // Empties the hint, so that one left by the case before can't pass for this one.
            HintView::Show("");
            // A companion is looked through and the tap reaches the ground. Somebody who doesn't
            // follow stops it half a unit earlier.
            EXPECT_EQ(Distance(Tapped(250), ground) < 0.1f, follows) << element->actionStr;
            const bool isHinted = element == search && !follows;
            EXPECT_EQ(globals.Get<std::string>(HintView::HINT), isHinted ? "nobody_knows" : "") << follows;
        }
    }
}

TEST_F(CamViewTest, ATapOnAThingThatLiesAboutGoesToItAndNotBehindIt) {
    EnterOnFloor();
    const auto tapped = [&] { return Tapped(100); };
    const Vec3 eye = camera->object().Position(), ground = tapped();
    // A point on the straight line from the eye to the tapped ground. Whatever is placed there
    // lies under the same tap, and the part decides what is nearer.
    const auto onTheWay = [&](float part) { return eye + (ground - eye) * part; };
    Object& key = Object::New("key");
    key.SetPosition(onTheWay(0.8f));
    // A script item with a thin shape and no collider. The target is its own position and not the
    // point where the tap met it.
    key.Add<ScriptItemView>();
    Object::New("shape", &key).Add<MeshRenderer>().mesh = Mesh::Box({0.05f, 0.8f, 0.05f});
    EXPECT_THAT(tapped(), Near(key.Position(), 0.01f));
    Object& person = Object::New("person");
    person.SetPosition(onTheWay(0.5f));
    person.Add<ActorView>();
    person.Add<CapsuleCollider>().radius = 0.25f;
    EXPECT_THAT(tapped(), Near(person.Position(), 0.5f)) << "who stands far before it is meant";
    // Moved aside by 0.2, which is still within the hull of 0.25. The tap goes past the body, so
    // the key further on is meant.
    person.SetPosition(onTheWay(0.5f) + Vec3{0.2f, 0, 0});
    EXPECT_THAT(tapped(), Near(key.Position(), 0.01f)) << "beside somebody, within the hull";
    DestroyNow(&person);
    key.SetPosition(key.Position() - Vec3{0, 0.8f, 0});
    EXPECT_THAT(tapped(), Near(key.Position(), 0.01f)) << "its upper end";
    key.SetPosition(onTheWay(0.8f));
    // At 0.2 of the way the wall covers the key at 0.8, and the player is sent to the wall.
    Wall(onTheWay(0.2f), {2, 2, 0.1f});
    EXPECT_THAT(tapped(), Near(onTheWay(0.2f), 0.3f)) << "it can't be seen behind a wall";
}

// Checks the camera's aim by projecting points of the head back onto the screen, for wide, narrow
// and nearly square windows, and then for a bag and a line of talk in the way.
TEST_F(CamViewTest, TheFaceKeepsToTheMiddleOfWhatAPageLeavesFree) {
    // The page is there before the rig.
    Object& page = Object::New("page", &root);
    page.Add<Widget>();
    root.SetParent(&context);
    page.Add<ConversationPage>();
    page.SetActive(false);
    Enter(nullptr);
    const auto place = [&] { return rig->Get<FaceCam>()->faceScreenPosition; };
    // The place the model asks for. It holds while nothing covers the screen, and has to come back
    // once the page has closed.
    model.SetFaceCamPosition(-0.18f, 0);
    EXPECT_EQ(place(), Vec2(-0.18f, 0));
    page.SetActive(true);
    MarkFace("TOM");
    Focus("TOM", CamType::FACE);
    const UiRoot& screen = *root.Get<UiRoot>();
    const Vec3 head = Body("TOM").Position() + Vec3{0, 1.55f, 0};
    // Sizes on both sides of the change between a page that stands beside the face and one that
    // lies below it.
    for (const auto& [width, height] :
         {std::pair{1280, 720}, {420, 860}, {640, 1100}, {700, 720}, {960, 720}, {1600, 500}, {800, 790}}) {
        Screen::Instance().Resize(width, height);
        // Three seconds let the camera come to rest after the change of size.
        app.Run(3, 0.05);
        const Rect whole = screen.LocalRect(), taken = ConversationPage::On(screen);
        // A page narrower than the screen leaves what is on its left, and one of full width leaves
        // what is above it.
        const Rect free = taken.width < whole.width
                              ? Rect{whole.x, whole.y, whole.width - taken.width, whole.height}
                              : Rect{whole.x, taken.Top(), whole.width, whole.height - taken.height};
        // Takes an offset from the head, along the camera's own axes, to the screen's units
        // counted from its middle. Pixels are scaled by whole.height / height first, since the
        // window may have a different size from the screen's own units.
        const auto shown = [&](Vec2 at) {
            const Vec3 pixel = camera->WorldToScreen(head + camera->object().Rotation() * Vec3{at.x, at.y, 0});
            return Vec2{pixel.x, pixel.y} * (whole.height / float(height)) - Vec2{whole.width, whole.height} / 2;
        };
        for (const Vec2 edge : {Vec2{-0.14f, 0}, {0.14f, 0}, {0, -0.17f}, {0, 0.17f}})
            EXPECT_TRUE(free.Contains(shown(edge))) << width << " x " << height << ": " << edge.x << " " << edge.y;
        // Above the page the microphone stands beside it.
        EXPECT_NEAR(shown({}).x, free.Center().x + (screen.IsUpright() ? 96 : 0), 12) << width << " x " << height;
        // From -0.14 to 0.14 beside the head must span about 200 units. The face is moved to make
        // room and not shrunk.
        EXPECT_NEAR(shown({0.14f, 0}).x - shown({-0.14f, 0}).x, 200, 20)
            << "as large as ever, at " << width << " x " << height;
    }
    page.SetActive(false);
    app.Step(0.02);
    EXPECT_EQ(place(), Vec2(-0.18f, 0));

    // The open bag leaves room beside it, or only above it.
    Object& bag = Object::New("bag", &root);
    bag.Add<Widget>().SetSize(752, 336);
    bag.Add<HudPart>();
    for (const int width : {1600, 1280, 960}) {
        Screen::Instance().Resize(width, 720);
        // The right edge stays 28 from the screen's: 404 less half of 752. The left edge lies at
        // width / 2 - 780, so at 1600 it is 20 right of the middle and at 960 it leaves 180 units
        // beside it.
        bag.SetLocalPosition({float(width) / 2 - 404, -6, 0});
        app.Step(0.02);
        // At 1600 the face stays where it was, at 1280 it moves aside, and at 960 it goes up above
        // the bag and gets smaller.
        EXPECT_EQ(place() == Vec2(-0.18f, 0), width == 1600) << width;
        EXPECT_EQ(place().y > 0.1f, width == 960) << width;
        EXPECT_EQ(rig->Get<FaceCam>()->faceSize < 1, width == 960) << "a whole head has room there";
    }

    // Upright, it goes from side to side, and the head has its room between it and what is said.
    Object& line = Object::New("line", &root);
    line.Add<Widget>().SetSize(584, 124);
    line.Add<HudPart>();
    bag.Get<Widget>()->SetSize(584, 316);
    for (const auto& [width, height] : {std::pair{640, 1100}, {420, 860}}) {
        Screen::Instance().Resize(width, height);
        const Rect whole = screen.LocalRect();
        // The foot of the bag and the top of the line bound the room for the head. Half the bag's
        // height, 158, and half the line's, 62, lead from these edges to the middles that are set
        // below.
        const float bagFoot = whole.Top() - 514, lineTop = whole.y + 354;
        bag.SetLocalPosition({0, bagFoot + 158, 0});
        line.SetLocalPosition({0, lineTop - 62, 0});
        app.Step(0.02);
        // Brings the face's size and place into the screen's units. The size is given for a height
        // of 720, so a taller screen makes the head larger by the same share.
        const float size = rig->Get<FaceCam>()->faceSize * whole.height / 720, chin = place().y * whole.height;
        EXPECT_GT(size, 0.7f) << width;
        // The head reaches from 20 below this point to 231 above it, scaled by its size. It may
        // overlap the line and the bag by kSlight, and the 1 allows for rounding.
        EXPECT_GT(chin - 20 * size, lineTop - HudPart::kSlight - 1) << width;
        EXPECT_LT(chin + 231 * size, bagFoot + HudPart::kSlight + 1) << width;
    }
}

}  // namespace
