/*
 * Checks three things: finding ways and nearest ground in a running scene, making a navigation
 * mesh out of ground, and reading mesh files that are damaged or unsound. Tests that use Surface()
 * place their boxes first, since it adds the surface and steps the app once, and then ask for
 * ways. Obstacles and agents can appear, move or be disabled after that without a new surface. A
 * way is judged by where it ends, by the distance it keeps from a point and by its number of
 * points, two being a straight line.
 */
#include "engine/navigation/navigation.h"

#include <random>

#include "engine/navigation/mesh_maker.h"
#include "engine/navigation/nav_agent.h"
#include "engine/navigation/navigation_surface.h"
#include "engine/physics/collider.h"
#include "tests/support/engine_test.h"

using namespace engine;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

class NavigationTest : public EngineTest {
public:
    /// Its position is the middle of its foot.
    BoxCollider& Box(std::string_view name, Vec3 position, Vec3 size) {
        auto& box = Object::New(name).Add<BoxCollider>();
        box.object().SetPosition(position);
        // Lifts the box by half its height so that it stands on the position. A floor at y = -1
        // with height 1 thus has its top at y = 0, where the ways run.
        box.center = {0, size.y / 2, 0};
        box.size = size;
        return box;
    }
    /// Makes ways over the boxes that are there.
    NavigationSurface& Surface() {
        auto& surface = Object::New("Place").Add<NavigationSurface>();
        app.Step();
        return surface;
    }
    template <class T = NavObstacle>
    T& Somebody(Vec3 position) {
        auto& somebody = Object::New("somebody").Add<T>();
        somebody.object().SetPosition(position);
        return somebody;
    }
    std::vector<Vec3> Path(Vec3 from, Vec3 to, const Object* walker = nullptr) {
        return Navigation::Instance().Path(from, to, walker);
    }

    /// From above.
    static float Apart(Vec3 a, Vec3 b) { return Vec2(a.x - b.x, a.z - b.z).Length(); }
    /// How near a way comes to a point, seen from above.
    static float Nearest(const std::vector<Vec3>& way, Vec3 point) {
        // Samples each stretch in steps of a hundredth instead of solving for the nearest point,
        // so the result can be slightly too large. A way of fewer than two points has no stretch
        // and gives INFINITY.
        float nearest = INFINITY;
        for (size_t i = 1; i < way.size(); ++i)
            for (float part = 0; part <= 1; part += 0.01f)
                nearest = std::min(nearest, Apart(Lerp(way[i - 1], way[i], part), point));
        return nearest;
    }
    static float Length(const std::vector<Vec3>& way) {
        float length = 0;
        for (size_t i = 1; i < way.size(); ++i) length += Distance(way[i - 1], way[i]);
        return length;
    }
};

TEST_F(NavigationTest, AWayLeadsRoundATableAndUpAStep) {
    Box("floor", {0, -1, 0}, {20, 1, 20});
    Box("table", {0, 0, 0}, {3, 0.7f, 1});
    Box("stage", {0, 0, 8}, {20, 0.3f, 4});
    Surface();
    const std::vector<Vec3> way = Path({0.2f, 0, -4}, {0.2f, 0.3f, 8});
    ASSERT_GE(way.size(), 3);
    EXPECT_NEAR(Distance(way.front(), {0.2f, 0, -4}), 0, 0.1);
    EXPECT_NEAR(Distance(way.back(), {0.2f, 0.3f, 8}), 0, 0.1);
    // Walks along both long sides of the table, from corner to corner. The bound of 0.25 leaves
    // some tolerance below the 0.3 that a walker keeps from an edge.
    for (float x = -1.5f; x <= 1.5f; x += 0.1f)
        for (const float z : {-0.5f, 0.5f}) EXPECT_GE(Nearest(way, {x, 0, z}), 0.25f) << x << " " << z;
    // The straight line is about 12 long, so this leaves room for the detour round the table but
    // not for a needlessly wide one.
    EXPECT_LT(Length(way), 14);
    // Nobody climbs a table, however short that way is.
    EXPECT_GT(Nearest(Path({0, 0, -1}, {0, 0, 1}), {}), 0.7f);
}

