/*
 * Tries three camera components, each on a bare object and without the player's rig. Each test
 * sets fields or feeds input, steps the app by hand and compares the transform with values worked
 * out beforehand. Time and input move only through those steps, so the number and length of the
 * steps are part of what is expected.
 */
#include "engine/device/input.h"
#include "game/presentation/cameras/backdrop/dynamic_skybox_camera.h"
#include "game/presentation/cameras/rigs/bezier_cam.h"
#include "game/presentation/cameras/rigs/object_cam.h"
#include "tests/game/presentation/cameras/camera_support.h"

using namespace engine;
using namespace game;

namespace {

using SceneCamerasTest = GameTest;

// Follows one flight through its control points, its middle and its end, then a second one whose
// turning is called off.
TEST_F(SceneCamerasTest, AFlightLeadsToAWaypointAndItsView) {
    Object& eye = Object::New("eye");
    BezierCam& cam = eye.Add<BezierCam>();
    Object& waypoint = Object::New("waypoint");
    waypoint.SetPosition({4, 2, 10});
    waypoint.SetLocalEuler({0, 90, 0});
    Object& overview = Object::New("overview");
    overview.SetPosition({0, 20, 0});
    cam.overview = overview;
    app.Step(0.25);
    cam.MoveToWaypoint(waypoint);
    // The second point lies 9 m behind the start, against its forward. The fourth lies 9 m behind
    // the waypoint: turned by 90 degrees it looks along x, so 4 - 9 = -5.
    EXPECT_THAT(cam.MoveControlPolygon[1], Near(Vec3(0, 0, -9), 1e-4f));
    EXPECT_THAT(cam.MoveControlPolygon[3], Near(Vec3(-5, 2, 10), 1e-4f));
    EXPECT_EQ(cam.MoveControlPolygon[2].y, 20);
    EXPECT_EQ(cam.LookControlPolygon[2].y, -20);
    app.Run(0.5, 0.25);
    const auto& m = cam.MoveControlPolygon;
    // A curve of five points weighs them 1, 4, 6, 4, 1 over 16 at its middle. That is reached
    // after 0.5 s, so the whole flight takes 1 s.
    EXPECT_THAT(eye.Position(), Near((m[0] + m[1] * 4 + m[2] * 6 + m[3] * 4 + m[4]) / 16, 1e-3f));
    EXPECT_TRUE(cam.MovingOnCurve());
    app.Run(0.5, 0.25);
    EXPECT_FALSE(cam.MovingOnCurve());
    EXPECT_THAT(eye.Position(), Near(waypoint.Position(), 1e-4f));
    EXPECT_THAT(eye.Forward(), Near(waypoint.Forward(), 1e-4f));

    cam.MoveToWaypoint(overview);
    // Only the turning stops: the eye still arrives at the overview but keeps the view it had at
    // the waypoint.
    cam.AbortLookOnly();
    app.Run(1.25, 0.25);
    EXPECT_THAT(eye.Position(), Near(overview.Position(), 1e-4f));
    EXPECT_THAT(eye.Forward(), Near(waypoint.Forward(), 1e-4f));
}

TEST_F(SceneCamerasTest, TheSkyMovesALittleWithTheMainCamera) {
    Object& main = Object::New("main");
    // The sky is handed no reference to this camera; the tag is what marks it.
    main.SetTag("MainCamera");
    main.Add<Camera>().fieldOfView = 33;
    main.SetLocalEuler({10, 20, 0});
    Object& sky = Object::New("sky");
    sky.Add<Camera>();
    auto& view = sky.Add<DynamicSkyboxCamera>();
    view.SkyboxCenter = {0, -500, 0};
    using Tracking = DynamicSkyboxCamera::TrackingAlgorithm;
    struct Case {
        Tracking tracking;
        float scale;
        Vec3 main, sky;
    };
    // The linear case adds 100 * 0.01 = 1 to the centre. In the asymptotic one, 100 m move the sky
    // by just 2.5, which is below its scale of 5.
    for (const Case& c : {Case{Tracking::SCALED_ASYMPTOTIC, 5, {0, 0, 0}, {0, -500, 0}},
                          Case{Tracking::SCALED_ASYMPTOTIC, 5, {100, 0, -100}, {2.5f, -500, -2.5f}},
                          Case{Tracking::SCALED_LINEAR, 0.01f, {0, 0, 100}, {0, -500, 1}}}) {
        view.trackingAlgorithm = c.tracking;
        view.Scale = c.scale;
        main.SetPosition(c.main);
        // One step must be enough, so place, rotation and field of view are taken over without any
        // smoothing.
        app.Step();
        EXPECT_THAT(sky.Position(), Near(c.sky, 1e-3f));
        EXPECT_LT(AngleBetween(sky.Rotation(), main.Rotation()), 0.01f);
        EXPECT_EQ(sky.Get<Camera>()->fieldOfView, 33);
    }
}

TEST_F(SceneCamerasTest, AThingIsCircledWithTheMouse) {
    Object& eye = Object::New("eye");
    ObjectCam& cam = eye.Add<ObjectCam>();
    app.Step();
    // No target was set above, so the component has to provide one by its first step.
    ASSERT_TRUE(cam.target);
    EXPECT_NEAR(Distance(eye.Position(), cam.target->Position()), 15, 1e-3);
    Input& input = Input::Instance();
    // A notch back adds 2.4 to the radius of 15. The second step below shows that it counts only
    // once.
    input.FeedWheel(-1);
    app.Step();
    EXPECT_NEAR(cam.radius, 17.4f, 1e-4);
    app.Step();
    EXPECT_NEAR(cam.radius, 17.4f, 1e-4);
    cam.radius = 15;
    // The axis works the other way and Shift doubles it: 15 - 2 * 2.4 = 10.2. Unlike the wheel it
    // stays until it is fed anew, so the hundred steps below run into the lower limit of 0.75.
    input.FeedAxis("Camera Zoom", 1);
    input.FeedKey(Key::Shift, true);
    app.Step();
    EXPECT_NEAR(cam.radius, 10.2f, 1e-4);
    for (int i = 0; i < 100; ++i) app.Step();
    EXPECT_EQ(cam.radius, 0.75f);
    input.FeedAxis("Mouse Y", 1);
    app.Step();
    EXPECT_EQ(cam.xPos, 0) << "no button is down";
    // The mouse axis fed above still stands at 1. Only with this press does it turn the camera,
    // which then stops at 45.
    input.FeedTouch({-2, Touch::Phase::Began, {10, 10}});
    for (int i = 0; i < 100; ++i) app.Step();
    EXPECT_EQ(cam.xPos, 45);
}

}  // namespace
