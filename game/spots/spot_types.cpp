/*
 * Ties the component types of the spots to the text names under which they are registered.
 */
#include "game/spots/spot_types.h"

#include "game/spots/art_code_rules.h"
#include "game/spots/art_code_rules_info.h"
#include "game/spots/gizmos.h"
#include "game/spots/place_spots.h"
#include "game/spots/spot_movements.h"

namespace game {

void RegisterSpotTypes() {
    using engine::ComponentTypes;
    // The name is a text of its own, not derived from the class. Renaming the class leaves it as
    // it was, while changing the text breaks the data that still uses the old one.
    ComponentTypes::Register<ArtCodeContract>("ArtCodeContract");
    ComponentTypes::Register<ArtCodeRules>("ArtCodeRules");
    ComponentTypes::Register<ArtCodeRulesInfo>("ArtCodeRulesInfo");
    ComponentTypes::Register<GizmoHuman>("GizmoHuman");
    ComponentTypes::Register<GizmoLabel>("GizmoLabel");
    ComponentTypes::Register<GizmoStandard>("GizmoStandard");
    ComponentTypes::Register<GizmoTeleportSource>("GizmoTeleportSource");
    ComponentTypes::Register<PlaceSpots>("PlaceSpots");
    ComponentTypes::Register<RulesCheckView>("RulesCheckView");
    ComponentTypes::Register<SpotMovements>("SpotMovements");
}

}  // namespace game
