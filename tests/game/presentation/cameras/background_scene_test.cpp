/*
 * Checks what lies behind an adventure: the path its camera glides along, the effects sorted by
 * level, and the colour or picture that fills the rest. Tests place labelled spots in the world,
 * let the model gather them, and read the result from the model or from where the camera stands
 * after a step. The last test loads a whole backdrop from text and follows it until the model
 * knows its path.
 */
#include "engine/render/render_types.h"
#include "game/presentation/cameras/backdrop/background_camera_view.h"
#include "game/presentation/cameras/backdrop/background_scene_view.h"
#include "tests/game/presentation/cameras/camera_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

class BackgroundSceneTest : public GameTest {
public:
    BackgroundSceneTest() { RegisterRenderTypes(); }

    static Object& Spot(std::string_view label, const std::string& id, Vec3 position = {}) {
        Object& object = Object::New(id);
        object.SetPosition(position);
        // Label and id are filled in after the component is added, so Register comes last, when
        // both are known.
        auto& spot = object.Add<ArtCodeContract>();
        spot.label = label;
        spot.id = id;
        spot.Register();
        return object;
    }
    static std::vector<std::string> Names(const BackgroundSceneModel::Path& objects) {
        std::vector<std::string> names;
        for (const auto& object : objects) names.push_back(object->Name());
        return names;
    }

    BackgroundSceneModel& model = BackgroundSceneModel::Instance();
};

// Ids are sorted as texts, so "10" comes before "2". A doubled id is reported once, and both spots
// stay on the path.
TEST_F(BackgroundSceneTest, ThePathGoesByTheWaypointsIdsAsTexts) {
    for (const char* id : {"2", "10", "1", "10"}) Spot(CommonArtLabels::Waypoint, id);
    model.FindCameraPath();
    EXPECT_THAT(Names(model.path()), ElementsAre("1", "10", "10", "2"));
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Found 2 waypoints with the id: 10"));
}

TEST_F(BackgroundSceneTest, EffectsGoByTheirLevels) {
    // One of each kind: proper levels, a word, a number too high and one below zero. The word goes
    // to level 0.
    for (const char* id : {"0", "2", "birds", "2000", "-1"}) Spot(CommonArtLabels::Effect, id);
    model.FindEffects();
    // Levels 0 to 1024 make 1025 lists. The 2000 is cut down to the limit and doesn't stretch the
    // list.
    ASSERT_THAT(model.effects(), SizeIs(1025));
    EXPECT_THAT(Names(model.effects()[0]), ElementsAre("0", "birds"));
    EXPECT_THAT(model.effects()[1], IsEmpty());
    EXPECT_THAT(Names(model.effects()[2]), ElementsAre("2"));
    // The two that are out of bounds come in the order of their ids as texts, -1 before 2000,
    // though they were placed the other way round.
    EXPECT_THAT(TakeLog(LogLevel::Error),
                ElementsAre("Effects in background go to 2000 which exceeds MAX_EFFECT_LEVEL of 1024",
                            "Effects are out of bounds with id :-1", "Effects are out of bounds with id :2000"));
}

TEST_F(BackgroundSceneTest, TheCameraGlidesAlongThePath) {
    Object& eye = Object::New("eye");
    eye.Add<Camera>();
    eye.Add<BackgroundCameraView>();
    app.Step();
    // The legs are 3 and 4 long, so the open path measures 7. The way back from c to a is 5 and
    // makes the loop 12.
    const auto a = Ref(Spot(CommonArtLabels::Waypoint, "a", {0, 0, 0})),
               b = Ref(Spot(CommonArtLabels::Waypoint, "b", {0, 0, 3})),
               c = Ref(Spot(CommonArtLabels::Waypoint, "c", {4, 0, 3}));
    struct Case {
        BackgroundSceneModel::Path path;
        bool loop;
        // A share of the whole length and not the number of a waypoint. 5/7 is 5 along, which is 2
        // past b. In the loop 0.25 is 3 along, which is b.
        float part;
        Vec3 place;
    };
    // Beyond the ends of an open path the camera goes straight on: 1.5 is 10.5 along, so 3.5 past
    // c at x = 7.5, and -1 lies 7 before a. A loop comes back to a at 1.
    for (const Case& t : {Case{{a, b, c}, false, 3 / 7.0f, {0, 0, 3}}, Case{{a, b, c}, false, 5 / 7.0f, {2, 0, 3}},
                          Case{{a, b, c}, false, 1, {4, 0, 3}}, Case{{a, b, c}, false, 1.5f, {7.5f, 0, 3}},
                          Case{{a, b, c}, false, -1, {0, 0, -7}}, Case{{a, b, c}, true, 1, {0, 0, 0}},
                          Case{{a, b, c}, true, 0.25f, {0, 0, 3}},
                          // All in one place, there is no way.
                          Case{{c}, true, 0.5f, {4, 0, 3}}, Case{{b, b}, false, 2, {0, 0, 3}}}) {
        model.camLoop = t.loop;
        model.camPosition = t.part;
        model.SetPath(t.path);
        app.Step();
        EXPECT_THAT(eye.Position(), Near(t.place, 1e-3f)) << t.path.size() << " " << t.part;
    }
}

