#include "game/devtools/devtools_types.h"

#include "game/devtools/sample_dialogs.h"
#include "game/devtools/sample_keys.h"
#include "game/devtools/sample_people.h"
#include "game/devtools/sample_questions.h"
#include "game/devtools/sample_tally.h"
#include "game/devtools/scene_button.h"

namespace game {

void RegisterDevtoolsTypes() {
    using engine::ComponentTypes;
    ComponentTypes::Register<SampleDialogs>("SampleDialogs");
    ComponentTypes::Register<SampleKeys>("SampleKeys");
    ComponentTypes::Register<SamplePeople>("SamplePeople");
    ComponentTypes::Register<SampleQuestions>("SampleQuestions");
    ComponentTypes::Register<SampleTally>("SampleTally");
    ComponentTypes::Register<SceneButton>("SceneButton");
}

}  // namespace game
