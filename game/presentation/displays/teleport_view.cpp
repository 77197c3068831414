/*
 * Sends a traveller to the spot labelled as teleporter destination for teleportTag when the player
 * enters the collider; without such a spot it logs an error and nobody moves.
 */
#include "game/presentation/displays/teleport_view.h"

#include "engine/physics/collider.h"
#include "engine/scene/world.h"
#include "game/adventure/adv_model.h"
#include "game/characters/movement/actor_movement.h"
#include "game/core/common_tags.h"
#include "game/spots/art_code_contract_library.h"
#include "game/spots/art_labels.h"

namespace game {

void TeleportView::OnEnter(engine::Collider& other) {
    if (other.object().Tag() != CommonTags::Player) return;
    const auto* spot = ArtCodeContractLibrary::Instance().FindOne(ArtLabels::TeleporterDestination, teleportTag);
    if (!spot) return engine::Log::Error("There is no destination for the teleporter {}", teleportTag);
    engine::Object* named = engine::World::Instance().FindByName(teleportTag);
    // The tag may also name an object: if that has an ActorMovement below it, it travels in place
    // of the player who set this off.
    engine::Object& traveller = named && named->GetBelow<ActorMovement>() ? *named : other.object();
    const engine::Object& place = spot->object();
    AdvModel::Instance().Teleport({{&traveller, place.Position(), place.Rotation()}});
}

}  // namespace game
