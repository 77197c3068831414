/*
 * Binds three interfaces of the game to the classes that implement them, so that callers can
 * depend on the interface alone.
 */
#include "game/learning/learning_types.h"

#include "game/core/store/provided.h"
#include "game/learning/config_data_service.h"
#include "game/learning/game_config_model.h"
#include "game/learning/qrt_model.h"

namespace game {

void RegisterLearningTypes() {
    Provided<IConfigDataService>::By<ConfigDataService>();
    Provided<IGameConfigModel>::By<GameConfigModel>();
    Provided<IRoutineHost>::By<QRTModel>();
}

}  // namespace game
