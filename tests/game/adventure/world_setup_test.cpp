/*
 * Checks what the model builds once the place is loaded: where the actors stand, whom they follow,
 * the goals' marks, the camera and its sky, the ambient animations and the touch tags. A test puts
 * labelled spots into the world, calls LoadActors for the adventure and its bodies, and then
 * SetupWorld, which runs the setup to its end. Saved places, conditions and other changes to the
 * model belong between the two calls, since LoadActors parses the sheet anew. Several tests go
 * through this more than once in the same world, which shows what one setup leaves to the next.
 */
#include "engine/animation/clip_player.h"
#include "engine/audio/audio_listener.h"
#include "engine/models/space_types.h"
#include "engine/navigation/navigation_surface.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "game/adventure/level_setup.h"
#include "game/characters/actor_save_state.h"
#include "game/characters/actor_view.h"
#include "game/characters/animation/actor_animate_params.h"
#include "game/characters/movement/actor_movement.h"
#include "game/core/modules/module_manager_service.h"
#include "game/learning/activities/progress.h"
#include "game/presentation/cameras/backdrop/dynamic_skybox_camera.h"
#include "game/presentation/cameras/cam_view.h"
#include "game/presentation/displays/place/goal_indicator_view.h"
#include "game/spots/art_code_contract.h"
#include "game/spots/art_labels.h"
#include "game/spots/spot_movements.h"
#include "tests/game/adventure/script_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// A place of spots, and an adventure with a player of two bodies and TOM, to be put into it.
class WorldSetupTest : public ScriptTest {
public:
    WorldSetupTest() {
        Clock::Instance().SetWallClock(Clock::Instance().UtcNow());
        Object& holder = Tagged("setup", Tags::LevelSetup);
        auto& setup = holder.Add<LevelSetup>();
        // The idleTime of 3 serves as a sign: the first test looks for it to see that the camera's
        // rig came from this template.
        setup.cameraTemplate = Template::Read(
            R"({"name": "rig", "components": [{"type": "CamView", "idleTime": 3}]})", "rig");
        setup.dynamicSkyboxCameraTemplate = Template::Read(
            R"({"name": "sky", "components": [{"type": "Camera"}, {"type": "DynamicSkyboxCamera"}]})", "sky");
        setup.goalIndicatorTemplate = Template::Read(
            R"({"name": "mark", "components": [{"type": "Widget"}, {"type": "GoalIndicatorView"}]})", "mark");
        Tagged("marks", Tags::IndicatorPanel, &root);
        Tagged("blocker", Tags::ClickBlocker, &root);
        // The main camera is there before the setup, which moves it below the rig.
        Object& camera = Tagged("camera", "MainCamera");
        camera.Add<Camera>();
        camera.Add<AudioListener>();
    }

