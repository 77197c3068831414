#include "game/core/persistence/persistence_init.h"

#include "game/core/persistence/android_persistence_strategy.h"
#include "game/core/persistence/persistence_model.h"

namespace game {

std::shared_ptr<IPersistenceStrategy> PersistenceInit::GetStrategy() {
    return std::make_shared<AndroidPersistenceStrategy>();
}

void PersistenceInit::Created() {
    PersistenceModel& save = PersistenceModel::main();
    save.setRemoteStrategy(GetStrategy());
    if (save.getBool(PersistenceModel::REMOTE_SYNC_ON_LOGIN))
        save.startRemoteStrategy();
    else
        save.SetRemoteReady(true);
}

}  // namespace game
