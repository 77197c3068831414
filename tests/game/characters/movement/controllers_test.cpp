/*
 * Checks how several controllers share one body through its crossbar. A controller registers and
 * receives its contexts; once it is set as the current one, its requests are let through and its
 * contexts are those of the movement and the animation. Requests of the others have no effect. On
 * this rest the tests of standing controllers, which turn or hold the body and pass on animations,
 * and those of the keyboard ones, which walk and jump.
 */
#include "engine/device/input.h"
#include "game/characters/movement/engaged_in_place.h"
#include "game/characters/movement/keyboard_controllers.h"
#include "game/characters/movement/movement_disabled.h"
#include "tests/game/characters/movement/actor_body.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// A controller that does nothing by itself.
class Idle : public Component {};

class ControllersTest : public ActorBodyTest {
public:
    // The members below are made before this runs, so the actor already stands on its floor and
    // gets a moment to settle.
    ControllersTest() { Run(0.1); }

    template <class T>
    T& Add() {
        T& controller = body.Add<T>();
        // One step lets the component start. Those that drive the body register with the crossbar
        // by then, which is why tests can make them current right away.
        Run(kStep);
        return controller;
    }
    Vec3 Place() const { return body.Get<RigidBody>()->Position(); }

    // The order matters from here down: each member is taken from one above it, the body from the
    // mover and the rest from the body.
    Object& floor = MakeFloor();
    ActorMovement& mover = MakeActor("actor", {0, 0, 0});
    Object& body = mover.object();
    ActorControllerCrossbar& crossbar = *body.Get<ActorControllerCrossbar>();
    ActorAnimation& animation = *body.Get<ActorAnimation>();
};

TEST_F(ControllersTest, OnlyTheCurrentControllerMovesTheBody) {
    Component &first = Add<Idle>(), &second = Add<Idle>();
    const auto firstContexts = crossbar.RegisterController(&first);
    const auto secondContexts = crossbar.RegisterController(&second);
    // Asks for 2 m/s during 0.1 s, about 0.2 m, and tells by half of that whether the request got
    // through. The zero request and the short run after it bring the body to rest for the next
    // call.
    const auto moves = [&](const Component* controller) {
        const Vec3 from = Place();
        crossbar.MoveAlongGround(controller, {0, 0, 2});
        Run(0.1);
        crossbar.MoveAlongGround(controller, {});
        Run(0.04);
        return Distance(Place(), from) > 0.1f;
    };
    // As long as nobody is current, nobody may ask.
    EXPECT_TRUE(moves(nullptr));
    EXPECT_FALSE(moves(&first));
    EXPECT_EQ(crossbar.GetControllerName(), "");

    crossbar.SetController(&first);
    EXPECT_EQ(crossbar.GetControllerName(), "Idle");
    // The very same object and not a copy, so what a controller changes in its context later holds
    // at once.
    EXPECT_EQ(mover.context, firstContexts.movementContext);
    EXPECT_EQ(animation.context, firstContexts.animatorContext);
    EXPECT_TRUE(moves(&first));
    EXPECT_FALSE(moves(&second));
    // Null is a caller like the others: it gets through only while nobody is current.
    EXPECT_FALSE(moves(nullptr));
    crossbar.SetController(&second);
    EXPECT_FALSE(moves(&first));
    EXPECT_TRUE(moves(&second));
    EXPECT_EQ(mover.context, secondContexts.movementContext);

    crossbar.SetController(nullptr);
    EXPECT_TRUE(moves(nullptr));
    // Without a controller the movement doesn't keep the context of the last one.
    EXPECT_NE(mover.context, secondContexts.movementContext);
}

TEST_F(ControllersTest, AnotherControllerDropsAWarpTheSameOneDoesnt) {
    Component &first = Add<Idle>(), &second = Add<Idle>();
    crossbar.RegisterController(&first);
    crossbar.RegisterController(&second);
    crossbar.SetController(&first);
    crossbar.Warp(&first, {3, 0, 0}, {});
    // The warp has only been asked for and would happen in the next step; the change of controller
    // comes before that.
    crossbar.SetController(&second);
    Run(0.04);
    EXPECT_NEAR(Place().x, 0, 1e-3);
    crossbar.Warp(&second, {3, 0, 0}, {});
    // Setting the one that is current already is no change, so its warp is kept.
    crossbar.SetController(&second);
    Run(0.04);
    EXPECT_NEAR(Place().x, 3, 1e-3);
    // In the first round the second controller's warp is dropped by the change to null. In the
    // second round nobody is current any more, and setting null once again still lets no warp
    // through.
    for (const float x : {5.0f, 7.0f}) {
        crossbar.Warp(&second, {x, 0, 0}, {});
        crossbar.Warp(nullptr, {x, 0, 0}, {});
        crossbar.SetController(nullptr);
        Run(0.04);
        EXPECT_NEAR(Place().x, 3, 1e-3);
    }
}

