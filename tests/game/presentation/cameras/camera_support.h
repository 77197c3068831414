/*
 * Builds a small adventure with a player, TOM and a camera rig, so that tests can move bodies,
 * walls and fingers and then ask where the camera went. Enter does the building and fills the
 * references at the end of the class, so the helpers that go through them, such as TapFrom, Rigs
 * and OnScreen, need it to run first. Body and MarkFace rest on the bodies that Stand ties to the
 * model's actors. The rig moves in frames, so a change to the scene shows in the camera only after
 * the app has been stepped.
 */
#pragma once

#include "engine/assets/resources.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "game/presentation/cameras/cam_view.h"
#include "game/presentation/cameras/collision_prevention.h"
#include "game/presentation/cameras/place_parts.h"
#include "game/presentation/cameras/rigs/face_cam.h"
#include "game/presentation/cameras/rigs/first_person_cam.h"
#include "game/presentation/cameras/rigs/follow_cam.h"
#include "game/presentation/cameras/rigs/orbital_cam.h"
#include "game/presentation/cameras/rigs/simple_cam.h"
#include "game/presentation/cameras/rigs/stationary_cam.h"
#include "game/presentation/cameras/rigs/third_cam_target.h"
#include "game/spots/art_code_contract_library.h"
#include "game/spots/art_labels.h"
#include "tests/game/adventure/script_support.h"