TEST_F(NavigationTest, TheNearestGroundLiesWithinTheRadius) {
    Box("floor", {0, -1, 0}, {10, 1, 10});
    Surface();
    auto& navigation = Navigation::Instance();
    const auto above = navigation.Nearest({1, 1.5f, 1}, 2);
    ASSERT_TRUE(above);
    EXPECT_NEAR(Distance(*above, {1, 0, 1}), 0, 0.1);
    EXPECT_FALSE(navigation.Nearest({1, 2.5f, 1}, 2));
    // One who stands keeps 0.3 from the edge.
    EXPECT_TRUE(navigation.Nearest({5.5f, 0, 0}, 1));
    // The floor ends at x = 5 and the ground for walkers at 4.7. From 5.5 that is 0.8 away and
    // within the radius of 1, from 5.9 it is 1.2 and too far.
    EXPECT_FALSE(navigation.Nearest({5.9f, 0, 0}, 1));
    // The gap is 0.9 along x and 0.8 in height, each below 1, but together about 1.2. The radius
    // is a true distance, not the half size of a box.
    EXPECT_FALSE(navigation.Nearest({5.6f, 0.8f, 0}, 1)) << "near along each axis, but not near";
    EXPECT_FALSE(navigation.Nearest({NAN, 0, 0}, 1));
}

TEST_F(NavigationTest, WhereNoWayLeadsItEndsAsNearAsOneGets) {
    Box("floor", {0, -1, 0}, {10, 1, 10});
    Box("island", {0, -1, 12}, {10, 1, 10});
    Box("balcony", {3, 3, 3}, {4, 1, 4});
    Surface();
    std::vector<Vec3> way = Path({1, 0, 0}, {1, 0, 12});
    ASSERT_THAT(way, testing::Not(IsEmpty()));
    // The floor ends at z = 5 and the island begins at z = 7, so the way stops at the floor's edge
    // less the 0.3 that walkers keep.
    EXPECT_NEAR(Distance(way.back(), {1, 0, 4.7f}), 0, 0.15);
    // High up on a wall, far from any ground.
    way = Path({0, 0, 0}, {4, 7, -20});
    ASSERT_THAT(way, testing::Not(IsEmpty()));
    EXPECT_NEAR(Distance(way.back(), {4, 0, -4.7f}), 0, 0.15);
    // Right below a balcony without stairs.
    way = Path({0, 0, 0}, {3, 4, 3});
    ASSERT_THAT(way, testing::Not(IsEmpty()));
    EXPECT_NEAR(Distance(way.back(), {3, 0, 3}), 0, 0.15);
    EXPECT_THAT(Path({0, 30, 0}, {1, 0, 1}), IsEmpty()) << "somebody in the air";
    EXPECT_THAT(Path({0, 0, 0}, {NAN, 0, 1}), IsEmpty());
}

TEST_F(NavigationTest, WaysLeadThroughABarrierOnceItIsGone) {
    Ground ground;
    const auto add = [&](Vec3 center, Vec3 size) {
        const auto box = Mesh::Box(size);
        // The triangles are a plain list of corners, three in a row for each, so the indices of
        // the box are resolved here.
        for (const uint32_t corner : box->indices) ground.triangles.push_back(center + box->positions[corner]);
    };
    add({0, -0.5f, 0}, {10, 1, 10});
    add({-3, 1, 0}, {4, 2, 0.2f});
    add({3, 1, 0}, {4, 2, 0.2f});
    // The walls leave an opening from x = -1 to 1, which this barrier fills. It bears the same
    // name as the child object below, whose active state opens and closes the way.
    ground.barriers = {{"gate", {{-1, 0, 0}, {1, 0, 0}, {1, 2, 0}, {-1, 2, 0}}}};
    // Stays inactive until the mesh is set and the gate exists, so the surface finds both when it
    // becomes active.
    Object& place = Object::NewInactive("Place");
    place.Add<NavigationSurface>().mesh = NavigationMesh::FromFile(MakeNavigationMesh(ground), "place");
    Object& gate = Object::New("gate", &place);
    gate.Add<BoxCollider>();
    place.SetActive(true);
    app.Step();

    EXPECT_NEAR(Path({0, 0, -3}, {0, 0, 3}).back().z, -0.35f, 0.15);
    // No step follows before the next path is asked for, so the change of the gate has to count at
    // once, and likewise when it is closed again.
    gate.SetActive(false);
    EXPECT_NEAR(Path({0, 0, -3}, {0, 0, 3}).back().z, 3, 0.01);
    gate.SetActive(true);
    EXPECT_NEAR(Path({0, 0, -3}, {0, 0, 3}).back().z, -0.35f, 0.15);
}

