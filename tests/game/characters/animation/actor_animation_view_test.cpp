/*
 * Checks how ActorAnimationView turns ACTOR_ANIMATE events for its actor into clips on the body's
 * controllers, and how it reports the end of a triggered one with ACTOR_ANIMATION_COMPLETE. The
 * fixture puts the actor TOM at cafe_host, shares one ambient record between the events and counts
 * the completions. Ambient movements depend on the actor, its place, the active goal and the
 * record's condition, and are read from the controllers' contexts right after an event. Triggered
 * ones need time to run before the counter is looked at.
 */
#include "game/characters/animation/actor_animation_view.h"

#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/learning/expressions/global_var_service.h"
#include "tests/game/characters/animation/acting_body.h"

using namespace engine;
using namespace game;

namespace {

class ActorAnimationViewTest : public ActingBodyTest {
public:
    ActorAnimationViewTest() {
        tom->SetId("TOM");
        tom->name = "Tom";
        tom->currentPosition = "cafe_host";
        AdvModel::Instance().actors.push_back(tom);
        record->actorLocation = "cafe_host";
        body.Add<ActorAnimationView>().actorID = "TOM";
        dispatcher.AddListener(AdvEvent::ACTOR_ANIMATION_COMPLETE, Bind<&ActorAnimationViewTest::OnComplete>(this));
        // The first frame comes after the actor, the view's id and the listener are in place, so
        // whatever the view does at its start finds them.
        app.Step(kFrame);
    }
    // The checks run within each completion, so a wrong type or actor fails whichever test caused
    // it.
    void OnComplete(const std::shared_ptr<ActorAnimateParams>& params) {
        EXPECT_EQ(params->type, ActorAnimateType::TRIGGERED);
        EXPECT_EQ(params->actor, tom);
        ++completed;
    }
    // Only ambient events carry the shared record, so a test changes `record` before it calls
    // this. The length in the properties is the clip's own, which makes the end come when the clip
    // is over.
    void Animate(ActorAnimateType type, const std::shared_ptr<ActorVO>& actor, const char* clip) {
        auto params = std::make_shared<ActorAnimateParams>();
        params->type = type;
        params->actor = actor;
        params->clip = Clip(clip);
        if (type == ActorAnimateType::AMBIENT) params->ambientAnimVO = record;
        AnimationProperties& properties = Object::New("spot").Add<AnimationProperties>();
        properties.animationLength = params->clip->length;
        params->properties = properties;
        dispatcher.Dispatch(AdvEvent::ACTOR_ANIMATE, params);
    }
    // Reads the context and not the animator, so the answer is there at once, without a frame in
    // between.
    bool IsAmbientOn() const { return engaged->GetAnimatorContext()->customAnimAmbient; }
    static std::shared_ptr<GoalVO> Goal(const std::shared_ptr<ActorVO>& actor) {
        auto goal = std::make_shared<GoalVO>();
        // The id is the same for all goals made here, so two of them differ only in who is cast.
        goal->SetId("talk");
        goal->cast.push_back({actor, "cafe_host"});
        return goal;
    }

