/*
 * Checks that people can get about in the packed places. The first test works on the data: it
 * reads a place's model and its navigation mesh from the same path and looks for a way from some
 * arrival point to each spot where somebody stands. The second puts the station's model into a
 * scene and lets a body walk against its platform, so there the outcome depends on physics and
 * ActorMovement and not on the mesh.
 */
#include "engine/assets/resources.h"
#include "engine/models/model_view.h"
#include "engine/models/space_types.h"
#include "engine/navigation/navigation_mesh.h"
#include "game/spots/place_ground.h"
#include "tests/game/characters/movement/actor_body.h"

using namespace engine;
using namespace game;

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
            // One start that gets there is enough. The path's last point is what counts, so a path
            // that stops short fails, and it is compared with the point found on the mesh because
            // the node itself may lie beside it.
            EXPECT_TRUE(std::ranges::any_of(starts, [&](const auto& start) {
                return Distance(ground->Path(start, *spot).back(), spot->point) < 0.1f;
            })) << name << " " << node.name;
        }
    }
}

class StationTest : public ActorBodyTest {
public:
    StationTest() {
        RegisterSpaceTypes();
        // Inactive until the model is set, so the view has it when it becomes active.
        Object& place = Object::NewInactive("place");
        place.Add<ModelView>().model = Resources::Instance().LoadModel("world/places/station_square");
        place.SetActive(true);
    }
};

TEST_F(StationTest, ThePlatformIsClimbedOverItsStepsAndItsEdgesAtAnyPace) {
    ActorMovement& actor = MakeActor("actor", {0, 0, 4});
    for (const float pace : {0.3f, 0.7f, 1.0f, 1.4f, 2.0f, 3.5f})
        for (const auto& [from, way] : {std::pair(Vec3(0, 0, 5.5f), Vec3(0, 0, 1)),
                                        {{-3.1f, 0, 5.5f}, {0, 0, 1}},
                                        {{-2.1f, 0, 5.5f}, {0, 0, 1}},
                                        {{3.1f, 0, 5.5f}, {0, 0, 1}},
                                        {{1, 0, 5.5f}, {0.5f, 0, 0.87f}},
                                        {{-8.6f, 0, 6}, {0, 0, 1}},
                                        {{-10, 0, 7.4f}, {1, 0, 0}},
                                        {{10, 0, 7.2f}, {-0.87f, 0, 0.1f}}}) {
            // One actor does the whole series, so it goes back to height 0 first; otherwise the
            // height from the climb before could pass for this one.
            actor.Teleport(from, {});
            actor.MoveAlongGround(way * pace);
            // The time shrinks as the pace grows, so a way of length 1 covers 3 units at any pace:
            // 10 at 0.3, about 0.86 at 3.5.
            Run(3 / pace);
            EXPECT_NEAR(actor.object().Position().y, 0.3f, 0.01f) << pace << " from " << from.x << " " << from.z;
        }
}

}  // namespace
