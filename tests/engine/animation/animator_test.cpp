/*
 * Plays small clips on a body with an arm, a hand and a leg, and reads from the bones' x which
 * clips are at work and how strongly. A test loads a controller from JSON with Use, changes
 * parameters or calls the animator, lets time pass with app.Step or app.Run, and compares. Most
 * clips stand still at a number of their own, so a blend shows as a number between two of them.
 * The clips and the bones come from the fixture, and the door controller serves several tests.
 */
#include "engine/animation/animator.h"

#include "tests/support/engine_test.h"

using namespace engine;
using Channel = AnimationClip::Channel;
using Between = AnimationClip::Between;

namespace {

/// Goes from one place to another along x, in so many seconds.
AnimationClip Slide(std::string name, std::string bone, float length, float from, float to) {
    // Two keys, at 0 and at the end, with three numbers each. Where from and to are equal the bone
    // stands still.
    return {std::move(name),
            length,
            {{std::move(bone), Channel::Position, Between::Linear, {0, length}, {from, 0, 0, to, 0, 0}, 3}}};
}

// Writes down the calls a state handler gets. It is registered by name and the tests hold no
// instance, so what it notes is static and the fixture has to clear it.
struct Diary : StateHandler {
    static inline std::vector<std::string> entries;
    void Entered(Animator&, const AnimatorStateInfo&) override { entries.emplace_back("in"); }
    void Updated(Animator&, const AnimatorStateInfo& state) override {
        // Updates in a row leave a single "on", so the list doesn't depend on the number of
        // frames. back() needs an entry, which "in" has made by then.
        if (entries.back() != "on") entries.emplace_back("on");
        last = state;
    }
    void Left(Animator&, const AnimatorStateInfo&) override { entries.emplace_back("out"); }
    static inline AnimatorStateInfo last;
};

// The references below are set before the constructor's body runs, so the animator is there to be
// given its clips.
class AnimatorTest : public EngineTest {
public:
    AnimatorTest() {
        Diary::entries.clear();
        StateHandlers::Register<Diary>("Diary");
        auto set = std::make_shared<ClipSet>();
        // Each of length 1 stands at its own place; "go" passes from 0 to 10.
        set->clips = {Slide("one", "arm", 1, 1, 1),   Slide("two", "arm", 1, 2, 2),  Slide("go", "arm", 2, 0, 10),
                      Slide("leg", "leg", 1, 5, 5),   Slide("step", "arm", 1, 0, 1), Slide("run", "arm", 0.5f, 0, 1),
                      Slide("wave", "hand", 1, 7, 7), Slide("both", "arm", 1, 9, 9)};
        // "both" moves the leg as well as the arm, which shows what a layer limited to certain
        // bones leaves alone.
        set->clips.back().tracks.push_back(Slide("", "leg", 1, 9, 9).tracks.front());
        // The leg's place at rest, seen when no clip moves it.
        set->rest = Slide("", "leg", 1, 3, 3);
        animator.clips = set;
    }
    void Use(const char* json) {
        std::shared_ptr<const AnimatorController> controller;
        ReadJson(Json::Parse(json), controller);
        animator.SetController(controller);
    }
    // Local, so that moving the body or a parent bone doesn't change it.
    float X(const Object& bone) const { return bone.LocalPosition().x; }

    Object& body = Object::New("body");
    Object& arm = Object::New("arm", &body);
    Object& hand = Object::New("hand", &arm);
    Object& leg = Object::New("leg", &body);
    Animator& animator = body.Add<Animator>();
};

// A door with fades in seconds. Three of the ways lead out of Shut, and "Moving" goes back without
// any condition once its time has come.
constexpr const char* kDoor = R"({
  "parameters": [{"name": "Open", "kind": "Bool"}, {"name": "Knock", "kind": "Trigger"}, {"name": "Wind"}],
  "layers": [{
    "name": "Base",
    "states": [
      {"name": "Shut", "clip": "one", "tag": "Quiet"},
      {"name": "Ajar", "clip": "two", "handler": "Diary"},
      {"name": "Moving", "clip": "go", "loop": false}
    ],
    "transitions": [
      {"from": "Shut", "to": "Ajar", "when": ["Open"], "fade": 0.4, "name": "Creak"},
      {"from": "Ajar", "to": "Shut", "when": ["!Open"], "fade": 0.2},
      {"from": "Shut", "to": "Moving", "when": ["Knock"], "fade": 0},
      {"from": "Shut", "to": "Moving", "when": ["Wind > 0.5", "!Open"], "fade": 0},
      {"from": "Moving", "to": "Shut", "after": 1, "fade": 0}
    ]
  }]
})";

