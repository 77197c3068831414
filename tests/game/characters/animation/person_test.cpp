// The course's two bodies with the one controller that moves them.
#include "engine/animation/body_parts.h"
#include "engine/animation/planted_feet.h"
#include "engine/files/files.h"
#include "engine/physics/collider.h"
#include "tests/game/characters/animation/acting_body.h"

using namespace engine;
using namespace game;

namespace {

// Runs each test with the female and the male body. There are no actor controllers here: a test
// sets the animator's parameters and Step moves the body to match. `body` has to stay the first of
// the members made from the model, since `animator`, `feet` and `toes` are taken from it as they
// are initialized.
class PersonTest : public GameTest, public testing::WithParamInterface<const char*> {
public:
    PersonTest() {
        animator.clips = ActingBodyTest::Clips(GetParam());
        animator.SetController(ActingBodyTest::Person());
        // Planting starts switched off, so a test can measure the bare animation first and switch
        // it on when needed.
        feet.SetEnabled(false);
        app.Step(kFrame);
    }
    /// As fast as the controllers of actors move a body for this speed of its animation.
    void Walk(float speed) {
        animator.SetFloat(ActorHashIDs::moveYFloat, speed);
        // Two metres a second for each unit up to 1, and four for each unit above: 0.5 gives 1, 1
        // gives 2 and 1.75 gives 5. Both branches meet at 2, so there is no jump between them.
        velocity = speed <= 1 ? 2 * speed : 2 + 4 * (speed - 1);
    }
    // The body moves and turns before the frame, so the animator and the planted feet work with
    // its new place. `velocity` is in metres and `turn` in degrees a second.
    void Step() {
        body.SetPosition(body.Position() + body.Forward() * (velocity * float(kFrame)));
        body.SetLocalRotation(body.LocalRotation() * Quat::FromEuler({0, turn * float(kFrame), 0}));
        app.Step(kFrame);
    }
    void Run(double seconds) {
        for (int i = 0; i < int(seconds / kFrame); ++i) Step();
    }
    /// Metres a second that the feet slide while they are on the ground.
    float Slide(double seconds) {
        float way = 0, time = 0;
        std::array<Vec3, 2> before{toes[0]->Position(), toes[1]->Position()};
        for (int i = 0; i < int(seconds / kFrame); ++i) {
            Step();
            for (size_t foot = 0; foot < 2; ++foot) {
                const Vec3 now = toes[foot]->Position(), move = now - before[foot];
                // The toe has to be low in both frames, which leaves out the moments when it lifts
                // or lands. Only the level part of its way counts. Both feet add to the same sums,
                // so standing still for one second puts two into `time`.
                if (std::max(now.y, before[foot].y) < 0.03f) {
                    way += std::hypot(move.x, move.z);
                    time += float(kFrame);
                }
                before[foot] = now;
            }
        }
        // A mean over too few frames says little, so toes that are hardly ever low fail here
        // instead of passing with a small number.
        EXPECT_GT(time, seconds * 0.3);
        return way / time;
    }