    static Object& Tagged(std::string_view name, std::string_view tag, Object* parent = nullptr) {
        Object& object = Object::New(name, parent);
        object.SetTag(tag);
        return object;
    }
    // The id is what the sheet's cells refer to, such as "toms" in an actor's position. The object
    // is given back so that a test can turn it or add a collider.
    static Object& Spot(std::string_view label, const std::string& id, Vec3 position = {}) {
        Object& object = Object::New(std::string(label) + "__" + id);
        object.SetPosition(position);
        auto& spot = object.Add<ArtCodeContract>();
        spot.label = label;
        spot.id = id;
        return object;
    }
    // A body has only its movement at first; the ActorView that the tests ask for comes with the
    // setup.
    Object& Body() {
        Object& body = Object::New("body", &context);
        body.Add<ActorMovement>();
        return body;
    }
    void LoadActors(const std::string& tomsPlace = "toms", const std::vector<std::string>& goals = {"talk"}) {
        Json sheet = Sheet("adv_breakfast");
        // PLAYER and COMPANION share a spot, while TOM's can be chosen by the test.
        sheet.At("Actors") = Json::Array{Row{{"id", "PLAYER"}, {"position", "players"}, {"gender", "female"}},
                                         Row{{"id", "COMPANION"}, {"position", "players"}},
                                         Row{{"id", "TOM"}, {"position", tomsPlace}}};
        Json::Array rows;
        // All goals lie at the cafe, with TOM at toms in their cast, so a goal's mark can be
        // placed by either spot.
        for (const std::string& id : goals)
            rows.push_back(Row{{"id", id}, {"location", "cafe"}, {"cast@Actors", "TOM(toms),PLAYER"}});
        sheet.At("Goals") = rows;
        sheet.At("AmbientAnimations") =
            Json::Array{Row{{"id", "wipes"}, {"goal@Goals", "talk"}, {"animation", "wipe"}, {"actor@Actors", "TOM"}}};
        sheet.At("ScriptElements") = sheet.At("ScriptContent") = Json::Array();
        // While it isn't there, nothing is loaded that the sheet names.
        auto& modules = ModuleManagerService::Instance();
        if (modules.Contains("Adventure")) modules.Remove("Adventure");
        Load("adv", sheet);
        app.Run(0.1);
        // Back again for the setup. Taking the module away before the load and adding it here lets
        // a test call LoadActors repeatedly.
        modules.Add("Adventure", Object::New("module"), {}, {}, {});
        for (const auto& actor : model.actors) {
            // Only PLAYER has two bodies. For the others male and female are the same object, and
            // everybody begins with the male one as scene object.
            actor->sceneObject = actor->maleObject = &Body();
            actor->femaleObject = actor->id() == "PLAYER" ? &Body() : actor->maleObject;
        }
        // Drops what the load has logged, so that the tests find only the messages of the setup.
        TakeLog(LogLevel::Error);
        TakeLog(LogLevel::Warning);
    }
    void SetupWorld() {
        // A test may set the world up several times, so the sign of the last time is taken back
        // first.
        isReady = false;
        model.IsCurrentLevelLoaded = true;
        model.StartWorldSetup();
        // No recordings come: the world is set up all the same, but not at once.
        app.Run(49.5, 0.1);
        EXPECT_FALSE(isReady);
        // The wall clock goes back an hour, and the world must still be ready within the next
        // second. So the wait ends between 49.5 and 50.5 seconds of running time, whatever the
        // wall clock says.
        Clock::Instance().SetWallClock(Clock::Instance().UtcNow().AddSeconds(-3600));
        app.Run(1, 0.1);
        EXPECT_TRUE(isReady);
    }
    // Runs a little before it reads the position, so that the movement can settle.
    Vec3 PlaceOf(const char* actor) {
        app.Run(0.1);
        return model.getActorByID(actor)->sceneObject->Position();
    }

    bool isReady = false;
    Callback<void()> onReady = Callback<void()>::Of([this] { isReady = true; });
    // Subscribes as part of the member's initialization: the comma operator runs AddListener and
    // then gives 0 as the value. Members are initialized in the order they are declared, so this
    // has to stand below onReady.
    int listens = (dispatcher.AddListener(AdvEvent::MODEL_LOAD_COMPLETE, onReady), 0);
};

TEST_F(WorldSetupTest, EverybodyStandsWhereTheSheetSays) {
    Spot(ArtLabels::ActorPosition, "players", {1, 0, 1});
    // Turned by 90 degrees about the y axis, the spot faces along x. TOM must take over its
    // direction as well as its position, hence the check that his Forward().x is nearly 1.
    Spot(ArtLabels::Conversable, "toms", {5, 0, 0}).SetLocalEuler({0, 90, 0});
    LoadActors();
    SetupWorld();
    EXPECT_LT((PlaceOf("TOM") - Vec3{5, 0, 0}).Length(), 0.1f);
    const auto tom = model.getActorByID("TOM"), player = model.getActorByID("PLAYER");
    EXPECT_GT(tom->sceneObject->Forward().x, 0.99f);
    EXPECT_EQ(tom->sceneObject->Tag(), Tags::Conversable);
    EXPECT_FALSE(tom->sceneObject->Get<ActorView>()->isCompanion);
    EXPECT_TRUE(model.getActorByID("COMPANION")->sceneObject->Get<ActorView>()->isCompanion);
    EXPECT_EQ(player->maleObject->Name(), "Player male");
    EXPECT_EQ(player->femaleObject->Name(), "Player female");
    EXPECT_EQ(player->femaleObject->Tag(), "Player");
    EXPECT_EQ(player->femaleObject->Layer(), engine::Layers::kIgnoreRaycast);
    EXPECT_EQ(player->maxSpeed, model.configValues.avatar_run_speed);
    EXPECT_EQ(tom->maxSpeed, 1);
    const Object& camera = Camera::Main()->object();
    EXPECT_EQ(camera.Parent()->Name(), "rig");
    EXPECT_TRUE(camera.Parent()->IsBelow(context));
    const auto views = camera.Parent()->GetAll<CamView>();
    // The rig has the one CamView of its template; the setup may not add a second beside it.
    ASSERT_EQ(views.size(), 1u);
    EXPECT_EQ(views[0]->idleTime, 3);
}

