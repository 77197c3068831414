#include "game/learning/qrt_model.h"

#include "engine/core/instances.h"
#include "engine/scene/world.h"

namespace game {

QRTModel& QRTModel::Instance() { return engine::Single<QRTModel>(); }

void QRTModel::Begin() {
    if (const engine::Object* loader = engine::World::Instance().FindByName("_Loader_Root"))
        root = loader->Get<engine::Component>();
}

}  // namespace game
