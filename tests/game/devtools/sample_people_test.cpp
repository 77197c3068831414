/*
 * Plays the people demo scene as a whole: a tap on the ground must bring the player there with the
 * companion close behind, while others sit or talk. The scene is loaded once per test after all
 * its types are registered, and it gets a second to settle. People are looked up by name, and at
 * the end the log must hold no errors or exceptions.
 */
#include "game/devtools/sample_people.h"

#include "engine/animation/animator.h"
#include "engine/animation/lip_sync_player.h"
#include "engine/audio/audio_types.h"
#include "engine/device/input.h"
#include "engine/models/space_types.h"
#include "engine/render/camera.h"
#include "engine/render/render_types.h"
#include "game/devtools/devtools_types.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::IsEmpty;

namespace {

class SamplePeopleTest : public GameTest {
public:
    SamplePeopleTest() {
        RegisterRenderTypes();
        RegisterSpaceTypes();
        RegisterAudioTypes();
        RegisterDevtoolsTypes();
        World::Instance().LoadSingle("DemoPeople").Drop();
        app.Run(1);
    }
    static Object& Person(const char* look) { return *World::Instance().FindByName(look); }
};

TEST_F(SamplePeopleTest, ATapSendsThePlayerAndTheCompanionComesAlong) {
    const Vec3 place{-1.5f, 0, -3};
    // The ground point is turned into screen coordinates, so the tap hits it wherever the camera
    // stands.
    const Vec3 pointer = Camera::Main()->WorldToScreen(place);
    Input::Instance().FeedTouch({.position = pointer.XY()});
    // The touch ends where it began, which makes it a tap and not a drag.
    Input::Instance().FeedTouch({.phase = Touch::Phase::Ended, .position = pointer.XY()});
    app.Run(8);
    EXPECT_LT(Distance(Person("maya").Position(), place), 0.5f);
    EXPECT_LT(Distance(Person("leo").Position(), Person("maya").Position()), 2.5f);

    EXPECT_EQ(Person("raj").GetBelow<Animator>()->State().tag, NameHash("Sitting"));
    // One of the two speaks, after at most a pause.
    const auto speaks = [&](const char* look) { return Person(look).GetBelow<LipSyncPlayer>()->IsPlaying(); };
    // Waits up to 20 times 0.1 seconds, so two seconds at most, and stops as soon as one speaks.
    // The check after it is true only if exactly one of them is speaking.
    for (int i = 0; i < 20 && !speaks("kenji") && !speaks("ingrid"); ++i) app.Run(0.1);
    EXPECT_NE(speaks("kenji"), speaks("ingrid"));
    for (const char* look : {"maya", "leo", "kenji", "ingrid", "raj", "grace", "omar", "sofia"}) {
        const Vec3 at = Person(look).Position();
        // The two bounds catch anyone who fell through the floor or was lifted far above it.
        EXPECT_GT(at.y, -0.1f) << look << " stands on the ground";
        EXPECT_LT(at.y, 1.5f) << look;
    }
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

}  // namespace
