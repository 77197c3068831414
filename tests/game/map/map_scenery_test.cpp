/*
 * Builds small scenes by hand and checks the components that move, hide, scale and light the map's
 * scenery. A test creates objects, adds a component with its settings and steps the app by given
 * times, so that the expected numbers can be worked out. What it then reads is the state of the
 * objects: positions, depths, colours, scales and whether they are active. The course is loaded
 * before each test, since the places take their activities from it.
 */
#include "game/map/landscape/map_scenery.h"

#include "engine/animation/animator.h"
#include "engine/render/mesh.h"
#include "engine/widgets/button.h"
#include "engine/widgets/sprite.h"
#include "game/map/landscape/map_cam_view.h"
#include "game/map/landscape/map_focus_on_adventure.h"
#include "game/map/map_scroll_view.h"
#include "game/map/places/map_adventures_data.h"
#include "game/ui/input/command_view.h"
#include "tests/game/map/map_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;

namespace {

/// Without the page map: a map in three dimensions.
class MapSceneryTest : public MapTest {
public:
    MapSceneryTest() { LoadCourse(); }
    Object& New(std::string_view name, Object* parent = nullptr) { return Object::New(name, parent); }
};

TEST_F(MapSceneryTest, TheMapSlidesUntilAPlaceStandsBeforeTheCamera) {
    globals.Set(Prefs::skillLevel, std::string("starter"));
    Object& camera = New("3DMapCamera");
    camera.SetPosition({0, 1, -2});
    Object& ground = New("Map");
    Object& places = New("Places", &ground);
    // Two places for the starter level's three activities, so the third finds none. The second
    // one, at 5, is the place of adv_breakfast.
    for (const float z : {3.0f, 5.0f}) New("Place", &places).SetLocalPosition({0, 0, z});
    New("Pronunciation", places.Children()[1]).Add<Button>();
    places.Add<MapAdventuresData>();
    auto& focus = camera.Add<MapFocusOnAdventure>();
    focus.mapCamera = &camera;
    focus.map = &ground;
    camera.Add<MapCamView>();
    app.Step();

    EXPECT_EQ(&MapAdventuresData::GetButton("adv_breakfast_pronun"), places.Children()[1]->Children()[0]);
    EXPECT_EQ(MapAdventuresData::GetButton("adv_room").Position(), Vec3()) << "there are more activities than places";

    map.FocusAdventure("adv_breakfast", false);
    // The ground moves, not the camera. With the camera at -2 the place has to stand at -1.8, and
    // as it lies at 5 on the ground, the ground goes to -6.8.
    EXPECT_FLOAT_EQ(places.Children()[1]->Position().z, camera.Position().z + 0.2f);
    // Back to the start, so that the movement in time has the whole 6.8 before it. It is about
    // half done after 0.5 seconds and at its end after 1.1.
    ground.SetPosition({});
    map.FocusAdventure("adv_breakfast", true);
    EXPECT_GT(ground.Position().z, -0.08f);
    app.Run(0.5);
    EXPECT_NEAR(ground.Position().z, -6.8f / 2, 0.5);
    app.Run(0.6);
    EXPECT_FLOAT_EQ(ground.Position().z, -6.8f);

    // No step follows, so the new level has to count by the time a button is asked for. Its second
    // activity is adv_pond, which gets the second place.
    globals.Set(Prefs::skillLevel, std::string("explorer"));
    EXPECT_EQ(&MapAdventuresData::GetButton("adv_pond"), places.Children()[1]);
}

TEST_F(MapSceneryTest, BoundsHoldTheMap) {
    Object& dolly = New("Dolly");
    auto& limit = dolly.Add<mapcameralimitdolly>();
    limit.limitZ = true;
    limit.zLimits = {-10, 5};
    // x stays at 99 throughout, since limitZ is the one limit that is switched on.
    for (const auto& [z, expected] : {std::pair(7.0f, 5.0f), {-12.0f, -10.0f}, {1.0f, 1.0f}}) {
        dolly.SetPosition({99, 0, z});
        app.Step();
        EXPECT_EQ(dolly.Position(), Vec3(99, 0, expected));
    }
}

TEST_F(MapSceneryTest, ACloudComesBackFromTheOtherSide) {
    Object& sky = New("Sky");
    Object& cloud = New("Cloud", &sky);
    auto& scroll = cloud.Add<mapcloudscroll>();
    scroll.scrollSpeed = 1;
    scroll.scrollMultiplier = 2;
    scroll.resetBounds = {-5, 5};
    cloud.SetLocalPosition({-4.9f, 1, 2});
    // Speed 1 times multiplier 2 over 0.02 seconds is 0.04 to the left, from -4.9 to -4.94.
    // Another 0.1 seconds would lead to -5.14, beyond the bound of -5, so the cloud starts again
    // at 5 and keeps its height and depth.
    app.Step(0.02);
    EXPECT_NEAR(cloud.LocalPosition().x, -4.94f, 0.001);
    app.Step(0.1);
    EXPECT_EQ(cloud.LocalPosition(), Vec3(5, 1, 2));
}

TEST_F(MapSceneryTest, EarlierWidgetsAreDrawnOverLaterOnes) {
    Object& first = New("First", &root);
    std::vector<int> depths;
    Object* place = &first;
    // A chain, not a row: a sprite is the parent of the next one, and the depth falls by one with
    // each generation.
    for (int i = 0; i < 5; ++i) {
        place->Add<Sprite>();
        if (i < 4) place = &New("Next", place);
    }
    first.Add<MapWidgetSetChildDepth>();
    app.Step();
    for (const Sprite* sprite : first.GetAllBelow<Sprite>()) depths.push_back(sprite->Depth());
    EXPECT_THAT(depths, ElementsAre(6, 5, 4, 3, 2));
}

TEST_F(MapSceneryTest, ALightOfWhatComesSoonPulses) {
    Object& light = New("light");
    auto& renderer = light.Add<MeshRenderer>();
    renderer.materials = {std::make_shared<Material>()};
    light.Add<mapcomingsoonlight>().cycleTime = 1;
    // Goes through the renderer at each call, so a material that was exchanged meanwhile is seen
    // too.
    const auto seen = [&] { return renderer.materials[0]->MainColor(); };
    app.Step(0.1);
    const Color dark = seen();
    app.Run(0.5, 0.1);
    EXPECT_NE(seen(), dark);
}

TEST_F(MapSceneryTest, DecorationsPopUpWithinTheirTime) {
    Object& decor = New("Decor");
    for (int i = 0; i < 3; ++i) New("Tree", &decor).Add<Animator>().object().SetActive(false);
    auto& popup = decor.Add<MapDecorPopup>();
    app.Step();
    // The flag is the order to show the trees, which start switched off. The component takes the
    // order back itself.
    popup.popupDecor = true;
    app.Run(1.1);
    EXPECT_EQ(decor.GetAllBelow<Animator>().size(), 3u);
    EXPECT_FALSE(popup.popupDecor);
}

TEST_F(MapSceneryTest, WidgetsShrinkWithTheirDistance) {
    New("3DMapCamera");
    auto& widget = Make<Sprite>("Far", &New("Scene"));
    auto& offset = widget.object().Add<mapwidgetdistanceoffset>();
    offset.scaleOut = true;
    // Full size up to a distance of 1, nothing at 3, and 0.5 halfway between. The last pair shows
    // that a widget comes back after it had shrunk to nothing.
    for (const auto& [z, scale] : {std::pair(0.5f, 1.0f), {2.0f, 0.5f}, {3.0f, 0.0f}, {1.0f, 1.0f}}) {
        widget.object().SetPosition({0, 0, z});
        app.Step();
        EXPECT_FLOAT_EQ(widget.object().LocalScale().x, scale) << z;
    }
}

TEST_F(MapSceneryTest, WhatIsFarAwayIsHidden) {
    Object &hill = New("Hill"), &tree = New("Tree");
    auto& cull = hill.Add<MapCullObjectsByDepth>();
    cull.cullOn = true;
    cull.zCullBoundaries = {-1, 1};
    cull.cullObjects = {&tree};
    // The hill's z decides, and the tree, which stands still, is switched by it.
    for (const auto& [z, shown] : {std::pair(0.0f, true), {2.0f, false}, {-2.0f, false}, {0.5f, true}}) {
        hill.SetPosition({0, 0, z});
        app.Step();
        EXPECT_EQ(tree.IsActive(), shown) << z;
    }
}

TEST_F(MapSceneryTest, ADragMovesTheDollyAndRunsOut) {
    Object& dolly = New("Dolly");
    auto& scroll = New("Scroll").Add<MapScrollView>();
    scroll.dolly = &dolly;
    scroll.sensitivity = 0.1f;
    app.Step();
    auto& forwarder = New("Widget").Add<MapScrollForwarder>();
    // The forwarder is given no scroll view and finds it by itself. 10 times the sensitivity of
    // 0.1 moves the dolly by 1; after the release it glides on by 0.8 in the first 0.1 seconds.
    forwarder.OnDrag({3, 10});
    EXPECT_FLOAT_EQ(dolly.LocalPosition().z, 1);
    forwarder.OnDragEnd();
    app.Step(0.1);
    EXPECT_FLOAT_EQ(dolly.LocalPosition().z, 1.8f);
    app.Run(0.6);
    const float end = dolly.LocalPosition().z;
    app.Run(0.5);
    EXPECT_EQ(dolly.LocalPosition().z, end);
}

}  // namespace
