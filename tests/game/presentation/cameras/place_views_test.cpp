/*
 * Loads a whole place of the game and asks whether the camera shows what it must and whether taps
 * land where they should. The spots come from the contract library, so most checks follow the
 * level's own data. Some tests move the bodies, run the app until the rig has settled and project
 * points to the screen; others tap from chosen eyes. Drawn lends colliders to rendered meshes and
 * must be constructed before its casts can find them. Minimum counts at the end of several tests
 * keep an empty loop from passing.
 */
#include "engine/core/format.h"
#include "engine/models/space_types.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/physics.h"
#include "game/presentation/cameras/see_through.h"
#include "game/presentation/cameras/sight.h"
#include "game/spots/spot_types.h"
#include "tests/game/presentation/cameras/camera_support.h"

using namespace engine;
using namespace game;

namespace {

/// A place of the course through the game's own rig.
class PlaceViewsTest : public RigTest, public testing::WithParamInterface<const char*> {
public:
    // The order matters: the types are registered before the template that is built from them, and
    // the place stands before the library registers its spots and before the rig enters it.
    PlaceViewsTest() {
        RegisterSpaceTypes();
        RegisterSpotTypes();
        Resources::Instance().LoadTemplate(std::string("levels/parts/") + GetParam())->Instantiate();
        ArtCodeContractLibrary::Instance().RegisterAll();
        Enter(nullptr);
        // TOM waits 50 m below the floor, out of every view, until a test puts him somewhere.
        Body("TOM").SetPosition({0, -50, 0});
        Body("PLAYER").Add<ThirdCamTarget>().cameraLookTarget = {0.5f, 2, 0};
    }
    /// The place has a camera of its own.
    static void LookByRigAlone() { World::Instance().FindByName("Camera")->SetActive(false); }
    // Takes all hits on the way and not just the first, since a trigger or a see-through thing in
    // front must not hide a wall behind it. The cast is as long as the way to the point, so what
    // stands beyond the point doesn't count.
    bool IsBehindWall(Vec3 point) const {
        const Vec3 way = point - camera->object().Position();
        return std::ranges::any_of(
            Physics::Instance().RaycastAll({camera->object().Position(), way}, way.Length()),
            [](const RayHit& hit) { return !hit.collider->isTrigger && !SeeThrough::Of(hit.collider->object()); });
    }
};

// Puts the player on each spot in turn without resetting the rig, so the camera also has to cope
// with the jump from the spot before.
TEST_P(PlaceViewsTest, ThePlayerIsSeenWhereverTheyArePut) {
    Object& player = Body("PLAYER");
    const auto& spots = ArtCodeContractLibrary::Instance();
    int count = 0;
    for (const std::string_view label : {ArtLabels::ActorPosition, ArtLabels::TeleporterDestination})
        for (const auto* spot : spots.FindAll(label)) {
            // Other actors' places are left out: "player_start" or "tea_player" would count,
            // "tea_host" would not. Teleporter destinations all count, whatever their id.
            if (label == ArtLabels::ActorPosition && !spot->id.starts_with("player") && !spot->id.ends_with("_player"))
                continue;
            ++count;
            player.SetPosition(spot->object().Position());
            player.SetRotation(spot->object().Rotation());
            // The times add up: the first look is 0.1 s after the jump, the second 4.1 s after it.
            // So the distance must hold both at once and when all has settled.
            for (const double seconds : {0.1, 4.0}) {
                app.Run(seconds, 0.05);
                // Measured to a point 1.6 m above the player's feet, not to the feet, as a camera
                // close to the head would still be far from the floor.
                const float distance = Distance(camera->object().Position(), player.Position() + Vec3(0, 1.6f, 0));
                EXPECT_GT(distance, 2.5f) << spot->id << " after " << seconds;
            }
        }
    // At least five spots must have been tried, else a renamed label would let the test pass with
    // nothing checked.
    EXPECT_GT(count, 4);
}

// Walks the player from spot to spot as the game would, in small steps, and adds up how long the
// head is out of the picture or behind a wall.
TEST_P(PlaceViewsTest, ThePlayerStaysInThePictureOnTheirWays) {
    // For each frame of 1/30 s that makes a step of at most 2.6 / 30 = 0.087 m and a turn of at
    // most 540 / 30 = 18 degrees.
    constexpr float kFrame = 1 / 30.0f, kSpeed = 2.6f, kTurn = 540;
    Object& player = Body("PLAYER");
    std::vector<Vec3> spots;
    // The first spot kept here is both the start and the point from which the grid below is
    // tested, so the place needs at least one that isn't a host's.
    for (const auto* spot : ArtCodeContractLibrary::Instance().FindAll(ArtLabels::ActorPosition))
        if (!spot->id.ends_with("_host")) spots.push_back(spot->object().Position());
    player.SetPosition(spots[0]);
    app.Run(2, kFrame);
    float unseen = 0, walked = 0;
    const auto walk = [&](Vec3 aim) {
        // The last step is cut to the way that is left, so the player can't overshoot the aim and
        // swing about it for ever.
        while (Distance(player.Position(), aim) > 0.1f) {
            const Vec3 way = aim - player.Position(), ahead = player.Forward();
            const float heading = std::atan2(ahead.x, ahead.z) * kRadiansToDegrees;
            // The remainder picks the shorter way round: from a heading of 170 to one of -170 the
            // difference is -340, which becomes 20. The clamp then lets 18 of these through in
            // this frame and leaves 2 for the next.
            const float turn = std::remainder(std::atan2(way.x, way.z) * kRadiansToDegrees - heading, 360.0f);
            player.SetLocalEuler({0, heading + std::clamp(turn, -kTurn * kFrame, kTurn * kFrame), 0});
            player.SetPosition(player.Position() + way.Normalized() * std::min(way.Length(), kSpeed * kFrame));
            app.Step(kFrame);
            walked += kFrame;
            const Vec3 head = camera->WorldToScreen(player.Position() + Vec3(0, 1.5f, 0));
            // The head must be more than 0.8 m ahead of the camera, inside the 1280 by 720 picture
            // and not behind a wall. Testing x and y alone would not do for a point behind the
            // camera.
            const bool isSeen = head.z > 0.8f && head.x > 0 && head.x < 1280 && head.y > 0 && head.y < 720 &&
                                !IsBehindWall(player.Position() + Vec3(0, 1.5f, 0));
            // One good frame sets the time back to zero, so only an unbroken loss counts. Seven
            // frames make 0.233 s and pass, the eighth makes 0.267 s and fails.
            unseen = isSeen ? 0 : unseen + kFrame;
            EXPECT_LT(unseen, 0.25f) << player.Position().x << " " << player.Position().z;
        }
    };
    auto& navigation = Navigation::Instance();
    // Along the walls, too.
    for (const float x : {-7.3f, 0.0f, 7.3f})
        for (const float z : {-5.5f, 0.5f, 5.5f})
            if (const Vec3 place{x, 0, z}; navigation.IsReachable(spots[0], place)) spots.push_back(place);
    // Both strides are walked in turn for each i, and each walk starts where the last one ended.
    for (size_t i = 0; i < spots.size(); ++i)
        for (const size_t step : {3, 8}) {
            // The strides mix the order, so that ways cross the place. With 10 spots, a stride of
            // 3 gives 1, 4, 7, 0, 3, 6, 9, 2, 5, 8, while 8 shares a factor with 10 and gives only
            // 1, 9, 7, 5, 3 before it repeats.
            const Vec3 aim = spots[(i * step + 1) % spots.size()];
            // Asked from where the player really stands, as a skipped aim leaves them at an
            // earlier one.
            if (!navigation.IsReachable(player.Position(), aim)) continue;
            for (const Vec3 corner : navigation.Path(player.Position(), aim, &player)) walk(corner);
        }
    // This is in seconds of walking. It fails if most ways were skipped as unreachable.
    EXPECT_GT(walked, 20);
}

// Goes through each talk of the place with each kind of shot and each window shape, and projects
// points about the head to see that they stay clear of the card and the edges.
TEST_P(PlaceViewsTest, WhoeverTalksIsInThePictureOfEveryWindow) {
    /// What is said is written over the lowest part.
    constexpr float kCard = 0.2f;
    const auto& spots = ArtCodeContractLibrary::Instance();
    MarkFace("TOM");
    auto& hull = Body("TOM").Add<CapsuleCollider>();
    hull.center = {0, 0.9f, 0};
    Body("TOM").SetLayer(Layers::kIgnoreRaycast);
    // Answers false when the spot is missing, so that the assertion below can name the talk
    // instead of following a null pointer.
    const auto put = [&](const char* who, const std::string& where) {
        const auto* spot = spots.FindOne(ArtLabels::ActorPosition, where);
        if (!spot) return false;
        Body(who).SetPosition(spot->object().Position());
        Body(who).SetRotation(spot->object().Rotation());
        return true;
    };
    int talks = 0;
    for (const auto* wide : spots.FindAll(ArtLabels::GoalCameraPosition)) {
        if (!wide->id.ends_with("_wide")) continue;
        // Only "wide" is cut off and the underscore stays: "tea_wide" gives "tea_", from which
        // "tea_host" and "tea_player" are made.
        const std::string talk = wide->id.substr(0, wide->id.size() - std::string_view("wide").size());
        ASSERT_TRUE(put("TOM", talk + "host") && put("PLAYER", talk + "player")) << talk;
        ++talks;
        for (const CamType type :
             {CamType::FACE, CamType::OBJECT, CamType::FOLLOW, CamType::SIMPLE, CamType::STATIONARY}) {
            // The wide spot is handed over for every type. The shot is set once and the window is
            // resized under it, so the rig must adapt without a new call.
            view->SetInfo(model.getActorByID("TOM"), &wide->object(), type);
            // It is made narrower and wider while they talk.
            for (const auto& [width, height] : {std::pair{1280, 720}, {420, 860}, {1600, 500}, {640, 1100}}) {
                Screen::Instance().Resize(width, height);
                // Two seconds let the springs settle for the new shape. The last shape also stays
                // for the next type, which therefore starts in a window of 640 by 1100.
                app.Run(2, 0.1);
                for (const char* who : {"TOM", "PLAYER"}) {
                    // Only the stationary shot has to hold both speakers; the others are judged by
                    // TOM alone.
                    if (who == std::string_view("PLAYER") && type != CamType::STATIONARY) continue;
                    // Four points form a cross about the head: 0.1 m to either side at 1.55 m, and
                    // 1.4 m and 1.7 m up the middle.
                    for (const Vec3 edge : {Vec3{-0.1f, 1.55f, 0}, {0.1f, 1.55f, 0}, {0, 1.4f, 0}, {0, 1.7f, 0}}) {
                        // The sideways part is turned with the camera, so it is the head's outline
                        // as seen from there, whichever way the body faces. The height stays along
                        // the world's up.
                        const Vec3 seen = camera->WorldToScreen(Body(who).Position() +
                                                                camera->object().Rotation() * Vec3{edge.x, 0, 0} +
                                                                Vec3{0, edge.y, 0});
                        // Screen y grows upwards from the lower edge, so the card takes the low
                        // values: in a window 720 high a point must lie above 144, in one 500 high
                        // above 100.
                        EXPECT_TRUE(seen.z > 0 && seen.x > 0 && seen.x < float(width) &&
                                    seen.y > kCard * float(height) && seen.y < float(height))
                            << talk << who << " by " << int(type) << " at " << width << " x " << height << ": "
                            << seen.x << " " << seen.y;
                    }
                }
            }
        }
    }
    EXPECT_GT(talks, 3);
}

/// What is drawn of a place, as the camera meets it.
class Drawn {
public:
    // Gives each rendered mesh a child with a collider of the same mesh. As it is a child, the
    // parent of whatever a cast hits is the drawn thing itself. Nothing here removes the children
    // again, so one Drawn for a test is enough.
    Drawn() {
        for (auto* renderer : World::Instance().FindAll<MeshRenderer>()) {
            const std::string& name = renderer->object().Name();
            // Ground and backdrop fill much of any picture without standing in the way. As "path"
            // gets no shape, no cast of this class can ever meet it.
            if (!renderer->mesh || name == "floor" || name == "path" || name == "backdrop") continue;
            Object& object = Object::New("Shape", &renderer->object());
            object.SetLayer(kLayer);
            auto& shape = object.Add<MeshCollider>();
            // A trigger is no wall to IsBehindWall, which passes over triggers.
            shape.isTrigger = true;
            shape.mesh = renderer->mesh;
        }
    }
    /// Does anything stand there, nearer than so many metres?
    static bool IsBetween(const Camera& camera, Vec3 point, float nearer) {
        const Vec3 eye = camera.object().Position();
        // The point gives only the direction; how far the cast goes is set by the last argument
        // alone. The mask keeps it to the shapes made above.
        const auto hits = Physics::Instance().RaycastAll({eye, (point - eye).Normalized()}, nearer, 1u << kLayer);
        return std::ranges::any_of(hits, [&](const RayHit& hit) {
            // A thing that has been faded out for the camera is still in the world with its shape,
            // so it has to be asked whether it is hidden.
            const auto* thing = hit.collider->object().Parent()->GetBelow<SeeThrough>();
            // What the near plane cuts away isn't drawn. A slanted ray meets that plane farther
            // out than a straight one, and the factor of 1.3 covers rays up to about 40 degrees
            // off the axis.
            return hit.distance > camera.near * 1.3f && !(thing && thing->IsHidden());
        });
    }