TEST_F(WorldSetupTest, APlayerWhoseSpotIsMissingBeginsAtAnother) {
    // No spot is called players, so PLAYER is put on the only actor position there is, with an
    // error in the log, and gets a view all the same.
    Spot(ArtLabels::ActorPosition, "toms", {2, 0, 1});
    LoadActors();
    SetupWorld();
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains("Could not find position: players for Actor: PLAYER"));
    EXPECT_LT((PlaceOf("PLAYER") - Vec3{2, 0, 1}).Length(), 0.1f);
    EXPECT_TRUE(model.getActorByID("PLAYER")->sceneObject->Get<ActorView>());
}

TEST_F(WorldSetupTest, WhoWasElsewhereOrFollowedDoesSoAgain) {
    Spot(ArtLabels::ActorPosition, "players", {1, 0, 1});
    Spot(ArtLabels::ActorPosition, "toms");
    LoadActors();
    const std::string key = model.activityState->GetPersistencePrefix();
    // The states are kept per play, under this key, and have to be written before SetupWorld reads
    // them.
    model.getActorByID("TOM")->state(key).saveState({7, 0, 7}, Quat::FromEuler({0, 180, 0}));
    ActorSaveState& companion = model.getActorByID("COMPANION")->state(key);
    companion.SetHasFollowTarget(true);
    companion.SetFollowTarget("PLAYER");
    ActorSaveState& player = model.getActorByID("PLAYER")->state(key);
    player.SetHasFollowTarget(true);
    // Nobody in the sheet has this id. The player then simply doesn't follow, and the setup goes
    // on.
    player.SetFollowTarget("SOMEBODY_OF_ANOTHER_VERSION");
    SetupWorld();
    EXPECT_LT((PlaceOf("TOM") - Vec3{7, 0, 7}).Length(), 0.1f);
    EXPECT_TRUE(model.getActorByID("COMPANION")->follow);
    EXPECT_EQ(model.getActorByID("COMPANION")->leader.lock(), model.getActorByID("PLAYER"));
    EXPECT_FALSE(model.getActorByID("PLAYER")->follow);

    // TOM stands at 7, 0, 7 and not at his spot in the origin, so his place is saved again. The
    // player hasn't left the spot from the sheet, so nothing is kept for it.
    model.SaveActorPositions();
    EXPECT_TRUE(model.getActorByID("TOM")->state(key).hasModifiedPosition()) << "left again at once";
    EXPECT_FALSE(player.hasModifiedPosition()) << "at its start";
}

TEST_F(WorldSetupTest, WhoFollowsIsKeptBeforeAGoalIsDone) {
    LoadActors();
    const auto companion = model.getActorByID("COMPANION");
    // A reference to the state itself, so it shows at once what Follow and Unfollow write, without
    // a call of SaveActorPositions.
    const ActorSaveState& kept = companion->state(model.activityState->GetPersistencePrefix());
    model.Follow({.actor = companion, .actorFollowTarget = model.getActorByID("PLAYER")});
    EXPECT_TRUE(kept.hasFollowTarget());
    EXPECT_EQ(kept.followTarget(), "PLAYER");
    model.Unfollow(companion);
    EXPECT_FALSE(kept.hasFollowTarget());
}

