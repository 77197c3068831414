/*
 * Enters the components of the developer's tools into ComponentTypes, each under a text that
 * equals its class name. The one function has no state and no conditions; it must have run before
 * anything looks up one of these names. A new component needs its header included above and a line
 * of its own in the list, which is kept in alphabetical order with capitals before small letters.
 */
#include "game/devtools/devtools_types.h"

#include "game/devtools/console/console_view.h"
#include "game/devtools/console/copyable_text.h"
#include "game/devtools/console/keyboard_input_view.h"
#include "game/devtools/console/log_window_view.h"
#include "game/devtools/console/stats_window_view.h"
#include "game/devtools/places/place_view.h"
#include "game/devtools/qa/active_adv_info_view.h"
#include "game/devtools/qa/qa_ui_model.h"
#include "game/devtools/qa/secrect_qa_menu_view.h"
#include "game/devtools/sample_dialogs.h"
#include "game/devtools/sample_keys.h"
#include "game/devtools/sample_menu.h"
#include "game/devtools/sample_people.h"
#include "game/devtools/sample_questions.h"
#include "game/devtools/sample_tally.h"
#include "game/devtools/scaffolding/quest_scene_test_suite_root.h"
#include "game/devtools/scaffolding/temp_views.h"
#include "game/devtools/variations/ab_test_qa_object_view.h"
#include "game/devtools/variations/variation_test_main.h"

namespace game {

void RegisterDevtoolsTypes() {
    using engine::ComponentTypes;
    // The text is written out by hand and not derived from the type. After renaming a class the
    // code still compiles with the old text, and whatever refers to the component by name goes on
    // using that one.
    ComponentTypes::Register<ABTestOptionView>("ABTestOptionView");
    ComponentTypes::Register<ABTestQAObjectView>("ABTestQAObjectView");
    ComponentTypes::Register<ActiveAdvInfoView>("ActiveAdvInfoView");
    // Helper and view are separate components: ConsoleView gets its ConsoleHelper from the same
    // object, so both have to be known here for the console to work. The same holds for
    // LogWindowHelper and LogWindowView.
    ComponentTypes::Register<ConsoleHelper>("ConsoleHelper");
    ComponentTypes::Register<ConsoleView>("ConsoleView");
    ComponentTypes::Register<CopyableText>("CopyableText");
    ComponentTypes::Register<KeyboardInputView>("KeyboardInputView");
    ComponentTypes::Register<LogWindowHelper>("LogWindowHelper");
    ComponentTypes::Register<LogWindowView>("LogWindowView");
    ComponentTypes::Register<PlaceView>("PlaceView");
    ComponentTypes::Register<QAUIRoot>("QAUIRoot");
    ComponentTypes::Register<QuestSceneTestSuiteRoot>("QuestSceneTestSuiteRoot");
    ComponentTypes::Register<SampleDialogs>("SampleDialogs");
    ComponentTypes::Register<SampleKeys>("SampleKeys");
    ComponentTypes::Register<SampleMenu>("SampleMenu");
    ComponentTypes::Register<SamplePeople>("SamplePeople");
    ComponentTypes::Register<SampleQuestions>("SampleQuestions");
    ComponentTypes::Register<SampleTally>("SampleTally");
    ComponentTypes::Register<SecrectQaMenuView>("SecrectQaMenuView");
    ComponentTypes::Register<StatsWindowView>("StatsWindowView");
    ComponentTypes::Register<Temp_LoadLevel>("Temp_LoadLevel");
    ComponentTypes::Register<Temp_MenuNavigate>("Temp_MenuNavigate");
    ComponentTypes::Register<Temp_SocialFriend>("Temp_SocialFriend");
    ComponentTypes::Register<Temp_ToggleObjects>("Temp_ToggleObjects");
    ComponentTypes::Register<Temp_TogglePanelDepth>("Temp_TogglePanelDepth");
    ComponentTypes::Register<VariationTestMain>("VariationTestMain");
}

}  // namespace game