    static constexpr double kFrame = 1.0 / 60;
    Object& body = Resources::Instance().LoadModel(std::string("world/people/") + GetParam())->Instantiate();
    Animator& animator = body.Add<Animator>();
    PlantedFeet& feet = body.Add<PlantedFeet>();
    std::array<Object*, 2> toes{FindPart(body, "LeftToeBase"), FindPart(body, "RightToeBase")};
    float velocity = 0, turn = 0;
};

TEST_P(PersonTest, TheControllerKnowsAllNamesAndWhatNeedsNoSpot) {
    EXPECT_TRUE(TakeLog(LogLevel::Error).empty());
    std::set<std::string> paths, parameters, tags, transitions;
    for (const auto& parameter : animator.Controller()->parameters) parameters.insert(parameter.name);
    for (const auto& layer : animator.Controller()->layers) {
        for (const auto& state : layer.states) {
            paths.insert(layer.name + "." + state.name);
            tags.insert(state.tag);
        }
        // A transition without a name of its own goes by its two ends, such as "Base.A -> Base.B",
        // in the form in which its hash is made.
        for (const auto& way : layer.transitions)
            transitions.insert(way.name.empty() ? layer.name + "." + way.from + " -> " + layer.name + "." + way.to
                                                : way.name);
    }
    const auto has = [](const std::set<std::string>& names, int32_t hash) {
        return std::ranges::any_of(names, [&](const std::string& name) { return NameHash(name) == hash; });
    };
    int count = 0;
    ForEachField<ActorHashIDs>([&](const auto& field) {
        const std::string_view name = field.name;
        // The ending of a field's name tells which kind of thing its hash must belong to. A field
        // with none of the three endings has to be a parameter.
        const auto& names = name.ends_with("State")        ? paths
                            : name.ends_with("Tag")        ? tags
                            : name.ends_with("Transition") ? transitions
                                                           : parameters;
        EXPECT_TRUE(has(names, *field.member)) << name;
        ++count;
    });
    // Makes sure that the loop has seen the fields at all; a new one in ActorHashIDs has to be
    // counted here.
    EXPECT_EQ(count, 26);

    // What nobody does by themselves is put into the slots.
    std::set<std::string> played;
    for (const auto& clip : animator.Clips()) played.insert(clip->name);
    const Json clips = Json::Parse(*Resources::Instance().LoadText("world/clips/clips"));
    std::set<std::string> left;
    // Clips in the list that no state plays. One added to the list fails the test until it is
    // either used by a state or named below.
    for (const auto& [name, clip] : clips.Members())
        if (!played.contains(name)) left.insert(name);
    EXPECT_THAT(left, testing::UnorderedElementsAre("idle_shift", "think", "lean", "work", "wipe", "read", "phone",
                                                    "sit_talk", "sit_work", "wave", "nod", "shake_head", "cheer", "point",
                                                    "hand_over", "take", "pick_up", "shrug", "clap", "look_around",
                                                    "drink", "greet"));
}

TEST_P(PersonTest, FeetHardlySlideAtAnySpeedAndNotAtAllOncePlanted) {
    for (const float speed : {0.35f, 0.5f, 0.7f, 0.85f, 1.0f, 1.3f, 1.75f, 2.0f}) {
        Walk(speed);
        // A second for the animation to settle at the new speed, and another below after planting
        // is switched on, so no blend gets into the measurement.
        Run(1);
        feet.SetEnabled(false);
        // The bare animation may slide more the faster it goes: at speed 1 the limit is 0.04 + 2 *
        // 0.07 = 0.18 metres a second. Planted feet get the same narrow limit at each speed.
        EXPECT_LT(Slide(2), 0.04 + velocity * 0.07) << speed;
        feet.SetEnabled(true);
        Run(1);
        EXPECT_LT(Slide(2), 0.02) << speed;
    }
}

TEST_P(PersonTest, FeetStandWhileTheBodyTurnsAndStops) {
    feet.SetEnabled(true);
    Run(0.2);
    for (const float to : {90.0f, -60.0f}) {
        turn = to;
        // The parameter is 1 at 90 degrees a second, so -60 becomes about -0.67.
        animator.SetFloat(ActorHashIDs::spinFloat, to / 90);
        Run(0.5);
        EXPECT_LT(Slide(2), 0.03) << to;
    }
    turn = 0;
    animator.SetFloat(ActorHashIDs::spinFloat, 0);
    Walk(1);
    Run(1.3);
    // It stops at once, in the middle of a step, and brings its feet together by steps.
    Walk(0);
    EXPECT_LT(Slide(1.5), 0.05);
    EXPECT_LT(Distance(toes[0]->Position(), toes[1]->Position()), 0.45f);
    // Put elsewhere, it stands there.
    body.SetPosition({20, 0, 20});
    // Feet that held on to their old places would now be more than twenty metres behind, so a jump
    // of the body has to release them.
    Run(0.1);
    EXPECT_LT(Distance(toes[0]->Position(), body.Position()), 0.4f);
}

TEST_P(PersonTest, EachFootStandsOnWhatIsBelowIt) {
    const auto addBox = [](Vec3 position, Vec3 size) {
        auto& box = Object::New("box").Add<BoxCollider>();
        box.object().SetPosition(position);
        box.size = size;
    };
    // The floor's top is at -0.5 + 0.5 = 0 and the step's at 0.075 + 0.075 = 0.15. The step
    // reaches from x = -2 to 0, so a body at x = 0 has its left foot over it and its right foot
    // beside it.
    addBox({0, -0.5f, 0}, {4, 1, 4});
    addBox({-1, 0.075f, 0}, {2, 0.15f, 2});
    feet.SetEnabled(true);
    // Beside the step and on it.
    std::array<float, 2> hips{};
    for (const bool isOn : {false, true}) {
        body.SetPosition({0, isOn ? 0.15f : 0, 0});
        Run(1);
        // A toe joint rests 0.022 above what it stands on, so the left one is at 0.15 + 0.022 and
        // the right one at 0.022, whether the body itself is at the height of the floor or of the
        // step.
        EXPECT_NEAR(toes[0]->Position().y, 0.172f, 0.01) << isOn;
        EXPECT_NEAR(toes[1]->Position().y, 0.022f, 0.01) << isOn;
        hips[isOn] = FindPart(body, "Hips")->Position().y;
    }
    EXPECT_NEAR(hips[1], hips[0], 0.01) << "they come down for the lower foot";
    // At x = 1 there is only the floor, 0.35 below the body, and that is too far for the feet to
    // go down to it.
    body.SetPosition({1, 0.35f, 0});
    Run(1);
    EXPECT_GT(std::min(toes[0]->Position().y, toes[1]->Position().y), 0.3f) << "nobody reaches down out of the air";
}

TEST_P(PersonTest, NobodySinksIntoTheGroundWhileSittingDown) {
    feet.SetEnabled(true);
    for (const int way : {ActorHashIDs::sitOnGroundBool, ActorHashIDs::sitOnChairBool}) {
        for (const bool sits : {true, false}) {
            animator.SetBool(way, sits);
            // Looks at each frame of the 1.5 seconds, since a foot could dip into the ground in
            // the middle of the movement and be right again at its end. By then the body must have
            // sat down or got up completely.
            for (int i = 0; i < 90; ++i) {
                Step();
                for (const Object* foot : toes) EXPECT_GT(foot->Position().y, 0.01f);
            }
            EXPECT_EQ(animator.State().tag == ActorHashIDs::sittingTag, sits);
        }
    }
}

TEST_P(PersonTest, GesturesEndAndTalkingLeavesThemTheArms) {
    // The hand's height at rest is what all later heights are compared with, so it is taken before
    // anything plays.
    const float rest = FindPart(body, "RightHand")->Position().y;
    // Setting the same controller again with a clip for its slot puts the wave in. The clip comes
    // from the set of the body being tested.
    animator.SetController(animator.Controller(),
                           {{"CustomTriggeredAnim", ActingBodyTest::Clip("wave", GetParam())}});
    animator.SetTrigger(ActorHashIDs::customAnimTrigger);
    Run(1);
    EXPECT_GT(FindPart(body, "RightHand")->Position().y, rest + 0.5f);
    Run(3);
    EXPECT_NEAR(FindPart(body, "RightHand")->Position().y, rest, 0.05f);

    // Layer 1 is the one for talking, and its state None leaves the arms to the other layer.
    const auto talk = [&] { return animator.State(1).fullPath != NameHash("Talk.None"); };
    animator.SetBool(NameHash("Talking"), true);
    Run(1);
    EXPECT_TRUE(talk());
    EXPECT_GT(FindPart(body, "RightHand")->Position().y, rest + 0.1f);
    // Talking is still on, but the gesture makes the layer go back to None for as long as it needs
    // the arms.
    animator.SetTrigger(ActorHashIDs::customAnimTrigger);
    Run(1);
    EXPECT_FALSE(talk());
}

// Names the instances after the body, so a failure shows "female" or "male" and not a number.
INSTANTIATE_TEST_SUITE_P(Bodies, PersonTest, testing::Values("female", "male"),
                         [](const auto& info) { return std::string(info.param); });

}  // namespace
