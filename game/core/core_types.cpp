#include "game/core/core_types.h"

#include "engine/scene/object.h"
#include "game/core/global_polling.h"
#include "game/core/preserve.h"

namespace game {

void RegisterCoreTypes() {
    engine::ComponentTypes::Register<GlobalPolling>("GlobalPolling");
    engine::ComponentTypes::Register<Preserve>("Preserve");
    for (const char* layer : {"DynamicSkybox", "3DUI", "Actor"}) engine::Layers::Add(layer);
}

}  // namespace game