// The camera may give up its colour just when a picture is there to take its place, or nothing
// would fill the screen.
TEST_F(BackgroundSceneTest, WhatLiesBehindIsAColourOrAPicture) {
    Object& eye = Object::New("eye");
    Camera& camera = eye.Add<Camera>();
    eye.Add<BackgroundCameraView>();
    app.Step();
    using Clear = Camera::Clear;
    EXPECT_EQ(camera.clear, Clear::Color);
    model.SetShowBackgroundColor(false);
    EXPECT_EQ(camera.clear, Clear::Color) << "there is nothing else";
    model.SetShowBackgroundImage(true);
    model.SetShowBackgroundColor(false);
    EXPECT_EQ(camera.clear, Clear::Skybox);
    // A square picture covers the screen: its edges lie on the screen's left and right, or beyond.
    model.backgroundAspect = 1;
    // Even without a picture the surface that would bear it is built, and its shape is what is
    // measured here.
    model.SetBackgroundImage(nullptr);
    const auto* image = eye.GetBelow<MeshRenderer>();
    ASSERT_TRUE(image && image->IsEnabled());
    // Takes a corner of the mesh to the screen. On a screen of 1280 by 720, a square as wide as
    // the screen is 1280 high and reaches (1280 - 720) / 2 = 280 below the lower edge.
    const Vec3 corner = camera.WorldToScreen(image->object().ToWorld(image->mesh->positions[0]));
    EXPECT_NEAR(corner.x, 0, 1);
    EXPECT_LT(corner.y, -100);
    // The camera of the backdrop goes along with its scene, which shows after a step.
    model.UnloadScene();
    app.Step();
    EXPECT_FALSE(World::Instance().FindFirst<BackgroundCameraView>());
}

TEST_F(BackgroundSceneTest, ABackdropSceneTakesThePlaceOfAllOthers) {
    // Answers for one name and leaves others to the other sources. The lambda captures nothing, so
    // the plus can turn it into a plain function pointer, which a template argument needs.
    World::Instance().AddSource(Bind<+[](const std::string& name) -> std::optional<std::string> {
        if (name != "Hills") return std::nullopt;
        return R"({"objects": [
            {"name": "hill", "components": [{"type": "ArtCodeContract", "label": "waypoint", "id": "1"}]},
            {"name": "eye", "components": [{"type": "Camera"}]}]})";
    }>());
    Object& holder = Object::New("holder");
    // The new scene clears away what was there, as "old" shows. The holder has to survive that,
    // since the scene is hung beneath it.
    holder.KeepAcrossScenes();
    BackgroundSceneView& view = holder.Add<BackgroundSceneView>();
    Object::New("old");
    app.Step();
    view.SetScene("Hills");
    app.Run(0.5, 0.02);
    EXPECT_FALSE(World::Instance().FindByName("old"));
    ASSERT_TRUE(holder.Child("hill"));
    // What the scene brings is put on the backdrop's own layer.
    EXPECT_EQ(holder.Child("hill")->Layer(), Layers::Number("DynamicSkybox"));
    // A camera in the backdrop's text is left out, so it can't compete with the one in use.
    EXPECT_FALSE(holder.Child("eye"));
    EXPECT_TRUE(model.backgroundSceneLoaded);
    EXPECT_THAT(Names(model.path()), ElementsAre("hill"));
    EXPECT_THAT(TakeLog(LogLevel::Warning), Contains("Could not find rules. Assuming success"));
}

}  // namespace