TEST_F(AnimatorTest, ParametersLeadFromStateToState) {
    Use(kDoor);
    app.Step(0.1);
    EXPECT_EQ(X(arm), 1);
    EXPECT_EQ(animator.State().fullPath, NameHash("Base.Shut"));
    EXPECT_EQ(animator.State().tag, NameHash("Quiet"));

    animator.SetBool(NameHash("Open"), true);
    app.Run(0.3, 0.1);  // it sets out in the first of the three
    EXPECT_TRUE(animator.IsInTransition());
    EXPECT_EQ(animator.State().fullPath, NameHash("Base.Shut"));
    EXPECT_EQ(animator.NextState().fullPath, NameHash("Base.Ajar"));
    EXPECT_EQ(animator.TransitionName(), NameHash("Creak"));
    // Two steps after setting out, 0.2 of the 0.4 seconds have passed, so x is half-way between 1
    // and 2.
    EXPECT_NEAR(animator.TransitionTime(), 0.5f, 1e-3);
    EXPECT_NEAR(X(arm), 1.5f, 1e-3);
    app.Run(0.3, 0.1);
    EXPECT_FALSE(animator.IsInTransition());
    EXPECT_EQ(X(arm), 2);
    EXPECT_THAT(Diary::entries, testing::ElementsAre("in", "on"));

    // Turned back half-way, it goes on from where it is.
    animator.SetBool(NameHash("Open"), false);
    // The first step sets out, the second covers half of the 0.2 seconds.
    app.Run(0.2, 0.1);
    EXPECT_NEAR(X(arm), 1.5f, 1e-3);
    animator.SetBool(NameHash("Open"), true);
    // Below 1.5, so the way to Shut went on a little during this step; above 1, so it didn't jump
    // to its end.
    app.Step(0.05);
    EXPECT_GT(X(arm), 1);
    EXPECT_LT(X(arm), 1.5f);
    app.Run(0.6, 0.1);
    EXPECT_EQ(X(arm), 2);
    // The second "in" comes before the "out": Ajar is entered anew while its first visit is still
    // fading away.
    EXPECT_THAT(Diary::entries, testing::ElementsAre("in", "on", "in", "on", "out", "on"));

    // What it hasn't got is no harm.
    animator.SetBool(NameHash("Shine"), true);
    EXPECT_FALSE(animator.GetBool(NameHash("Shine")));
    EXPECT_FALSE(animator.Play(NameHash("Shine")));
}

TEST_F(AnimatorTest, ATriggerServesOnceAndAStateMayEndByItself) {
    Use(kDoor);
    animator.SetTrigger(NameHash("Knock"));
    // One step to set out and five in the clip: 0.5 of 2 seconds, on a way of 10, is 2.5.
    app.Run(0.6, 0.1);
    EXPECT_EQ(animator.State().fullPath, NameHash("Base.Moving"));
    // Taking the transition has used the trigger up.
    EXPECT_FALSE(animator.GetBool(NameHash("Knock")));
    EXPECT_NEAR(X(arm), 2.5f, 1e-3);
    app.Run(2, 0.1);
    EXPECT_EQ(animator.State().fullPath, NameHash("Base.Shut"));

    // One that can't be used yet waits.
    animator.SetBool(NameHash("Open"), true);
    app.Step(0.1);
    // Set on the way to Ajar, from where no transition asks for it, so it stays set.
    animator.SetTrigger(NameHash("Knock"));
    app.Run(1, 0.1);
    EXPECT_EQ(animator.State().fullPath, NameHash("Base.Ajar"));
    animator.SetBool(NameHash("Open"), false);
    // The way back to Shut takes 0.2 seconds after its first step, and the waiting trigger leads
    // on to Moving within the same run.
    app.Run(0.3, 0.1);
    EXPECT_EQ(animator.State().fullPath, NameHash("Base.Moving"));

    app.Run(2, 0.1);
    // The condition is "Wind > 0.5", so 0.4 stays in Shut and 0.6 leaves it.
    animator.SetFloat(NameHash("Wind"), 0.4f);
    app.Step(0.1);
    EXPECT_EQ(animator.State().fullPath, NameHash("Base.Shut"));
    animator.SetFloat(NameHash("Wind"), 0.6f);
    app.Step(0.1);
    EXPECT_EQ(animator.State().fullPath, NameHash("Base.Moving"));
}

