/*
 * Drives actors over boxes in fixed steps and compares where they end with what speed, time and
 * geometry give. Each test builds its own scene, asks for a walk, a turn, a warp or a teleport,
 * runs the clock and reads the object's position. A walk asked for once goes on until another is
 * asked for, so most tests set a speed and just let time pass. Where something blocks the way, the
 * capsule's radius of 0.25 gives the place: a wall at z = 2 holds the body at 1.75.
 */
#include "game/characters/movement/actor_movement.h"

#include "tests/game/characters/movement/actor_body.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class ActorMovementTest : public ActorBodyTest {
public:
    static Vec3 Place(const ActorMovement& actor) { return actor.object().Position(); }
};

TEST_F(ActorMovementTest, LowStepsAreClimbedAndHighOnesStop) {
    MakeFloor();
    // The limit lies between 0.38, which is still climbed, and 0.45, which stops the body like a
    // wall.
    for (const float height : {0.05f, 0.15f, 0.3f, 0.38f, 0.45f, 0.8f}) {
        const Ref<Object> step = MakeBox("step", {-5, -1, 2}, {5, height, 100});
        ActorMovement& actor = MakeActor("actor", {0, 0, 0});
        Run(0.1);
        for (const float speed : {2.0f, 5.0f}) {
            // Both speeds use the same step, so the actor goes back to the start in front of it.
            actor.Teleport({0, 0, 0}, {});
            actor.MoveForward(speed);
            Run(2);
            if (height <= 0.4f) {
                EXPECT_NEAR(Place(actor).y, height, 0.01f);
                // Two seconds at 5 m/s make 10 m, with 1.75 m allowed for what the climb costs.
                EXPECT_NEAR(Place(actor).z, 2 * speed, 0.35f * speed) << height;
            } else {
                EXPECT_NEAR(Place(actor).y, 0, 0.01f) << height;
                EXPECT_NEAR(Place(actor).z, 1.75f, 0.02f) << height;
            }
            EXPECT_NEAR(Place(actor).x, 0, 1e-3);
        }
        // Otherwise the next step would stand inside this one, and the higher of the two would
        // decide.
        DestroyNow(step.Get());
        DestroyNow(&actor.object());
    }
}

TEST_F(ActorMovementTest, AWallStopsWhatGoesIntoItOnly) {
    MakeFloor();
    MakeBox("wall", {-100, 0, 2}, {100, 3, 3});
    ActorMovement& actor = MakeActor("actor", {0, 0, 0});
    actor.MoveAlongGround({0, 0, 3});
    Run(3);
    EXPECT_NEAR(Distance(Place(actor), {0, 0, 1.75f}), 0, 0.01f);
    // Only the part of the way that goes into the wall is lost: 1.5 m/s along it for 4 s still
    // gives x = 6.
    actor.MoveAlongGround({1.5f, 0, 3});
    Run(4);
    EXPECT_NEAR(Distance(Place(actor), {6, 0, 1.75f}), 0, 0.1f);
    // Nothing holds the body to the wall: one second at 1 m/s leads from 1.75 back to 0.75.
    actor.MoveAlongGround({0, 0, -1});
    Run(1);
    EXPECT_NEAR(Place(actor).z, 0.75f, 0.05f);
}

TEST_F(ActorMovementTest, ASlopeIsStoodOnAndWalkedAtFullSpeed) {
    Object& slope = MakeBox("slope", {-20, -2, -20}, {20, 0, 20});
    // The box now turns about the origin, with its upper face 1 m from there along its own up. An
    // actor at 1.1 m starts just above it.
    slope.SetPosition({0, 0, 0});
    slope.SetRotation(Quat::FromEuler({-30, 0, 0}));
    const Vec3 up = slope.Up(), ahead = slope.Forward();
    ActorMovement& actor = MakeActor("actor", up * 1.1f);
    Run(1);
    ASSERT_TRUE(actor.grounded());
    const Vec3 start = Place(actor);
    // A whole minute, so that even a slow slide down would add up to more than 2 mm.
    Run(60);
    EXPECT_NEAR(Distance(Place(actor), start), 0, 2e-3);

    for (const float speed : {2.0f, -2.0f}) {
        const Vec3 from = Place(actor);
        actor.MoveForward(speed);
        Run(3);
        // The 6 m are measured along the slope and not on the plan, up first and then back down.
        EXPECT_NEAR(Distance(Place(actor), from + ahead * (3 * speed)), 0, 0.15f);
    }
    // This replaces the walk backwards; were both kept, the height would change.
    actor.MoveRight(2);
    const float height = Place(actor).y;
    Run(3);
    EXPECT_NEAR(Place(actor).y, height, 0.02f);
}

