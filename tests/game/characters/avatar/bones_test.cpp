/*
 * Tests the components that work on skeletons. GetBoneMorphs offers the positions of its bones and
 * ApplyBoneMorphs takes them over by name, whichever of the two comes first. DefaultBonePositions
 * stores and restores the pose of the head, OrientLikeBones turns helper bones along with their
 * neighbours, and BoneData finds its entries by model name.
 */
#include "game/characters/avatar/bones/bone_data.h"
#include "game/characters/avatar/bones/bone_morphs.h"
#include "game/characters/avatar/bones/default_bone_positions.h"
#include "game/characters/avatar/bones/orient_like_bones.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::Each;
using testing::SizeIs;
using testing::StartsWith;

namespace {

class BonesTest : public GameTest {
public:
    static Object& AddBone(Object& parent, const char* name, Vec3 position = {}) {
        Object& bone = Object::New(name, &parent);
        bone.SetLocalPosition(position);
        return bone;
    }
};

TEST_F(BonesTest, AnOfferedPoseIsTakenOverOnceByName) {
    Object &waiting = Object::New("waiting"), &offering = Object::New("offering");
    Object& arm = AddBone(waiting, "arm");
    Object& tail = AddBone(waiting, "tail", {1, 1, 1});
    waiting.Add<ApplyBoneMorphs>();
    app.Step();
    Object& given = AddBone(offering, "arm", {1, 2, 3});
    AddBone(offering, "arm", {9, 9, 9});
    AddBone(offering, "leg");
    offering.Add<GetBoneMorphs>();
    app.Step();
    // Of two offered bones with the same name the first counts, so the arm gets 1, 2, 3 and not 9,
    // 9, 9. The leg has no counterpart and is ignored, and the tail, which nobody offers, stays
    // where it is.
    EXPECT_EQ(arm.LocalPosition(), Vec3(1, 2, 3));
    EXPECT_EQ(tail.LocalPosition(), Vec3(1, 1, 1));
    given.SetLocalPosition({4, 4, 4});
    // The pose is taken over a single time: later moves of the offering bone don't reach the arm.
    app.Step();
    EXPECT_EQ(arm.LocalPosition(), Vec3(1, 2, 3));
    // Bones outlive the table's interest in them, but not the other way round.
    DestroyNow(&offering);
    Object& late = Object::New("late");
    Object& lateArm = AddBone(late, "arm");
    late.Add<ApplyBoneMorphs>();
    app.Step();
    // The offer went away with its body, so whoever asks afterwards finds nothing and keeps its
    // own pose.
    EXPECT_EQ(lateArm.LocalPosition(), Vec3());
    // Another body may offer its own then.
    Object& next = Object::New("next");
    AddBone(next, "arm", {7, 7, 7});
    next.Add<GetBoneMorphs>();
    late.Add<ApplyBoneMorphs>();
    app.Step();
    EXPECT_EQ(lateArm.LocalPosition(), Vec3(7, 7, 7));
}

TEST_F(BonesTest, TheHeadGoesBackToItsPose) {
    Object& body = Object::New("body");
    auto& positions = body.Add<DefaultBonePositions>();
    Object& spine = AddBone(body, "Spine");
    // There is no Head yet, and both calls have to cope with that. The second
    // GetDefaultBonePositions below then stores the pose that counts.
    positions.GetDefaultBonePositions();
    positions.ResetBones();
    Object& jaw = AddBone(AddBone(spine, "Head"), "Jaw", {0, 1, 0});
    jaw.SetLocalEuler({350, 0, 0});
    positions.GetDefaultBonePositions();
    jaw.SetLocalPosition({5, 5, 5});
    jaw.SetLocalEuler({90, 0, 0});
    jaw.SetLocalScale({2, 2, 2});
    spine.SetLocalPosition({1, 0, 0});
    // Position, rotation and scale all return, but just for bones below the Head.
    positions.ResetBones();
    EXPECT_EQ(jaw.LocalPosition(), Vec3(0, 1, 0));
    EXPECT_NEAR(jaw.LocalEuler().x, 350, 1e-3);
    EXPECT_EQ(jaw.LocalScale(), Vec3::One());
    EXPECT_EQ(spine.LocalPosition(), Vec3(1, 0, 0)) << "it is no part of the head";
}

TEST_F(BonesTest, SomeBonesTurnByAShareOfTheirNeighbours) {
    Object& body = Object::New("body");
    Object &arm = AddBone(body, "LeftArm"), &roll = AddBone(arm, "ArmRollLeft"), &elbow = AddBone(arm, "ElbowLeft");
    Object& forearm = AddBone(arm, "LeftForeArm");
    arm.SetLocalEuler({0, 5, 0});
    roll.SetLocalEuler({0, 20, 0});
    auto& orient = body.Add<OrientLikeBones>();
    // The bones are looked up as soon as the component is added, and each one that this small
    // skeleton lacks is logged. The angles set before that are the rest pose from which turns are
    // measured.
    EXPECT_THAT(TakeLog(LogLevel::Error), testing::AllOf(SizeIs(27), Each(StartsWith("Could not find bone: "))));
    arm.SetLocalEuler({0, 355, 0});
    forearm.SetLocalEuler({40, 0, 0});
    app.Step();
    // The arm goes from 5 to 355 degrees, the short way -10. The roll bone turns against it by
    // 0.33 of that: 20 + 3.3 = 23.3. The elbow follows the forearm by half, 40 to 20.
    EXPECT_NEAR(roll.LocalEuler().y, 23.3, 1e-2) << "350 degrees forward are 10 back";
    EXPECT_NEAR(elbow.LocalEuler().x, 20, 1e-2);
    // Switching the component off puts the helper bones back to their rest angles at once, without
    // a frame in between.
    orient.SetEnabled(false);
    EXPECT_NEAR(roll.LocalEuler().y, 20, 1e-3);
    EXPECT_NEAR(elbow.LocalEuler().x, 0, 1e-3);
}

TEST_F(BonesTest, TextsAboutBonesAreFoundByTheirModel) {
    auto& data = Object::New("data").Add<BoneData>();
    data.bones = {{"a", "female", ""}, {"b", "Female", ""}, {"c", "female", ""}};
    // The model name is compared with its letter case, so "Female" is left out. The entries keep
    // their order, and an unknown model gives an empty list.
    ASSERT_THAT(data.GetBones("female"), SizeIs(2));
    EXPECT_EQ(data.GetBones("female")[1].name, "c");
    EXPECT_THAT(data.GetBones("male"), SizeIs(0));
}

}  // namespace