// Play takes the time as a share of the clip, 0.3 of 2 seconds here, and a state's name with or
// without its layer.
TEST_F(AnimatorTest, CodeSetsAStateAndATimeAndSeesItAtOnce) {
    Use(kDoor);
    EXPECT_TRUE(animator.Play(NameHash("Moving"), 0.3f));
    // Poses the bones without letting time pass.
    animator.Update(0);
    EXPECT_NEAR(X(arm), 3, 1e-4);
    EXPECT_TRUE(animator.Play(NameHash("Base.Ajar"), 0.25f));
    app.Run(3, 0.1);
    EXPECT_EQ(animator.State().fullPath, NameHash("Base.Shut"));  // for it isn't open

    // Over a tenth of two seconds.
    animator.Play(NameHash("Moving"));
    // Unlike the fades in the data, this one is a share of the current state's length: 0.1 of 2
    // seconds is 0.2, half of it gone after one step.
    animator.CrossFade(NameHash("Shut"), 0.1f);
    app.Step(0.1);
    EXPECT_NEAR(animator.TransitionTime(), 0.5f, 1e-4);
    // A transition without a name of its own goes by the full paths of both states.
    EXPECT_EQ(animator.TransitionName(), NameHash("Base.Moving -> Base.Shut"));
    app.Step(0.1);
    EXPECT_FALSE(animator.IsInTransition());
}

TEST_F(AnimatorTest, TimeCountsTheRoundsAndAClipThatEndsStaysAtItsEnd) {
    Use(R"({"layers": [{"name": "A", "states": [{"name": "Go", "clip": "go"}]},
                       {"name": "B", "states": [{"name": "Once", "clip": "leg", "loop": false}]}]})");
    app.Run(5, 0.1);
    // Five seconds of a clip of two make two and a half rounds, and half a round puts the arm at
    // 5.
    EXPECT_NEAR(animator.State(0).normalizedTime, 2.5f, 1e-3);
    EXPECT_EQ(animator.State(0).length, 2);
    EXPECT_NEAR(X(arm), 5, 1e-2);
    // The time goes on counting past the end of a clip that doesn't loop.
    EXPECT_NEAR(animator.State(1).normalizedTime, 5, 1e-3);
    EXPECT_EQ(X(leg), 5);
    Clock::Instance().timeScale = 0;
    app.Step(0.1);
    EXPECT_NEAR(animator.State(0).normalizedTime, 2.5f, 1e-3);
}

// The upper layer names only the arm, which takes in the hand below it. Its first state has no
// clip and lets the lower layer through.
TEST_F(AnimatorTest, LayersCoverThoseBelowWhereTheyHaveSomethingToSay) {
    Use(R"({
      "parameters": [{"name": "Wave", "kind": "Bool"}],
      "layers": [
        {"name": "Base", "states": [{"name": "Both", "clip": "both"}, {"name": "One", "clip": "one"}]},
        {"name": "Arm", "bones": ["arm"],
         "states": [{"name": "None"}, {"name": "Wave", "clip": "wave"}, {"name": "Both", "clip": "both"}],
         "transitions": [{"from": "None", "to": "Wave", "when": ["Wave", "Base.One"], "fade": 0}]}
      ]
    })");
    hand.SetLocalPosition({0.5f, 0, 0});
    animator.SetBool(NameHash("Wave"), true);
    // "Wave" is set, but the transition also asks for "Base.One", a state of the other layer.
    // Until that one plays nothing moves the hand, which stays where code put it.
    app.Run(0.2, 0.1);
    EXPECT_EQ(X(arm), 9);
    EXPECT_EQ(X(leg), 9);
    EXPECT_EQ(X(hand), 0.5f);
    animator.Play(NameHash("Base.One"));
    app.Run(0.2, 0.1);
    // The wave has no track for the arm, so the lower layer's 1 shows through.
    EXPECT_EQ(X(arm), 1);
    EXPECT_EQ(X(leg), 3);  // where its file has it
    EXPECT_EQ(X(hand), 7);
    animator.SetLayerWeight(1, 0.5f);
    animator.Play(NameHash("Arm.Both"));
    app.Step(0.1);
    // Half of 1 from below and half of 9 from this layer.
    EXPECT_EQ(X(arm), 5);
    EXPECT_EQ(X(leg), 3);  // not the layer's
}

