/*
 * Lets the player of an adventure walk to random points and, in between, to spots that goals ask
 * for, and checks on the way that no wall is crossed and at the end that the player has arrived.
 * The fixture loads the adventure, builds its level and gives each actor a body at its starting
 * spot. A round then casts a ray into the scene for a target, hands it to the model and steps the
 * game until the player stands. The player's position carries over from round to round, so a
 * failure depends on the rounds before it.
 */
#include <random>

#include "engine/audio/audio_types.h"
#include "engine/models/space_types.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/physics.h"
#include "game/characters/actor_view.h"
#include "game/characters/movement/nav_hybrid.h"
#include "game/spots/art_code_contract_library.h"
#include "game/spots/art_labels.h"
#include "game/spots/spot_types.h"
#include "tests/game/adventure/script_support.h"
#include "tests/game/characters/movement/actor_body.h"

using namespace engine;
using namespace game;

namespace {

/// An adventure's place with its people where they are at its start, without their figures. The player walks.
class RandomWalksTest : public ScriptTest, public testing::WithParamInterface<const char*> {
public:
    RandomWalksTest() {
        RegisterSpaceTypes();
        RegisterAudioTypes();
        RegisterSpotTypes();
        Load(GetParam(), Sheet(GetParam()));
        Resources::Instance().LoadTemplate("levels/parts/" + model.configValues.level_name)->Instantiate();
        // Needs the level in the scene, and the loop below needs the spots registered: it uses
        // what FindOne gives without a check, so each actor's starting position must exist in the
        // level.
        spots.RegisterAll();
        for (const auto& actor : model.actors) {
            Object& body = Resources::Instance().LoadTemplate("characters/Actor")->Instantiate();
            AddCapsule(body);
            body.SetLayer(Layers::kIgnoreRaycast);
            body.Add<ActorView>().actorID = actor->id();
            // Whichever of the three objects the game asks for, it gets this one body.
            actor->maleObject = actor->femaleObject = actor->sceneObject = &body;
            actor->maxSpeed = actor->id() == model.playerActorId ? model.configValues.avatar_run_speed : 1;
            actor->runDistance = model.configValues.avatar_run_distance;
            Put(*actor, spots.FindOne(ArtLabels::ActorPosition, actor->position)->object());
        }
        player = model.getActorByID(model.playerActorId);
        app.Run(0.5);
        model.Follow({.actor = model.getActorByID(model.companionId), .actorFollowTarget = player});
    }
    static void Put(const ActorVO& actor, const Object& spot) {
        actor.sceneObject->Get<ActorMovement>()->Place(spot.Position(), ActorMovement::FacingOf(spot));
    }

    Vec3 Place() const { return player->sceneObject->Position(); }
    static float Apart(Vec3 a, Vec3 b) { return std::hypot(a.x - b.x, a.z - b.z); }
    static std::string Text(Vec3 v) { return Format("({:.2f} {:.2f} {:.2f})", v.x, v.y, v.z); }
    static std::optional<RayHit> Look(Vec3 from, Vec3 way, float length) {
        return Physics::Instance().Raycast({from, way}, length, Physics::kDefaultMask, Physics::Triggers::Ignore);
    }

    /// What a tap somewhere into the picture meets.
    Vec3 Tap() {
        const auto between = [&](float from, float to) {
            return std::uniform_real_distribution<float>(from, to)(random);
        };
        // Draws again until a ray meets something within 40 units, so it only ends where there is
        // scenery around the player. The braces around the angles keep the draws in order from
        // left to right, which arguments of a plain function call would not.
        while (true) {
            const Quat facing = Quat::FromEuler({between(-10, 60), between(0, 360), 0});
            if (const auto hit = Look(Place() + Vec3(0, 1.9f, 0), facing * Vec3::Forward(), 40)) return hit->point;
        }
    }
    /// Until the player stands. An empty text, or what was wrong on the way.
    std::string Walk() {
        Vec3 last = Place();
        // At most 2000 steps of 0.02, which is 40 seconds of game time.
        for (int step = 0; step < 40 * 50; ++step) {
            app.Step(0.02);
            const Vec3 way = Place() - last;
            // Looks along the stretch covered in this step, one unit above the ground; a hit means
            // something solid lies between the two positions. Tiny moves are left out because they
            // give no usable direction. The check comes before the return below, so the last step
            // is tested too.
            if (way.Length() > 1e-4f && Look(last + Vec3(0, 1, 0), way.Normalized(), way.Length()))
                return "went through a wall at " + Text(last);
            if (!model.isPlayerMoving) return "";
            last = Place();
        }
        return "is still on the way at " + Text(last);
    }

    ArtCodeContractLibrary& spots = ArtCodeContractLibrary::Instance();
    std::shared_ptr<ActorVO> player;
    // A fixed seed, and a new fixture for each place, so a run can be repeated.
    std::minstd_rand random{1};
};

TEST_P(RandomWalksTest, ThePlayerGetsAnywhereAndFromThereToAGoal) {
    auto& navigation = Navigation::Instance();
    for (size_t tap = 0; tap < 120; ++tap) {
        const Vec3 from = Place(), to = Tap();
        SCOPED_TRACE(Format("tap {} from {} to {}", tap, Text(from), Text(to)));
        model.MoveTo({.actorID = player->id(), .position = to});
        EXPECT_EQ(Walk(), "");
        // The tap may have met a wall or a roof, so the test asks where the navigation is really
        // heading. What is left of the path from here must end within 0.5 of the player, seen from
        // above; no path at all counts as infinitely far.
        const Vec3 aim = player->sceneObject->Get<NavHybrid>()->navInfo().dest();
        const std::vector<Vec3> left = navigation.Path(Place(), aim, player->sceneObject.Get());
        EXPECT_LT(left.empty() ? INFINITY : Apart(Place(), left.back()), 0.5f) << "it gave up at " << Text(Place());

        const auto& goal = model.goals[tap % model.goals.size()];
        // Only taps 0, 3, 6 and so on go on to a goal, so at most 40 of the 120 do. The others
        // start the next walk from wherever the tap led.
        const GoalVO::CastMember* member = tap % 3 == 0 ? goal->FindCast(*player) : nullptr;
        const auto* spot = member ? spots.FindOne(ArtLabels::ActorPosition, member->spot) : nullptr;
        if (!spot) continue;
        // To another floor the game brings the player itself.
        if (!navigation.IsReachable(Place(), spot->object().Position())) {
            // The next tap starts from here, so the walks go on on the other floor.
            Put(*player, spot->object());
            app.Run(0.1);
            continue;
        }
        const std::string start = Text(Place());
        model.Navigate({.actorID = player->id(), .destinationLocationLabel = member->spot});
        EXPECT_EQ(Walk(), "") << "from " << start << " to " << goal->id();
        // Stricter than after a tap: 0.05 and with the height, since a spot is an exact place to
        // stand.
        EXPECT_LT(Distance(Place(), spot->object().Position()), 0.05f) << "from " << start << " to " << goal->id();
    }
}

/// One for each place.
INSTANTIATE_TEST_SUITE_P(Places, RandomWalksTest, testing::Values("adv_room", "adv_picnic", "adv_job"));

}  // namespace
