#include "engine/assets/resources.h"
#include "engine/models/model.h"
#include "engine/models/node_names.h"
#include "engine/navigation/navigation_mesh.h"
#include "tests/support/engine_test.h"

using namespace engine;

namespace {

/// The course's places as they were packed.
class PlacesTest : public EngineTest {};

TEST_F(PlacesTest, PeopleCanWalkToEverySpotOfEachPlace) {
    for (const std::string name : {"station_square", "park", "office"}) {
        const std::string path = "world/places/" + name;
        const auto place = Resources::Instance().LoadModel(path);
        std::shared_ptr<NavigationMesh> ground;
        ReadJson(Json(path), ground);
        ASSERT_TRUE(place && ground) << name;
        EXPECT_EQ(ground->Barriers().size(), 1);
        // A lift leads to some of them.
        std::vector<NavigationMesh::Place> starts;
        for (const ModelNode& node : place->Nodes())
            if (node.name.starts_with("teleporterDestination__") || node.name == "actorPosition__player_start")
                if (const auto start = ground->Find(node.position, Vec3::One())) starts.push_back(*start);
        for (const ModelNode& node : place->Nodes()) {
            // Some hosts stand behind their counter for good.
            if (!IsStandingPlace(node.name) || node.name.ends_with("_host")) continue;
            const auto spot = ground->Find(node.position, Vec3::One());
            ASSERT_TRUE(spot) << name << " " << node.name;
            EXPECT_TRUE(std::ranges::any_of(starts, [&](const auto& start) {
                return Distance(ground->Path(start, *spot).back(), spot->point) < 0.1f;
            })) << name << " " << node.name;
        }
    }
}

}  // namespace
