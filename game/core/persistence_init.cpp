/*
 * Gives the save its remote strategy, then starts it or, when sync on login is off, reports the
 * remote as ready at once, without any remote read.
 */
#include "game/core/persistence_init.h"

#include "game/core/android_persistence_strategy.h"
#include "game/core/persistence_model.h"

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
