#include "game/menus/menus_types.h"

#include "game/core/provided.h"
#include "game/menus/ftm_root.h"
#include "game/menus/language_select_view.h"
#include "game/menus/manager_model.h"
#include "game/menus/word_meter.h"

namespace game {

void RegisterMenusTypes() {
    engine::ComponentTypes::Register<FTMRoot>("FTMRoot");
    engine::ComponentTypes::Register<LanguageSelectView>("LanguageSelectView");
    Provided<IManagerModel>::By<ManagerModel>();
    Provided<IWordMeter>::By<WordMeter>();
}

}  // namespace game
