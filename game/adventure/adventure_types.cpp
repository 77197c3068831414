/*
 * Makes the adventure's components known to the engine under fixed names and ties the running
 * adventure's interface to its model. RegisterAdventureTypes has to run before one of these
 * components is looked up by name.
 */
#include "game/adventure/adventure_types.h"

#include "game/adventure/adv_model.h"
#include "game/adventure/adv_root.h"
#include "game/adventure/level_setup.h"
#include "game/adventure/quest/quest_icon.h"
#include "game/adventure/quest/quest_icon_bar_view.h"
#include "game/adventure/quest/quest_root.h"
#include "game/adventure/quest/quest_status_view.h"
#include "game/core/store/provided.h"

namespace game {

void RegisterAdventureTypes() {
    using engine::ComponentTypes;
    ComponentTypes::Register<AdvRoot>("AdvRoot");
    ComponentTypes::Register<AdventureTestRoot>("AdventureTestRoot");
    ComponentTypes::Register<LevelSetup>("LevelSetup");
    ComponentTypes::Register<QuestIcon>("QuestIcon");
    ComponentTypes::Register<QuestIconBarView>("QuestIconBarView");
    ComponentTypes::Register<QuestRoot>("QuestRoot");
    ComponentTypes::Register<QuestStatusView>("QuestStatusView");
    // Code that knows only IRunningAdventure can reach the model this way without including it.
    Provided<IRunningAdventure>::By<AdvModel>();
}

}  // namespace game
