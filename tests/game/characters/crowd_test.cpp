/*
 * Plays the park scene for 25 seconds at 60 frames a second and watches eight of its people. The
 * constructor loads the scene, lets it run for a second and finds the hips and toes of each by
 * name. The test then goes frame by frame, compares the hips of each pair and sums up how far and
 * how long the feet were on the ground. Those sums are judged only after the last frame.
 */
#include "engine/animation/body_parts.h"
#include "engine/audio/audio_types.h"
#include "engine/models/space_types.h"
#include "engine/physics/physics.h"
#include "engine/render/render_types.h"
#include "game/devtools/devtools_types.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;

namespace {

/// The cast of the park: some stand, talk and sit, others walk from spot to spot, also up the steps of the pavilion.
class CrowdTest : public GameTest {
public:
    struct Person {
        const char* look;
        const Object* hips;
        std::array<const Object*, 2> toes;
        // Read from toes, which must therefore stay declared above it and may not be null.
        std::array<Vec3, 2> before = {toes[0]->Position(), toes[1]->Position()};
        /// Metres and seconds that the feet were on the ground.
        float way = 0, time = 0;
    };

    CrowdTest() {
        RegisterRenderTypes();
        RegisterSpaceTypes();
        RegisterAudioTypes();
        RegisterDevtoolsTypes();
        World::Instance().LoadSingle("DemoPeople").Drop();
        app.Run(1);
        for (const char* look : {"maya", "leo", "kenji", "ingrid", "raj", "grace", "omar", "sofia"}) {
            const Object& body = *World::Instance().FindByName(look);
            people.push_back(
                {look, FindPart(body, "Hips"), {FindPart(body, "LeftToeBase"), FindPart(body, "RightToeBase")}});
        }
    }
    // Height is left out, so only the distance on the plan counts, also on the steps.
    static float Apart(Vec3 a, Vec3 b) { return std::hypot(a.x - b.x, a.z - b.z); }

    // Has to be called exactly once a frame, since it measures from the last call and adds 1/60 s
    // for each foot on the ground.
    void LookAtFeet(Person& person) {
        for (size_t foot = 0; foot < 2; ++foot) {
            // The old place is replaced even while the foot is in the air, so a landing foot
            // counts one frame's way and not the whole stride.
            const Vec3 now = person.toes[foot]->Position(), before = std::exchange(person.before[foot], now);
            // The ray starts 0.6 m above the toe, so ground is also found when the toe has sunk
            // below it, and the height then comes out negative.
            const auto ground = Physics::Instance().Raycast({now + Vec3(0, 0.6f, 0), -Vec3::Up()}, 2,
                                                            Physics::kDefaultMask, Physics::Triggers::Ignore);
            // This leaves only the helper; the test goes on with the next person.
            ASSERT_TRUE(ground) << person.look;
            const float height = now.y - ground->point.y;
            EXPECT_GT(height, 0) << person.look << " at " << now.x << " " << now.z;
            // A toe higher than 3 cm counts as lifted and may move freely.
            if (height > 0.03f) continue;
            person.way += Apart(now, before);
            person.time += 1.0f / 60;
        }
    }

    std::vector<Person> people;
};

TEST_F(CrowdTest, NobodyTouchesAnybodyNorSlidesNorSinks) {
    for (int frame = 0; frame < 25 * 60; ++frame) {
        app.Step(1.0 / 60);
        for (Person& person : people) {
            LookAtFeet(person);
            for (const Person& other : people)
                if (&other != &person)
                    ASSERT_GT(Apart(person.hips->Position(), other.hips->Position()), 0.5f)
                        << person.look << " and " << other.look;
        }
    }
    for (const Person& person : people) {
        // Both feet add their time, so 25 seconds give at most 50. Asking for more than 10 also
        // keeps the mean below from resting on a few frames.
        EXPECT_GT(person.time, 10) << person.look;
        EXPECT_LT(person.way / person.time, 0.035f) << person.look;
    }
}

}  // namespace
