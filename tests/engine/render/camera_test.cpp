/*
 * Checks that the camera's ways of turning points into pixels and back agree with each other and
 * with the matrices used for drawing. A camera is placed and tilted on a screen of 1280 by 720
 * pixels, and points go from the screen to the world and back, along a ray and through the
 * projection. Further tests cover the corners of the view, narrow screens and the choice of the
 * main camera.
 */
#include "engine/render/camera.h"

#include "engine/device/screen.h"
#include "tests/support/engine_test.h"

using namespace engine;

namespace {

class CameraTest : public EngineTest {
public:
    CameraTest() {
        Screen::Instance().Resize(1280, 720);
        Object& object = Object::New("camera");
        // Moved and turned around all three axes, so that a swapped axis or sign can't go
        // unnoticed.
        object.SetPosition({3, 2, -5});
        object.SetLocalEuler({12, 40, 7});
        camera = &object.Add<Camera>();
    }
    static void ExpectNear(Vec3 a, Vec3 b, float by) {
        EXPECT_LT(Distance(a, b), by) << a.x << " " << a.y << " " << a.z;
    }

    Camera* camera;
};

TEST_F(CameraTest, PointsOfTheScreenAndTheWorldAgree) {
    for (const bool orthographic : {false, true}) {
        // The second viewport covers only part of the screen, which shows whether its offset and
        // size are counted.
        for (const Rect viewport : {Rect{0, 0, 1, 1}, Rect{0.5f, 0.25f, 0.4f, 0.5f}}) {
            camera->orthographic = orthographic;
            camera->orthographicSize = 3;
            camera->viewport = viewport;
            const Rect pixels = camera->PixelRect();
            // The third number is the depth in metres before the camera. Points outside the
            // smaller viewport have to work too.
            for (const Vec3 point : {Vec3{640, 360, 4}, Vec3{0, 0, 1}, Vec3{1280, 100, 30}}) {
                const Vec3 world = camera->ScreenToWorld(point);
                ExpectNear(camera->WorldToScreen(world), point, 0.01f);
                const Ray ray = camera->ScreenRay(point.XY());
                // The length of the way along the ray to the point nearest to world. At(along)
                // equals world only if the ray goes through it.
                const float along = Dot(world - ray.origin, ray.direction);
                ExpectNear(ray.At(along), world, 0.001f);
                EXPECT_NEAR(ray.direction.Length(), 1, 1e-5f);
                // What is drawn lies at the same place.
                const Vec4 clip = camera->Projection() * camera->View() * Vec4{world.x, world.y, world.z, 1};
                EXPECT_NEAR((clip.x / clip.w + 1) / 2 * pixels.width + pixels.x, point.x, 0.02f);
                EXPECT_NEAR((clip.y / clip.w + 1) / 2 * pixels.height + pixels.y, point.y, 0.02f);
            }
        }
    }
}

TEST_F(CameraTest, WhatIsBehindHasADepthBelowZero) {
    const Vec3 behind = camera->object().Position() - camera->object().Forward() * 2;
    EXPECT_NEAR(camera->WorldToScreen(behind).z, -2, 1e-4f);
    // The camera's own place has depth 0, and a plain division by the depth would give no finite
    // number there.
    EXPECT_TRUE(std::isfinite(camera->WorldToScreen(camera->object().Position()).x));
}

TEST_F(CameraTest, CornersGoRoundFromTheLowerLeft) {
    const auto corners = camera->Corners(10);
    const Vec2 expected[] = {{0, 0}, {0, 720}, {1280, 720}, {1280, 0}};
    for (size_t i = 0; i < 4; ++i) ExpectNear(camera->WorldToScreen(corners[i]), {expected[i], 10}, 0.02f);
}

TEST_F(CameraTest, ANarrowPictureShowsAsMuchToBothSides) {
    camera->leastAspect = 16 / 9.0f;
    // Fixed while the screen is exactly 16 to 9, so these are points at its left and upper edges.
    // They stay put as the screen changes.
    const Vec3 left = camera->ViewportToWorld({0, 0.5f, 5}), high = camera->ViewportToWorld({0.5f, 1, 5});
    for (const auto& [width, height] : {std::pair{420, 860}, {640, 1100}, {1280, 720}, {1600, 500}}) {
        Screen::Instance().Resize(width, height);
        // Multiplied out to stay with whole numbers: 1280 * 9 equals 720 * 16, so the exact shape
        // doesn't count as wide.
        const bool isWide = width * 9 > height * 16;
        const Vec3 side = camera->WorldToScreen(left), top = camera->WorldToScreen(high);
        EXPECT_NEAR(side.y, float(height) / 2, 0.05f);
        // At 1600 by 500 the height decides, and the old left edge moves about 355 pixels into the
        // picture. On narrower screens it stays at 0.
        if (isWide) EXPECT_GT(side.x, 1) << width;
        if (!isWide) EXPECT_NEAR(side.x, 0, 0.05f) << width;
        // Keeping the width on a narrow screen shows more above and below, so the old upper edge
        // sinks below the top.
        EXPECT_EQ(top.y < float(height) - 1, width < 1280) << width;
        EXPECT_NEAR(camera->FieldOfViewFor(camera->SeenAngle()), camera->fieldOfView, 0.01f);
        // What is drawn lies at the same place.
        const Vec4 clip = camera->Projection() * camera->View() * Vec4{left.x, left.y, left.z, 1};
        EXPECT_NEAR((clip.x / clip.w + 1) / 2 * float(width), side.x, 0.05f);
    }
}

TEST_F(CameraTest, TheMainCameraIsTheFirstThatIsOn) {
    EXPECT_EQ(Camera::Main(), nullptr);
    camera->object().SetTag("MainCamera");
    Camera& second = Object::New("second").Add<Camera>();
    second.object().SetTag("MainCamera");
    // The lower depth puts it first in All(), but Main() still gives the camera that was made
    // first.
    second.depth = -1;
    EXPECT_EQ(Camera::Main(), camera);
    EXPECT_EQ(Camera::All(), (std::vector{&second, camera}));
    camera->object().SetActive(false);
    EXPECT_EQ(Camera::Main(), &second);
    EXPECT_EQ(Camera::All(), std::vector{&second});
}

}  // namespace
