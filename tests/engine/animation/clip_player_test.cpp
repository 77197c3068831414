/*
 * Checks how single tracks are sampled and how ClipPlayer plays, loops and fades clips on a body.
 * The fixture's clips move or turn one arm by round numbers, so that each expected value can be
 * worked out from the time passed. The last test uses models and clips from the resources instead
 * and needs those files.
 */
#include "engine/animation/clip_player.h"

#include "engine/assets/resources.h"
#include "engine/models/model.h"
#include "tests/support/engine_test.h"

using namespace engine;
using Track = AnimationClip::Track;
using Channel = AnimationClip::Channel;
using Between = AnimationClip::Between;

namespace {

// Stands for code that moves a bone after the player has posed it in the same frame.
class LateSetter : public Component {
public:
    float height = 0;

protected:
    void LateFrame() override { object().SetLocalPosition({0, height, 0}); }
};

// Looks among the bones of one body's mesh, since both bodies have bones of the same names. Null
// when there is none.
const Object* Bone(const Object& person, const char* body, std::string_view name) {
    for (const auto& piece : person.Child(body)->GetBelow<MeshRenderer>()->bones)
        if (piece->Name() == name) return piece.Get();
    return nullptr;
}

class ClipPlayerTest : public EngineTest {
public:
    // "slide" goes 2 along x each second, "rest" stands at -4, and "turn" makes a quarter turn
    // about y in one second.
    ClipPlayerTest() {
        auto clips = std::make_shared<ClipSet>();
        clips->clips = {
            {"slide", 2, {{"body/arm", Channel::Position, Between::Linear, {0, 2}, {0, 0, 0, 4, 0, 0}, 3}}},
            {"rest", 1, {{"body/arm", Channel::Position, Between::Step, {0}, {-4, 0, 0}, 3}}},
            {"turn",
             1,
             {{"body/arm",
               Channel::Rotation,
               Between::Linear,
               {0, 1},
               {0, 0, 0, 1, 0, 0.70710678f, 0, 0.70710678f},
               4}}},
        };
        player.clips = clips;
    }
    void CountRound() { ++rounds; }

