/*
 * Sends people to places and checks in each frame how they get there, not only where they end.
 * Walls and tables that ways should lead round are placed before MakeWays; a walker then gets its
 * destination through navInfo. Walk steps the game until that reports the way complete and calls a
 * look after each frame, where paces, distances and facing are judged. FollowTest keeps a follower
 * beside a leader who may move, change or vanish, and NavCommonTest asks a way its questions
 * without anybody walking it.
 */
#include "engine/core/clock.h"
#include "engine/device/input.h"
#include "engine/navigation/nav_agent.h"
#include "engine/render/camera.h"
#include "game/characters/movement/click_controller.h"
#include "game/characters/movement/engaged_in_place.h"
#include "game/characters/movement/nav_animation.h"
#include "game/characters/movement/nav_follow.h"
#include "game/characters/movement/nav_hybrid.h"
#include "game/characters/movement/nav_move_to_final_position.h"
#include "game/characters/movement/nav_raw.h"
#include "tests/game/characters/people_on_foot.h"

using namespace engine;
using namespace game;

namespace {

class WalkingTest : public PeopleOnFootTest {
public:
    /// Seconds until it is there, looking at it each frame; 30 if it never is.
    double Walk(INav& walker, const std::function<void()>& look = [] {}) {
        // The look runs before the check, so it sees the last frame too. As 30 is above each bound
        // in the tests, a walker that never arrives fails them.
        for (int frame = 0; frame < 30 * 60; ++frame) {
            app.Step();
            look();
            if (walker.navInfo().complete()) return frame / 60.0;
        }
        return 30;
    }
};

TEST_F(WalkingTest, ABodyTurnsFirstThenWalksRoundATableWhereItLooks) {
    // It lies across the straight way to the target, which is behind the walker at first.
    MakeBox("table", {-1.5f, 0, -2}, {1.5f, 0.7f, -1});
    MakeWays();
    auto& walker = MakeWalker<NavHybrid>("walker", {0, 0, 0});
    const Object& body = walker.object();
    walker.navInfo().NavigateTo({0.3f, 0, -6});
    Vec3 last = body.Position();
    float lastPace = 0, furthest = 0;
    const double time = Walk(walker, [&] {
        const Vec3 place = body.Position(), step = place - last;
        // Metres in one frame of 1/60 s, as metres a second.
        const float pace = step.Length() * 60;
        // As far as its figure shows.
        EXPECT_LT(pace, 2.1f);
        EXPECT_LT(std::abs(pace - lastPace), 0.9f) << "at " << place.x << " " << place.z;
        // Below 0.3 m/s a step is too short to tell a direction by.
        if (pace > 0.3f) EXPECT_LT(AngleBetween(step, body.Forward()), 10) << "at " << place.x << " " << place.z;
        // While the figure takes no step the body may not slide. The frame before must have been
        // still as well, since the last bit of a stop is allowed.
        if (walker.GetAnimatorContext()->moveY == 0 && lastPace == 0) EXPECT_NEAR(pace, 0, 0.01);
        furthest = std::max(furthest, std::abs(place.x));
        last = place;
        lastPace = pace;
    });
    EXPECT_LT(time, 9);
    // The table ends at 1.5 m and a body has a radius of 0.25, so passing its end leads out to
    // about 1.75.
    EXPECT_GT(furthest, 1.7f);
    EXPECT_LT(Apart(body.Position(), {0.3f, 0, -6}), 0.21f);
    app.Run(0.1);
    last = body.Position();
    app.Run(0.5);
    EXPECT_NEAR(Distance(body.Position(), last), 0, 1e-3) << "it stands";
}

TEST_F(WalkingTest, FarWaysAreRunAfterAWhileAndNoFasterThanAllowed) {
    MakeWays();
    // The way is 22 m long. A run distance of 5 lets the walker run at 6 m/s; a speed limit of 1
    // keeps it at 2, and so does a run distance of 25, longer than the way. A limit of 0 stands
    // for none.
    for (const auto& [limit, distance, fastest] :
         {std::tuple(0.0f, 5.0f, 6.0f), std::tuple(1.0f, 5.0f, 2.0f), std::tuple(0.0f, 25.0f, 2.0f)}) {
        auto& walker = MakeWalker<NavHybrid>("walker", {0, 0, -11});
        walker.speedLimit = limit;
        walker.SetRunDistance(distance);
        walker.navInfo().NavigateTo({0, 0, 11});
        float pace = 0, first = 0;
        Vec3 last = walker.object().Position();
        const double begin = Clock::Instance().GameTime();
        Walk(walker, [&] {
            pace = std::max(pace, Distance(walker.object().Position(), last) * 60);
            // Keeps the highest pace of the first second, which must still be a walk even where
            // running follows.
            if (Clock::Instance().GameTime() < begin + 1) first = pace;
            last = walker.object().Position();
        });
        EXPECT_NEAR(pace, fastest, 0.3) << limit << " " << distance;
        EXPECT_LT(first, 2.1f);
        DestroyNow(&walker.object());
    }
}

TEST_F(WalkingTest, WhoIsPutElsewhereGoesOnFromThere) {
    MakeBox("wall", {-8, 0, 3}, {12, 2, 3.2f});
    MakeWays();
    auto& walker = MakeWalker<NavHybrid>("walker", {5, 0, 0});
    walker.navInfo().NavigateTo({5, 0, 6});
    app.Run(1);
    // Now beyond the wall, 4 m from the target. Going on along the old way, round the wall's end
    // at x = -8, would take far longer than 5 s.
    walker.object().Get<ActorMovement>()->Teleport({5, 0, 10}, {});
    EXPECT_LT(Walk(walker), 5);
    EXPECT_LT(Apart(walker.object().Position(), {5, 0, 6}), 0.21f);
}

TEST_F(WalkingTest, WhereNoWayLeadsABodyStopsAsNearAsItGets) {
    MakeBox("wall", {-12, 0, 3}, {12, 2, 3.2f});
    MakeWays();
    auto& walker = MakeWalker<NavHybrid>("walker", {0, 0, 0});
    // Behind the wall, on its top, and far off in the air: none can be reached, yet the way has to
    // count as complete at the nearest place.
    for (const Vec3& target : {Vec3(0, 0, 8), Vec3(2, 1.9f, 3), Vec3(1, 9, 30)}) {
        walker.navInfo().NavigateTo(target);
        EXPECT_LT(Walk(walker), 8) << target.z;
        app.Run(0.3);
        EXPECT_EQ(walker.GetAnimatorContext()->moveY, 0) << "it doesn't walk against the wall";
        EXPECT_NEAR(walker.object().Position().z, 2.6f, 0.25);
    }
}

TEST_F(WalkingTest, TwoWhoMeetWalkRoundEachOther) {
    MakeWays();
    // Head on, slightly beside each other, and across.
    for (const auto& [from, to] :
         {std::pair(Vec3(0, 0, 5), Vec3(0, 0, -5)), {{0.2f, 0, 5}, {0.1f, 0, -5}}, {{5, 0, 0}, {-5, 0, 0}}}) {
        // The first always goes from z = -5 to 5; the other comes towards it, a little beside it,
        // or from the right.
        auto &one = MakeWalker<NavHybrid>("one", {0, 0, -5}), &other = MakeWalker<NavHybrid>("other", from);
        one.navInfo().NavigateTo({0, 0, 5});
        other.navInfo().NavigateTo(to);
        float nearest = INFINITY;
        const auto look = [&] {
            nearest = std::min(nearest, Apart(one.object().Position(), other.object().Position()));
        };
        EXPECT_LT(Walk(one, look), 10);
        // Counts only what the other still needs after the first has arrived.
        EXPECT_LT(Walk(other), 5);
        EXPECT_GT(nearest, 0.5f) << "their bodies don't touch";
        DestroyNow(&one.object());
        DestroyNow(&other.object());
    }
}

TEST_F(WalkingTest, ABodyStopsBeforeWhomItIsSentTo) {
    MakeWays();
    const Object& other = MakeWalker<EngagedInPlace>("other", {0, 0, 4}).object();
    auto& walker = MakeWalker<NavHybrid>("walker", {0, 0, 0});
    // Only 0.25 m from the other's middle, so inside the body there. The walker has to stop
    // earlier, about 0.65 m away.
    walker.navInfo().NavigateTo({0, 1.2f, 3.75f});
    EXPECT_LT(Walk(walker), 5);
    app.Run(0.5);
    EXPECT_NEAR(Apart(walker.object().Position(), other.Position()), 0.65f, 0.2);
    EXPECT_NEAR(Distance(other.Position(), {0, 0, 4}), 0, 0.01) << "nobody is pushed";
}

TEST_F(WalkingTest, TheLastApproachTakesAsLongAsTheTurn) {
    MakeWays();
    auto& walker = MakeWalker<NavMoveToFinalPosition>("walker", {0, 0, 0});
    Object& body = walker.object();
    // A child in the place of the visible figure: the body may be set to the spot at once if the
    // child is held back and glides after it.
    Object& figure = Object::New("figure", &body);
    // The turn goes at 180 degrees a second, so 90 take half a second whichever the side. With no
    // turn the approach has no time at all.
    for (const auto& [turn, seconds] : {std::pair(0.0f, 0.0f), std::pair(180.0f, 1.0f), std::pair(-90.0f, 0.5f)}) {
        const Quat facing = body.Rotation() * Quat::FromEuler({0, turn, 0});
        const Vec3 spot = body.Position() + Vec3(0.2f, 0, 0);
        walker.navInfo().NavigateTo(spot, facing);
        // A request holds only from another frame on, so Engage would otherwise know nothing of
        // it.
        app.Step();
        walker.Engage();
        EXPECT_NEAR(walker.timeToTarget(), seconds, 1e-3);
        // Even an approach of 0 s isn't complete before a step has run.
        EXPECT_FALSE(walker.complete());
        Vec3 last = figure.Position();
        double time = 0;
        // 1.5 s, longer than the longest turn, so the end is also watched at rest.
        for (int frame = 0; frame < 90; ++frame) {
            app.Step();
            if (!walker.complete()) time += 1 / 60.0;
            EXPECT_LT(Distance(figure.Position(), last) * 60, 1.05f) << "what one sees never jumps";
            last = figure.Position();
        }
        EXPECT_NEAR(time, seconds, 0.05);
        EXPECT_NEAR(Distance(body.Position(), spot), 0, 1e-3);
        EXPECT_NEAR(AngleBetween(body.Rotation(), facing), 0, 0.1);
        // In the end the figure is back at its place in the body, ready for the next round.
        EXPECT_NEAR(Distance(figure.LocalPosition(), {}), 0, 1e-4);
    }
}

TEST_F(WalkingTest, TheEndOfAnApproachSurvivesWhoeverTakesOverRightThen) {
    MakeWays();
    auto& walker = MakeWalker<NavMoveToFinalPosition>("walker", {0, 0, 0});
    walker.navInfo().NavigateTo({0.2f, 0, 0}, Quat());
    app.Step();
    walker.Engage();
    while (!walker.complete()) app.Step();
    // A change of controller drops a warp that still waits, so the body must already be at its end
    // when complete first says so.
    walker.object().Get<ActorControllerCrossbar>()->SetController(nullptr);
    app.Run(0.1);
    EXPECT_NEAR(walker.object().Position().x, 0.2f, 1e-3);
}

class FollowTest : public WalkingTest {
public:
    // The members below come first: the leader's body and the follower stand there before the ways
    // are made.
    FollowTest() {
        MakeWays();
        leader->sceneObject = &leaderBody;
    }
    void Follow() {
        follower.Follow(leader);
        // Long enough for the nearly 8 m to the leader's side at a walk.
        app.Run(6);
    }
    Vec3 Place() const { return follower.object().Position(); }

