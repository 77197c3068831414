/*
 * Makes the component classes of the menus known to the engine by name, and ties three menu
 * interfaces to the classes that stand behind them. It all happens in one function that takes
 * nothing, returns nothing and has no branches; what it sets up is held by ComponentTypes and
 * Provided. Code that looks up one of these names or interfaces depends on this having run, so the
 * call belongs in the start-up, ahead of the first scene that has a menu in it.
 */
#include "game/menus/menus_types.h"

#include "engine/animation/animator.h"
#include "engine/audio/audio_source.h"
#include "game/core/store/provided.h"
#include "game/menus/ftm_root.h"
#include "game/menus/hud/bram_ui_info_view.h"
#include "game/menus/hud/goal_status.h"
#include "game/menus/hud/hud_buttons.h"
#include "game/menus/hud/inventory_views.h"
#include "game/menus/hud/popup_resource_view.h"
#include "game/menus/hud/resources_view.h"
#include "game/menus/hud/skill_level_holder.h"
#include "game/menus/language_select_view.h"
#include "game/menus/lexicon/lexicon.h"
#include "game/menus/lexicon/lexicon_menu_view.h"
#include "game/menus/lexicon/lexicon_widgets.h"
#include "game/menus/manager_model.h"
#include "game/menus/manager_root.h"
#include "game/menus/settings/bram_ui_account_settings_view.h"
#include "game/menus/settings/bram_ui_profile_menu_view.h"
#include "game/menus/settings/set_daily_reminder_view.h"
#include "game/menus/word_meter.h"
#include "game/menus/words/dictionary_menu_view.h"
#include "game/menus/words/own_word.h"
#include "game/menus/words/vocab_info.h"
#include "game/menus/words/vocabulary_word_cloud.h"
#include "game/menus/words/word_counter_standalone_view.h"
#include "game/ui/ui_click_index.h"

namespace game {

// A class goes in twice, as a template argument and as text, and the compiler does not compare the
// two. Whoever renames a class must change its string as well, and with it any content that still
// holds the old name.
void RegisterMenusTypes() {
    using engine::ComponentTypes;
    // The entries stand in alphabetical order, which makes a missing or doubled one easy to spot.
    // None of them uses the result of another.
    ComponentTypes::Register<BagCountView>("BagCountView");
    ComponentTypes::Register<BramUIAccountSettingsView>("BramUIAccountSettingsView");
    ComponentTypes::Register<BramUIExitButtonView>("BramUIExitButtonView");
    ComponentTypes::Register<BramUIGameMenuView>("BramUIGameMenuView");
    ComponentTypes::Register<BramUIGenericManagerButton>("BramUIGenericManagerButton");
    ComponentTypes::Register<BramUIInfoView>("BramUIInfoView");
    ComponentTypes::Register<BramUIInventoryButtonDoober>("BramUIInventoryButtonDoober");
    ComponentTypes::Register<BramUIInventoryButtonView>("BramUIInventoryButtonView");
    ComponentTypes::Register<BramUIInventoryView>("BramUIInventoryView");
    ComponentTypes::Register<BramUIOptionButtonView>("BramUIOptionButtonView");
    ComponentTypes::Register<BramUIProfileMenuView>("BramUIProfileMenuView");
    ComponentTypes::Register<DictionaryMenuView>("DictionaryMenuView");
    ComponentTypes::Register<DooberViewMembers>("DooberViewMembers");
    ComponentTypes::Register<FTMRoot>("FTMRoot");
    ComponentTypes::Register<GoalStatus>("GoalStatus");
    ComponentTypes::Register<LanguageSelectView>("LanguageSelectView");
    ComponentTypes::Register<LearnedWordsView>("LearnedWordsView");
    ComponentTypes::Register<LexiconMenuView>("LexiconMenuView");
    ComponentTypes::Register<LexiconUIAdditionalExamples>("LexiconUIAdditionalExamples");
    ComponentTypes::Register<LexiconUIAltForms>("LexiconUIAltForms");
    ComponentTypes::Register<LexiconUIChart>("LexiconUIChart");
    ComponentTypes::Register<LexiconUIDefinition>("LexiconUIDefinition");
    ComponentTypes::Register<LexiconUIExample>("LexiconUIExample");
    ComponentTypes::Register<LexiconUIImage>("LexiconUIImage");
    ComponentTypes::Register<LexiconUILearnedLoc>("LexiconUILearnedLoc");
    ComponentTypes::Register<LexiconUILetter>("LexiconUILetter");
    ComponentTypes::Register<LexiconUIWord>("LexiconUIWord");
    // The menus start when this component is created, since its Created() calls StartUI();
    // registering it only makes the name known.
    ComponentTypes::Register<ManagerRoot>("ManagerRoot");
    ComponentTypes::Register<MapResourcesView>("MapResourcesView");
    ComponentTypes::Register<MenuButtonView>("MenuButtonView");
    ComponentTypes::Register<OwnWord>("OwnWord");
    ComponentTypes::Register<PopupResourceView>("PopupResourceView");
    ComponentTypes::Register<ResourcesView>("ResourcesView");
    ComponentTypes::Register<SetDailyReminderView>("SetDailyReminderView");
    ComponentTypes::Register<SettingsToggle>("SettingsToggle");
    ComponentTypes::Register<SkillLevelHolder>("SkillLevelHolder");
    ComponentTypes::Register<UIClickIndex>("UIClickIndex");
    ComponentTypes::Register<VocabInfo>("VocabInfo");
    ComponentTypes::Register<VocabInfoLabel>("VocabInfoLabel");
    ComponentTypes::Register<VocabularyWordCloud>("VocabularyWordCloud");
    ComponentTypes::Register<WordCounterStandaloneView>("WordCounterStandaloneView");
    // These three are no components. Callers ask Provided for the interface and need not know the
    // class named after By. ManagerModel is also reached directly through
    // ManagerModel::Instance(), as ManagerRoot does, so putting another class here would not reach
    // those callers.
    Provided<ILexicon>::By<Lexicon>();
    Provided<IManagerModel>::By<ManagerModel>();
    Provided<IWordMeter>::By<WordMeter>();
}

}  // namespace game
