/*
 * Places a sign over points of a scene and checks how far it has faded in, with time advanced by
 * hand. AlphaAt carries much of this: it gives the view a point, lets half a second pass and reads
 * the alpha. The camera stands at the origin and faces +z, so a point with a positive z is ahead
 * of it.
 */
#include "game/ui/pictures/ui_track_3d_position.h"

#include "tests/game/ui/views_support.h"

using namespace engine;
using namespace game;

namespace {

/// A camera at the origin that looks forward, and a sign that stands over a point of the scene.
class TrackTest : public ViewsTest {
public:
    // The members below are built before this body runs, so the view is added before there is a
    // camera.
    TrackTest() {
        Object& eye = Object::New("eye");
        eye.SetTag("MainCamera");
        eye.Add<Camera>();
    }
    float AlphaAt(Vec3 point) {
        track.TrackPosition(point);
        // Long enough for a full fade either way, so a case doesn't depend on the one before it.
        app.Run(0.5);
        return track.Alpha();
    }
    template <class T>
    T& Put(Vec3 place) {
        Object& object = Object::New("thing");
        object.SetPosition(place);
        return object.Add<T>();
    }
    static std::shared_ptr<Mesh> Wall() {
        auto mesh = std::make_shared<Mesh>();
        mesh->positions = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}};
        mesh->indices = {0, 1, 2, 0, 2, 3};
        mesh->parts = {{0, 6}};
        return mesh;
    }

    Object& sign = Make("sign").object();
    Object& text = Make<Label>("text", &sign).object();
    UITrack3DPosition& track = With<UITrack3DPosition>(sign);
};

TEST_F(TrackTest, ASignFadesInOverAPointInSight) {
    track.TrackPosition({0, 0, 10});
    app.Step(0.1);
    EXPECT_LT(track.Alpha(), 0.5f);
    app.Run(0.3);
    EXPECT_EQ(track.Alpha(), 1);
    EXPECT_TRUE(text.IsActive());
    EXPECT_LT(sign.LocalPosition().XY().Length(), 0.01f);
    EXPECT_EQ(sign.Get<Widget>()->Alpha(), 1);

    track.SetShowing(false);
    app.Run(0.3);
    EXPECT_EQ(track.Alpha(), 0);
    EXPECT_FALSE(text.IsActive());
}

TEST_F(TrackTest, WhatIsFarNearBehindOrBesideTheScreenDoesntShow) {
    struct Case {
        Vec3 point;
        float alpha;
    };
    // (15, 0, 18) is 18 deep but about 23.4 away in a straight line, farther than the hidden point
    // at 22.
    for (const Case& one : {Case{{0, 0, 10}, 1}, Case{{0, 0, 22}, 0}, Case{{0, 0, 0.4f}, 0}, Case{{0, 0, -10}, 0},
                            Case{{30, 0, 10}, 0}, Case{{15, 0, 18}, 0}, Case{{3, 2, 10}, 1}})
        EXPECT_EQ(AlphaAt(one.point), one.alpha) << one.point.x << " " << one.point.z;
}

TEST_F(TrackTest, OnlyOtherMeshesHideIt) {
    auto& box = Put<BoxCollider>({0, 0, 5});
    EXPECT_EQ(AlphaAt({0, 0, 10}), 1);
    DestroyNow(&box.object());
    auto& wall = Put<MeshCollider>({0, 0, 5});
    wall.mesh = Wall();
    EXPECT_EQ(AlphaAt({0, 0, 10}), 0);
    // The same wall no longer hides the sign once it is the anchor.
    track.anchor = wall;
    EXPECT_EQ(AlphaAt({0, 0, 10}), 1);
    track.anchor = nullptr;
    track.occlusion = false;
    EXPECT_EQ(AlphaAt({0, 0, 10}), 1);
}

TEST_F(TrackTest, ItsPlaceIsInPixelsOrAShareOfItsPanel) {
    Screen::Instance().Resize(721, 721);
    track.TrackPosition({0, 0, 10});
    app.Run(0.1);
    EXPECT_NEAR(sign.LocalPosition().x, 0.5f, 1e-3f);
    auto& panel = Object::New("panel", &root).Add<Panel>();
    panel.SetSize(2000, 1000);
    track.parentPanel = panel;
    // A quarter of the screen's width has to become a quarter of the panel's 2000 units, which is
    // 500.
    track.screenOffset = {721 / 4.0f, 0, 0};
    app.Run(0.1);
    EXPECT_NEAR(sign.LocalPosition().x, 500, 0.5f);
}

TEST_F(TrackTest, OneThatIsDoneWithGoesOnceItHasFaded) {
    // A Ref turns false when its object is destroyed; the fixture's plain references can't tell.
    const Ref<Object> held(sign);
    EXPECT_EQ(AlphaAt({0, 0, 10}), 1);
    track.DestroyAfterFade();
    app.Step(0.1);
    EXPECT_TRUE(held);
    app.Run(0.3);
    EXPECT_FALSE(held);
}

TEST_F(TrackTest, WithoutACameraNothingIsInSight) {
    DestroyNow(&Camera::Main()->object());
    EXPECT_EQ(AlphaAt({0, 0, 10}), 0);
}

}  // namespace