    Object& body = Object::New("body");
    Object& arm = Object::New("arm", &body);
    ClipPlayer& player = body.Add<ClipPlayer>();
    int rounds = 0;
};

TEST_F(ClipPlayerTest, TracksGoFromKeyToKeyInTheirWay) {
    struct Case {
        Between between;
        std::vector<float> values;
        float time, expected;
    };
    // Before the first key and after the last the nearest value holds. For the flat cubic a
    // quarter of the way gives 3/16 - 2/64 = 0.15625, and 1 + 4 * 0.15625 = 1.625.
    for (const Case& c : {Case{Between::Step, {1, 5}, 1.9f, 1},
                          {Between::Linear, {1, 5}, 1.5f, 3},
                          {Between::Linear, {1, 5}, 0, 1},
                          {Between::Linear, {1, 5}, 9, 5},
                          // The way in, the value, the way out. Straight ones make a straight line, flat ones an S.
                          {Between::Cubic, {0, 1, 4, 4, 5, 0}, 1.25f, 2},
                          {Between::Cubic, {0, 1, 0, 0, 5, 0}, 1.25f, 1.625f},
                          {Between::Cubic, {0, 1, 0, 0, 5, 0}, 3, 5}}) {
        const Track track{"", Channel::Weights, c.between, {1, 2}, c.values, 1};
        float value = 0;
        track.Sample(c.time, {&value, 1});
        EXPECT_NEAR(value, c.expected, 1e-5) << int(c.between) << " at " << c.time;
    }
}

TEST_F(ClipPlayerTest, AClipRunsInGameTimeAndTellsWhenItBeginsAgain) {
    player.looped.Add(Bind<&ClipPlayerTest::CountRound>(this));
    arm.SetLocalRotation(Quat::FromEuler({0, 30, 0}));
    ASSERT_TRUE(player.Play("slide"));
    app.Run(0.5, 0.1);
    EXPECT_NEAR(arm.LocalPosition().x, 1, 1e-4);
    EXPECT_NEAR(arm.LocalEuler().y, 30, 1e-3);  // not in the clip
    Clock::Instance().timeScale = 2;
    // At double speed this half second counts as one: 1.5 seconds into the clip, x is 3. The next
    // one passes the end at 2 and comes to 0.5 of the second round.
    app.Run(0.5, 0.1);
    EXPECT_NEAR(arm.LocalPosition().x, 3, 1e-4);
    EXPECT_EQ(rounds, 0);
    app.Run(0.5, 0.1);
    EXPECT_NEAR(arm.LocalPosition().x, 1, 1e-4);
    EXPECT_EQ(rounds, 1);

    player.loop = false;
    app.Run(1, 0.1);
    EXPECT_EQ(arm.LocalPosition().x, 4);
    EXPECT_FALSE(player.IsPlaying());
    // Stopping at the end is no new round.
    EXPECT_EQ(rounds, 1);

    EXPECT_FALSE(player.Play("nothing"));
    EXPECT_EQ(TakeLog(LogLevel::Error).size(), 1u);
    // A name that isn't found leaves the clip from before in place.
    EXPECT_EQ(player.Current(), "slide");
}

TEST_F(ClipPlayerTest, OneClipGoesOverIntoTheNext) {
    player.Play("rest");
    app.Step(0.1);
    player.Play("slide", 0.4f);
    app.Run(0.2, 0.1);
    // Half-way through the fade: "rest" at -4 and "slide" after 0.2 seconds at 0.4.
    EXPECT_NEAR(arm.LocalPosition().x, (-4 + 0.4f) / 2, 1e-4);
    app.Run(0.2, 0.1);
    EXPECT_NEAR(arm.LocalPosition().x, 0.8f, 1e-4);

    // A channel that only the new one has comes from where it was.
    arm.SetLocalRotation(Quat::FromEuler({0, 40, 0}));
    // Without looping, time 1 is the end of "turn" and not its beginning again.
    player.loop = false;
    player.Play("turn", 0.2f);
    player.SetTime(1);
    // Holds the clip still while the fade goes on, so the arm turns from 40 to 90 degrees and is
    // at 65 half-way.
    player.speed = 0;
    app.Step(0.1);
    EXPECT_NEAR(arm.LocalEuler().y, 65, 0.1);
    app.Step(0.1);
    EXPECT_NEAR(arm.LocalEuler().y, 90, 0.1);
}

TEST_F(ClipPlayerTest, WhatCodeSetsAfterItStays) {
    arm.Add<LateSetter>().height = 7;
    player.Play("slide");
    app.Run(0.3, 0.1);
    // The player alone would have brought x to 0.6.
    EXPECT_EQ(arm.LocalPosition(), Vec3(0, 7, 0));
}

// Clips loaded from their own file must find the female body by its place under the person and
// leave the male one alone.
TEST_F(ClipPlayerTest, OnePersonsClipsMoveTheBodyOfAnotherFile) {
    Object& person = Object::New("person");
    // Both bodies have bones of the same names.
    for (const char* name : {"male", "female"})
        Resources::Instance().LoadModel(std::string("world/people/") + name)->Instantiate(&person);
    auto& walker = person.Add<ClipPlayer>();
    walker.clips = Resources::Instance().LoadModel("world/clips/female")->Clips();
    walker.clip = "wave";
    walker.startTime = 1.2f;
    // No time passes, yet the clip named in the fields starts and poses the body at startTime.
    app.Step(0);
    const Vec3 waving = Bone(person, "female", "RightHand")->Position();
    EXPECT_GT(waving.y, 1.3f);
    EXPECT_GT(waving.x, 0.1f);
    EXPECT_LT(Bone(person, "female", "LeftHand")->Position().y, 1.1f);
    EXPECT_LT(Bone(person, "male", "RightHand")->Position().y, 1.3f);
}

}  // namespace