TEST_F(NavigationTest, WaysLeadRoundThoseWhoStandThere) {
    Box("floor", {0, -1, 0}, {10, 1, 10});
    Surface();
    auto& one = Somebody({0, 0, 0});
    EXPECT_GE(Nearest(Path({0, 0, -4}, {0, 0, 4}), {}), 0.55f);
    EXPECT_THAT(Path({0, 0, -4}, {0, 0, 4}, &one.object()), SizeIs(2)) << "nobody is in the own way";
    EXPECT_THAT(Path({1, 0, -4}, {1, 0, 4}), SizeIs(2)) << "there is room";
    Object& leader = Object::New("leader");
    one.makesWayFor = leader;
    // The leader is a bare object without an obstacle of its own. It may walk straight through the
    // one who makes way for it, while a path without a walker still bends.
    EXPECT_THAT(Path({0, 0, -4}, {0, 0, 4}, &leader), SizeIs(2));
    EXPECT_GE(Nearest(Path({0, 0, -4}, {0, 0, 4}), {}), 0.55f) << "only for one";

    // A crowd has no gaps to squeeze through.
    const Vec3 crowd[] = {{0, 0, 0}, {0.7f, 0, 0.2f}, {-0.7f, 0, -0.1f}, {1.4f, 0, 0}, {-1.3f, 0, 0.5f}};
    // Skips the first place, where somebody stands already. Neighbours in the row are about 0.7 to
    // 0.85 apart, too close to pass between while keeping 0.5 from both, so the way has to go
    // round the whole row.
    for (const Vec3& place : std::span(crowd).subspan(1)) Somebody(place);
    std::vector<Vec3> way = Path({0, 0, -4}, {0, 0, 4});
    EXPECT_NEAR(way.back().z, 4, 0.01);
    for (const Vec3& place : crowd) EXPECT_GE(Nearest(way, place), 0.5f) << place.x;
    // Who stands among them gets out.
    way = Path({0.3f, 0, -0.5f}, {0, 0, 4});
    EXPECT_NEAR(way.back().z, 4, 0.01);

    // Another floor is another matter.
    one.SetEnabled(false);
    // The others stay enabled and still lie on the straight line when seen from above. Only their
    // height of 5 keeps them out of the way.
    for (NavObstacle* other : World::Instance().FindAll<NavObstacle>()) other->object().SetPosition({0, 5, 0});
    EXPECT_THAT(Path({0, 0, -4}, {0, 0, 4}), SizeIs(2));
}

TEST_F(NavigationTest, WhoeverStandsOnTheTargetIsComeUpTo) {
    Box("floor", {0, -1, 0}, {10, 1, 10});
    Surface();
    Somebody({2, 0, 2});
    const std::vector<Vec3> way = Path({2, 0, -3}, {2, 0, 2.1f});
    // The way ends 0.55 before the middle of the one who stands there, on the side the walker
    // comes from. In the next check the walker starts 0.6 away and has no need to move.
    EXPECT_NEAR(Distance(way.back(), {2, 0, 1.45f}), 0, 0.1);
    EXPECT_NEAR(Distance(Path({2, 0, 1.4f}, {2, 0, 2}).back(), {2, 0, 1.4f}), 0, 0.1) << "already there";
}

TEST_F(NavigationTest, SomebodyInADoorwayDoesNotLockAnybodyIn) {
    Box("floor", {0, -1, 0}, {10, 1, 10});
    Box("left", {-2.9f, 0, 0}, {4.2f, 2, 0.2f});
    Box("right", {2.9f, 0, 0}, {4.2f, 2, 0.2f});
    Surface();
    Somebody({0, 0, 0});
    // The doorway is 1.6 wide, from x = -0.8 to 0.8. With 0.3 kept from the wall, a walker's
    // middle gets at most 0.5 from the obstacle, less than the 0.55 kept in the open, and yet the
    // way must lead through.
    EXPECT_NEAR(Path({0, 0, -3}, {0, 0, 3}).back().z, 3, 0.01);
}

TEST_F(NavigationTest, TwoWhoMeetPassOnTheirRight) {
    Box("floor", {0, -1, 0}, {20, 1, 20});
    Surface();
    auto &one = Somebody<NavAgent>({0, 0, -1}), &other = Somebody<NavAgent>({0, 0, 1});
    const std::vector<Vec3> north = Path({0, 0, -1}, {0, 0, 8}, &one.object()),
                            south = Path({0, 0, 1}, {0, 0, -8}, &other.object());
    ASSERT_GE(north.size(), 3);
    ASSERT_GE(south.size(), 3);
    // Whoever walks towards +z has +x on the right, and whoever walks towards -z has -x there. The
    // opposite signs make the two swerve to different sides of the line instead of into each
    // other.
    EXPECT_GT(north[1].x, 0.3f);
    EXPECT_LT(south[1].x, -0.3f);
    // They'll be elsewhere by the time one gets there.
    other.object().SetPosition({0, 0, 5});
    // The other agent is still on the straight line, but now 6 away. An agent that far off is
    // ignored, whereas a plain obstacle 4 away was walked round in an earlier test.
    EXPECT_THAT(Path({0, 0, -1}, {0, 0, 8}, &one.object()), SizeIs(2));
}

