/*
 * Registers the component types of the spots, each under a name spelled out as a string. The name
 * doesn't follow the class: renaming a class in the code leaves the registered name as it was
 * until the string changes too.
 */
#include "game/presentation/spots/spot_types.h"

#include "engine/scene/measured_types.h"
#include "game/presentation/spots/art_code_rules_info.h"
#include "game/presentation/spots/gizmos.h"
#include "game/presentation/spots/place_spots.h"
#include "game/presentation/spots/spot_movements.h"

namespace game {

void RegisterSpotTypes() {
    using ComponentTypes = engine::MeasuredTypes;
    ComponentTypes::Register<ArtCodeContract>("ArtCodeContract");
    ComponentTypes::Register<ArtCodeRulesInfo>("ArtCodeRulesInfo");
    ComponentTypes::Register<GizmoLabel>("GizmoLabel");
    ComponentTypes::Register<PlaceSpots>("PlaceSpots");
    ComponentTypes::Register<RulesCheckView>("RulesCheckView");
    ComponentTypes::Register<SpotMovements>("SpotMovements");
}

}  // namespace game