    /// What is seen there first.
    static std::optional<RayHit> Along(const Ray& ray) { return Physics::Instance().Raycast(ray, 100, 1u << kLayer); }

private:
    // SetLayer takes the bare number, the casts take it as a bit: 1u << 9, which is 512.
    static constexpr int kLayer = 9;
};

// Puts the player on a grid over the whole place, turns the view to four sides at each point and
// measures how much of the picture near things fill and whether the body can be seen.
TEST_P(PlaceViewsTest, NothingStandsBeforeThePlayerHoweverTheyTurnTheView) {
    constexpr int kAcross = 16, kUp = 9;
    constexpr float kStep = 2.9f, kNear = 3;
    Object& player = Body("PLAYER");
    auto& orbit = *rig->Get<OrbitalCam>();
    orbit.isTouch = true;
    const Drawn drawn;
    const Vec3 start = ArtCodeContractLibrary::Instance().FindAll(ArtLabels::ActorPosition)[0]->object().Position();
    int count = 0;
    for (float x = -14.5f; x < 15; x += kStep)
        for (float z = -13; z < 14; z += kStep) {
            const auto way = Navigation::Instance().Path(start, {x, 0, z}, &player);
            // A path may end short of the aim. Only an end within 1.45 m of the grid point is
            // taken, half a step, so that points outside the place don't all pile up at its edge.
            if (way.empty() || Vec2(way.back().x - x, way.back().z - z).Length() > kStep / 2) continue;
            player.SetPosition(way.back());
            app.Step(0.1);
            for (const float angle : {0.0f, 90.0f, 180.0f, -90.0f}) {
                // Counted from the angle the orbit has now, by the shorter way, as each turn
                // starts where the last one ended.
                const float turn = std::remainder(angle - orbit.yPos, 360.0f);
                // A drag is given in pixels, so the wanted degrees are divided by those that one
                // screen width turns. With a field of view of 60, an aspect of 16:9 and a
                // sensitivity of 1, 90 degrees become 90 / 106.7 * 1280 = 1080 pixels.
                orbit.ProcessDrag({turn / (camera->fieldOfView * camera->Aspect() * orbit.sensitivity) * 1280, 0});
                orbit.ProcessDragEnd();
                app.Run(3.5, 0.1);
                ++count;
                const Vec3 head = player.Position() + Vec3{0, 1.5f, 0}, eye = camera->object().Position();
                const Vec3 shown = camera->WorldToScreen(head);
                int filled = 0, hidden = 0;
                for (int i = 0; i < kAcross; ++i)
                    for (int j = 0; j < kUp; ++j) {
                        // The middle of each of the 16 by 9 cells, so no ray runs along the very
                        // edge: the first column lies at 0.5 / 16 = 0.031.
                        const Vec3 point{(float(i) + 0.5f) / kAcross, (float(j) + 0.5f) / kUp, 1};
                        // Stops half a metre short of the head when the camera is close, so that
                        // what stands beside or behind the player isn't taken for something before
                        // them.
                        filled += Drawn::IsBetween(*camera, camera->ViewportToWorld(point),
                                                   std::min(kNear, Distance(eye, head) - 0.5f));
                    }
                // Three heights on two sides make six points on the body, each tested over its
                // full distance from the eye.
                for (const float height : {1.1f, 1.35f, 1.6f})
                    for (const float side : {-0.12f, 0.12f}) {
                        const Vec3 point = player.Position() + Vec3{0, height, 0} + camera->object().Right() * side;
                        hidden += Drawn::IsBetween(*camera, point, Distance(eye, point));
                    }
                const Vec3 place = player.Position();
                const std::string where = Format("{:.1f} {:.1f} {}", place.x, place.z, angle);
                EXPECT_TRUE(shown.z > 0.8f && shown.x > 0 && shown.x < 1280 && shown.y > 0 && shown.y < 720) << where;
                // The limit is a whole number, 144 * 2 / 5 = 57, so at most 56 of the 144 cells
                // may be filled.
                EXPECT_LT(filled, kAcross * kUp * 2 / 5) << where;
                // One of the six points in view is enough.
                EXPECT_LT(hidden, 6) << where;
            }
        }
    // Four views are counted for each point, so at least 26 points must have been reachable.
    EXPECT_GT(count, 100);
}

TEST_P(PlaceViewsTest, ATapOnWhatLiesBeyondLeadsToThePlacesEdge) {
    LookByRigAlone();
    model.configValues.free_navigation_enabled = true;
    const auto player = model.getActorByID("PLAYER");
    for (const auto* spot : ArtCodeContractLibrary::Instance().FindAll(ArtLabels::ActorPosition))
        for (float heading = 0; heading < 360; heading += 30)
            for (const float down : {2.0f, 5.0f, 9.0f}) {
                // Cleared before each tap, or the first success would stand for all that follow.
                player->moveTo = false;
                // From 2.6 m up, a look 2 degrees down meets level ground about 74 m away, one of
                // 9 degrees about 16 m away. Such taps fall mostly outside the place and must
                // still send the player somewhere.
                TapFrom(spot->object().Position() + Vec3{0, 2.6f, 0}, Quat::FromEuler({down, heading, 0}));
                EXPECT_TRUE(player->moveTo) << spot->id << " " << heading << " " << down;
            }
}

TEST_P(PlaceViewsTest, ATapOnALiftIsOneToRideIt) {
    // The target may lie this far outside the lift's area, as a walker need not reach its middle.
    constexpr float kSlack = 0.45f;
    const auto& spots = ArtCodeContractLibrary::Instance();
    model.configValues.free_navigation_enabled = true;
    LookByRigAlone();
    const auto player = model.getActorByID("PLAYER");
    for (const auto* source : spots.FindAll(ArtLabels::TeleporterSource)) {
        // A place without a lift has no such spots and passes with nothing checked.
        const Bounds area = source->Get<Collider>()->WorldBounds();
        // One is let out before the doors.
        const Vec3 way =
            (spots.FindOne(ArtLabels::TeleporterDestination, source->id == "up" ? "down" : "up")->object().Position() -
             area.Center()) *
            Vec3{1, 0, 1};
        // Taps at three heights above the area's base. The eye stands 4 m out on the side where
        // riders are let out and 1 m above the aim, so it looks in through the doors.
        for (const float height : {0.8f, 1.5f, 2.0f}) {
            const Vec3 aim{area.Center().x, area.min.y + height, area.Center().z};
            const Vec3 eye = aim + way.Normalized() * 4 + Vec3{0, 1, 0};
            TapFrom(eye, Quat::Look(aim - eye));
            const Vec3 met = player->moveTarget;
            EXPECT_TRUE(met.x > area.min.x - kSlack && met.x < area.max.x + kSlack && met.z > area.min.z - kSlack &&
                        met.z < area.max.z + kSlack)
                << source->id << " " << height;
        }
    }
}

TEST_P(PlaceViewsTest, WhatStandsBelowACrownHasItsOwnWord) {
    constexpr float kBeside = 0.6f;
    int trees = 0;
    for (const MeshRenderer* thing : World::Instance().FindAll<MeshRenderer>()) {
        const std::string& name = thing->object().Name();
        if (name != "tree" && !name.starts_with("tree_")) continue;
        ++trees;
        // Starts 1 m up and 0.6 m beside the trunk, below the crown, and looks straight down at
        // the ground there.
        const auto ground = Sight::First({thing->object().Position() + Vec3{kBeside, 1, 0}, -Vec3::Up()});
        ASSERT_TRUE(ground) << name;
        // The cast to a reference throws if the collider is of another type, so a wrong hit fails
        // the test instead of reading through a null pointer.
        EXPECT_THAT(dynamic_cast<const DrawnShape&>(*ground->collider).words, testing::Not(testing::Contains("tree")))
            << name;
    }
    // Compares two truths, so it checks both ways: the office must have at most four trees and
    // each other place more than four. Names such as "backdrop_tree" aren't counted.
    EXPECT_EQ(trees > 4, std::string_view(GetParam()) != "office");
}

TEST_P(PlaceViewsTest, WhateverHasAWordAnswersWithItWhereWordsAreLookedFor) {
    const auto& spots = ArtCodeContractLibrary::Instance();
    globals.Set("runtime.touchtag.enabled", true);
    LookByRigAlone();
    const Drawn drawn;
    constexpr float kWall = 0.2f;
    // The length is cut by kWall below, so that a wall on which the thing hangs, or in which it is
    // set, isn't taken for one in between.
    const auto isWallBetween = [](const Ray& ray, float length) {
        return std::ranges::any_of(Physics::Instance().RaycastAll(ray, length), [](const RayHit& hit) {
            return hit.collider->object().Name().starts_with("wall");
        });
    };
    for (const auto* word : spots.FindAll(ArtLabels::Vocab)) {
        bool isSeen = false;
        // Steps back from the middle of the thing along the view and taps only if the thing itself
        // is met first with no wall before it. A view that fails this says nothing about the word,
        // so it is passed over without an error.
        const auto look = [&](const MeshRenderer& thing, float distance, Vec3 angles) {
            const Quat way = Quat::FromEuler(angles);
            const Vec3 eye = thing.WorldBounds().Center() - way * Vec3{0, 0, distance};
            const Ray ray{eye, way * Vec3::Forward()};
            const auto seen = Drawn::Along(ray);
            if (!seen || seen->collider->object().Parent() != &thing.object() ||
                isWallBetween(ray, seen->distance - kWall))
                return;
            isSeen = true;
            TapFrom(eye, way);
            EXPECT_EQ(globals.Get<std::string>("runtime.touchtag.id"), word->id) << distance << " " << angles.y;
        };
        // The search ends with the first good view: once isSeen is set, the innermost loop no
        // longer runs for this word.
        for (const MeshRenderer* thing : World::Instance().FindAll<MeshRenderer>())
            if (thing->object().Name() == word->id)
                // From farther off, some would look out of a house. In a room there is less space.
                for (const float distance : {5.0f, 2.5f, 1.2f})
                    for (const float down : {15.0f, -5.0f})
                        for (float heading = 0; heading < 360 && !isSeen; heading += 15)
                            look(*thing, distance, {down, heading, 0});
        // The path is let off because Drawn makes no shape for it, so it can't be seen by this
        // search.
        EXPECT_TRUE(isSeen || word->id == "path") << word->id;
    }
    for (const auto* shape : World::Instance().FindAll<DrawnShape>())
        if (shape->object().Parent()->Name() == "backdrop_tree")
            EXPECT_THAT(shape->words, testing::ElementsAre("tree"));
    const bool isOffice = std::string_view(GetParam()) == "office";
    // Between their frames one sees the street.
    if (isOffice)
        for (const auto& [x, word] : {std::pair{0.3f, "door"}, {-4.6f, "window"}}) {
            TapFrom({x, 1.6f, -3}, Quat::FromEuler({0, 180, 0}));
            EXPECT_EQ(globals.Get<std::string>("runtime.touchtag.id"), word);
        }
    // The office has its sky above the roof.
    const Vec3 outside = isOffice ? Vec3{-4, 5, 4} : Vec3{0, 2, 0};
    for (float heading = 0; heading < 360; heading += 45) {
        // A negative pitch looks up, here by 60 degrees, to eight sides.
        TapFrom(outside, Quat::FromEuler({-60, heading, 0}));
        EXPECT_EQ(globals.Get<std::string>("runtime.touchtag.id"), "sky_n") << heading;
    }
}

TEST_P(PlaceViewsTest, WhereAnAdventureBeginsItsFirstMarkIsInThePicture) {
    /// Of a screen of 4:3 as high as this one.
    constexpr float kNarrow = 960;
    const auto& spots = ArtCodeContractLibrary::Instance();
    int adventures = 0;
    for (const char* name : {"new_user_adv", "adv_breakfast", "adv_room", "adv_picnic", "adv_pond", "adv_job"}) {
        const Json sheet = Sheet(name);
        const auto isHere = [](const Json& row) {
            return row["id"].Text() == "level_name" && row["value"].Text() == GetParam();
        };
        // Adventures that are set in another place are passed over.
        if (std::ranges::none_of(sheet["Config"].Items(), isHere)) continue;
        ++adventures;
        // The first row of each sheet decides: where the first actor starts and where the first
        // goal lies.
        const std::string start = sheet["Actors"].Items()[0]["position"].Text(),
                          goal = sheet["Goals"].Items()[0]["location"].Text();
        const auto* place = spots.FindOne(ArtLabels::ActorPosition, start);
        const auto* marked = spots.FindOne(ArtLabels::GoalIndicatorPosition, goal);
        ASSERT_TRUE(place && marked) << name;
        Body("PLAYER").SetPosition(place->object().Position());
        Body("PLAYER").SetRotation(place->object().Rotation());
        app.Run(4, 0.05);
        const Vec3 mark = camera->WorldToScreen(marked->object().Position());
        // Checked apart from x, since a mark behind the camera could still give an x within the
        // picture.
        EXPECT_GT(mark.z, 0) << name;
        // The middle of the 1280 wide picture is 640, so the mark must lie between 160 and 1120.
        // That is what a 4:3 screen 720 high would show.
        EXPECT_LT(std::abs(mark.x - 640), kNarrow / 2) << name;
    }
    EXPECT_GT(adventures, 0);
}

// Each name is a template under levels/parts and also the level_name that the sheets use. A new
// place must bring what the counts above ask for: five player spots, four talks, an adventure and,
// unless it is the office, five trees.
INSTANTIATE_TEST_SUITE_P(Places, PlaceViewsTest, testing::Values("station_square", "park", "office"));

}  // namespace
