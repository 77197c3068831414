/*
 * Checks how an actor's place is written to the persistence model as one text of seven numbers,
 * position first and rotation after it, and how it is read back. ActorSaveState and the raw
 * strings meet in the stored key ADV_NORMAL_BOB, so a test can write by one way and look by the
 * other. The last test takes a saved place through a reload of the model onto a physics body.
 */
#include "game/characters/actor_save_state.h"

#include "game/characters/movement/movement_disabled.h"
#include "game/core/persistence/persistence_model.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;

namespace {

class ActorSaveStateTest : public GameTest {
public:
    std::string Saved(const char* key) const { return PersistenceModel::main().getString(key); }
    ActorSaveState state{"ADV_NORMAL", "BOB"};
};

TEST_F(ActorSaveStateTest, PlacesAreSavedAsTheSameTextEverywhere) {
    struct Case {
        Vec3 position;
        Quat rotation;
        const char* text;
    };
    // The name is copied, since later setlocale calls may overwrite what the pointer shows.
    const std::string before = setlocale(LC_ALL, nullptr);
    // A decimal comma would clash with the commas between the numbers. Where a locale isn't
    // installed, setlocale changes nothing and the round repeats the one before.
    for (const char* locale : {"C", "de_DE.UTF-8", "ar_EG.UTF-8"}) {
        setlocale(LC_ALL, locale);
        // Seven digits are kept, so 12345678 becomes 1.234568E+07, and a negative zero loses its
        // sign. A turn of 90 degrees has the sine and cosine of 45, 0.7071068, as y and w.
        for (const Case& c : {
                 Case{{1.5f, 0, -3.25f}, Quat::AroundAxis(Vec3::Up(), 90), "1.5,0,-3.25,0,0.7071068,0,0.7071068"},
                 {{1.5e-5f, -0.0f, 12345678}, {}, "1.5E-05,0,1.234568E+07,0,0,0,1"},
                 {{0.0001f, 1234567, 1.0f / 3}, {0, -1, 0, -0.0f}, "0.0001,1234567,0.3333333,0,-1,0,0"},
             }) {
            state.saveState(c.position, c.rotation);
            EXPECT_EQ(Saved("ADV_NORMAL_BOB"), c.text);
            ActorSaveState again("ADV_NORMAL", "BOB");
            EXPECT_TRUE(again.hasModifiedPosition());
            again.restoreState({9, 9, 9}, {});
            // Rounding errs in proportion to size: 12345678 comes back as 12345680, 2 off but
            // under 2e-7 of the length.
            EXPECT_NEAR(Distance(again.pos, c.position) / c.position.Length(), 0, 1e-6);
            EXPECT_NEAR(AngleBetween(again.quat, c.rotation), 0, 0.1f);
        }
    }
    setlocale(LC_ALL, before.c_str());
}

TEST_F(ActorSaveStateTest, ATextThatIsNoPlaceKeepsTheDefaults) {
    // Too few numbers, an empty or unreadable seventh, values that aren't finite or don't fit a
    // float, and a rotation of all zeros each reject the whole text, so no half-read place is
    // left.
    for (const char* text :
         {"", "1,2,3", "1,2,3,0,0,0", "1,2,3,0,0,0,", "1,2,3,0,0,0,x", "1,2,nan,0,0,0,1", "inf,2,3,0,0,0,1",
          "1e99,2,3,0,0,0,1", "1,2,3,0,0,0,0", "1;2;3;0;0;0;1", "0x1,2,3,0,0,0,1", "+-1,2,3,0,0,0,1"}) {
        PersistenceModel::main().setString("ADV_NORMAL_BOB", text);
        state.restoreState({4, 5, 6}, {0, 1, 0, 0});
        EXPECT_EQ(state.pos, Vec3(4, 5, 6)) << text;
        EXPECT_EQ(state.quat, Quat(0, 1, 0, 0)) << text;
    }
    // Spaces, a leading plus, exponents and anything after the seventh number are accepted; -3E+1
    // reads as -30.
    PersistenceModel::main().setString("ADV_NORMAL_BOB", " +1, 2.5e0 ,-3E+1,0,0,0,1,and more");
    state.restoreState({4, 5, 6}, {0, 1, 0, 0});
    EXPECT_EQ(state.pos, Vec3(1, 2.5f, -30));
    EXPECT_EQ(state.quat, Quat());
}

TEST_F(ActorSaveStateTest, ClearingLeavesNothing) {
    state.saveState({1, 2, 3}, {});
    state.SetFollowTarget("PLAYER");
    state.SetHasFollowTarget(true);
    EXPECT_EQ(state.followTarget(), "PLAYER");
    EXPECT_TRUE(state.hasFollowTarget());
    state.SetHasModifiedPosition(false);
    EXPECT_EQ(Saved("ADV_NORMAL_BOB"), "");
    state.saveState({1, 2, 3}, {});
    state.Clear();
    for (const char* end : {"", "_pos", "_follow", "_has_follow"})
        EXPECT_EQ(Saved(("ADV_NORMAL_BOB" + std::string(end)).c_str()), "") << end;
}

/// Holds its body still from its first physics step on, as actors do when a place opens.
class HoldStill : public Component {
protected:
    void PhysicsStep() override {
        Get<ActorControllerCrossbar>()->SetController(Get<MovementDisabled>());
        SetEnabled(false);
    }
};

TEST_F(ActorSaveStateTest, WhoeverStoodElsewhereStandsThereAfterARestart) {
    const Vec3 there{-3.5f, 0, 12.25f};
    const Quat facing = Quat::AroundAxis(Vec3::Up(), 210);
    state.saveState(there, facing);
    PersistenceModel::main().saveImmediate();

    for (const double frame : {1.0 / 60, 0.02, 0.1}) {
        // The place has to come from what saveImmediate stored, not from what the model still
        // held.
        PersistenceModel::main().reset();
        PersistenceModel::main().loadLocal();
        ActorSaveState restored("ADV_NORMAL", "BOB");
        ASSERT_TRUE(restored.hasModifiedPosition());
        restored.restoreState({}, {});
        Object& body = Object::New("BOB");
        body.Add<CapsuleCollider>();
        body.Add<RigidBody>();
        body.Add<HoldStill>();  // older than the mover, so that it steps first
        auto& crossbar = body.Add<ActorControllerCrossbar>();
        body.Add<MovementDisabled>();
        auto& mover = *body.Get<ActorMovement>();
        mover.Teleport(restored.pos, restored.quat);
        mover.Warp(restored.pos, restored.quat);
        app.Run(1, frame);
        EXPECT_EQ(crossbar.GetControllerName(), "MovementDisabled");
        EXPECT_NEAR(Distance(body.Position(), there), 0, 1e-5);
        EXPECT_NEAR(AngleBetween(body.Rotation(), facing), 0, 0.01f);
        // The next round makes another BOB, so this one goes at once.
        DestroyNow(&body);
    }
}

}  // namespace