TEST_F(NavigationTest, DamagedFilesGiveNoMeshOrAHarmlessOne) {
    Box("floor", {0, -1, 0}, {10, 1, 10});
    Box("table", {1, 0, 0}, {2, 0.7f, 1});
    const std::string whole = MakeNavigationMesh(GroundOfScenes());
    ASSERT_TRUE(NavigationMesh::FromFile(whole, "whole"));
    // The same scene has to give the same bytes each time.
    EXPECT_EQ(MakeNavigationMesh(GroundOfScenes()), whole);
    for (size_t length = 0; length < whole.size(); length += 7)
        EXPECT_FALSE(NavigationMesh::FromFile(std::string_view(whole).substr(0, length), "cut")) << length;
    // The fixed seed makes each run damage the same bytes in the same way, so a failure can be
    // repeated.
    std::mt19937 random(1);
    for (int i = 0; i < 2000; ++i) {
        std::string damaged = whole;
        damaged[random() % damaged.size()] = char(random());
        // A changed byte may still give a mesh, so neither outcome is checked. What counts is that
        // reading, finding and walking get through without a crash or an exception.
        const auto mesh = NavigationMesh::FromFile(damaged, "damaged");
        const auto from = mesh ? mesh->Find({1, 0, -3}, {1, 1, 1}) : std::nullopt;
        const auto to = mesh ? mesh->Find({1, 0, 3}) : std::nullopt;
        if (from && to) mesh->Path(*from, *to);
    }
    EXPECT_THROW(MakeNavigationMesh({}), std::runtime_error);
}

TEST_F(NavigationTest, OnlySoundPolygonsAreGround) {
    const auto read = [](const char* corner, const char* points, const char* polygons) {
        // The doubled braces are the format's way of writing single ones. In a polygon the first
        // number is no corner, the indices into the points follow it.
        return NavigationMesh::FromFile(
            Format(R"({{"corner": {}, "barriers": [], "points": {}, "polygons": {}}})", corner, points, polygons), "it");
    };
    const char* here = "[0, 0, 0]";
    // Two squares side by side.
    const char* points = "[0,0,0, 0,0,20, 20,0,20, 20,0,0, 40,0,20, 40,0,0]";
    const auto sound = read(here, points, "[[0,0,1,2,3],[0,3,2,4,5]]");
    ASSERT_TRUE(sound);
    const auto from = sound->Find({1, 0, 1}, Vec3::One());
    ASSERT_TRUE(from);
    // The squares reach to 40 in the file's units, which lies between 3.5 and 5 in the world.
    // Their shared edge at 20 is thus below 2.5, and the clear line to 3.5 has to cross it.
    EXPECT_TRUE(sound->IsClear(*from, {3.5f, 0, 1}));
    EXPECT_FALSE(sound->IsClear(*from, {5, 0, 1}));
    for (const float far : {1e5f, 1e20f, INFINITY, NAN}) {
        EXPECT_FALSE(sound->Find({far, 0, 0}, Vec3::One()));
        EXPECT_FALSE(sound->Find({0, 0, far}));
    }

    // In order: a corner twice in a row, a corner met again later, sides that cross, the wrong
    // direction of turning, too few different corners, two corners, nothing at all, a first number
    // of 1 without barriers, a point that doesn't exist, the same polygon twice, and a third
    // polygon on an edge that two already share.
    for (const char* polygons :
         {"[[0,0,1,2,2,3]]", "[[0,0,1,2,0,3]]", "[[0,0,2,1,3]]", "[[0,3,2,1,0]]", "[[0,0,1,0]]", "[[0,0,1]]", "[[]]",
          "[[1,0,1,2,3]]", "[[0,0,1,2,9]]", "[[0,0,1,2,3],[0,0,1,2,3]]", "[[0,0,1,2,3],[0,3,2,4,5],[0,3,2,4]]"})
        EXPECT_FALSE(read(here, points, polygons)) << polygons;
    EXPECT_FALSE(read("[1e20, 0, 0]", points, "[[0,0,1,2,3]]"));
    // The polygon is the sound one from above and only one coordinate has changed, so it is the
    // size of that number that gets the file refused.
    EXPECT_FALSE(read(here, "[0,0,0, 0,0,20, 20,0,20, 70000,0,0]", "[[0,0,1,2,3]]"));
}

}  // namespace
