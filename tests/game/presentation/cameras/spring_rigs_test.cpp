/*
 * Checks how the rig goes from one shot to the next: when it glides on its springs, when it cuts,
 * and where it comes to rest. Show asks for a shot as a line of a talk would; the app is then run
 * for long to see the resting place, or for a few short steps to tell a cut from a glide. Tests
 * with a bool loop run the same scene with and without the cause of the cut, and destroy the rig
 * after each round so that the next Enter starts afresh.
 */
#include "engine/physics/physics.h"
#include "engine/render/mesh.h"
#include "game/presentation/cameras/face_light.h"
#include "tests/game/presentation/cameras/camera_support.h"

using namespace engine;
using namespace game;

namespace {

class SpringRigsTest : public RigTest {
public:
    // The spot may be left out for shots that go by the actor alone.
    void Show(const char* actor, CamType type, const Object* spot = nullptr) {
        view->SetInfo(model.getActorByID(actor), spot, type);
    }
    // Needs MarkFace first, since it reads the target which that puts on the body.
    Vec3 Face(const std::string& actor) { return Body(actor).Get<FaceCamTarget>()->GetTarget(); }
};

TEST_F(SpringRigsTest, AMarkedFaceShowsWhereTheScreenHasRoom) {
    Enter();
    MarkFace("TOM");
    Show("TOM", CamType::FACE);
    for (const Vec2 place : {Vec2{0, 0}, Vec2{0.25f, 0}, Vec2{-0.3f, 0.1f}}) {
        model.SetFaceCamPosition(place.x, place.y);
        // Twenty seconds are far more than the springs need, so what is compared is the rest and
        // not the way there.
        app.Run(20, 0.05);
        EXPECT_NEAR(OnScreen(Face("TOM")).x, place.x, 0.01f);
        EXPECT_NEAR(OnScreen(Face("TOM")).y, place.y, 0.01f);
    }
    // The rig still stands at the marked place after the face was moved about the picture, so the
    // shift comes from turning alone.
    EXPECT_THAT(rig->Position(), Near(Body("TOM").Get<FaceCamTarget>()->GetPosition(), 0.01f));
    EXPECT_NEAR(camera->fieldOfView, 26, 0.1f);
}

TEST_F(SpringRigsTest, AnUnmarkedFaceIsSeenFromBeforeIt) {
    Enter();
    Body("TOM").SetLocalScale({1, 0.5f, 1});
    // With the scale of 0.5 the capsule is 2 * 0.5 = 1 m high in the world, which the look height
    // below relies on.
    Body("TOM").Add<CapsuleCollider>().height = 2;
    camera->fieldOfView = 30;
    Show("TOM", CamType::FACE);
    app.Step(0.02);
    EXPECT_EQ(camera->fieldOfView, 60) << "at once";
    app.Run(20, 0.05);
    EXPECT_THAT(rig->Position(), Near(Vec3(0, 1.6f, 11.25f), 0.01f));
    // Its look height is 0.8 of the capsule's: 0.8 m here.
    EXPECT_THAT(rig->Forward(), Near(Vec3(0, -0.8f, 0.75f).Normalized(), 0.01f));
}

TEST_F(SpringRigsTest, NobodyAndNothingComesBetweenTheCameraAndAFace) {
    Enter();
    MarkFace("TOM");
    const Vec3 marked = Body("TOM").Get<FaceCamTarget>()->GetPosition();
    // Also checks at each rest that the camera isn't inside the player: the point 1.5 m below it
    // must be over 0.4 m from their feet.
    const auto settle = [&] {
        app.Run(20, 0.05);
        EXPECT_GT(Distance(rig->Position() + Vec3{0, -1.5f, 0}, Body("PLAYER").Position()), 0.4f);
        return rig->Position();
    };
    Show("TOM", CamType::FACE);
    EXPECT_THAT(settle(), Near(marked, 0.02f));
    // The player comes and stands in the view; the camera looks from the other side.
    Body("PLAYER").SetPosition((marked + Face("TOM")) / 2 * Vec3{1, 0, 1});
    const Vec3 other = settle();
    // TOM stands at x = 0, so the other side is the same place with x negated.
    EXPECT_THAT(other, Near(marked * Vec3{-1, 1, 1}, 0.02f));
    // A wall stands there: it goes near enough.
    Wall({0, 1, 10.4f}, {20, 4, 0.1f});
    // The wall is 0.1 m thick about z = 10.4, so its side towards TOM is at 10.45 and the camera
    // has to come past that.
    EXPECT_GT(settle().z, 10.45f);
    EXPECT_FALSE(Physics::Instance().Linecast(rig->Position(), Face("TOM")));
}

TEST_F(SpringRigsTest, AWayThroughAWallIsCut) {
    for (const bool isWall : {false, true}) {
        Enter();
        MarkFace("TOM");
        const Vec3 before = rig->Position();
        Object& wall = Wall({0, 1, 9.2f}, {20, 6, 0.1f}).object();
        wall.SetActive(isWall);
        Show("TOM", CamType::FACE);
        app.Step(0.02);
        const Vec3 place = Body("TOM").Get<FaceCamTarget>()->GetPosition();
        // Both truths are compared, so the round without a wall must fail to arrive just as the
        // round with it must arrive. In one step of 0.02 s a glide gets less than 0.1 m from where
        // it began.
        EXPECT_EQ(Distance(rig->Position(), place) < 0.01f, isWall);
        EXPECT_EQ(Distance(rig->Position(), before) < 0.1f, !isWall);
        EXPECT_EQ(camera->fieldOfView == 26, isWall);
        DestroyNow(&wall);
        DestroyNow(rig.Get());
    }
}

TEST_F(SpringRigsTest, WhoIsPutElsewhereIsCutTo) {
    Enter();
    MarkFace("TOM");
    Show("TOM", CamType::FACE);
    app.Run(2, 0.02);
    Body("TOM").SetPosition({9, 0, -9});
    // A single step: the camera must follow a jump of the actor at once and not fly across the
    // scene.
    app.Step(0.02);
    EXPECT_THAT(rig->Position(), Near(Body("TOM").Get<FaceCamTarget>()->GetPosition(), 0.01f));
}

TEST_F(SpringRigsTest, ATurnThatWouldWhirlIsCut) {
    for (const bool isAside : {false, true}) {
        Enter(nullptr);
        // Whoever looks the same way as the player is seen from ahead of both.
        Body("TOM").SetPosition({6, 0, 12});
        Body("TOM").SetLocalEuler({0, isAside ? 0.0f : 180.0f, 0});
        MarkFace("TOM");
        Show("TOM", CamType::FACE);
        // Nine steps are too few for a glide to arrive, so being at the place by now means a cut.
        app.Run(0.18, 0.02);
        const Vec3 place = Body("TOM").Get<FaceCamTarget>()->GetPosition();
        EXPECT_EQ(Distance(rig->Position(), place) < 0.01f, isAside);
        DestroyNow(rig.Get());
    }
}

TEST_F(SpringRigsTest, ATurnToASpotsViewThatWouldWhirlIsCut) {
    for (const CamType type : {CamType::SIMPLE, CamType::STATIONARY})
        for (const bool isAside : {false, true}) {
            Enter(nullptr);
            const Vec3 place = rig->Position() + Vec3{1, 0, 0};
            Object& spot = Object::New("spot");
            spot.SetPosition(place);
            // The spot is only 1 m away in both rounds. The angle alone decides: 20 degrees are
            // glided, 90 are cut.
            spot.SetRotation(Quat::FromEuler({0, isAside ? 90.0f : 20.0f, 0}) * rig->Rotation());
            Show("TOM", type, &spot);
            app.Run(0.18, 0.02);
            EXPECT_EQ(Distance(rig->Position(), place) < 0.01f, isAside);
            DestroyNow(&spot);
            DestroyNow(rig.Get());
        }
}

TEST_F(SpringRigsTest, AWayOnWhichAPostHidesWhoIsShownIsCut) {
    for (const bool isPost : {false, true}) {
        Enter(nullptr);
        const Vec3 from = rig->Position(), to = from + Vec3{4, 0, 0};
        Object& spot = Object::New("spot");
        spot.SetPosition(to);
        // The point halfway along the camera's way, then halfway from there to TOM. So the post is
        // clear of the way itself but crosses the line of sight in its midst.
        const Vec3 middle = ((from + to) / 2 + Body("TOM").Position()) / 2;
        Object& post = Draw("tree", {middle.x, 1, middle.z}, {0.13f, 6, 0.13f});
        post.SetActive(isPost);
        Show("TOM", CamType::STATIONARY, &spot);
        app.Run(0.18, 0.02);
        EXPECT_EQ(Distance(rig->Position(), to) < 0.01f, isPost);
        DestroyNow(&post);
        DestroyNow(&spot);
        DestroyNow(rig.Get());
    }
}

TEST_F(SpringRigsTest, WhatPassesBetweenTwoLinesIsntShown) {
    Enter(nullptr);
    MarkFace("TOM");
    MarkFace("PLAYER");
    Show("TOM", CamType::FACE);
    app.Run(4, 0.02);
    const Vec3 place = rig->Position();
    const Quat rotation = rig->Rotation();
    // Compares with the rest taken above, which stays the same through all rounds, so small drifts
    // can't add up unseen.
    const auto still = [&](const char* when) {
        EXPECT_THAT(rig->Position(), Near(place, 0.01f)) << when;
        EXPECT_LT(AngleBetween(rig->Rotation(), rotation), 0.5f) << when;
    };
    for (const CamType type : {CamType::DEFAULT, CamType::FACE, CamType::FOLLOW}) {
        Show("PLAYER", type);
        // Three steps make 0.06 s, a gap between two lines. A change this short must not move the
        // camera at all.
        for (int i = 0; i < 3; ++i) {
            app.Step(0.02);
            still("while the script does something else");
        }
        Show("TOM", CamType::FACE);
        app.Run(0.5, 0.02);
        still("the next line");
    }
    // The same request left standing for 2 s does move it, so the rig waits and doesn't ignore the
    // shot.
    Show("PLAYER", CamType::DEFAULT);
    app.Run(2, 0.02);
    EXPECT_GT(Distance(rig->Position(), place), 1);
}

TEST_F(SpringRigsTest, NobodyStandsAtThePicturesEdge) {
    Enter(nullptr);
    MarkFace("TOM");
    const auto drawn = [&](const char* who) { return Body(who).Get<MeshRenderer>()->IsEnabled(); };
    // The bodies need a renderer of their own here, as being hidden is read from it.
    for (const char* who : {"TOM", "PLAYER"}) Body(who).Add<MeshRenderer>();
    // Right beside where the camera will be.
    Body("PLAYER").SetPosition(Body("TOM").Get<FaceCamTarget>()->GetPosition() * Vec3{1, 0, 1} + Vec3{0.9f, 0, 0});
    Show("TOM", CamType::FACE);
    app.Run(3, 0.02);
    EXPECT_FALSE(drawn("PLAYER"));
    EXPECT_TRUE(drawn("TOM"));
    // Neither between two lines.
    Show("PLAYER", CamType::DEFAULT);
    // The camera hasn't moved yet after one step, so the player must not flash up before it does.
    app.Step(0.02);
    EXPECT_FALSE(drawn("PLAYER"));
    app.Run(3, 0.02);
    EXPECT_TRUE(drawn("PLAYER")) << "once the camera is behind them";
}

TEST_F(SpringRigsTest, ASpotsViewTurnsAPartOfTheWayToTheFace) {
    Enter();
    Object& spot = Object::New("spot");
    spot.SetPosition({0, 2, 5});
    spot.SetLocalEuler({0, 90, 0});
    SimpleCam& simple = *rig->Get<SimpleCam>();
    for (const float part : {0.0f, 0.25f, 1.0f}) {
        simple.lookAtClamp = part;
        // Put there by hand, so that only the turning is left to judge.
        rig->SetPosition(spot.Position());
        Show("TOM", CamType::SIMPLE, &spot);
        app.Run(1.5, 0.02);
        const Quat towards = Quat::Look(Body("TOM").Position() - spot.Position());
        // The two views are about 90 degrees apart, so a part of 0.25 should turn the rig by some
        // 23 of them; 0 keeps the spot's view and 1 looks fully at TOM.
        EXPECT_LT(AngleBetween(rig->Rotation(), Slerp(spot.Rotation(), towards, part)), 0.5f) << part;
    }
    const Quat rotation = rig->Rotation();
    // The part is still 1 from the last round, so a rig that kept on following would turn visibly
    // here.
    Body("TOM").SetPosition({9, 0, 5});
    app.Run(1, 0.02);
    EXPECT_LT(AngleBetween(rig->Rotation(), rotation), 0.1f) << "it turns once";
    Show("TOM", CamType::SIMPLE, &spot);
    app.Run(1.5, 0.02);
    EXPECT_GT(AngleBetween(rig->Rotation(), rotation), 10) << "and anew for each line";
}

TEST_F(SpringRigsTest, RigsFollowTheBody) {
    Enter();
    Object& spot = Object::New("spot");
    spot.SetPosition({3, 2, 9});
    spot.SetLocalEuler({0, 200, 0});
    struct Case {
        CamType type;
        Vec3 place, ahead;
    };
    // TOM stands at z = 12 and looks towards lower z. The first shot is right above him and looks
    // down, the second is 1.5 m behind him and 0.2 m up, the third takes the spot's place and view
    // as they are.
    for (const Case& c :
         {Case{CamType::OBJECT, {0, 1.6f, 12}, {0, -1, 0}}, Case{CamType::FOLLOW, {0, 0.2f, 13.5f}, {0, -0.2f, -1.5f}},
          Case{CamType::STATIONARY, {3, 2, 9}, spot.Forward()}}) {
        Show("TOM", c.type, &spot);
        app.Run(20, 0.05);
        EXPECT_THAT(rig->Position(), Near(c.place, 0.01f)) << int(c.type);
        EXPECT_THAT(rig->Forward(), Near(c.ahead.Normalized(), 0.02f)) << int(c.type);
    }
}

TEST_F(SpringRigsTest, WhatHasNoFieldOfViewOfItsOwnKeepsTheOneItFinds) {
    for (const auto& [width, expected] : {std::pair{1280, 20}, {960, 26}}) {
        engine::Screen::Instance().Resize(width, 720);
        for (const CamType type : {CamType::OBJECT, CamType::FOLLOW}) {
            Enter(nullptr);
            MarkFace("TOM");
            Show("TOM", CamType::FACE);
            app.Run(2, 0.02);
            // The shot of the face has brought its own value, so another is set by hand to tell
            // what is kept from what a shot brings along.
            camera->fieldOfView = 20;
            Show("TOM", type);
            app.Run(5, 0.02);
            EXPECT_NEAR(camera->fieldOfView, expected, 0.5f) << width << " " << int(type);
            DestroyNow(rig.Get());
        }
    }
}

TEST_F(SpringRigsTest, AFaceIsLitWhileItIsShown) {
    Enter(nullptr);
    MarkFace("TOM");
    auto& sun = Object::New("sun").Add<Light>();
    sun.strength = 2;
    // A child of the body with its own renderer, to see that the change of layer reaches what
    // hangs below TOM.
    Object& skin = Object::New("skin", &Body("TOM"));
    skin.Add<MeshRenderer>();
    // Lies flat above TOM like a roof, its lower side at 4.5 m.
    Wall({0, 5, 12}, {9, 1, 9});
    const auto* light = rig->GetBelow<FaceLight>()->Get<Light>();
    // Each round turns the light on and off again, so the later rounds also show that nothing is
    // left over from the one before.
    for (const CamType talk : {CamType::FACE, CamType::STATIONARY, CamType::SIMPLE}) {
        Show("TOM", talk);
        app.Run(2, 0.02);
        EXPECT_TRUE(light->IsOn());
        EXPECT_GT(light->strength, sun.strength) << "else the sun shines in its place";
        EXPECT_LT(camera->shadowDistance, sun.shadowDistance) << "near shadows are sharp";
        // The face has a layer of its own while it is shown, so both the light's mask and the
        // camera have to include it, else it would be unlit or not drawn.
        EXPECT_TRUE(light->mask & (1u << skin.Layer()));
        EXPECT_TRUE(camera->Sees(skin.Layer()));
        // A positive product means that the light shines the way the camera looks at the face and
        // not from behind it.
        EXPECT_GT(Dot(light->object().Forward(), Face("TOM") - camera->object().Position()), 0) << "from before it";
        Show("PLAYER", CamType::DEFAULT);
        app.Run(2, 0.02);
        EXPECT_FALSE(light->IsOn());
        EXPECT_GE(camera->shadowDistance, sun.shadowDistance);
        // Back on the layer it had, or it would stay apart from the other things after the talk.
        EXPECT_EQ(skin.Layer(), 0);
    }
}

}  // namespace
