/*
 * Checks three separate helpers: the trigger box put in front of an object, the MD5 digest of a
 * text, and the copying of equally named fields between types. Only the first needs objects in a
 * world, which the fixture provides.
 */
#include "game/adventure/adv_utils.h"

#include "engine/physics/collider.h"
#include "tests/support/engine_test.h"

using namespace engine;
using namespace game;

namespace {

class AdvUtilsTest : public EngineTest {
public:
    // Scaled by 2 and turned by 90 degrees, so that a mix-up of local and world measures shows:
    // the thing's forward is the world's +x, and one local unit is two metres.
    static Object& MakeThing(Vec3 position) {
        Object& thing = Object::New("thing");
        thing.SetPosition(position);
        thing.SetLocalScale({2, 2, 2});
        thing.SetRotation(Quat::AroundAxis(Vec3::Up(), 90));
        return thing;
    }
};

TEST_F(AdvUtilsTest, AnEngageZoneEndsAtTheSceneryAroundIt) {
    Object& thing = MakeThing({0, 0, 0});
    AdvUtils::AddEngageZone(thing, {0.5f, 2, 1.6f});
    const BoxCollider& zone = *thing.Get<BoxCollider>();
    EXPECT_TRUE(zone.isTrigger);
    EXPECT_NEAR(Distance(zone.center, {0, 1, 0.8f}), 0, 1e-4);
    EXPECT_NEAR(Distance(zone.size, {1, 2, 1.6f}), 0, 1e-4);

    // Half a metre before its middle, which lies 1.6 m ahead.
    Object& wall = Object::New("wall");
    // The wall is 1 m thick, so its near face is at 2.6 - 0.5 = 2.1 m, which is 1.05 in local
    // units. The second call must shorten the same collider, not add another.
    wall.SetPosition({2.6f, 0, 0});
    wall.Add<BoxCollider>().size = {1, 100, 100};
    AdvUtils::AddEngageZone(thing, {0.5f, 2, 1.6f});
    EXPECT_EQ(thing.GetAll<BoxCollider>().size(), 1u);
    EXPECT_NEAR(Distance(zone.center, {0, 1, 1.05f / 2}), 0, 1e-3);
    EXPECT_NEAR(Distance(zone.size, {1, 2, 1.05f}), 0, 1e-3);

    // Sizes stay positive for negative extents; only the centre moves to the other side, here to y
    // = -1.
    AdvUtils::AddEngageZone(thing, {-0.5f, -2, 0});
    EXPECT_NEAR(Distance(zone.center, {0, -1, 0}), 0, 1e-4);
    EXPECT_NEAR(Distance(zone.size, {1, 2, 0}), 0, 1e-4);
}

TEST_F(AdvUtilsTest, DigestsAreHexadecimal) {
    EXPECT_EQ(AdvUtils::Md5Sum(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(AdvUtils::Md5Sum("héllo"), "be50e8478cf24ff3595bc7307fb91b50");
}

struct Cup {
    int size = 1;
    std::string owner = "Ann";
    bool full = false;
    static constexpr auto Fields() {
        return ListFields(Field("size", &Cup::size), Field("owner", &Cup::owner), Field("full", &Cup::full));
    }
};
// Shares only owner with Cup in both name and type: Size differs in case, and full is a text
// instead of a bool. Copying a Hat must therefore leave the cup's size and full as they were.
struct Hat {
    int Size = 7;
    std::string owner = "Bob";
    std::string full = "of feathers";
    static constexpr auto Fields() {
        return ListFields(Field("Size", &Hat::Size), Field("owner", &Hat::owner), Field("full", &Hat::full));
    }
};

TEST_F(AdvUtilsTest, FieldsOfTheSameNameAreCopied) {
    Cup cup;
    AdvUtils::CopyFieldsTo(Cup{3, "Cem", true}, cup);
    EXPECT_EQ(std::tuple(cup.size, cup.owner, cup.full), std::tuple(3, "Cem", true));
    AdvUtils::CopyFieldsTo(Hat(), cup);
    EXPECT_EQ(std::tuple(cup.size, cup.owner, cup.full), std::tuple(3, "Bob", true));
}

}  // namespace