    std::shared_ptr<ActorVO> tom = std::make_shared<ActorVO>();
    std::shared_ptr<AmbientAnimationVO> record = std::make_shared<AmbientAnimationVO>();
    int completed = 0;
};

TEST_F(ActorAnimationViewTest, AnActorRepeatsItsMovementInPlaceOnly) {
    auto somebody = std::make_shared<ActorVO>();
    somebody->SetId("GRACE");
    // The view belongs to TOM and ignores an event for another actor.
    Animate(ActorAnimateType::AMBIENT, somebody, "lean");
    EXPECT_FALSE(IsAmbientOn());
    Animate(ActorAnimateType::AMBIENT, tom, "lean");
    EXPECT_TRUE(IsAmbientOn());
    EXPECT_TRUE(disabled->GetAnimatorContext()->customAnimAmbient);

    // The record still names cafe_host. An event that doesn't fit the place is more than ignored:
    // it ends the movement that is running, in both controllers.
    tom->currentPosition = "bus_stop";
    Animate(ActorAnimateType::AMBIENT, tom, "lean");
    EXPECT_FALSE(IsAmbientOn());
    EXPECT_FALSE(disabled->GetAnimatorContext()->customAnimAmbient);
    // A record without a location holds wherever the actor is.
    record->actorLocation.clear();
    Animate(ActorAnimateType::AMBIENT, tom, "lean");
    EXPECT_TRUE(IsAmbientOn());
}

TEST_F(ActorAnimationViewTest, AGoalWithTheActorStopsItUntilThatIsLeft) {
    Animate(ActorAnimateType::AMBIENT, tom, "lean");
    const auto goal = Goal(tom), other = Goal(std::make_shared<ActorVO>());
    AdvModel::Instance().SetActiveGoal(other);
    EXPECT_TRUE(IsAmbientOn());
    AdvModel::Instance().SetActiveGoal(goal);
    EXPECT_FALSE(IsAmbientOn());
    // Leaving a goal without TOM changes nothing while the one with him is active.
    dispatcher.Dispatch(AdvEvent::GOAL_DISENGAGED, other);
    EXPECT_FALSE(IsAmbientOn());
    dispatcher.Dispatch(AdvEvent::GOAL_DISENGAGED, goal);
    EXPECT_TRUE(IsAmbientOn());
    // The event may come without a goal; it is enough that the call returns.
    dispatcher.Dispatch(AdvEvent::GOAL_DISENGAGED);
}

TEST_F(ActorAnimationViewTest, ItsConditionIsLookedAtAfterEachGoal) {
    GlobalVarService::Instance().Set("DONE_paint", true);
    record->conditional = "[DONE_paint]==false";
    Animate(ActorAnimateType::AMBIENT, tom, "lean");
    const auto other = Goal(std::make_shared<ActorVO>());
    // The movement is on when DONE_paint is false, so the variable is set to the opposite of what
    // is expected. The goal that ends has nothing to do with TOM, yet each such end has the
    // condition looked at again.
    for (const bool isPainting : {false, true, false}) {
        GlobalVarService::Instance().Set("DONE_paint", !isPainting);
        dispatcher.Dispatch(AdvEvent::GOAL_DISENGAGED, other);
        EXPECT_EQ(IsAmbientOn(), isPainting);
        EXPECT_EQ(disabled->GetAnimatorContext()->customAnimAmbient, isPainting);
    }
}

TEST_F(ActorAnimationViewTest, TheEndOfAMovementIsToldOnce) {
    Animate(ActorAnimateType::TRIGGERED, tom, "nod");
    // The nod ends somewhere between 1.2 and 2.2 seconds. Two more seconds show that its end isn't
    // told again.
    Run(1.2);
    EXPECT_EQ(completed, 0);
    Run(1);
    EXPECT_EQ(completed, 1);
    Run(2);
    EXPECT_EQ(completed, 1);

    // A second one before the first has ended: one end for both.
    Animate(ActorAnimateType::TRIGGERED, tom, "drink");
    Run(1);
    Animate(ActorAnimateType::TRIGGERED, tom, "nod");
    Run(5);
    EXPECT_EQ(completed, 2);
}

TEST_F(ActorAnimationViewTest, WhoChangesBodyInTheMiddleKeepsNobodyWaiting) {
    Animate(ActorAnimateType::TRIGGERED, tom, "drink");
    Run(1);
    body.SetActive(false);
    // The end isn't told from within SetActive but in one of the next frames, so the counter is
    // still 0 here.
    EXPECT_EQ(completed, 0);
    Run(0.1);
    EXPECT_EQ(completed, 1);
}

TEST_F(ActorAnimationViewTest, APayloadOfAnotherKindIsLogged) {
    dispatcher.Dispatch(AdvEvent::ACTOR_ANIMATE);
    dispatcher.Dispatch(AdvEvent::ACTOR_ANIMATE, tom);
    EXPECT_THAT(TakeLog(LogLevel::Error), testing::Each("ACTOR_ANIMATE params is not ActorAnimateParams"));
}

}  // namespace
