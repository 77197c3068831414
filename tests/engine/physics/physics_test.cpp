/*
 * Casts rays and lines at colliders and compares what they meet with places worked out by hand.
 * Make builds an object with one collider of the wanted shape, and the tests ask Physics for the
 * first hit, for all hits or whether a line is blocked; the last one asks a mesh collider
 * directly. The application isn't stepped here, so each answer has to follow from the world as it
 * stands at the moment of the call.
 */
#include "engine/physics/physics.h"

#include "tests/support/engine_test.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class PhysicsTest : public EngineTest {
public:
    template <class T>
    T& Make(const char* name, Vec3 position) {
        Object& object = Object::New(name);
        object.SetLocalPosition(position);
        return object.Add<T>();
    }
    Physics& physics = Physics::Instance();
    const Ray forward{{0, 0, 0}, {0, 0, 1}};
};

TEST_F(PhysicsTest, EachShapeIsMetAtItsSurface) {
    auto& box = Make<BoxCollider>("box", {0, 0, 10});
    auto& ball = Make<SphereCollider>("ball", {100, 0, 10});
    auto& post = Make<CapsuleCollider>("post", {200, 0, 10});
    auto& mesh = Make<MeshCollider>("mesh", {300, 0, 10});
    mesh.mesh = Mesh::Box({1, 1, 1});
    // With a depth of 4 the box reaches 2 m to each side of z = 10, so its front lies at 8. The
    // ball takes the largest scale for its radius, 0.5 * 4 = 2, and ends at 8 as well.
    for (Collider* collider : std::initializer_list<Collider*>{&box, &ball, &post, &mesh})
        collider->object().SetLocalScale({2, 3, 4});

    struct Case {
        Vec3 from, way;
        const Collider* hit;
        Vec3 point, normal;
    };
    for (const Case& c : {
             // A direction needn't have length 1: the second case points down with length 3, and
             // its distance is still 5 - 1.5 = 3.5 m. A ray without direction, or one that starts
             // inside a shape, meets nothing.
             Case{{0, 0, 0}, {0, 0, 1}, &box, {0, 0, 8}, {0, 0, -1}},
             {{0, 5, 10}, {0, -3, 0}, &box, {0, 1.5f, 10}, {0, 1, 0}},
             {{0.99f, 0, 0}, {0, 0, 1}, &box, {0.99f, 0, 8}, {0, 0, -1}},
             {{1.01f, 0, 0}, {0, 0, 1}, nullptr, {}, {}},
             {{0, 0, 0}, {0, 0, -1}, nullptr, {}, {}},
             {{0, 0, 10}, {0, 0, 1}, nullptr, {}, {}},  // from within
             {{0, 0, 0}, {0, 0, 0}, nullptr, {}, {}},
             {{100, 0, 0}, {0, 0, 1}, &ball, {100, 0, 8}, {0, 0, -1}},  // round in spite of its scale
             {{100, 0, 10.5f}, {0, 0, 1}, nullptr, {}, {}},
             {{200, 0, 0}, {0, 0, 1}, &post, {200, 0, 8}, {0, 0, -1}},  // 6 high, 2 thick to each side
             {{200, 9, 10}, {0, -1, 0}, &post, {200, 3, 10}, {0, 1, 0}},
             {{201.99f, 2.9f, 0}, {0, 0, 1}, nullptr, {}, {}},  // past the round end
             {{200, 0.9f, 10}, {0, 1, 0}, nullptr, {}, {}},
             {{300, 0, 0}, {0, 0, 1}, &mesh, {300, 0, 8}, {0, 0, -1}},  // where two triangles meet
             {{305, 0.2f, 10.3f}, {-1, 0, 0}, &mesh, {301, 0.2f, 10.3f}, {1, 0, 0}},
             {{300, 0, 10}, {0, 0, 1}, nullptr, {}, {}},
             {{299.5f, 1, 10}, {1, 0.1f, 0.1f}, nullptr, {}, {}},
         }) {
        const auto hit = physics.Raycast({c.from, c.way}, 50);
        const std::string where = Format("from {} {} {}", c.from.x, c.from.y, c.from.z);
        // Stops the test at a wrong collider, because comparing its point and normal would only
        // add noise.
        ASSERT_EQ(hit ? hit->collider.Get() : nullptr, c.hit) << where;
        if (!hit) continue;
        EXPECT_NEAR(Distance(hit->point, c.point), 0, 1e-4) << where;
        EXPECT_NEAR(Distance(hit->normal, c.normal), 0, 1e-4) << where;
        EXPECT_NEAR(hit->distance, Distance(c.from, c.point), 1e-4) << where;
    }
}

