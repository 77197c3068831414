#include "engine/models/space_types.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/physics.h"
#include "game/presentation/cameras/see_through.h"
#include "game/spots/spot_types.h"
#include "tests/game/presentation/cameras/camera_support.h"

using namespace engine;
using namespace game;

namespace {

/// A place of the course through the game's own rig.
class PlaceViewsTest : public RigTest, public testing::WithParamInterface<const char*> {
public:
    PlaceViewsTest() {
        RegisterSpaceTypes();
        RegisterSpotTypes();
        Resources::Instance().LoadTemplate(std::string("levels/parts/") + GetParam())->Instantiate();
        ArtCodeContractLibrary::Instance().RegisterAll();
        Enter(nullptr);
        Body("TOM").SetPosition({0, -50, 0});
        Body("PLAYER").Add<ThirdCamTarget>().cameraLookTarget = {0.5f, 2, 0};
    }
    bool IsBehindWall(Vec3 point) const {
        const Vec3 way = point - camera->object().Position();
        return std::ranges::any_of(Physics::Instance().RaycastAll({camera->object().Position(), way}, way.Length()),
                                   [](const RayHit& hit) {
                                       return !hit.collider->isTrigger && !SeeThrough::Of(hit.collider->object());
                                   });
    }
};

TEST_P(PlaceViewsTest, ThePlayerIsSeenWhereverTheyArePut) {
    Object& player = Body("PLAYER");
    const auto& spots = ArtCodeContractLibrary::Instance();
    int count = 0;
    for (const std::string_view label : {ArtLabels::ActorPosition, ArtLabels::TeleporterDestination})
        for (const auto* spot : spots.FindAll(label)) {
            if (label == ArtLabels::ActorPosition && !spot->id.starts_with("player") && !spot->id.ends_with("_player"))
                continue;
            ++count;
            player.SetPosition(spot->object().Position());
            player.SetRotation(spot->object().Rotation());
            for (const double seconds : {0.1, 4.0}) {
                app.Run(seconds, 0.05);
                const float distance = Distance(camera->object().Position(), player.Position() + Vec3(0, 1.6f, 0));
                EXPECT_GT(distance, 2.5f) << spot->id << " after " << seconds;
            }
        }
    EXPECT_GT(count, 4);
}

TEST_P(PlaceViewsTest, ThePlayerStaysInThePictureOnTheirWays) {
    constexpr float kFrame = 1 / 30.0f, kSpeed = 2.6f, kTurn = 540;
    Object& player = Body("PLAYER");
    std::vector<Vec3> spots;
    for (const auto* spot : ArtCodeContractLibrary::Instance().FindAll(ArtLabels::ActorPosition))
        if (!spot->id.ends_with("_host")) spots.push_back(spot->object().Position());
    player.SetPosition(spots[0]);
    app.Run(2, kFrame);
    float unseen = 0, walked = 0;
    const auto walk = [&](Vec3 aim) {
        while (Distance(player.Position(), aim) > 0.1f) {
            const Vec3 way = aim - player.Position(), ahead = player.Forward();
            const float heading = std::atan2(ahead.x, ahead.z) * kRadiansToDegrees;
            const float turn = std::remainder(std::atan2(way.x, way.z) * kRadiansToDegrees - heading, 360.0f);
            player.SetLocalEuler({0, heading + std::clamp(turn, -kTurn * kFrame, kTurn * kFrame), 0});
            player.SetPosition(player.Position() + way.Normalized() * std::min(way.Length(), kSpeed * kFrame));
            app.Step(kFrame);
            walked += kFrame;
            const Vec3 head = camera->WorldToScreen(player.Position() + Vec3(0, 1.5f, 0));
            const bool isSeen = head.z > 0.8f && head.x > 0 && head.x < 1280 && head.y > 0 && head.y < 720 &&
                                !IsBehindWall(player.Position() + Vec3(0, 1.5f, 0));
            unseen = isSeen ? 0 : unseen + kFrame;
            EXPECT_LT(unseen, 0.25f) << player.Position().x << " " << player.Position().z;
        }
    };
    auto& navigation = Navigation::Instance();
    // Along the walls, too.
    for (const float x : {-7.3f, 0.0f, 7.3f})
        for (const float z : {-5.5f, 0.5f, 5.5f})
            if (const Vec3 place{x, 0, z}; navigation.IsReachable(spots[0], place)) spots.push_back(place);
    for (size_t i = 0; i < spots.size(); ++i)
        for (const size_t step : {3, 8}) {
            const Vec3 aim = spots[(i * step + 1) % spots.size()];
            if (!navigation.IsReachable(player.Position(), aim)) continue;
            for (const Vec3 corner : navigation.Path(player.Position(), aim, &player)) walk(corner);
        }
    EXPECT_GT(walked, 20);
}

INSTANTIATE_TEST_SUITE_P(Places, PlaceViewsTest, testing::Values("station_square", "park", "office"));

}  // namespace
