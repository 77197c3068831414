#include "game/devtools/devtools_types.h"

#include "game/devtools/sample_dialogs.h"
#include "game/devtools/sample_keys.h"
#include "game/devtools/sample_tally.h"

namespace game {

void RegisterDevtoolsTypes() {
    using engine::ComponentTypes;
    ComponentTypes::Register<SampleDialogs>("SampleDialogs");
    ComponentTypes::Register<SampleKeys>("SampleKeys");
    ComponentTypes::Register<SampleTally>("SampleTally");
}

}  // namespace game
