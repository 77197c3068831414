/*
 * Measures, as angles between directions, how an EyeController poses the eyes, head and lids of a
 * loaded person. The fixture moves and turns the person, and Put gives the target a place in the
 * person's own frame. The tests then run simulated time before they measure, so the pose can
 * settle.
 */
#include "engine/animation/eye_controller.h"

#include "engine/animation/body_parts.h"
#include "engine/assets/resources.h"
#include "engine/models/model.h"
#include "tests/support/engine_test.h"

using namespace engine;

namespace {

class EyeControllerTest : public EngineTest {
public:
    EyeControllerTest() {
        Resources::Instance().LoadModel("world/people/female")->Instantiate(&person);
        person.SetPosition({3, 0, 2});
        person.SetLocalEuler({0, 70, 0});
        eyes.looksAtTarget = true;
        eyes.lookAtAmount = 1;
        app.Step(0.1);
    }
    /// Puts the target somewhere in the person's own frame.
    void Put(Vec3 place) {
        target.SetPosition(person.ToWorld(place));
        eyes.target = target;
    }
    float EyesOff() const {
        const Object& eye = *FindPart(person, "EyeLeft");
        return AngleBetween(eye.Forward(), target.Position() - eye.Position());
    }
    float HeadTurn() const { return AngleBetween(FindPart(person, "Head")->Forward(), person.Forward()); }

    Object& person = Object::New("person");
    Object& target = Object::New("target");
    // Added before the constructor's body loads the model, so the body parts don't exist yet at
    // this point.
    EyeController& eyes = person.Add<EyeController>();
};

TEST_F(EyeControllerTest, EyesMeetTheTargetAndTheHeadFollows) {
    for (const Vec3 place : {Vec3{2, 1.5f, 2}, Vec3{-2, 1.5f, 2}, Vec3{0, 2.4f, 2}, Vec3{0.3f, 0.8f, 2}}) {
        Put(place);
        app.Run(2, 1.0 / 60);
        EXPECT_LT(EyesOff(), 4) << place.x << ", " << place.y;
    }
    // About 63 degrees to the side (2 across, 1 ahead), enough that the head has to turn as well
    // as the eyes.
    Put({2, 1.5f, 1});
    app.Run(2, 1.0 / 60);
    EXPECT_GT(HeadTurn(), 25);
    // Nothing adds up, though nobody else poses the head.
    const float turned = HeadTurn();
    app.Run(10, 1.0 / 60);
    EXPECT_NEAR(HeadTurn(), turned, 1);
    EXPECT_LT(HeadTurn(), 60);
}

TEST_F(EyeControllerTest, WhatIsBehindOrFarOffIsLeftAlone) {
    // The second place is only 17 degrees to the side but about 21 units away, so distance alone
    // must rule it out.
    for (const Vec3 place : {Vec3{-0.5f, 1.5f, -2}, Vec3{6, 1.5f, 20}}) {
        // Turning the head first shows that it comes back, not merely that it stayed.
        Put({2, 1.5f, 1});
        app.Run(2, 1.0 / 60);
        Put(place);
        app.Run(2, 1.0 / 60);
        EXPECT_LT(HeadTurn(), 2);
    }
    Put({2, 1.5f, 1});
    app.Run(2, 1.0 / 60);
    DestroyNow(&target);
    app.Run(2, 1.0 / 60);
    EXPECT_LT(HeadTurn(), 2);
}

TEST_F(EyeControllerTest, APersonIsLookedInTheFace) {
    Resources::Instance().LoadModel("world/people/male")->Instantiate(&target);
    Put({0, 0, 1.5f});
    app.Run(2, 1.0 / 60);
    // The target's own position is at its feet, so EyesOff would measure the wrong angle here.
    const Object& eye = *FindPart(person, "EyeLeft");
    EXPECT_LT(AngleBetween(eye.Forward(), FindPart(target, "Eyes")->Position() - eye.Position()), 5);
}

TEST_F(EyeControllerTest, EyesBlinkNowAndThen) {
    Put({0, 1.5f, 3});
    const Object& lid = *FindPart(person, "UpperLidLeft");
    int blinks = 0, closedFrames = 0;
    bool wasClosed = false;
    for (int i = 0; i < 60 * 60; ++i) {
        app.Step(1.0 / 60);
        const bool isClosed = AngleBetween(lid.LocalRotation(), Quat()) > 25;
        // Counts the change from open to closed, so a lid shut for six frames is one blink.
        blinks += isClosed && !wasClosed;
        closedFrames += isClosed;
        wasClosed = isClosed;
    }
    EXPECT_GT(blinks, 8);
    EXPECT_LT(blinks, 40);
    EXPECT_LT(closedFrames, blinks * 10);
}

}  // namespace