TEST_F(PhysicsTest, ARaySeesWhatWasDoneJustBeforeIt) {
    auto& box = Make<BoxCollider>("box", {0, 0, 10});
    // A miss becomes -1, which no hit can give.
    const auto distance = [&] {
        const auto hit = physics.Raycast(forward);
        return hit ? hit->distance : -1;
    };
    EXPECT_NEAR(distance(), 9.5f, 1e-4);
    box.object().SetLocalPosition({0, 0, 20});
    EXPECT_NEAR(distance(), 19.5f, 1e-4);
    // Scale and size multiply: half of 1 * 4 leaves 20 - 2 = 18, and with a size of 2 below, half
    // of 8 leaves 16.
    box.object().SetLocalScale({1, 1, 4});
    EXPECT_NEAR(distance(), 18, 1e-4);
    box.size = {1, 1, 2};
    EXPECT_NEAR(distance(), 16, 1e-4);
    // The quarter turn points the side of length 1 along the ray, so the long side no longer
    // counts: 20 - 0.5 = 19.5.
    box.object().SetLocalEuler({0, 90, 0});
    EXPECT_NEAR(distance(), 19.5f, 1e-4);
    Object& cart = Object::New("cart");
    box.object().SetParent(&cart);
    // The box hangs on the cart and moves with it to z = 25. It is never touched itself.
    cart.SetLocalPosition({0, 0, 5});
    EXPECT_NEAR(distance(), 24.5f, 1e-4);
    // A box that is flat in one direction is no longer met at all.
    box.object().SetLocalScale({0, 1, 1});
    EXPECT_EQ(distance(), -1);
    box.object().SetLocalScale({1, 1, 1});
    cart.SetActive(false);
    EXPECT_EQ(distance(), -1);
    cart.SetActive(true);
    EXPECT_GT(distance(), 0);
    box.SetEnabled(false);
    EXPECT_EQ(distance(), -1);
    box.SetEnabled(true);
    // Takes the box along as the cart's child, so the reference to it must not be used from here
    // on.
    DestroyNow(&cart);
    EXPECT_EQ(distance(), -1);
}

TEST_F(PhysicsTest, LayersTriggersAndLengthsSortTheHits) {
    // The farthest is made first, so that the order of the hits can't come from the order of
    // making.
    Make<BoxCollider>("far", {0, 0, 30});
    Make<BoxCollider>("near", {0, 0, 10}).object().SetLayer(Layers::kWater);
    Make<BoxCollider>("ignored", {0, 0, 5}).object().SetLayer(Layers::kIgnoreRaycast);
    Make<BoxCollider>("trigger", {0, 0, 20}).isTrigger = true;
    const auto names = [](const std::vector<RayHit>& hits) {
        std::vector<std::string> names;
        for (const RayHit& hit : hits) names.push_back(hit.collider->Name());
        return names;
    };
    EXPECT_THAT(names(physics.RaycastAll(forward)), ElementsAre("near", "trigger", "far"));
    EXPECT_THAT(names(physics.RaycastAll(forward, 25)), ElementsAre("near", "trigger"));
    // Asking for all layers brings in the one that is left out by default.
    EXPECT_THAT(names(physics.RaycastAll(forward, INFINITY, Layers::kAll, Physics::Triggers::Ignore)),
                ElementsAre("ignored", "near", "far"));
    EXPECT_THAT(names(physics.RaycastAll(forward, INFINITY, Layers::Mask({"Default"}))), ElementsAre("trigger", "far"));
    // The near box begins at 9.5, between the two ends tried. The second line also passes through
    // the ignored box at 5 and must still count as free.
    EXPECT_TRUE(physics.Linecast({0, 0, 0}, {0, 0, 9.6f}));
    EXPECT_FALSE(physics.Linecast({0, 0, 0}, {0, 0, 9.4f}));
    EXPECT_TRUE(physics.Linecast({0, 0, 15}, {0, 0, 0}));
}

TEST_F(PhysicsTest, AMeshOfSeveralBodiesIsLeftAloneFromWithinOne) {
    auto mesh = Mesh::Box({2, 2, 2});
    for (const float x : {1.5f, 6.0f}) {
        const auto other = Mesh::Box({2, 2, 2});
        // Indices go in before the positions, so that the number of positions is still the offset
        // of this body's first vertex.
        for (const uint32_t index : other->indices) mesh->indices.push_back(uint32_t(mesh->positions.size()) + index);
        for (const Vec3 p : other->positions) mesh->positions.push_back(p + Vec3{x, 0, 0});
    }
    auto& trees = Make<MeshCollider>("trees", {});
    trees.mesh = mesh;
    // The heights 0.3 and 0.2 keep the ray off the diagonals where two triangles of a side meet.
    // The bodies span -1 to 1, 0.5 to 2.5 and 5 to 7 along x.
    const auto hits = [&](float x) { return trees.Raycast({{x, 0.3f, 0.2f}, {1, 0, 0}}).has_value(); };
    EXPECT_TRUE(hits(-3));
    EXPECT_FALSE(hits(0));      // in the first, before the second begins
    EXPECT_FALSE(hits(0.75f));  // in both
    EXPECT_TRUE(hits(4));
    EXPECT_FALSE(hits(6));
    EXPECT_FALSE(hits(8));
    // Their upper sides lie in one plane.
    EXPECT_TRUE(trees.Raycast({{0.75f, 5, 0}, {0, -1, 0}}));
}

}  // namespace
