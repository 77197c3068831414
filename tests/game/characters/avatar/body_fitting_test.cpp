/*
 * Tests the components that fit a body to its clothes and hide it. ShoeAlignment shifts the body
 * so that its lowest visible point rests at height zero, FixBoundingBoxes gives the pieces a
 * common box, and HideSkinnedMeshes keeps the renderers off as long as someone asks for it,
 * usually a HideOnCollide trigger. The tests hang tiny meshes under the fixture's body with
 * AddPiece, so the expected numbers can be worked out by hand.
 */
#include "engine/physics/rigid_body.h"
#include "game/characters/avatar/bones/shoe_alignment.h"
#include "game/characters/avatar/fix_bounding_boxes.h"
#include "game/characters/avatar/hide_on_collide.h"
#include "game/characters/avatar/looks/hide_skinned_meshes.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;

namespace {

class BodyFittingTest : public GameTest {
public:
    /// A piece that spans these heights, or these places to the right.
    MeshRenderer& AddPiece(const char* name, Vec3 from, Vec3 to) {
        Object& piece = Object::New(name, &body);
        auto& renderer = piece.Add<MeshRenderer>();
        renderer.mesh = std::make_shared<Mesh>();
        // Two points are the whole mesh, so its extent is exactly from and to. The piece serves as
        // its own only bone, and moving the object moves the mesh.
        renderer.mesh->positions = {from, to};
        renderer.bones = {piece};
        return renderer;
    }
    Object& body = Object::New("body");
};

TEST_F(BodyFittingTest, ABodyStandsOnTheLowestOfWhatItWears) {
    auto& alignment = body.Add<ShoeAlignment>();
    body.SetLocalPosition({1, 5, 2});
    alignment.Dirty = true;
    app.Step();
    // With no pieces the height goes from 5 to 0, while x and z stay as they were.
    EXPECT_EQ(body.LocalPosition(), Vec3(1, 0, 2)) << "nothing was ever measured";
    Object& boots = AddPiece("boots", {0, -0.05f, 0}, {0, 0.3f, 0}).object();
    AddPiece("bare feet", {0, 0.02f, 0}, {0, 1.7f, 0});
    // A mesh without points must not count, neither as the lowest nor as the highest.
    AddPiece("nothing", {}, {}).mesh->positions.clear();
    app.Step();
    EXPECT_EQ(body.LocalPosition().y, 0) << "nobody has asked for it";
    alignment.Dirty = true;
    EXPECT_EQ(body.LocalPosition().y, 0) << "not before the frame's end";
    app.Step();
    // The boots reach down to -0.05, lower than the feet at 0.02, so the body is raised by 0.05.
    EXPECT_EQ(body.LocalPosition(), Vec3(1, 0.05f, 2));
    EXPECT_FALSE(alignment.Dirty);
    boots.SetActive(false);
    // AlignToZero works at once, without Dirty or a frame. With the boots off, the feet at 0.02
    // are lowest and the body sinks to -0.02.
    alignment.AlignToZero();
    EXPECT_EQ(body.LocalPosition(), Vec3(1, -0.02f, 2));
    // The height is the top of the highest piece, 1.7, and not the span from 0.02 upwards.
    EXPECT_EQ(alignment.GetHeight(), 1.7f);
    // Only a piece's own flag counts.
    boots.SetActive(true);
    body.SetActive(false);
    alignment.AlignToZero();
    EXPECT_EQ(body.LocalPosition().y, 0.05f);
}

TEST_F(BodyFittingTest, AllPiecesShareOneLargerBox) {
    MeshRenderer& first = AddPiece("first", {-1, 0, 0}, {1, 0, 0});
    MeshRenderer& second = AddPiece("second", {0, 0, 0}, {1, 0, 0});
    second.object().SetLocalPosition({2, 0, 0});
    body.Add<FixBoundingBoxes>();
    app.Step();
    for (const MeshRenderer* piece : {&first, &second}) {
        // The first piece covers -1 to 1 and the second, moved by 2, covers 2 to 3. Together that
        // is -1 to 3, and 0.6 more on either side gives -1.6 to 3.6.
        EXPECT_NEAR(piece->LocalBounds().min.x, -1.6, 1e-5);
        EXPECT_NEAR(piece->LocalBounds().max.x, 3.6, 1e-5);
    }
    body.SetPosition({10, 0, 0});
    EXPECT_NEAR(first.WorldBounds().max.x, 13.6, 1e-5);
}

TEST_F(BodyFittingTest, WhoeverHidesABodyLetsItShowAgain) {
    MeshRenderer& piece = AddPiece("piece", {}, {});
    auto& hidden = body.Add<HideSkinnedMeshes>();
    auto &one = Object::New("one").Add<HideOnCollide>(), &other = Object::New("other").Add<HideOnCollide>();
    app.Step();
    hidden.Hide(one);
    // Hiding twice for the same one counts once, so a single Show for it is enough later. The body
    // stays hidden until the other one lets go too.
    hidden.Hide(one);
    hidden.Hide(other);
    EXPECT_FALSE(piece.IsEnabled());
    hidden.Show(one);
    EXPECT_FALSE(piece.IsEnabled());
    hidden.Show(other);
    EXPECT_TRUE(piece.IsEnabled());
    hidden.Hide(one);
    // Reset forgets whoever still hides the body, with no Show needed.
    hidden.Reset();
    EXPECT_TRUE(piece.IsEnabled());
}

TEST_F(BodyFittingTest, ABodyIsHiddenWhileItIsInsideTheTrigger) {
    MeshRenderer& piece = AddPiece("piece", {}, {});
    body.Add<HideSkinnedMeshes>();
    // Gravity would pull the body out of the trigger while the test waits.
    body.Add<RigidBody>().useGravity = false;
    auto& capsule = body.Add<CapsuleCollider>();
    Object& trigger = Object::New("trigger");
    trigger.Add<HideOnCollide>();
    trigger.Add<BoxCollider>().isTrigger = true;
    const auto isShown = [&] {
        // Entering and leaving are noticed by the physics, so some time has to pass before each
        // answer.
        app.Run(0.1);
        return piece.IsEnabled();
    };
    EXPECT_FALSE(isShown());
    body.SetPosition({10, 0, 0});
    EXPECT_TRUE(isShown());
    body.SetPosition({});
    EXPECT_FALSE(isShown());
    // Ones that vanish inside are noticed too.
    capsule.SetEnabled(false);
    EXPECT_TRUE(isShown());
    capsule.SetEnabled(true);
    EXPECT_FALSE(isShown());
    DestroyNow(&trigger);
    EXPECT_TRUE(isShown()) << "nobody is left who could let it go";
}

}  // namespace
