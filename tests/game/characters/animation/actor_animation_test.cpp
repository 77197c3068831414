/*
 * Checks how ActorAnimation carries a controller's context over to the animator: its parameters,
 * the clips in the two free slots and the end of a triggered animation. Tests give clips to the
 * body's controllers or a context to the driver, let frames run, and compare the animator's state
 * with TriggeredAnimationDone and the context's own fields. Most timings rest on the lengths
 * passed to Trigger, so the seconds in the Run calls have to be changed together with them.
 */
#include "tests/game/characters/animation/acting_body.h"

using namespace engine;
using namespace game;
using Ids = ActorHashIDs;
using testing::ElementsAre;

namespace {

class ActorAnimationTest : public ActingBodyTest {
public:
    // The base makes its controller current after its only frame, so a few more pass here before a
    // test begins.
    ActorAnimationTest() { Run(0.1); }

    // Each call puts the properties on a new object of their own, which stays in the scene while
    // the clip plays. `toIdle` is the length of the blend at the end, inside `length` and not
    // added to it.
    void Trigger(const char* clip, float length, float toIdle = 0.22f) {
        AnimationProperties& properties = Object::New("spot").Add<AnimationProperties>();
        properties.animationLength = length;
        properties.transitionToIdleDuration = toIdle;
        engaged->SetTriggeredAnim(Clip(clip), &properties);
    }