    Object& leaderBody = MakePerson("leader", {0, 0, 0});
    std::shared_ptr<ActorVO> leader = std::make_shared<ActorVO>();
    NavFollow& follower = MakeWalker<NavFollow>("follower", {-5, 0, -5});
};

TEST_F(FollowTest, AFollowerStopsAtTheLeadersSide) {
    Follow();
    // The leader stands at the origin, and its side is 1 m along x.
    EXPECT_LT(Apart(Place(), {1, 0, 0}), 0.81f);
    const Vec3 place = Place();
    app.Run(1);
    EXPECT_NEAR(Distance(Place(), place), 0, 1e-3);
    EXPECT_EQ(follower.GetAnimatorContext()->moveY, 0);

    // Null ends the following, so the leader's new place draws nobody.
    follower.Follow(nullptr);
    leaderBody.SetPosition({5, 0, 5});
    app.Run(1);
    EXPECT_NEAR(Distance(Place(), place), 0, 1e-3);
}

TEST_F(FollowTest, AFollowerKeepsUpAndItsFeetGoWithIt) {
    Follow();
    // Slower than a walk of 2 m/s, so that the follower can keep up without running all the time.
    leaderBody.Get<ActorMovement>()->MoveAlongGround({0, 0, 1.8f});
    Vec3 last = Place();
    float lastPace = 0, shown = 0;
    for (int frame = 0; frame < 6 * 60; ++frame) {
        if (frame == 5 * 60) leaderBody.Get<ActorMovement>()->MoveAlongGround({});
        app.Step();
        const float pace = Distance(Place(), last) * 60;
        EXPECT_LT(std::abs(pace - lastPace), 0.6f) << "at " << Place().z;
        // Up to 1, moveY stands for as much of 2 m/s, and what is above it adds 5 m/s each: 1.5
        // gives 2 + 2.5 = 4.5. The value is from the frame before, as shown is only renewed below.
        EXPECT_NEAR(pace, 2 * std::min(shown, 1.0f) + 5 * std::max(shown - 1, 0.0f), 0.6f) << "at " << Place().z;
        lastPace = pace;
        shown = follower.GetAnimatorContext()->moveY;
        last = Place();
        // The first second is left out, since the follower needs time to set off.
        if (frame > 60) EXPECT_LT(Apart(Place(), leaderBody.Position()), 3.5f);
        EXPECT_GT(Apart(Place(), leaderBody.Position()), 0.49f);
    }
}

TEST_F(FollowTest, AFollowerTakesUpTheLeadersNewBody) {
    Follow();
    // The new body is entered before the old one goes, and the follower has to look it up anew
    // instead of keeping the first.
    leader->sceneObject = &MakePerson("other body", {6, 0, 6});
    DestroyNow(&leaderBody);
    app.Run(7);
    EXPECT_LT(Apart(Place(), {7, 0, 6}), 0.81f);
    // No new body this time. Nothing is compared here or after leader is cleared; the game only
    // has to go on running.
    DestroyNow(leader->sceneObject.Get());
    app.Run(0.5);
    leader = nullptr;
    app.Run(0.5);
}

TEST_F(WalkingTest, TheSimpleControllersGetThereToo) {
    MakeWays();
    Object &one = MakePerson("straight", {0, 0, 0}), &other = MakePerson("shown", {-5, 0, 0});
    one.Add<NavRaw>();
    other.Add<NavAnimation>();
    auto& straight = Take<NavRaw>(one);
    straight.navInfo().NavigateTo({3, 0, 3});
    EXPECT_LT(Walk(straight), 4);
    // A figure that steps by itself is missing here.
    auto& shown = Take<NavAnimation>(other);
    shown.navInfo().NavigateTo({-5, 0, 5});
    // Only the figure's values are looked at, as here the body would be moved by the steps of its
    // animation.
    app.Run(0.1);
    EXPECT_NEAR(shown.GetAnimatorContext()->moveY, 1, 1e-3);
    shown.navInfo().NavigateTo({-9, 0, 0});
    app.Run(0.1);
    // The new target lies to the left, so the figure stops stepping and turns first; a negative
    // spin is to the left.
    EXPECT_EQ(shown.GetAnimatorContext()->moveY, 0);
    EXPECT_LT(shown.GetAnimatorContext()->spin, 0);
}

TEST_F(WalkingTest, APressSendsTheBodyThere) {
    MakeWays();
    auto& walker = MakeWalker<NavHybrid>("walker", {0, 0, 0});
    walker.object().Add<ClickController>();
    Object& eye = Object::New("eye");
    eye.SetTag("MainCamera");
    eye.SetPosition({3, 10, 3});
    // The view goes straight down, so up can't serve as the upper edge of the picture and forward
    // takes its place.
    eye.LookAt({3, 0, 3}, Vec3::Forward());
    const auto& camera = eye.Add<Camera>();
    app.Step();
    // The press is aimed by projecting the point on the ground, so the test doesn't depend on the
    // size of the screen.
    const Vec3 middle = camera.WorldToScreen({3, 0, 3});
    Input::Instance().FeedTouch({.id = -1, .phase = Touch::Phase::Began, .position = middle.XY()});
    app.Step();
    // The press is taken up in one step, and the request it makes gets another frame to come into
    // force.
    app.Step();
    EXPECT_NEAR(Apart(walker.navInfo().dest(), {3, 0, 3}), 0, 0.05);
    EXPECT_TRUE(walker.navInfo().useRotation());
}

class NavCommonTest : public WalkingTest {
public:
    NavCommonTest() { MakeWays(); }
    Object& body = Object::New("body");
    // Made from body and so declared below it. No controller is here, so the way only answers and
    // nothing moves.
    NavCommon way{body.Add<NavAgent>()};
};

TEST_F(NavCommonTest, ARequestHoldsFromTheNextQuestionOfAnotherFrame) {
    way.NavigateTo({0, 0, 3});
    EXPECT_FALSE(way.complete());
    EXPECT_NEAR(way.distance(), 3, 0.1);
    // So near that it would be complete at once. But this frame's questions were answered for the
    // old target, and that answer holds until the next frame.
    way.NavigateTo({0.1f, 0, 0});
    EXPECT_FALSE(way.complete()) << "it isn't known yet";
    EXPECT_NEAR(way.distance(), 3, 0.1);
    app.Step();
    EXPECT_TRUE(way.complete());
    // Of two in a frame the later one counts.
    way.NavigateTo({0, 0, 3}, Quat());
    // Replaces the whole request above, also its rotation, which is why useRotation is false in
    // the end.
    way.NavigateTo({0, 0, 4});
    app.Step();
    EXPECT_NEAR(way.distance(), 4, 0.1);
    EXPECT_FALSE(way.useRotation());
}

TEST_F(NavCommonTest, ThePlaceIsFoundOnTheGroundAndWhereOneCanWalk) {
    // Placed after MakeWays, so the ways still lead through it: the destination lies on the floor,
    // while the raw one is put on the seat at 0.5.
    MakeBox("chair", {4, 0, 4}, {5, 0.5f, 5});
    auto& zone = Object::New("zone").Add<BoxCollider>();
    // Reaches up to y = 0.4 and so encloses the next point, which must still come down to the
    // floor.
    zone.size = {30, 0.8f, 30};
    zone.isTrigger = true;
    way.NavigateTo({4.5f, 0.9f, 4.5f});
    EXPECT_NEAR(Distance(way.dest(), {4.5f, 0, 4.5f}), 0, 0.1);
    EXPECT_NEAR(way.GroundedRawDest().y, 0.5f, 1e-3);
    app.Step();
    way.NavigateTo({2, 0.3f, 2});
    // The answer isn't needed; asking makes the way take up the new request before the raw
    // destination is read.
    way.complete();
    EXPECT_NEAR(way.GroundedRawDest().y, 0, 1e-3) << "people don't stand on what they walk through";
    app.Step();
    way.NavigateTo({2, 5, 2});
    way.complete();
    // Five metres up there is no ground near enough below, so the point stays as it was given.
    EXPECT_EQ(way.GroundedRawDest(), Vec3(2, 5, 2));
}

TEST_F(NavCommonTest, AnglesTellTheSideAndTablesTheSpeed) {
    way.NavigateTo({3, 0, 0});
    // Measured from where the body looks, to the right as positive: x lies 90 degrees to the right
    // of z. Turned by 135, the body has it at 90 - 135 = -45.
    EXPECT_NEAR(way.angle(), 90, 1);
    body.SetRotation(Quat::FromEuler({0, 135, 0}));
    EXPECT_NEAR(way.angle(), -45, 1);

    // Between two rows the speed is interpolated, so 3 lies halfway from 1 to 3 and gives 2.
    // Outside the table the end rows hold. The doubled row is a span of no width, which may not
    // spoil the value at 2.
    constexpr NavCommon::SpeedStep steps[] = {{1, 0.5f}, {2, 1}, {2, 1}, {4, 3}};
    for (const auto& [value, speed] : {std::pair(0.0f, 0.5f), {1.0f, 0.5f}, {1.5f, 0.75f}, {2.0f, 1.0f}, {3.0f, 2.0f},
                                       {4.0f, 3.0f}, {9.0f, 3.0f}})
        EXPECT_FLOAT_EQ(NavCommon::GetSpeed(steps, value), speed) << value;
    // The argument is a share of the way and not metres: half of 3 m is 1.5.
    EXPECT_NEAR(Distance(way.GetPositionOnPath(0.5f), {1.5f, 0, 0}), 0, 0.1);
}

TEST_F(NavCommonTest, AnotherBodyTakesOverWhatWasAskedLast) {
    // A second way on the same body, made from an obstacle instead of an agent.
    NavCommon other(body.Add<NavObstacle>());
    way.closeEnoughToEnd = 0.8f;
    way.NavigateTo({2, 0, 2}, Quat::FromEuler({0, 90, 0}));
    // Takes over the target, the rotation and the distance that counts as arrived.
    other.Merge(way);
    EXPECT_EQ(other.RawDest(), Vec3(2, 0, 2)) << "even if nobody has asked about it yet";
    EXPECT_TRUE(other.useRotation());
    EXPECT_EQ(other.closeEnoughToEnd, 0.8f);
}

}  // namespace
