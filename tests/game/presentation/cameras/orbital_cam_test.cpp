/*
 * Checks where the orbiting camera stands, how drags, the wheel and walls move it, and what it
 * hides or passes through. Tests with exact numbers mostly use the plain rig, while those about
 * smooth motion and crowded places use the game's own and let it settle before they measure. Two
 * tests need no rig at all: they only build a place and look at the layers and colliders that it
 * gets. Places are kept inactive until their parts are listed, since the sorting by name is done
 * for an active place.
 */
#include "game/presentation/cameras/camera_way.h"
#include "game/presentation/cameras/place_parts.h"
#include "game/presentation/cameras/sight.h"
#include "game/presentation/displays/hint_view.h"
#include "game/spots/place_spots.h"
#include "tests/game/presentation/cameras/camera_support.h"

using namespace engine;
using namespace game;

namespace {

class OrbitalCamTest : public RigTest {
public:
    OrbitalCam& Orbit() { return *rig->Get<OrbitalCam>(); }
    // Each phase gets a frame of its own, so the orbit sees a beginning, a movement and an end.
    // Ids below zero stand for mouse buttons.
    void Drag(Vec2 way, int finger = 0) {
        Input::Instance().FeedTouch({finger, Touch::Phase::Began, {600, 300}});
        app.Step(0.02);
        Input::Instance().FeedTouch({finger, Touch::Phase::Moved, Vec2{600, 300} + way});
        app.Step(0.02);
        Input::Instance().FeedTouch({finger, Touch::Phase::Ended, Vec2{600, 300} + way});
        app.Step(0.02);
    }
    /// The longest way that the camera goes in one frame, and the widest turn.
    std::pair<float, float> Jolt(double seconds, const std::function<void(float)>& change) {
        // The pose is noted before the change is made, so a jump in the very frame of the change
        // counts too. The first call gets a time of exactly 0, which a caller can use to start
        // something once.
        float way = 0, turn = 0;
        for (double time = 0; time < seconds; time += 1 / 60.0) {
            const Vec3 place = camera->object().Position();
            const Quat rotation = camera->object().Rotation();
            change(float(time));
            app.Step(1 / 60.0);
            way = std::max(way, Distance(camera->object().Position(), place));
            turn = std::max(turn, AngleBetween(camera->object().Rotation(), rotation));
        }
        return {way, turn};
    }
};

TEST_F(OrbitalCamTest, StandsBehindThePlayersHead) {
    Enter();
    // The camera is 1.3 metres behind the player, at 10 - 1.3 = 8.7. A look target at height 2
    // instead raises it by 0.4, which means that 1.6 is the height used without a target.
    EXPECT_THAT(rig->Position(), Near(Vec3(0, 1.577f, 8.7f), 0.01f));
    EXPECT_GT(rig->Forward().z, 0.99f);
    Body("PLAYER").Add<ThirdCamTarget>().cameraLookTarget = {1, 2, 0};
    app.Step(0.02);
    EXPECT_THAT(rig->Position(), Near(Vec3(1, 1.977f, 8.7f), 0.01f));
}

TEST_F(OrbitalCamTest, ADragTurnsItUntilThePlayerWalksOn) {
    Enter();
    // Otherwise the collision check could move the camera, and the position below wouldn't show
    // the turn alone.
    rig->Get<CollisionPrevention>()->SetEnabled(false);
    Drag({128, 0});
    // A tenth of the width is 2 tenths of what the camera sees across.
    EXPECT_NEAR(Orbit().yPos, 0.1f * 60 * 1280 / 720 * 2, 0.1f);
    EXPECT_LT(rig->Position().x, -0.3f);
    Drag({0, 300});
    EXPECT_EQ(Orbit().xPos, 35) << "half of its range";
    const float turned = Orbit().yPos;
    // A shift of 0.4 metres from the start keeps the turned view exactly, while 0.6 metres makes
    // it swing back behind the player.
    Body("PLAYER").SetPosition({0, 0, 10.4f});
    app.Run(1, 0.02);
    EXPECT_EQ(Orbit().yPos, turned);
    Body("PLAYER").SetPosition({0, 0, 10.6f});
    app.Run(3, 0.02);
    EXPECT_NEAR(Orbit().yPos, 0, 0.1f);
}

TEST_F(OrbitalCamTest, AMouseTurnsItWithTheRightButton) {
    Enter();
    // Id -1 doesn't turn the view but brings up the hint; id -2 below is the one that turns it.
    Drag({128, 0}, -1);
    EXPECT_EQ(Orbit().yPos, 0);
    EXPECT_EQ(globals.Get<std::string>(HintView::HINT), "how_to_look");
    HintView::Show("");
    Drag({128, 0}, -2);
    EXPECT_GT(Orbit().yPos, 10);
    EXPECT_EQ(globals.Get<std::string>(HintView::HINT), "");
}

TEST_F(OrbitalCamTest, ADragBeginsWithTheViewOfAnotherRig) {
    Enter();
    control->Switch(model.getActorByID("PLAYER"), nullptr, CamType::STATIONARY);
    // Switched off so that it can't move the rig away from the place set by hand below.
    rig->Get<StationaryCam>()->SetEnabled(false);
    // The place is 1.3 metres to the player's side, as far as the orbit's radius, so the orbit can
    // take it over without a jump.
    const Vec3 place = Body("PLAYER").ToWorld({1.3f, 1.6f, 0});
    rig->SetPosition(place);
    Orbit().isTouch = true;
    // A drag of no length, made before the orbit is enabled, lets it start from the present view.
    // The step after it is only a millisecond, so a slow return can't pass for a correct start.
    Orbit().ProcessDrag({0, 0});
    Orbit().SetEnabled(true);
    rig->Get<CollisionPrevention>()->SetEnabled(false);
    app.Step(0.001);
    EXPECT_THAT(rig->Position(), Near(place, 0.1f));
}

TEST_F(OrbitalCamTest, TheWheelZoomsWhereNoListTakesIt) {
    Enter();
    Input::Instance().FeedWheel(1);
    app.Step(0.02);
    // One notch takes 0.16 off the radius at once; the run after it shows that the radius doesn't
    // drift on.
    EXPECT_FLOAT_EQ(Orbit().radius, 1.3f - 0.16f);
    app.Run(0.2, 0.02);
    EXPECT_FLOAT_EQ(Orbit().radius, 1.3f - 0.16f);
    Input::Instance().FeedAxis("Camera Zoom", -1);
    app.Run(1, 0.02);
    EXPECT_FLOAT_EQ(Orbit().radius, 1.3f);
}

TEST_F(OrbitalCamTest, WallsPullTheCameraIn) {
    Enter();
    struct Case {
        const char* what;
        std::function<void(BoxCollider&)> make;
        float distance;
    };
    // Only the first wall counts: its near face is at z 9.5, which leaves 0.5 metres to the head.
    // The others leave the full 1.3, and as one step is enough for each, the camera also has to
    // come back out within a frame.
    for (const Case& c :
         {Case{"a wall", [](BoxCollider&) {}, 0.5f},
          Case{"a trigger", [](BoxCollider& wall) { wall.isTrigger = true; }, 1.3f},
          Case{"the player's own", [](BoxCollider& wall) { wall.object().SetTag("Player"); }, 1.3f},
          Case{"somebody", [](BoxCollider& wall) { wall.object().SetLayer(Layers::Number("Actor")); }, 1.3f}}) {
        BoxCollider& wall = Wall({0, 1.5f, 9.4f}, {4, 4, 0.2f});
        c.make(wall);
        app.Step(0.02);
        EXPECT_NEAR(Distance(rig->Position(), {0, 1.6f, 10}), c.distance, 0.02f) << c.what;
        // Must go before the next round, or the plain wall would still hold the camera in.
        DestroyNow(&wall.object());
    }
}

TEST_F(OrbitalCamTest, TheGamesOwnRigStaysOutOfCrownsAndSeesThroughBarriers) {
    // A name that begins with "tree" gets a mesh and no collider of its own, others get only a
    // collider. So the tree can stop the camera just through what PlaceParts makes of its mesh.
    const auto plant = [](const char* name, Vec3 position) {
        Object& place = Object::New("place");
        place.SetActive(false);
        Object& thing = Object::New(name, &place);
        thing.SetPosition(position);
        place.Add<PlaceParts>().cameraStops = {"tree"};
        place.Add<PlaceSpots>();
        if (std::string_view(name).starts_with("tree"))
            thing.Add<MeshRenderer>().mesh = Mesh::Box({4, 4, 2});
        else
            thing.Add<BoxCollider>().size = {4, 4, 2};
        place.SetActive(true);
        return Ref(thing);
    };
    // Five seconds let the camera settle. The player looks along z, so the difference in z is the
    // distance behind them.
    const auto distance = [&] {
        app.Run(5, 0.02);
        return 10 - rig->Position().z;
    };
    Enter(nullptr);
    const float free = distance();
    plant("boundaries__street", {0, 2, 7});
    EXPECT_NEAR(distance(), free, 0.1f);
    const Ray ahead{{0, 2, 0}, Vec3::Forward()};
    EXPECT_FALSE(Sight::First(ahead)) << "a tap goes through";

    // The crown ends at z 6.5, which is 3.5 metres behind the player. A distance below 3 means
    // that the camera keeps clear of it by more than half a metre.
    const auto tree = plant("tree_2", {0, 2, 5.5f});
    EXPECT_LT(distance(), 3);
    EXPECT_TRUE(Sight::First(ahead));
    tree->SetPosition({9, 2, 6});
    EXPECT_NEAR(distance(), free, 0.1f);
}

TEST_F(OrbitalCamTest, WhoHasAWallRightBehindThemIsSeenFromTheSideUntilTheyWalkAway) {
    Enter(nullptr);
    app.Run(2, 0.02);
    Object& player = Body("PLAYER");
    const auto distance = [&] { return Distance(rig->Position(), player.Position() + Vec3{0, 1.6f, 0}); };
    // The wall's face is at z 99.1, so there are only 0.9 metres behind somebody at z 100. More
    // than 4 metres can be had only from the side.
    Wall({0, 2, 99}, {20, 4, 0.2f});
    // Somebody lets them out of a door.
    player.SetPosition({0, 0, 100});
    app.Step(0.02);
    EXPECT_GT(distance(), 4);
    const float aside = rig->Position().x;
    app.Run(2, 0.02);
    EXPECT_NEAR(rig->Position().x, aside, 0.3f) << "and there it stays";
    // 200 steps of 0.03 metres are a walk of 6 metres in 4 seconds. The distance is checked in
    // each step, because the way from the side to the back must not squeeze the camera against the
    // wall.
    for (int i = 0; i < 200; ++i) {
        player.SetPosition(player.Position() + Vec3{0, 0, 0.03f});
        app.Step(0.02);
        EXPECT_GT(distance(), 2) << player.Position().z;
    }
    EXPECT_GT(rig->Forward().z, 0.95f);
}

TEST_F(OrbitalCamTest, AViewTurnedIntoAWallGoesOnPastIt) {
    Enter(nullptr);
    // The wall's face is half a metre ahead of the player and 20 metres wide to either side, so
    // the camera can't get round its end.
    Wall({0, 2, 10.6f}, {40, 4, 0.2f});
    app.Run(2, 0.02);
    auto& orbit = *rig->Get<OrbitalCam>();
    orbit.isTouch = true;
    const auto turn = [&](float degrees) {
        // Turns the drag's formula round to get the pixels for a given angle. The drag is handed
        // over directly, so isTouch had to be set by hand.
        orbit.ProcessDrag({degrees / (camera->fieldOfView * camera->Aspect() * orbit.sensitivity) * 1280, 0});
        orbit.ProcessDragEnd();
        app.Run(4, 0.02);
        EXPECT_GT(Distance(rig->Position(), {0, 1.6f, 10}), 1.4f) << degrees;
        return orbit.yPos;
    };
    EXPECT_NEAR(turn(60), 60, 1) << "where there is room, it stays as it was turned";
    // 80 more would make 140 degrees. There the wall leaves about 0.5 / cos(40°), or 0.65 metres,
    // so the view swings on to the other side, where angles are negative.
    EXPECT_LT(turn(80), -60);
}

TEST_F(OrbitalCamTest, WhatFillsThePictureVanishesAndKeepsItsShadow) {
    Enter(nullptr);
    app.Run(3, 0.02);
    Object& place = Object::New("place");
    place.SetActive(false);
    Object& crown = Object::New("tree_2", &place);
    auto& drawn = crown.Add<MeshRenderer>();
    drawn.mesh = Mesh::Box({1.6f, 3, 0.4f});
    drawn.materials = {std::make_shared<Material>()};
    place.Add<PlaceParts>().seeThrough = {"tree"};
    // Beside the way to the player: the camera needn't avoid it.
    const auto hang = [&](float ahead) {
        // The crown is 1.6 wide, so at 1.22 to the right its edge stays 0.42 metres off the line
        // of sight. It fills much of the picture without standing in the way.
        crown.SetPosition(rig->Position() + rig->Forward() * ahead + rig->Right() * 1.22f);
        crown.SetRotation(rig->Rotation());
        app.Run(1, 0.02);
    };
    place.SetActive(true);
    hang(2);
    EXPECT_TRUE(drawn.isOnlyShadow);
    // The renderer has to stay on, as a disabled one would cast no shadow either.
    EXPECT_TRUE(drawn.IsEnabled());
    hang(30);
    EXPECT_FALSE(drawn.isOnlyShadow) << "behind the player it hides nothing";
}

TEST_F(OrbitalCamTest, ACrownRoundTheCameraVanishesAndAHouseOnlyWhereItHidesThePlayer) {
    Enter(nullptr);
    app.Run(3, 0.02);
    Object& place = Object::New("place");
    place.SetActive(false);
    Object &crown = Object::New("tree", &place), &house = Object::New("kiosk", &place);
    for (Object* thing : {&crown, &house}) thing->Add<MeshRenderer>().materials = {std::make_shared<Material>()};
    crown.Get<MeshRenderer>()->mesh = Mesh::Box({3, 3, 3});
    house.Get<MeshRenderer>()->mesh = Mesh::Box({1.6f, 3, 0.4f});
    auto& parts = place.Add<PlaceParts>();
    parts.seeThrough = {"tree"};
    parts.houses = {"kiosk"};
    crown.SetPosition(rig->Position());
    // Far behind the camera, so that the crown is tested alone; the crown goes there in its turn.
    house.SetPosition({0, 0, -50});
    place.SetActive(true);
    const auto isSeen = [&](Object& thing) {
        app.Run(1, 0.02);
        return !thing.Get<MeshRenderer>()->isOnlyShadow;
    };
    EXPECT_FALSE(isSeen(crown));
    crown.SetPosition({0, 0, -50});
    EXPECT_TRUE(isSeen(crown));

    house.SetRotation(rig->Rotation());
    const Vec3 ahead = rig->Position() + rig->Forward() * 3.5f;
    // The house's edge is 1.7 - 0.8 = 0.9 metres off the line to the player, so it hides nothing.
    // On the line itself, below, it does.
    house.SetPosition(ahead + rig->Right() * 1.7f);
    EXPECT_TRUE(isSeen(house));
    house.SetPosition(ahead);
    EXPECT_FALSE(isSeen(house));
}

TEST_F(OrbitalCamTest, ACameraStopGoesByWholeNames) {
    Object& place = Object::New("place");
    place.SetActive(false);
    // A number after the name still counts as the same thing, another word doesn't: "bus_stop_12"
    // matches "bus_stop", but "bus_stop_sign" and the shorter "bus" don't. Entries of seeThrough
    // stop cameras just like those of cameraStops.
    const std::vector<std::pair<const char*, bool>> things = {
        {"bus", false}, {"bus_stop", true}, {"bus_stop_12", true}, {"bus_stop_sign", false}, {"tree", true}};
    std::vector<Object*> drawn;
    for (const auto& [name, _] : things) {
        drawn.push_back(&Object::New(name, &place));
        drawn.back()->Add<MeshRenderer>().mesh = Mesh::Box({1, 1, 1});
    }
    auto& parts = place.Add<PlaceParts>();
    parts.cameraStops = {"tree"};
    parts.seeThrough = {"bus_stop"};
    place.SetActive(true);
    for (size_t i = 0; i < things.size(); ++i)
        EXPECT_EQ(drawn[i]->GetBelow<DrawnShape>()->object().Layer() == Sight::CameraStopLayer(), things[i].second)
            << things[i].first;
}

TEST_F(OrbitalCamTest, WhatIsntDrawnStopsCamerasButNoLooks) {
    Object& place = Object::New("place");
    place.SetActive(false);
    for (const char* name : {"pane_2_col", "wall_2_col"}) Object::New(name, &place).Add<BoxCollider>();
    place.Add<PlaceParts>();
    place.SetActive(true);
    // The colliders move along with their place to z 50, halfway along the ray of 10 metres that
    // starts at z 45.
    place.SetPosition({0, 0, 50});
    const Ray ray{{0, 0, 45}, Vec3::Forward()};
    EXPECT_FALSE(Sight::First(ray));
    EXPECT_EQ(CameraWay::Hits(ray, 10).size(), 2u);
}

TEST_F(OrbitalCamTest, WhoseHeadPassesBelowOnAWalkIsntDrawn) {
    Enter(nullptr);
    app.Run(3, 0.02);
    auto& drawn = Body("TOM").Add<MeshRenderer>();
    const auto isDrawn = [&](float ahead, float headBelowCamera) {
        const Vec3 way = (rig->Forward() * Vec3{1, 0, 1}).Normalized();
        // Takes the head to be 1.5 metres above the feet. The way is flattened and normalized
        // first, so that the distance ahead is level however far the camera looks down.
        Body("TOM").SetPosition(rig->Position() + way * ahead - Vec3{0, 1.5f + headBelowCamera, 0});
        app.Step(0.02);
        return drawn.IsEnabled();
    };
    EXPECT_TRUE(isDrawn(2, 0.1f));
    EXPECT_FALSE(isDrawn(2, 1));
    EXPECT_TRUE(isDrawn(2, 0.1f));
    // 2.5 metres below at 5 metres ahead is the same slope as 1 below at 2 ahead, so it is the
    // distance that makes the difference.
    EXPECT_TRUE(isDrawn(5, 2.5f)) << "far enough to be seen whole";
}

TEST_F(OrbitalCamTest, TheGamesOwnRigNeverJolts) {
    Enter(nullptr);
    app.Run(2, 0.02);
    Object& player = Body("PLAYER");
    // Turns on the spot within a fifth of a second, and walks back.
    const auto [way, turn] = Jolt(4, [&](float time) {
        // 900 degrees a second reach the half turn after 0.2 seconds, 15 degrees a frame. The
        // camera may turn by less than 2.5 in a frame, so it can't simply copy the player. The
        // walk that follows is at 2 metres a second.
        player.SetLocalEuler({0, std::min(time * 900, 180.0f), 0});
        if (time > 0.2f) player.SetPosition(player.Position() + player.Forward() * (2 / 60.0f));
    });
    EXPECT_LT(way, 0.2f);
    EXPECT_LT(turn, 2.5f);
    EXPECT_LT(camera->object().Forward().z, -0.95f) << "it has come behind them";
}

TEST_F(OrbitalCamTest, TheGamesOwnRigGoesToATalkAndBackWithoutAJolt) {
    Enter(nullptr);
    MarkFace("TOM");
    MarkFace("PLAYER");
    app.Run(2, 0.02);
    // The order matters: the way back starts from the view in which the talk left the camera.
    for (const bool isTalk : {true, false}) {
        const auto [way, turn] = Jolt(3, [&](float time) {
            // The switch is made inside the measured time, so that its first frame counts as well.
            if (time == 0)
                view->SetInfo(model.getActorByID(isTalk ? "TOM" : "PLAYER"), nullptr,
                              isTalk ? CamType::FACE : CamType::DEFAULT);
            EXPECT_LT(std::abs(OnScreen(Body("TOM").ToWorld({0, 1.4f, 0})).x), 0.5f) << "TOM stays in the picture";
        });
        EXPECT_LT(way, 0.2f) << isTalk;
        EXPECT_LT(turn, 1) << isTalk;
        EXPECT_NEAR(camera->fieldOfView, isTalk ? 26 : 38, 0.5f);
    }
}

}  // namespace