TEST_F(WorldSetupTest, ASavedPlaceThatNoWayJoinsWithTheGoalsIsNotTaken) {
    RegisterSpaceTypes();
    // Two floors of 20 by 20 around x = 0 and x = 40 reach from -10 to 10 and from 30 to 50, with
    // a gap of 20 between them. Their height of 1 around y = -0.5 puts the tops at y = 0.
    for (const float x : {0.0f, 40.0f}) {
        auto& floor = Object::New("floor").Add<BoxCollider>();
        floor.object().SetPosition({x, -0.5f, 0});
        floor.size = {20, 1, 20};
    }
    Object::New("place").Add<NavigationSurface>();
    Spot(ArtLabels::ActorPosition, "players", {1, 0, 1});
    Spot(ArtLabels::ActorPosition, "toms", {5, 0, 0});
    LoadActors();
    const std::string key = model.activityState->GetPersistencePrefix();
    // PLAYER's saved place is on the far floor and TOM's is 700 above the ground, so both go back
    // to their spots. COMPANION's lies on the same floor as the spots and is taken.
    model.getActorByID("PLAYER")->state(key).saveState({40, 0, 0}, {});
    model.getActorByID("COMPANION")->state(key).saveState({-5, 0, -5}, {});
    model.getActorByID("TOM")->state(key).saveState({5, 700, 0}, {});
    SetupWorld();
    EXPECT_NEAR(Distance(PlaceOf("PLAYER"), {1, 0, 1}), 0, 0.1f);
    EXPECT_NEAR(Distance(PlaceOf("COMPANION"), {-5, 0, -5}), 0, 0.1f);
    EXPECT_NEAR(Distance(PlaceOf("TOM"), {5, 0, 0}), 0, 0.1f);
}

TEST_F(WorldSetupTest, AGoalsMarkFindsItsPlace) {
    // Each case lists spots and the place expected for the mark. With the goal's location alone
    // the mark floats 2.35 above it. A spot of an actor in the cast goes before the location, at
    // the same height. A spot made for the mark goes before both, and is taken exactly as it
    // stands.
    const struct {
        std::vector<std::pair<std::string_view, std::string>> spots;
        Vec3 place;
    } cases[] = {
        {{{ArtLabels::GoalLocation, "cafe"}}, {1, 2.35f, 0}},
        {{{ArtLabels::GoalLocation, "cafe"}, {ArtLabels::ActorPosition, "toms"}}, {2, 2.35f, 0}},
        {{{ArtLabels::ActorPosition, "toms"}, {ArtLabels::GoalIndicatorPosition, "cafe"}}, {2, 0, 0}},
    };
    for (const auto& [spots, place] : cases) {
        std::vector<Object*> made;
        // The spots stand at x = 1, 2 and so on in the order listed, so the x of the mark tells
        // which one was used.
        for (const auto& [label, id] : spots) made.push_back(&Spot(label, id, {float(made.size() + 1), 0, 0}));
        LoadActors();
        SetupWorld();
        Object* anchor = World::Instance().FindByName("goal_talk");
        ASSERT_TRUE(anchor);
        EXPECT_EQ(anchor->Position(), place);
        const Object* mark = World::Instance().FindByName("mark");
        EXPECT_EQ(mark->Get<GoalIndicatorView>()->goalID, "talk");
        EXPECT_EQ(mark->Parent()->Name(), "marks");
        // Destroyed at once, because the next case looks up the anchor and the mark by name and
        // could otherwise find these.
        for (Object* object : made) DestroyNow(object);
        DestroyNow(anchor);
        DestroyNow(World::Instance().FindByName("mark"));
    }
    // By now no spot is left, so there is nothing to place the goal by.
    LoadActors();
    SetupWorld();
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains("Could not find position for goal: talk"));
}

