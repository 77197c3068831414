/*
 * Registers component classes under the text names that scene data uses, and adds the game's
 * layers.
 */
#include "game/core/core_types.h"

#include "engine/scene/object.h"
#include "game/core/modules/preserve.h"
#include "game/core/persistence/persistence_init.h"
#include "game/core/store/global_polling.h"
#include "game/core/version_view.h"

namespace game {

void RegisterCoreTypes() {
    // The string is what scene data spells, so renaming the class must leave it as it is.
    engine::ComponentTypes::Register<GlobalPolling>("GlobalPolling");
    engine::ComponentTypes::Register<PersistenceInit>("PersistenceInit");
    engine::ComponentTypes::Register<Preserve>("Preserve");
    engine::ComponentTypes::Register<VersionView>("VersionView");
    for (const char* layer : {"DynamicSkybox", "3DUI", "Actor"}) engine::Layers::Add(layer);
}

}  // namespace game