TEST_F(ActorMovementTest, WhatIsTooSteepIsNoGround) {
    MakeFloor();
    Object& slope = MakeBox("slope", {-20, -2, -20}, {20, 0, 20});
    slope.SetPosition({0, 0, 2});
    slope.SetRotation(Quat::FromEuler({-70, 0, 0}));
    ActorMovement& actor = MakeActor("actor", {0, 0, 0});
    // Four seconds at 2 m/s would lead far up the slope if it counted as ground.
    actor.MoveForward(2);
    Run(4);
    EXPECT_LT(Place(actor).y, 0.4f);
    // The walk is ended first, so that only falling and sliding decide what follows.
    actor.MoveForward(0);
    actor.Teleport({0, 6, 4}, {});
    Run(0.5);
    EXPECT_FALSE(actor.grounded());
    Run(5);
    EXPECT_NEAR(Place(actor).y, 0, 0.02f);
}

TEST_F(ActorMovementTest, WhoeverStandsIsOnTheGroundInEveryFrameAndCanJump) {
    MakeFloor();
    ActorMovement& actor = MakeActor("actor", {0, 0, 0});
    Run(0.1);
    // Frames as long as a physics step, shorter and five times longer: being grounded may not
    // depend on how the two fall together.
    for (const double frame : {0.02, 1.0 / 60, 0.1}) {
        for (const float speed : {0.0f, 3.0f}) {
            for (int i = 0; i < 300; ++i) {
                // Turning at 1 rad/s while walking at 3 m/s makes a circle of 3 m radius, so the
                // actor never comes near the floor's edge.
                actor.RotateRight(1);
                actor.MoveForward(speed);
                app.Step(frame);
                ASSERT_TRUE(actor.grounded()) << i;
                ASSERT_NEAR(Place(actor).y, 0, 2e-3);
            }
        }
        actor.MoveByVelocity({0, 5, 0});
        float top = 0;
        // Two seconds are enough, as a jump at 5 m/s is over after 2 * 5 / 9.81, about 1.02 s.
        for (int i = 0; i < 100; ++i) {
            app.Step(kStep);
            top = std::max(top, Place(actor).y);
        }
        // The height of a throw, v * v / (2 * g), here about 1.27 m.
        EXPECT_NEAR(top, 5 * 5 / (2 * 9.81f), 0.1f);
        EXPECT_TRUE(actor.grounded());
    }
}

TEST_F(ActorMovementTest, AWarpArrivesExactlyInTheNextStep) {
    MakeFloor();
    ActorMovement& actor = MakeActor("actor", {0, 0, 0});
    Run(1);
    const Vec3 there{12.5f, 0, -7.25f};
    const Quat turned = Quat::AroundAxis(Vec3::Up(), 135);
    // This turn would add more than a degree in one step; the warp's rotation has to win over it.
    actor.RotateRight(1);
    actor.Warp(there, turned);
    app.Step(kStep);
    EXPECT_NEAR(Distance(Place(actor), there), 0, 1e-4);
    EXPECT_NEAR(AngleBetween(actor.object().Rotation(), turned), 0, 0.01f);
    Run(1);
    EXPECT_NEAR(Distance(Place(actor), there), 0, 1e-3);

    // In the air it only falls.
    actor.Warp({0, 50, 0}, {});
    app.Step(kStep);
    // One step of gravity: the speed grows by 9.81 * 0.02 first and then moves the body for 0.02
    // s, about 4 mm.
    EXPECT_NEAR(Distance(actor.Get<RigidBody>()->Position(), {0, 50 - 9.81f * kStep * kStep, 0}), 0, 1e-4);
}

TEST_F(ActorMovementTest, OnlyATeleportOutlastsAnotherContext) {
    MakeFloor();
    ActorMovement& actor = MakeActor("actor", {0, 0, 0});
    Run(0.1);
    actor.Warp({5, 0, 5}, {});
    // The warp still waits for the next step, and a change of context drops it.
    actor.SetContext(std::make_shared<ActorMovement::Context>());
    Run(0.1);
    EXPECT_NEAR(Distance(Place(actor), {0, 0, 0}), 0, 1e-3);

    actor.Teleport({5, 0, 5}, {});
    // Compared before any step has run, as a teleport acts at once.
    EXPECT_EQ(Place(actor), Vec3(5, 0, 5));
    const auto still = std::make_shared<ActorMovement::Context>();
    still->disableMovement = still->isKinematic = true;
    still->useGravity = false;
    actor.SetContext(still);
    // With movement disabled neither this warp nor the walk below shows. The teleport further down
    // works all the same.
    actor.Warp({9, 0, 9}, {});
    actor.MoveAlongGround({1, 0, 0});
    Run(1);
    EXPECT_EQ(Place(actor), Vec3(5, 0, 5));
    actor.Teleport({7, 0, 7}, {});
    Run(1);
    EXPECT_EQ(Place(actor), Vec3(7, 0, 7));
    // What was asked meanwhile is over, but for the way along the ground.
    still->disableMovement = still->isKinematic = false;
    // The test still shares the context with the actor, so clearing its flags works without
    // SetContext. The walk at 1 m/s then leads from x = 7 to 8, while the warp to 9 stays
    // forgotten.
    Run(1);
    EXPECT_NEAR(Distance(Place(actor), {8, 0, 7}), 0, 0.05f);
}

