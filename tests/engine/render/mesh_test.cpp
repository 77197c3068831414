/*
 * Checks mesh data and the renderer component that shows it, without drawing anything. The tests
 * build small meshes by hand, put them on a MeshRenderer and look at the winding, at bounds after
 * moves, bones and morphs, at the coarse copy, and at who shares a material with whom.
 */
#include "engine/render/mesh.h"

#include "tests/support/engine_test.h"

using namespace engine;

namespace {

using MeshTest = EngineTest;

// The mesh stays shared with the caller, so a test can go on changing it through its own pointer.
MeshRenderer& Renderer(std::shared_ptr<Mesh> mesh) {
    MeshRenderer& renderer = Object::New("thing").Add<MeshRenderer>();
    renderer.mesh = std::move(mesh);
    return renderer;
}

TEST_F(MeshTest, TrianglesOfBoxesAndQuadsFaceOutwards) {
    for (const auto& mesh : {Mesh::Box({1, 2, 3}), Mesh::Quad(2, 1)}) {
        for (size_t i = 0; i < mesh->indices.size(); i += 3) {
            const Vec3 a = mesh->positions[mesh->indices[i]], b = mesh->positions[mesh->indices[i + 1]],
                       c = mesh->positions[mesh->indices[i + 2]];
            // Clockwise in a left-handed space.
            EXPECT_GT(Dot(Cross(b - a, c - a), mesh->normals[mesh->indices[i]]), 0) << mesh->name << " " << i;
        }
    }
    EXPECT_EQ(Mesh::Box({1, 2, 3})->GetBounds().Size(), (Vec3{1, 2, 3}));
}

TEST_F(MeshTest, BoundsFollowAMoveAtOnce) {
    MeshRenderer& renderer = Renderer(Mesh::Box({2, 2, 2}));
    EXPECT_EQ(renderer.WorldBounds().min, (Vec3{-1, -1, -1}));
    renderer.object().SetPosition({10, 0, 0});
    renderer.object().SetLocalScale({2, 1, 1});
    // Half the width, doubled by the scale, is 2, and 10 - 2 = 8.
    EXPECT_EQ(renderer.WorldBounds().min, (Vec3{8, -1, -1}));
    renderer.mesh->positions[0] = {-3, 0, 0};
    // Follows the direct write to the positions, before the bounds are asked for again. The new
    // corner lies at 10 - 3 * 2 = 4.
    renderer.mesh->Changed();
    EXPECT_EQ(renderer.WorldBounds().min, (Vec3{4, -1, -1}));
}

TEST_F(MeshTest, BoundsGoWhereBonesAndMorphsTakeTheVertices) {
    auto mesh = Mesh::Quad(2, 2);
    mesh->bindPoses = {Matrix{}, Matrix{}};
    mesh->influences.resize(4);
    // Corners on the right side belong wholly to bone 1, those on the left to bone 0.
    for (size_t i = 0; i < 4; ++i) mesh->influences[i] = {{uint16_t(mesh->positions[i].x > 0), 0, 0, 0}, {1, 0, 0, 0}};
    // A morph holds offsets, not places: at a weight of 0.5 the 2 metres become 1, which gives the
    // -1 at the end.
    mesh->morphs.push_back({.name = "grow", .positions = std::vector<Vec3>(4, {0, 0, -2}), .normals = {}});
    MeshRenderer& renderer = Renderer(mesh);
    Object &left = Object::New("left"), &right = Object::New("right");
    renderer.bones = {left, right};
    right.SetPosition({5, 0, 0});
    EXPECT_EQ(renderer.WorldBounds().min, (Vec3{-1, -1, 0}));
    // Only the right half follows its bone, from 1 to 6, so the bounds stretch instead of moving.
    EXPECT_EQ(renderer.WorldBounds().max, (Vec3{6, 1, 0}));
    renderer.SetMorph("grow", 0.5f);
    // A name that the mesh doesn't have is passed over.
    renderer.SetMorph("nothing", 1);
    EXPECT_EQ(renderer.GetMorph("grow"), 0.5f);
    EXPECT_EQ(renderer.WorldBounds().min.z, -1);
}

TEST_F(MeshTest, ACoarseOneHasTheSameShapePartsAndBonesWithFarFewerTriangles) {
    // A tube of two parts, whose upper half belongs to another bone.
    Mesh mesh;
    // 21 rings of 24 vertices, with 20 * 24 * 6 = 2880 indices between them.
    constexpr uint32_t kRound = 24, kRows = 20;
    for (uint32_t row = 0; row <= kRows; ++row)
        for (uint32_t i = 0; i < kRound; ++i) {
            const float angle = float(i) * 360 / kRound;
            mesh.positions.push_back(Quat::FromEuler({0, angle, 0}) * Vec3{0, float(row), 5});
            mesh.influences.push_back({{uint16_t(row > kRows / 2)}, {1}});
            // The last ring has vertices but no row of triangles above it.
            if (row == kRows) continue;
            // The remainder closes the tube: after vertex 23 of a ring comes vertex 0.
            const uint32_t here = row * kRound + i, next = row * kRound + (i + 1) % kRound;
            mesh.indices.insert(mesh.indices.end(), {here, here + kRound, next, next, here + kRound, next + kRound});
        }
    const auto half = uint32_t(mesh.indices.size() / 2);
    // The parts meet at ring 10, but the bones change between rings 10 and 11, hence the 10.5
    // further down.
    mesh.parts = {{0, half}, {half, half}};
    mesh.bindPoses.resize(2);
    // Uses the positions as the morph's offsets, so that a look at both shows whether each vertex
    // kept its own morph data.
    mesh.morphs = {{"wide", mesh.positions, {}}};

    const auto coarse = mesh.Coarse();
    EXPECT_EQ(mesh.Coarse(), coarse) << "it is made once";
    ASSERT_EQ(coarse->parts.size(), 2);
    EXPECT_EQ(coarse->parts[1].firstIndex, coarse->parts[0].indexCount);
    EXPECT_LT(coarse->indices.size(), mesh.indices.size() / 3);
    EXPECT_NEAR(coarse->GetBounds().Size().y, 20, 0.1);
    EXPECT_NEAR(coarse->GetBounds().Size().x, 10, 1);
    for (size_t i = 0; i < coarse->positions.size(); ++i) {
        EXPECT_EQ(coarse->influences[i].bones[0], coarse->positions[i].y > 10.5f);
        EXPECT_EQ(coarse->morphs[0].positions[i], coarse->positions[i]);
    }
    // What is wrong in a mesh isn't followed.
    mesh.indices.back() = 100000;
    // Begins far beyond the 2880 indices there are.
    mesh.parts.push_back({50000, 30});
    // Without this the coarse mesh made before would be handed out again.
    mesh.Changed();
    // Bad parts become empty but aren't dropped, so the others keep their numbers. The second part
    // is empty because the bad index above belongs to it.
    EXPECT_EQ(mesh.Coarse()->parts.size(), 3);
    EXPECT_EQ(mesh.Coarse()->parts[1].indexCount, 0);
}

TEST_F(MeshTest, AnOwnMaterialIsNobodyElses) {
    auto mesh = Mesh::Box({1, 1, 1});
    mesh->parts = {{0, 12}, {12, 12}, {24, 12}};
    const auto shared = std::make_shared<Material>();
    MeshRenderer& renderer = Renderer(mesh);
    // One material for three parts. Making an own one for the middle part has to fill the list,
    // and the last part still gets the shared one.
    renderer.materials = {shared};
    Material& own = renderer.OwnMaterial(1);
    EXPECT_EQ(&renderer.OwnMaterial(1), &own);
    own.Set("color", Color::Black());
    EXPECT_FALSE(shared->Has("color"));
    // The parts beside it keep what they had.
    EXPECT_EQ(renderer.materials[0], shared);
    EXPECT_EQ(renderer.materials[2], shared);

    MeshRenderer& copy = *Instantiate(renderer.object()).Get<MeshRenderer>();
    // The copy starts out with the original's materials, but its own one must be separate, or
    // white would show up on the original.
    copy.OwnMaterial(1).Set("color", Color::White());
    EXPECT_EQ(own.Get<Color>("color"), Color::Black());
    EXPECT_EQ(copy.materials[0], shared);

    // Giving the shared material back undoes the ownership: the next call must make a new one
    // rather than write to this.
    renderer.materials[1] = shared;
    renderer.OwnMaterial(1).Set("color", Color::Black());
    EXPECT_FALSE(shared->Has("color"));
}

}  // namespace