TEST_F(AnimatorTest, ClipsAreBlendedByAParameter) {
    Use(R"({"parameters": [{"name": "Much", "value": -1}],
            "layers": [{"name": "Base", "states": [{"name": "Mix", "by": "Much", "motions": [
              {"at": 0, "clip": "one"}, {"at": 1, "clip": "two"}, {"at": 3, "clip": "both"}]}]}]})");
    // Between two motions the share is linear: 2 is half-way from 1 to 3, so x is (2 + 9) / 2 =
    // 5.5. Outside the range the nearest motion plays alone.
    for (const auto [much, x] : {std::pair{-1.0f, 1.0f}, {0, 1}, {0.25f, 1.25f}, {1, 2}, {2, 5.5f}, {3, 9}, {8, 9}}) {
        animator.SetFloat(NameHash("Much"), much);
        app.Step(0.1);
        EXPECT_NEAR(X(arm), x, 1e-4) << much;
    }
    animator.SetFloat(NameHash("Much"), 0);
    // With the two further numbers the value draws near 4 instead of jumping there; ten calls
    // bring it 80 to 95 percent of the way.
    for (int i = 0; i < 10; ++i) animator.SetFloat(NameHash("Much"), 4, 0.5f, 0.05f);
    EXPECT_GT(animator.GetFloat(NameHash("Much")), 3.2f);
    EXPECT_LT(animator.GetFloat(NameHash("Much")), 3.8f);
}

// The clips' speed follows how far the body is really moved. A round of "step" lasts 1 second at 2
// m/s and so covers 2 m; one of "run" lasts 0.5 at 6 m/s and covers 3 m.
TEST_F(AnimatorTest, StepsFitHowFastTheBodyReallyMoves) {
    Use(R"({"parameters": [{"name": "Speed", "value": 1}],
            "layers": [{"name": "Base", "states": [{"name": "Walk", "by": "Speed", "motions": [
              {"at": 0, "clip": "leg"}, {"at": 1, "clip": "step", "velocity": [0, 0, 2], "turn": 10},
              {"at": 2, "clip": "run", "velocity": [0, 0, 6]}]}]}]})");
    // Steps go round, from 0 to 1 each: how far in a second?
    const auto steps = [&](float speed) {
        const auto walk = [&](int frames) {
            float sum = 0;
            for (int i = 0; i < frames; ++i) {
                const float before = X(arm);
                body.SetPosition(body.Position() + Vec3{0, 0, speed * 0.01f});
                app.Step(0.01);
                // A smaller x means a new round has begun, so one whole round is added.
                sum += X(arm) >= before ? X(arm) - before : X(arm) - before + 1;
            }
            return sum;
        };
        // This first second only lets the pace settle and isn't counted.
        walk(100);
        return walk(100);
    };
    EXPECT_NEAR(steps(2), 1, 0.02);
    EXPECT_NEAR(steps(1.2f), 0.6f, 0.02);
    EXPECT_GT(steps(0), 0.1f);  // held back, it still tries
    EXPECT_LT(steps(30), 2);    // and the legs have their limits
    animator.SetFloat(NameHash("Speed"), 1.5f);
    // Half of 2 m a step, half of 3 m.
    EXPECT_NEAR(steps(4), 1.6f, 0.03);

    // It tells how it would move, and moves nothing.
    animator.SetFloat(NameHash("Speed"), 1);
    body.SetPosition({1, 0, 5});
    body.SetLocalEuler({0, 90, 0});
    app.Step(0.1);
    // The clip moves along z at 2 m/s, and the body's quarter turn about y makes that x.
    EXPECT_NEAR(animator.Velocity().x, 2, 1e-4);
    EXPECT_NEAR(animator.Velocity().z, 0, 1e-4);
    EXPECT_NEAR(animator.AngularVelocity().y, 10 * kDegreesToRadians, 1e-5);
    EXPECT_EQ(body.Position(), Vec3(1, 0, 5));
}