    ActorAnimation& driver = *body.Get<ActorAnimation>();
};

TEST_F(ActorAnimationTest, TheContextReachesTheAnimator) {
    auto context = std::make_shared<ActorAnimation::AnimatorContext>();
    context->raiseHand = context->sitOnChair = true;
    context->grounded = false;
    context->moveY = 2;
    context->spin = -1;
    driver.SetContext(context);
    for (const int name : {Ids::raiseHandBool, Ids::sitOnChairBool}) EXPECT_TRUE(animator->GetBool(name));
    for (const int name : {Ids::groundedBool, Ids::jumpBool, Ids::flyBool, Ids::sitOnGroundBool})
        EXPECT_FALSE(animator->GetBool(name));
    Run(0.1);
    // After 0.1 seconds the value is well on its way to 2 but not there: the driver eases it in,
    // where a plain write would give 2 at once.
    const float soon = animator->GetFloat(Ids::moveYFloat);
    EXPECT_GT(soon, 0.5f);
    EXPECT_LT(soon, 1.8f);
    // Turning takes longer.
    EXPECT_LT(-animator->GetFloat(Ids::spinFloat), soon / 2);
    Run(2);
    EXPECT_NEAR(animator->GetFloat(Ids::moveYFloat), 2, 0.01);
}

TEST_F(ActorAnimationTest, ATriggeredAnimationGoesOverIntoStandingInItsLastMoments) {
    Trigger("drink", 3.2f);
    EXPECT_FALSE(engaged->TriggeredAnimationDone);
    Run(0.5);
    ASSERT_TRUE(IsIn(Ids::customTriggerState));
    // It begins where 0.22 of 3.2 seconds are left, and takes as long.
    float began = 0;
    // Stops at the first frame of the transition and gives up after 300 frames, or five seconds.
    // `began` is read after the step, so it belongs to the very frame in which the transition was
    // seen.
    for (int i = 0; i < 300 && !animator->IsInTransition(); ++i) {
        app.Step(kFrame);
        began = animator->State().normalizedTime;
    }
    // That is 2.98 / 3.2 = 0.931. The tolerance of 0.012 is about 0.04 seconds of this clip, a
    // little over two frames.
    EXPECT_NEAR(began, (3.2f - 0.22f) / 3.2f, 0.012);
    EXPECT_EQ(Ids::GetNameByHash(animator->TransitionName()), "triggeredToLocomotionTransition");
    EXPECT_FALSE(engaged->TriggeredAnimationDone);
    // The blend lasts 0.22 seconds: after 0.19 it is still running, after 0.27 it is over.
    Run(0.19);
    EXPECT_FALSE(engaged->TriggeredAnimationDone);
    Run(0.08);
    EXPECT_TRUE(engaged->TriggeredAnimationDone);
    EXPECT_TRUE(IsIn(Ids::locomotionState));
}

TEST_F(ActorAnimationTest, OneWithoutALengthIsGivenUp) {
    Trigger("drink", 0);
    Run(1);
    EXPECT_THAT(TakeLog(LogLevel::Warning),
                ElementsAre("Timed out waiting for new incoming animation data.  Progressing..."));
    // Sixty frames have run, yet the counter stands at 10. The wait is limited in frames, and
    // giving up counts as done, so whoever waits for the end is let go.
    EXPECT_EQ(body.Get<EngagedInPlace>()->GetAnimatorContext()->invalidatedFrameCounter, 10);
    EXPECT_TRUE(IsIn(Ids::locomotionState));
    EXPECT_TRUE(engaged->TriggeredAnimationDone);
    // The next one begins afresh.
    Trigger("nod", 1.5f);
    Run(0.8);
    EXPECT_TRUE(IsIn(Ids::customTriggerState));
}

TEST_F(ActorAnimationTest, WithoutPropertiesTheDriversOwnTransitionHolds) {
    // Leaves 3.2 and 1.5 in the context, both different from the default set below, so it shows
    // which of them the next animation replaces.
    Trigger("drink", 3.2f, 1.5f);
    Run(4);
    driver.defaultTransitionDurationToIdle = 0.4f;
    engaged->SetTriggeredAnim(Clip("wave"), nullptr);
    // Without properties the transition is negative, meaning not given, until the driver puts in
    // its own 0.4 in the next frame. The duration is not touched and still holds the 3.2 of the
    // clip before.
    EXPECT_LT(driver.context->transitionToIdleDuration, 0);
    app.Step(kFrame);
    EXPECT_EQ(driver.context->transitionToIdleDuration, 0.4f);
    EXPECT_EQ(driver.context->customAnimTriggerDuration, 3.2f);
}

TEST_F(ActorAnimationTest, EachSlotKeepsItsClipWhenTheOtherGetsOne) {
    engaged->SetAmbientAnim(Clip("sit_chair"));
    Run(1);
    ASSERT_TRUE(IsIn(Ids::customAmbientState));
    Trigger("wave", 2.4f);
    Run(1);
    EXPECT_TRUE(IsIn(Ids::customTriggerState));
    // The first slot is the ambient one, the second the triggered one. The ambient clip has to
    // survive here because the body returns to it when the wave is over.
    EXPECT_THAT(Slots(), ElementsAre("sit_chair", "wave"));
    Run(3);
    EXPECT_TRUE(IsIn(Ids::customAmbientState));

    // Another controller with an ambient clip only.
    disabled->SetAmbientAnim(Clip("read"));
    body.Get<ActorControllerCrossbar>()->SetController(disabled.Get());
    Run(0.1);
    EXPECT_THAT(Slots(), ElementsAre("sit_chair", "wave"));  // it hasn't begun another one
    // A second without an ambient clip comes between the two, so "read" now counts as a new
    // beginning and may take the slot.
    disabled->SetAmbientAnim(nullptr);
    Run(1);
    disabled->SetAmbientAnim(Clip("read"));
    Run(1);
    EXPECT_THAT(Slots(), ElementsAre("read", "wave"));
}

TEST_F(ActorAnimationTest, ANewClipDoesNotBeginTheBodyAfresh) {
    engaged->SetAmbientAnim(Clip("sit_chair"));
    Run(2);
    const float time = animator->State().normalizedTime;
    // The context is changed and checked by hand, with no frame in between, so the time can be
    // compared exactly.
    const auto context = driver.context;
    context->customAnimTriggerClip = Clip("nod", "male");
    driver.CheckForNewCustomAnims();
    EXPECT_TRUE(IsIn(Ids::customAmbientState));
    EXPECT_EQ(animator->State().normalizedTime, time);
    // It is played as this body makes it.
    const auto clips = animator->Clips();
    // Compares pointers and not names, since both sets have a clip called "nod". The male one was
    // asked for, but the one in the slot is from the female set that this body's animator uses.
    EXPECT_EQ(std::ranges::count(clips, Clip("nod").get(), &std::shared_ptr<const AnimationClip>::get), 1);
    EXPECT_EQ(std::ranges::count(clips, Clip("nod", "male").get(), &std::shared_ptr<const AnimationClip>::get), 0);
}

TEST_F(ActorAnimationTest, ASecondTriggeredAnimationIsTheOneWhoseEndCounts) {
    Trigger("drink", 3.2f);
    Run(2);
    // The drink has 1.2 seconds left when the nod of 1.5 begins. One second later neither has
    // ended, and after another the nod has.
    Trigger("nod", 1.5f);
    Run(1);
    EXPECT_FALSE(engaged->TriggeredAnimationDone);
    Run(1);
    EXPECT_TRUE(engaged->TriggeredAnimationDone);
    Run(3);
    EXPECT_TRUE(IsIn(Ids::locomotionState));
}

TEST_F(ActorAnimationTest, AControllerWithoutCustomAnimationsLeavesThemAsTheyAre) {
    engaged->SetAmbientAnim(Clip("lean"));
    Run(0.1);
    // A plain context, not one of a controller for custom animations. The driver neither uses up
    // its trigger nor passes it on, and the ambient flag set before stays on in the animator.
    auto walking = std::make_shared<ActorAnimation::AnimatorContext>();
    walking->customAnimTrigger = true;
    walking->customAnimTriggerClip = Clip("wave");
    driver.SetContext(walking);
    Run(0.1);
    EXPECT_TRUE(animator->GetBool(Ids::customAnimAmbientBool));
    EXPECT_TRUE(walking->customAnimTrigger);
    EXPECT_FALSE(animator->GetBool(Ids::customAnimTrigger));
}

TEST_F(ActorAnimationTest, NamesAreFoundByTheirNumbers) {
    EXPECT_EQ(Ids::GetNameByHash(NameHash("Base.Locomotion")), "locomotionState");
    EXPECT_EQ(Ids::GetNameByHash(NameHash("Base.Nothing")), "[Unknown name]");
}

TEST_F(ActorAnimationTest, AnAnimatorWhoseBodyIsGoneHarmsNobody) {
    Trigger("wave", 2.4f);
    Run(0.5);
    // The model leaves the body first, so the animator lives on when the body is destroyed. The
    // three seconds that follow take it past the end of the wave, where it finds no actor to
    // report to.
    animator->object().SetParent(nullptr);
    DestroyNow(&body);
    Run(3);
    const auto warnings = TakeLog(LogLevel::Warning);
    EXPECT_THAT(warnings, testing::Contains("The scene object of the animating actor was not found"));
    EXPECT_THAT(warnings,
                testing::Contains("The scene object of the actor completing the triggered animation was not found"));
}

}  // namespace
