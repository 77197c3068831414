#include "game/adventure/adventure_types.h"

#include "engine/scene/measured_types.h"
#include "game/adventure/adv_root.h"
#include "game/adventure/level_setup.h"

namespace game {

void RegisterAdventureTypes() {
    using ComponentTypes = engine::MeasuredTypes;
    ComponentTypes::Register<AdvRoot>("AdvRoot");
    ComponentTypes::Register<AdventureTestRoot>("AdventureTestRoot");
    ComponentTypes::Register<LevelSetup>("LevelSetup");
}

}  // namespace game
