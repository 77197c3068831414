/*
 * Hands the application's save the strategy for the platform it runs on, then either starts that
 * strategy or counts the remote side as ready at once.
 */
#include "game/core/persistence/persistence_init.h"

#include "engine/device/device.h"
#include "game/core/persistence/android_persistence_strategy.h"
#include "game/core/persistence/ios_persistence_strategy.h"
#include "game/core/persistence/persistence_model.h"

namespace game {

std::shared_ptr<IPersistenceStrategy> PersistenceInit::GetStrategy() {
    if (engine::Device::Instance().platform == engine::Platform::Ios) return std::make_shared<IosPersistenceStrategy>();
    return std::make_shared<AndroidPersistenceStrategy>();
}

void PersistenceInit::Created() {
    PersistenceModel& save = PersistenceModel::main();
    save.setRemoteStrategy(GetStrategy());
    // An absent flag reads as false, so a new save takes the second way.
    if (save.getBool(PersistenceModel::REMOTE_SYNC_ON_LOGIN))
        save.startRemoteStrategy();
    else
        save.SetRemoteReady(true);
}

}  // namespace game