TEST_F(ControllersTest, AControllerRegistersOnceBeforeItDrives) {
    Component& controller = Add<Idle>();
    // Refused with an error, as the controller has no contexts yet.
    crossbar.SetController(&controller);
    EXPECT_THAT(TakeLog(LogLevel::Error),
                ElementsAre(testing::MatchesRegex(
                    "Controller not registered, but trying to set it as the main controller: .*::Idle")));
    const auto contexts = crossbar.RegisterController(&controller);
    // The second time yields empty contexts and an error; those of the first time stay in force,
    // as the last line shows.
    const auto again = crossbar.RegisterController(&controller);
    EXPECT_FALSE(again.movementContext || again.animatorContext);
    EXPECT_THAT(TakeLog(LogLevel::Error),
                ElementsAre(testing::MatchesRegex("Controller already registered: .*::Idle")));
    crossbar.SetController(&controller);
    EXPECT_EQ(mover.context, contexts.movementContext);
}

TEST_F(ControllersTest, WhoIsEngagedTurnsToFaceAPointUpright) {
    auto& engaged = Add<EngagedInPlace>();
    // Not current yet, so this turns nothing, and it has to be asked again below.
    engaged.LookAt({3, 5, 0});
    Run(0.04);
    EXPECT_NEAR(Distance(body.Forward(), {0, 0, 1}), 0, 1e-4);
    crossbar.SetController(&engaged);
    engaged.LookAt({3, 5, 0});
    Run(0.06);
    // The point lies 5 m up, but only its direction on the plan counts, so the body looks along x
    // and stays upright.
    EXPECT_NEAR(Distance(body.Forward(), {1, 0, 0}), 0, 1e-4);
    EXPECT_NEAR(Distance(body.Up(), Vec3::Up()), 0, 1e-4);
}

TEST_F(ControllersTest, NothingMovesWhoseMovementIsDisabled) {
    auto& disabled = Add<MovementDisabled>();
    body.Add<NavObstacle>().SetEnabled(false);
    crossbar.SetController(&disabled);
    const Vec3 from = body.Position();
    crossbar.MoveAlongGround(&disabled, {1, 0, 0});
    // Asked of the movement itself, past the crossbar, and still without effect.
    mover.Warp({5, 0, 5}, {});
    ActorMovement& other = MakeActor("other", {0, 0, -2});
    other.MoveForward(3);
    Run(2);
    EXPECT_NEAR(Distance(body.Position(), from), 0, 1e-5);
    // Six metres of walking end at two radii, 0.5 m, before the body, which isn't pushed away.
    EXPECT_NEAR(other.object().Position().z, -0.5f, 0.05f);
}

TEST_F(ControllersTest, AnimationsAreHandedOverWithTheirTimes) {
    auto& engaged = Add<EngagedInPlace>();
    const auto clip = [](const char* name) {
        auto clip = std::make_shared<AnimationClip>();
        clip->name = name;
        return clip;
    };
    const ActorAnimation::AnimatorContext& context = *engaged.GetAnimatorContext();
    EXPECT_TRUE(context.enableCustomAnimations);
    EXPECT_EQ(engaged.GetMovementContext(), nullptr);
    AnimationProperties& props = Object::New("spot").Add<AnimationProperties>();
    props.transitionToIdleDuration = 0.5f;
    props.animationLength = 3;
    engaged.SetTriggeredAnim(clip("wave"), &props);
    EXPECT_TRUE(context.customAnimTrigger);
    EXPECT_FALSE(engaged.TriggeredAnimationDone);
    EXPECT_EQ(context.customAnimTriggerDuration, 3);
    // Times of nearly nothing count as not given, so 0.5 and 3 from the first call stay below.
    props.transitionToIdleDuration = 0.0005f;
    props.animationLength = 0;
    engaged.SetTriggeredAnim(clip("wave"), &props);
    EXPECT_EQ(context.transitionToIdleDuration, 0.5f);
    EXPECT_EQ(context.customAnimTriggerDuration, 3);
    // Each call makes a clip of its own, so this is a new object with the same name as before. The
    // duration outlasts it, while "bow" without properties sets it to -1.
    engaged.SetTriggeredAnim(clip("wave"), nullptr);
    EXPECT_EQ(context.transitionToIdleDuration, 0.5f);
    engaged.SetTriggeredAnim(clip("bow"), nullptr);
    EXPECT_EQ(context.transitionToIdleDuration, -1);

    const auto lean = clip("lean");
    for (StandingController* controller : {static_cast<StandingController*>(&engaged),
                                           static_cast<StandingController*>(&body.Add<MovementDisabled>())}) {
        // The second one hasn't started yet.
        controller->SetAmbientAnim(lean);
        Run(0.04);
        EXPECT_TRUE(controller->GetAnimatorContext()->customAnimAmbient);
        // Null clears only the flag; the clip itself stays in the context.
        controller->SetAmbientAnim(nullptr);
        EXPECT_FALSE(controller->GetAnimatorContext()->customAnimAmbient);
        EXPECT_EQ(controller->GetAnimatorContext()->customAnimAmbientClip, lean);
    }
}

