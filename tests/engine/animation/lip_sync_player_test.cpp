/*
 * Plays timed lines of speech sounds through a LipSyncPlayer and reads the mouth's shape back from
 * the head's morph weights. The fixture loads a person, finds the head's mesh and makes plain
 * sound clips of a chosen length. Tests step time to a known point in a line, then compare Mouth
 * with the shape that the sound there calls for. They also cover stopping, replacing and refusing
 * a line, and the Animator parameter that follows the talking.
 */
#include "engine/animation/lip_sync_player.h"

#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/models/model.h"
#include "tests/support/engine_test.h"

using namespace engine;

namespace {

class LipSyncPlayerTest : public EngineTest {
public:
    LipSyncPlayerTest() {
        Resources::Instance().LoadModel("world/people/female")->Instantiate(&person);
        for (MeshRenderer* piece : person.GetAllBelow<MeshRenderer>())
            if (piece->Name() == "f_head") head = piece;
    }
    static std::shared_ptr<AudioClip> Sound(float seconds) {
        return AudioClip::FromSamples(std::vector<float>(size_t(seconds * 8000), 0.1f), 1, 8000);
    }
    /// Of the mouth's shapes, the one that shows most.
    std::string Mouth() const {
        std::string most = "closed";
        float weight = 0.3f;
        // The inner assignment keeps the name along with its weight, which becomes the bar for the
        // next morph. A weight of 0.3 or less counts as closed.
        for (const Mesh::Morph& morph : head->mesh->morphs)
            if (head->GetMorph(morph.name) > weight) weight = head->GetMorph(most = morph.name);
        return most;
    }

    Object& person = Object::New("person");
    LipSyncPlayer& player = person.Add<LipSyncPlayer>();
    MeshRenderer* head = nullptr;
};

// A line gives start, end and sound. The mix of line ends, the empty line, the tabs and the bare 2
// are all forms the player has to accept.
constexpr std::string_view kLine = "0.0 0.2 SIL\n0.2 0.5 M\r\n0.5 0.8 AA1\n\n0.8\t1.0\tF\n1.0 1.4 AY\n1.4 2 SIL\n";

TEST_F(LipSyncPlayerTest, TheMouthFollowsTheSound) {
    player.Play(kLine, Sound(2));
    EXPECT_TRUE(player.Get<AudioSource>()->Playing());
    struct Moment {
        float time;
        const char* mouth;
    };
    float time = 0;
    // AY lasts from 1.0 to 1.4 and passes through two shapes, say_ah at 1.15 and say_ee at 1.35.
    for (const Moment& moment : {Moment{0.1f, "closed"}, {0.4f, "say_m"}, {0.7f, "say_ah"}, {0.93f, "say_f"},
                                 {1.15f, "say_ah"}, {1.35f, "say_ee"}, {1.8f, "closed"}}) {
        // The time carries over from one moment to the next, so the line plays through once.
        for (; time < moment.time; time += 0.02f) app.Step(0.02);
        EXPECT_EQ(Mouth(), moment.mouth) << "at " << moment.time;
    }
    EXPECT_NEAR(player.Time(), 1.8f, 0.1f);
    EXPECT_TRUE(player.IsPlaying());
    app.Run(0.5, 0.02);
    EXPECT_FALSE(player.IsPlaying());
}

TEST_F(LipSyncPlayerTest, AStoppedLineClosesTheMouth) {
    player.Play(kLine, Sound(2));
    // 0.7 falls within AA1, so the mouth is open when the line is cut off.
    app.Run(0.7, 0.02);
    player.Stop();
    EXPECT_FALSE(player.Get<AudioSource>()->Playing());
    app.Run(0.3, 0.02);
    EXPECT_EQ(Mouth(), "closed");

    player.Play(kLine, Sound(2));
    app.Run(0.7, 0.02);
    player.Reset();
    // No frame has passed since Reset, so it must clear the shape itself, whereas Stop above is
    // given 0.3 seconds to close the mouth.
    EXPECT_EQ(head->GetMorph("say_ah"), 0);

    player.Play(kLine, Sound(2));
    app.Run(0.7, 0.02);
    person.SetActive(false);
    EXPECT_EQ(head->GetMorph("say_ah"), 0);
    EXPECT_FALSE(player.IsPlaying());
}

TEST_F(LipSyncPlayerTest, ALineTakesThePlaceOfTheLastAndMayHaveNoSound) {
    // The sound outlasts the text, so it would still be heard if the next Play didn't stop it.
    player.Play(kLine, Sound(5));
    app.Run(0.3, 0.02);
    player.Play("0 0.5 OW", nullptr);
    EXPECT_FALSE(player.Get<AudioSource>()->Playing());
    app.Run(0.2, 0.02);
    EXPECT_EQ(Mouth(), "say_oh");
    EXPECT_TRUE(player.IsPlaying());
    app.Run(0.5, 0.02);
    EXPECT_FALSE(player.IsPlaying());
}

TEST_F(LipSyncPlayerTest, ATextOfAnotherKindIsRefusedAndTheLineGoesOn) {
    player.Play(kLine, Sound(2));
    for (const char* text : {"", " \n", "0.1 0.2", "0.1 AH", "a 0.2 AH", "0.1 nan AH", "0.1 0.2 XX", "-1 0.2 AH",
                             "0.5 0.2 AH", "0.5 0.6 AH\n0.1 0.2 AH", "<xml/>", "0.1s 0.2 AH"})
        EXPECT_THROW(player.Play(text, Sound(1)), std::invalid_argument) << text;
    // Had a refused text stopped or restarted the line, the mouth wouldn't be at AA1 now.
    app.Run(0.7, 0.02);
    EXPECT_TRUE(player.IsPlaying());
    EXPECT_EQ(Mouth(), "say_ah");
}

TEST_F(LipSyncPlayerTest, EveryLineOfTheCourseCanBeRead) {
    int lines = 0;
    const std::string folder = Files::Instance().BuiltIn() + "/sound/voices/";
    for (const std::string& file : Files::List(folder)) {
        if (!file.ends_with(".txt")) continue;
        EXPECT_NO_THROW(player.Play(*Files::Read(folder + file), nullptr)) << file;
        ++lines;
    }
    // Without this the test would pass on a folder that has no lines in it.
    EXPECT_GT(lines, 100);
}

TEST_F(LipSyncPlayerTest, TheBodyKnowsThatItTalks) {
    Animator& animator = person.Add<Animator>();
    std::shared_ptr<const AnimatorController> controller;
    ReadJson(Json::Parse(R"({"parameters": [{"name": "Talking", "kind": "Bool"}]})"), controller);
    animator.SetController(controller);
    player.Play("0 0.5 OW", nullptr);
    EXPECT_TRUE(animator.GetBool(NameHash("Talking")));
    app.Run(0.6, 0.02);
    EXPECT_FALSE(animator.GetBool(NameHash("Talking")));
}

}  // namespace