/// An adventure seen through a rig. The player stands at 10 metres ahead of the origin and looks ahead, TOM stands two
/// metres before them and looks back.
class RigTest : public ScriptTest {
public:
    // Besides the control, only the orbit and its collision check are left on, so no other rig
    // moves the camera while a test measures these two.
    static constexpr const char* kPlainRig = R"({"name": "rig", "components": [
        {"type": "CamControl"}, {"type": "OrbitalCam"}, {"type": "CollisionPrevention"},
        {"type": "FaceCam", "enabled": false}, {"type": "FirstPersonCam", "enabled": false},
        {"type": "FollowCam", "enabled": false}, {"type": "SimpleCam", "enabled": false},
        {"type": "StationaryCam", "enabled": false}]})";

    /// The rig of a template's text, or the game's own.
    void Enter(const char* rigText = kPlainRig, const std::vector<Row>& elements = {}) {
        Play(elements);
        model.DisengageGoal();
        Stand("PLAYER", {0, 0, 10}, 0);
        Stand("TOM", {0, 0, 12}, 180);
        // Null text picks the game's template, whose numbers differ from the plain rig's: the
        // tests reckon with a field of view of 60 degrees for the plain one and 38 for the game's.
        const auto shape = rigText ? engine::Template::Read(rigText, "rig")
                                   : engine::Resources::Instance().LoadTemplate("adventure/CameraRig");
        rig = &shape->Instantiate(&context);
        view = &rig->Add<game::CamView>();
        engine::Object& eye = engine::Object::New("eye", rig.Get());
        eye.SetTag("MainCamera");
        camera = &eye.Add<engine::Camera>();
        control = rig->Get<game::CamControl>();
        // The actor is set before the first step, so the camera already stands at its place when
        // Enter returns.
        control->actor = model.getActorByID("PLAYER");
        app.Step(0.02);
        TakeLog(engine::LogLevel::Warning);
        TakeLog(engine::LogLevel::Error);
    }

    // Heading is in degrees about the vertical axis: 0 looks along positive z, 180 looks back. A
    // second call for the same actor ties the new body to it but doesn't destroy the old one.
    engine::Object& Stand(const std::string& actor, engine::Vec3 position, float heading) {
        engine::Object& body = engine::Object::New(actor);
        body.SetPosition(position);
        body.SetLocalEuler({0, heading, 0});
        if (actor == "PLAYER") body.SetTag("Player");
        model.getActorByID(actor)->sceneObject = body;
        return body;
    }
    engine::Object& Body(const std::string& actor) { return *model.getActorByID(actor)->sceneObject; }
    // The position is the middle of the box: a wall at z 9.4 that is 0.2 thick ends at 9.5, half a
    // metre behind a player at z 10.
    engine::BoxCollider& Wall(engine::Vec3 position, engine::Vec3 size) {
        auto& wall = engine::Object::New("wall").Add<engine::BoxCollider>();
        wall.object().SetPosition(position);
        wall.size = size;
        return wall;
    }
    /// A place with this thing alone, and with what people bump into there.
    static engine::Object& Draw(const std::string& name, engine::Vec3 position, engine::Vec3 size,
                                engine::Vec3 solid = {}) {
        // The place stays inactive until its children and the lists of PlaceParts are set, so that
        // activation finds them complete.
        engine::Object& place = engine::Object::NewInactive("place");
        engine::Object::New(name, &place).Add<engine::MeshRenderer>().mesh = engine::Mesh::Box(size);
        engine::Object::New(name + "_col", &place).Add<engine::BoxCollider>().size = solid;
        place.Add<game::PlaceParts>().seeThrough = {"tree"};
        place.SetPosition(position);
        place.SetActive(true);
        return place;
    }
    static void Spot(std::string_view label, const std::string& id, engine::Vec3 position) {
        auto& spot = engine::Object::New(id).Add<game::ArtCodeContract>();
        spot.object().SetPosition(position);
        spot.label = label;
        spot.id = id;
        spot.Register();
    }
    game::FaceCamTarget& MarkFace(const std::string& actor) {
        auto& face = Body(actor).Add<game::FaceCamTarget>();
        // The talk test relies on these numbers: it follows the point 1.4 metres above TOM's feet
        // on the screen and expects a field of view of 26 once the camera has settled.
        face.cameraPosition = {0.8f, 1.5f, 2.15f};
        face.cameraLookTarget = {0, 1.4f, 0};
        face.FOV = 26;
        return face;
    }

    /// A tap by somebody who looks from there. The rig places the camera in each frame; the tap comes before that.
    void TapFrom(engine::Vec3 eye, engine::Quat look, engine::Vec2 at = {640, 360}) {
        // Both phases are fed before a single step, so the touch begins and ends within one frame.
        // The default point is the middle of a screen of 1280 by 720.
        engine::Input::Instance().FeedTouch({0, engine::Touch::Phase::Began, at});
        engine::Input::Instance().FeedTouch({0, engine::Touch::Phase::Ended, at});
        rig->SetPosition(eye);
        rig->SetRotation(look);
        app.Step(0.02);
    }

    /// The names of the rigs that are on.
    std::string Rigs() const {
        std::string names;
        const auto add = [&](const engine::Component* cam, const char* name) {
            // A missing component counts like one that is off. The names come in the order of the
            // calls below, so orbit and collision give "orbit collision" whichever was switched on
            // first.
            if (cam && cam->IsEnabled()) names += names.empty() ? name : std::string(" ") + name;
        };
        add(rig->Get<game::OrbitalCam>(), "orbit");
        add(rig->Get<game::CollisionPrevention>(), "collision");
        add(rig->Get<game::FaceCam>(), "face");
        add(rig->Get<game::FirstPersonCam>(), "first");
        add(rig->Get<game::FollowCam>(), "follow");
        add(rig->Get<game::SimpleCam>(), "simple");
        add(rig->Get<game::StationaryCam>(), "stationary");
        return names;
    }
    /// Where a point shows, in parts of the screen's width and height from its middle.
    engine::Vec2 OnScreen(engine::Vec3 point) const {
        // The edges lie at plus and minus 0.5: pixel 960 of 1280 gives 0.25. The check of z
        // matters because a point behind the camera can still yield pixels that look valid.
        const engine::Vec3 pixel = camera->WorldToScreen(point);
        EXPECT_GT(pixel.z, 0) << "behind the camera";
        return {pixel.x / 1280 - 0.5f, pixel.y / 720 - 0.5f};
    }

    engine::Ref<engine::Object> rig;
    engine::Ref<game::CamView> view;
    engine::Ref<game::CamControl> control;
    engine::Ref<engine::Camera> camera;
};

/// Points and vectors up to a distance.
MATCHER_P2(Near, expected, distance, "") { return (arg - expected).Length() <= distance; }