TEST_F(ControllersTest, KeysSteerTheBodyAndItsSteps) {
    // All three are there at once and one of the outer two drives. The animator is never made
    // current, yet its context has to follow the keys as well.
    auto& raw = Add<KeyboardRaw>();
    auto& animator = Add<KeyboardAnimator>();
    auto& hybrid = Add<KeyboardHybrid>();
    struct Case {
        std::vector<Key> keys;
        /// A second later.
        Vec3 way;
        float turn;
        /// Of the hybrid's figure.
        float moveX, moveY, spin;
    };
    for (const Case& c : {
             // Where two keys disagree, the body obeys one and the figure adds both up. W with S
             // walks back at 2 m/s while moveY is 1 - 1 = 0; W with D goes only sideways while
             // moveX and moveY are both 1. A turn of 2 rad/s makes 114.6 degrees in the second.
             Case{{Key::W}, {0, 0, 2}, 0, 0, 1, 0},
             {{Key::W, Key::Shift}, {0, 0, 5}, 0, 0, 2, 0},
             {{Key::W, Key::S}, {0, 0, -2}, 0, 0, 0, 0},
             {{Key::W, Key::D}, {2, 0, 0}, 0, 1, 1, 0},
             {{Key::A}, {-2, 0, 0}, 0, -1, 0, 0},
             {{Key::Right}, {}, 114.6f, 0, 0, 2},
             {{Key::Left}, {}, -114.6f, 0, 0, -2},
         }) {
        for (Component* controller : {static_cast<Component*>(&raw), static_cast<Component*>(&hybrid)}) {
            crossbar.SetController(controller);
            // Each case starts from the same place and facing, whatever the last one did to them.
            mover.Teleport({0, 0, 0}, {});
            for (const Key key : c.keys) Input::Instance().FeedKey(key, true);
            Run(1);
            EXPECT_NEAR(Distance(Place(), c.way), 0, 0.15f);
            EXPECT_NEAR(AngleBetween(body.Rotation(), Quat::AroundAxis(Vec3::Up(), c.turn)), 0, 3);
            const auto& context = *hybrid.GetAnimatorContext();
            EXPECT_EQ(Vec3(context.moveX, context.moveY, context.spin), Vec3(c.moveX, c.moveY, c.spin));
            EXPECT_EQ(animator.GetAnimatorContext()->moveY, c.moveY);
            for (const Key key : c.keys) Input::Instance().FeedKey(key, false);
            // Three steps to come to rest; after them the body may not slide on.
            Run(0.06);
            const Vec3 stopped = Place();
            Run(0.5);
            EXPECT_NEAR(Distance(Place(), stopped), 0, 1e-3);
        }
    }
}

TEST_F(ControllersTest, SpaceJumpsOnceAndFromTheGroundOnly) {
    crossbar.SetController(&Add<KeyboardRaw>());
    // Holds the key down for 3 s and returns how often the body left the ground.
    const auto jumps = [&] {
        Input::Instance().FeedKey(Key::Space, true);
        float top = 0;
        int starts = 0;
        bool wasUp = false;
        for (int i = 0; i < 150; ++i) {
            app.Step(kStep);
            top = std::max(top, Place().y);
            // Counts only the step in which the body passes 5 cm, not each step it spends above
            // that.
            starts += !wasUp && Place().y > 0.05f;
            wasUp = Place().y > 0.05f;
            // After 0.42 s, while the body is still in the air, the key is pressed anew. That may
            // start no second jump, and neither may holding it after the landing.
            if (i == 20) {
                Input::Instance().FeedKey(Key::Space, false);
                Input::Instance().FeedKey(Key::Space, true);
            }
        }
        Input::Instance().FeedKey(Key::Space, false);
        // The same height as a start at 5 m/s gives: 25 / (2 * 9.81).
        EXPECT_NEAR(top, 1.27f, 0.1f);
        return starts;
    };
    EXPECT_EQ(jumps(), 1);
    Run(0.1);
    EXPECT_EQ(jumps(), 1);
}

}  // namespace
