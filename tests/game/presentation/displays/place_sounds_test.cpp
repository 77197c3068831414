/*
 * Checks footsteps in two ways: by asking for the ground at known points of loaded places, and by
 * listening to the mixed sound while a figure walks. The second way moves the body and steps the
 * app frame by frame, takes the mix after each frame and counts how often silence turns into
 * sound.
 */
#include "engine/audio/audio.h"
#include "engine/models/space_types.h"
#include "engine/scene/world.h"
#include "game/core/common_tags.h"
#include "game/presentation/displays/sound/player_steps.h"
#include "tests/game/characters/animation/acting_body.h"

using namespace engine;
using namespace game;

namespace {

using PlaceSoundsTest = GameTest;

TEST_F(PlaceSoundsTest, StepsSoundAsTheGroundOfEachPlace) {
    RegisterSpaceTypes();
    struct Case {
        const char* place;
        /// Where it stands, and so much higher.
        const char* thing;
        float up;
        const char* ground;
    };
    Object* place = nullptr;
    std::string last;
    for (const Case& one :
         {Case{"park", "vocab__path", -0.35f, "stone"}, Case{"park", "tree", 0, "grass"},
          Case{"park", "bridge", 0.8f, "wood"}, Case{"park", "pavilion", 0.3f, "wood"},
          Case{"office", "reception", 0, "stone"}, Case{"office", "stairs", 0.1f, "wood"},
          Case{"office", "meeting_table", 0, "wood"}, Case{"office", "actorPosition__roof_host", 0, "wood"},
          Case{"station_square", "fountain", 0, "stone"}}) {
        // The old name comes back while the new one is stored, so the nine rows load only three
        // places, as rows of one place stand together.
        if (std::exchange(last, one.place) != one.place) {
            if (place) Destroy(place);
            place = &Resources::Instance().LoadTemplate("levels/parts/" + last)->Instantiate();
            app.Step();
        }
        const Object* thing = World::Instance().FindByName(one.thing);
        ASSERT_TRUE(thing) << one.thing;
        EXPECT_EQ(place->GetBelow<PlayerSteps>()->GroundAt(thing->Position() + Vec3(0, one.up, 0)), one.ground)
            << one.place << " " << one.thing << " " << one.up;
    }
}

class StepsTest : public GameTest {
public:
    StepsTest() {
        globals.Set("prefs.sfxEnabled", true);
        Object::New("Place").Add<PlayerSteps>();
        animator.clips = ActingBodyTest::Clips("female");
        animator.SetController(ActingBodyTest::Person());
        Audio::Instance().KeepMix();
    }
    /// How often it begins to sound in two seconds.
    int Steps(float speed) {
        animator.SetFloat(ActorHashIDs::moveYFloat, speed);
        constexpr double kFrame = 1.0 / 60;
        // Starting at 100 lets a sound in the very first frame count as a step.
        int steps = 0, silent = 100;
        for (int i = 0; i < 120; ++i) {
            body.SetPosition(body.Position() + body.Forward() * (2 * speed * float(kFrame)));
            app.Step(kFrame);
            const auto mix = Audio::Instance().TakeMix();
            const bool isHeard = std::ranges::any_of(mix, [](float sample) { return std::abs(sample) > 0.002f; });
            // A step needs at least four silent frames before it, about 67 ms, so a short dip
            // within one sound doesn't count twice.
            if (isHeard && silent > 3) ++steps;
            silent = isHeard ? 0 : silent + 1;
        }
        return steps;
    }

    // Made before the constructor body runs, and ahead of the animator, which is added to it.
    Object& body = Resources::Instance().LoadModel("world/people/female")->Instantiate();
    Animator& animator = body.Add<Animator>();
};

TEST_F(StepsTest, OnlyThePlayerIsHeardWalkingAndOnlyWithEffects) {
    EXPECT_EQ(Steps(0.7f), 0);
    body.SetTag(CommonTags::Player);
    // The figure comes to a halt first.
    Steps(0);
    EXPECT_EQ(Steps(0), 0);
    const int steps = Steps(0.7f);
    EXPECT_GE(steps, 3);
    EXPECT_LE(steps, 5);
    globals.Set("prefs.sfxEnabled", false);
    // This run is thrown away, so sound begun before the switch can't count in the next.
    Steps(0.7f);
    EXPECT_EQ(Steps(0.7f), 0);
}

}  // namespace