TEST_F(ActorMovementTest, TurnsKeepTheBodyUpright) {
    MakeFloor();
    ActorMovement& actor = MakeActor("actor", {0, 0, 0});
    // Only the part about the upright axis is used: 1 rad/s for a second is 57.3 degrees, and the
    // body doesn't tilt.
    actor.RotateByVelocity({1, 1, 1});
    Run(1);
    EXPECT_NEAR(AngleBetween(actor.object().Rotation(), Quat::AroundAxis(Vec3::Up(), 57.3f)), 0, 1.5f);
    EXPECT_NEAR(Distance(actor.object().Up(), Vec3::Up()), 0, 1e-4);
    EXPECT_THAT(TakeLog(LogLevel::Warning), IsEmpty());
    actor.RotateRight(9.5f);
    app.Step(kStep);
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("Exceeding maximum angular velocity. Trying: 9.5 Max: 7"));
}

TEST_F(ActorMovementTest, TheStepsOfAnAnimationMoveTheBodyIfItsContextLetsThem) {
    MakeFloor();
    ActorMovement& actor = MakeActor("actor", {0, 0, 0});
    auto& animator = Object::New("figure", &actor.object()).Add<Animator>();
    auto clips = std::make_shared<ClipSet>();
    clips->clips.push_back({"stroll", 1, {}});
    animator.clips = clips;
    std::shared_ptr<const AnimatorController> controller;
    ReadJson(Json::Parse(R"({"layers": [{"name": "Base", "states": [
                 {"name": "Stroll", "clip": "stroll", "velocity": [0, 0, 1.5], "turn": 20}]}]})"),
             controller);
    animator.SetController(controller);
    Run(2);
    // The state's turn of 20 degrees a second, for two seconds.
    EXPECT_NEAR(AngleBetween(actor.object().Rotation(), {}), 40, 2);
    // At 1.5 m/s the body goes 3 m along an arc of 40 degrees, whose ends are only about 2.94 m
    // apart.
    EXPECT_NEAR(Place(actor).Length(), 2.9f, 0.1f);
    const Vec3 from = Place(actor);
    actor.context->animationMovementEnabled = false;
    Run(1);
    EXPECT_NEAR(Distance(Place(actor), from), 0, 0.04f);
}

TEST_F(ActorMovementTest, APushUpwardsDoesntLast) {
    MakeFloor();
    ActorMovement& actor = MakeActor("actor", {0, 0, 0});
    Run(0.1);
    // Set on the rigid body, past the movement. A free body would be about 2.8 m up after the half
    // second; the actor has to be back on the floor.
    actor.Get<RigidBody>()->SetVelocity({0, 8, 0});
    Run(0.5);
    EXPECT_LT(Place(actor).y, 0.01f);
}

TEST_F(ActorMovementTest, MovingGroundCarriesWhoeverStandsOnIt) {
    Object& raft = MakeBox("raft", {-3, -1, -3}, {3, 0, 3});
    auto& floating = raft.Add<RigidBody>();
    floating.useGravity = false;
    floating.mass = 1000;
    ActorMovement& actor = MakeActor("actor", {0, 0, 2});
    Run(0.5);
    floating.SetVelocity({1, 0, 0});
    floating.SetAngularVelocity({0, 0.5f, 0});
    Run(2);
    // In the raft's own space the actor should still be at z = 2, although the raft has gone 2 m
    // and turned by about 57 degrees.
    const Vec3 onRaft = raft.ToLocal(Place(actor));
    EXPECT_NEAR(onRaft.x, 0, 0.15f);
    EXPECT_NEAR(onRaft.z, 2, 0.15f);
    EXPECT_NEAR(AngleBetween(actor.object().Rotation(), raft.Rotation()), 0, 3);
    // From here on the raft slides away below the actor, whose x stays.
    actor.context->usePlatformMovement = false;
    const Vec3 from = Place(actor);
    Run(1);
    EXPECT_NEAR(Place(actor).x, from.x, 0.05f);
}

TEST_F(ActorMovementTest, PeopleDontWalkThroughEachOther) {
    MakeFloor();
    ActorMovement& one = MakeActor("one", {0, 0, 0});
    // Slightly off the line, so that the walker isn't stopped by a perfectly straight meeting
    // alone.
    ActorMovement& other = MakeActor("other", {0.02f, 0, 3});
    const auto still = std::make_shared<ActorMovement::Context>();
    still->disableMovement = still->isKinematic = true;
    other.SetContext(still);
    one.MoveForward(2);
    for (int i = 0; i < 200; ++i) {
        app.Step(kStep);
        // Two radii make 0.5 m; 2 cm of overlap are allowed. In 4 s the walker could go 8 m, well
        // past the other at 3.
        ASSERT_GT(Distance(Place(one), Place(other)), 0.48f);
    }
    EXPECT_NEAR(Distance(Place(other), {0.02f, 0, 3}), 0, 1e-5);
}

}  // namespace