TEST_F(WorldSetupTest, TheEarlierOfTwoGoalsInOnePlaceHasItsMarkOnTop) {
    Spot(ArtLabels::GoalLocation, "cafe", {});
    LoadActors("toms", {"talk", "party"});
    SetupWorld();
    // Of widgets at one depth the last one lies on top.
    const Object* marks = World::Instance().FindByName("marks");
    ASSERT_EQ(marks->Children().size(), 2u);
    // The sheet has talk before party, so the marks must lie in the opposite order among the
    // children.
    EXPECT_EQ(marks->Children().back()->Get<GoalIndicatorView>()->goalID, "talk");
}

TEST_F(WorldSetupTest, TheSkyMovesAsItsBoundsSay) {
    LoadActors();
    Object& bounds = Spot(CommonArtLabels::SkyboxCameraBounds, "", {0, -100, 0});
    SetupWorld();
    // Without a radius there is nothing to scale the movement by, so no sky camera is made.
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains("Skybox bounds do not have a sphere collider."));
    EXPECT_FALSE(World::Instance().FindFirst<DynamicSkyboxCamera>());

    // Only the sky's own bounds have a radius now. The camera is made, with that radius of 10 as
    // its Scale, and moves asymptotically; the world's bounds without a collider are logged as an
    // error.
    bounds.Add<SphereCollider>().radius = 10;
    Object& world = Spot(CommonArtLabels::WorldSkyboxBounds, "", {1, 0, 0});
    SetupWorld();
    auto* sky = World::Instance().FindFirst<DynamicSkyboxCamera>();
    ASSERT_TRUE(sky);
    EXPECT_THAT(TakeLog(LogLevel::Error),
                Contains("worldSkyboxBounds configured incorrectly. No sphere collider attached"));
    EXPECT_EQ(sky->trackingAlgorithm, DynamicSkyboxCamera::TrackingAlgorithm::SCALED_ASYMPTOTIC);
    EXPECT_EQ(sky->Scale, 10);
    EXPECT_EQ(sky->SkyboxCenter, (Vec3{0, -100, 0}));
    // Removed so that FindFirst gives the camera of the next setup.
    DestroyNow(&sky->object());

    // With both radii known the movement is linear, and the Scale is their ratio: 10 / 100 = 0.1.
    world.Add<SphereCollider>().radius = 100;
    SetupWorld();
    sky = World::Instance().FindFirst<DynamicSkyboxCamera>();
    ASSERT_TRUE(sky);
    EXPECT_EQ(sky->trackingAlgorithm, DynamicSkyboxCamera::TrackingAlgorithm::SCALED_LINEAR);
    EXPECT_FLOAT_EQ(sky->Scale, 0.1f);
    EXPECT_EQ(sky->WorldCenter, (Vec3{1, 0, 0}));
    // Clearing only the depth keeps the picture of a camera that was drawn earlier, so that the
    // sky can stay visible behind the place.
    EXPECT_EQ(Camera::Main()->clear, Camera::Clear::Depth);
    EXPECT_EQ(sky->Get<Camera>()->depth, -1);
}