// Changing what fills a slot keeps the state, its time, a fade under way and the parameters.
TEST_F(AnimatorTest, AClipInASlotTakesOverWhereTheStateIs) {
    Use(R"({"parameters": [{"name": "Open", "value": 1}],
            "layers": [{"name": "Base",
              "states": [{"name": "Slot", "slot": "Mine", "clip": "one"}, {"name": "Other", "clip": "two"}],
              "transitions": [{"from": "Slot", "to": "Other", "when": ["Open > 2"], "fade": 1}]}]})");
    animator.SetFloat(NameHash("Open"), 3);
    app.Run(0.6, 0.1);
    const float time = animator.State().normalizedTime, transition = animator.TransitionTime();
    EXPECT_NEAR(transition, 0.5f, 1e-4);

    // Somebody else's clip is played as one's own of the same name.
    const auto foreign = std::make_shared<AnimationClip>(Slide("both", "arm", 1, 100, 100));
    animator.SetController(animator.Controller(), {{"Mine", foreign}});
    animator.Update(0);
    EXPECT_EQ(animator.State().normalizedTime, time);
    EXPECT_EQ(animator.TransitionTime(), transition);
    EXPECT_EQ(animator.GetFloat(NameHash("Open")), 3);
    // Half-way to Other's 2: the set's own "both" at 9 gives 5.5, where the foreign one at 100
    // would give 51.
    EXPECT_NEAR(X(arm), 5.5f, 1e-3);
    EXPECT_EQ(animator.Clips().front()->name, "both");

    const auto own = std::make_shared<AnimationClip>(Slide("juggle", "body/arm", 1, 100, 100));
    animator.SetController(animator.Controller(), {{"Mine", own}});
    animator.Update(0);
    // The set has no "juggle", so the clip itself is played: (100 + 2) / 2.
    EXPECT_NEAR(X(arm), 51, 1e-2);
    // With nothing given for it the slot falls back to its own clip "one".
    animator.SetController(animator.Controller());
    animator.Update(0);
    EXPECT_NEAR(X(arm), 1.5f, 1e-3);
}

TEST_F(AnimatorTest, WhatIsWrongInTheDataIsLoggedAndTheRestWorks) {
    Use(R"({"parameters": [{"name": "Open", "kind": "Bool"}],
            "layers": [{"name": "Base",
              "states": [{"name": "One", "clip": "one"}, {"name": "Lost", "clip": "nothing", "handler": "Nobody"}],
              "transitions": [{"from": "One", "to": "Nowhere"}, {"from": "One", "to": "Lost", "when": ["Opne"]},
                              {"from": "One", "to": "Lost", "when": ["Open > much"]},
                              {"from": "One", "to": "Lost", "when": ["Open"], "fade": 0}]},
                       {"name": "Empty"}]})");
    // One error each for the clip "nothing", the handler "Nobody", the state "Nowhere", the
    // parameter "Opne" and the number "much". Correcting the spelling of "Opne" would change the
    // count.
    EXPECT_EQ(TakeLog(LogLevel::Error).size(), 5u);
    app.Step(0.1);
    EXPECT_EQ(X(arm), 1);
    animator.SetBool(NameHash("Open"), true);
    app.Step(0.1);
    // A state whose clip and handler are both missing can still be entered.
    EXPECT_EQ(animator.State().fullPath, NameHash("Base.Lost"));
    EXPECT_EQ(animator.State(1).fullPath, 0);

    std::shared_ptr<const AnimatorController> none;
    // These throw, unlike the mistakes above, which are logged and passed over.
    EXPECT_THROW(ReadJson(Json("characters/Nobody"), none), JsonError);
    EXPECT_THROW(ReadJson(Json("../secret"), none), JsonError);
}

}  // namespace
