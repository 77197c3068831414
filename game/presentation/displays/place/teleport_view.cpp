/*
 * Sends the player, or somebody named by `teleportTag`, to a destination spot once the player is
 * in the area and walking to a point in or just behind it. `OnEnter` asks `IsPlayersAim`, ends the
 * walk, then looks up the spot and hands the traveller to the model. The same check runs while the
 * player stays inside, so an aim set from within the area counts too.
 */
#include "game/presentation/displays/place/teleport_view.h"

#include "engine/physics/collider.h"
#include "engine/scene/world.h"
#include "game/adventure/adv_model.h"
#include "game/characters/movement/actor_movement.h"
#include "game/core/common_tags.h"
#include "game/spots/art_code_contract_library.h"
#include "game/spots/art_labels.h"

namespace game {

namespace {

/// From the area to what stands behind it, and above the floor before it, on which one may tap to stand there.
constexpr float kBehind = 0.45f, kAboveFloor = 0.05f;

}  // namespace

bool TeleportView::IsPlayersAim() {
    const AdvModel& adventure = AdvModel::Instance();
    const auto player = adventure.getActorByID(adventure.playerActorId);
    auto* area = Get<engine::Collider>();
    if (!player || !player->moveTo || !area) return false;
    const auto [low, high] = area->WorldBounds();
    const engine::Vec3 aim = player->moveTarget;
    // For an area from 2 to 4 in x and 0 to 2 in height, the aim may lie between 1.55 and 4.45 in
    // x, and between 0.05 and 2.9 in height. A tap on the floor at height 0 is thus only a walk.
    return aim.x > low.x - kBehind && aim.x < high.x + kBehind && aim.z > low.z - kBehind && aim.z < high.z + kBehind &&
           aim.y > low.y + kAboveFloor && aim.y < high.y + 2 * kBehind;
}

void TeleportView::OnEnter(engine::Collider& other) {
    if (other.object().Tag() != CommonTags::Player || !IsPlayersAim()) return;
    AdvModel::Instance().NavigationComplete(AdvModel::Instance().playerActorId);
    const auto* spot = ArtCodeContractLibrary::Instance().FindOne(ArtLabels::TeleporterDestination, teleportTag);
    if (!spot) return engine::Log::Error("There is no destination for the teleporter {}", teleportTag);
    engine::Object* named = engine::World::Instance().FindByName(teleportTag);
    engine::Object& traveller = named && named->GetBelow<ActorMovement>() ? *named : other.object();
    const engine::Object& place = spot->object();
    AdvModel::Instance().Teleport({{&traveller, place.Position(), place.Rotation()}});
}

}  // namespace game