TEST_F(WorldSetupTest, WhatActorsDoAtTheirSpotsBeginsASecondLater) {
    Object& spot = Spot(ArtLabels::GoalAmbientAnimation, "wipe");
    LoadActors();
    SetupWorld();
    // The spot has nothing yet that could give it a clip, so it is skipped with a warning and the
    // setup still ends.
    EXPECT_THAT(TakeLog(LogLevel::Warning), Contains("Art-code contract doesn't have an Animator component, skipping."));

    auto clips = std::make_shared<ClipSet>();
    clips->clips.push_back({"wipe", 2, {}});
    // Made inactive and switched on only when the spot and the clips are in it, so that whatever
    // starts with the activation finds both.
    Object& place = Object::NewInactive("place");
    spot.SetParent(&place);
    place.Add<SpotMovements>().clips = clips;
    place.SetActive(true);
    std::vector<std::string> animated;
    dispatcher.AddListener(AdvEvent::ACTOR_ANIMATE,
                           Callback<void(const std::shared_ptr<ActorAnimateParams>&)>::Of([&](const auto& params) {
                               animated.push_back(params->actor->id() + " " + params->clip->name);
                           }));
    // The second launch has to behave like the first: nothing at the moment the world is ready,
    // and exactly one animation within the next second. The exchange empties the list for the next
    // round.
    for (int launch = 0; launch < 2; ++launch) {
        LoadActors();
        SetupWorld();
        EXPECT_THAT(animated, IsEmpty());
        app.Run(1);
        EXPECT_THAT(std::exchange(animated, {}), ElementsAre("TOM wipe"));
    }
    // People of the same names, who have nothing to do.
    LoadActors();
    // Cleared between load and setup, so anything that still moves TOM would come from the
    // launches before.
    model.ambientAnimations.clear();
    SetupWorld();
    app.Run(2);
    EXPECT_THAT(animated, IsEmpty()) << "that was another adventure's";
    LoadActors();
    SetupWorld();
    // Quits while the second of delay is still running, so the animation that waits must not be
    // sent any more.
    model.QuitAdventure(false);
    app.Run(2);
    EXPECT_THAT(animated, IsEmpty()) << "the adventure is over";
}

TEST_F(WorldSetupTest, AThingMovesWhileItsConditionHolds) {
    // The spot has a player of its own, so the clip runs on the thing itself.
    auto& player = Spot(ArtLabels::GoalAmbientAnimation, "wipe").Add<ClipPlayer>();
    auto clips = std::make_shared<ClipSet>();
    clips->clips.push_back({"wipe", 2, {}});
    player.clips = clips;
    player.clip = "wipe";
    LoadActors();
    // Put in after the load, which makes the list anew, and before the setup. The variable named
    // in brackets starts as false, so nothing plays at first.
    model.ambientAnimations.front()->conditional = "[open]==true";
    variables.Set("open", false);
    SetupWorld();
    EXPECT_FALSE(player.IsPlaying());
    // After each change a goal is engaged and left before the player is checked. The order true,
    // false, true covers starting, stopping and starting again.
    for (const bool isOpen : {true, false, true}) {
        variables.Set("open", isOpen);
        model.SetActiveGoal(model.getGoalByID("talk"));
        model.DisengageGoal();
        EXPECT_EQ(player.IsPlaying(), isOpen);
    }
}

TEST_F(WorldSetupTest, TheTouchTagsAreExplainedOnce) {
    using Tutorials = Progress::Tutorials;
    using States = Tutorials::TagTutorialStates;
    // The level must be the adventure's id, adv, so the first case stays at NONE although it is
    // forced. In the right adventure NONE becomes EXPLAIN, and DONE stays unless the setting
    // forces the explanation again.
    const struct {
        const char* level;
        States before;
        bool isForced;
        States after;
    } cases[] = {
        {"other", States::NONE, true, States::NONE},
        {"adv", States::NONE, false, States::EXPLAIN},
        {"adv", States::DONE, false, States::DONE},
        {"adv", States::DONE, true, States::EXPLAIN},
    };
    Spot(ArtLabels::Touchtag, "tree");
    for (const auto& [level, before, isForced, after] : cases) {
        globals.Set("sheet.config.touch_tag_tutorial_level.value", std::string(level));
        globals.Set("sheet.config.force_touch_tag_tutorial_ever_time.value", isForced);
        globals.Set(Tutorials::touch_tag, before);
        // Starts as a bool and is read as text after the setup, so the check below also shows that
        // the setup has written it.
        globals.Set("runtime.touchtag.enabled", false);
        LoadActors();
        SetupWorld();
        EXPECT_EQ(globals.Get<States>(Tutorials::touch_tag), after);
        EXPECT_EQ(globals.Get<std::string>("runtime.touchtag.enabled"), after == States::EXPLAIN ? "Tutorial" : "False");
        // The tag can be used in all the cases, whether or not it is being explained.
        EXPECT_TRUE(globals.Get<Set<std::string>>("runtime.adv.available_tags")->Has("tree"));
    }
}

}  // namespace
