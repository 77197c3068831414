#include "game/learning/learning_types.h"

#include "engine/scene/measured_types.h"
#include "game/core/store/provided.h"
#include "game/learning/config_data_service.h"
#include "game/learning/game_config_model.h"
#include "game/learning/qrt_model.h"
#include "game/learning/quest/quest_icon.h"
#include "game/learning/quest/quest_icon_bar_view.h"
#include "game/learning/quest/quest_root.h"
#include "game/learning/quest/quest_status_view.h"

namespace game {

void RegisterLearningTypes() {
    engine::MeasuredTypes::Register<QuestRoot>("QuestRoot");
    engine::MeasuredTypes::Register<QuestIcon>("QuestIcon");
    engine::MeasuredTypes::Register<QuestIconBarView>("QuestIconBarView");
    engine::MeasuredTypes::Register<QuestStatusView>("QuestStatusView");
    Provided<IConfigDataService>::By<ConfigDataService>();
    Provided<IGameConfigModel>::By<GameConfigModel>();
    Provided<IRoutineHost>::By<QRTModel>();
}

}  // namespace game
