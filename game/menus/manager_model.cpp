/*
 * Opens and closes the menus by writing flags to the shared store, and passes settings on to the
 * store or the game's configuration, logging most changes for analytics. Begin ties the model to
 * two events: a restart runs QuitUI, and a change of module runs CloseMenus. StartUI and QuitUI
 * enclose the life of the scene and register and unregister the same console commands. The model
 * itself keeps just the bag's lock and a reference to the scene's root, and both outlast a single
 * scene unless reset.
 */
#include "game/menus/manager_model.h"

#include <algorithm>

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/scene/world.h"
#include "engine/text/text.h"
#include "game/core/console/console_register_service.h"
#include "game/core/events/dispatcher.h"
#include "game/core/i_analytics_service.h"
#include "game/core/modules/loading_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/store/provided.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/expressions/expression_engine.h"
#include "game/learning/game_config_model.h"
#include "game/learning/prefs.h"
#include "game/menus/manager_commands.h"
#include "game/services/account/account.h"
#include "game/services/qa_model.h"
#include "game/ui/popups/popup_factory_service.h"
#include "game/ui/util.h"

namespace game {

using engine::Log;

namespace {

/// By the player's language.
constexpr std::array<std::pair<std::string_view, std::string_view>, 3> kIntros{
    {{"spanish", "intro/es/Mirel_intro.mp4"},
     {"portuguese", "intro/pt/Mirel_intro.mp4"},
     {"english", "intro/en/Mirel_intro.mp4"}}};

IAnalyticsService& Analytics() { return Provided<IAnalyticsService>::Instance(); }

// Switches pass their bool as the value, so turning the voice on logs "VOICE" with 1 and turning
// it off logs 0.
void LogChange(const std::string& label, int64_t value, const IAnalyticsService::Parameters& parameters = {}) {
    Analytics().LogEvent("SETTINGS", "CHANGE", label, value, parameters);
}

}  // namespace

ManagerModel& ManagerModel::Instance() { return engine::Single<ManagerModel>(); }

void ManagerModel::Begin() {
    Dispatcher::Instance().AddListener(BramblewickEvent::RESTART, engine::Bind<&ManagerModel::QuitUI>(this));
    Dispatcher::Instance().AddListener(ModuleEvents::MODULE_CHANGING, engine::Bind<&ManagerModel::CloseMenus>(this));
}

void ManagerModel::StartUI() {
    LoadingService::Instance().Hide();
    Log::Info("Starting {}", moduleName);
    for (const char* popup : {"ConfirmWindow", "AdvConfirmCancelWindow", "SetDailyReminderPrompt"})
        PopupFactoryService::Instance().RegisterResource(popup);
    ConsoleRegisterService::Instance().RegisterAll(ManagerCommands());
    ObjectivesModel& objectives = ObjectivesModel::Instance();
    // The model can start again after a reset, so a sheet that is there or on its way isn't
    // requested twice.
    if (!objectives.ready() && !objectives.loading) objectives.LoadSheet();
}

void ManagerModel::QuitUI() {
    Log::Info("Quitting {}", moduleName);
    ConsoleRegisterService::Instance().UnRegisterAll(ManagerCommands());
    // The next one begins with nothing open.
    CloseMenus();
    // CloseMenus leaves a locked bag open. Without this the lock, which lives in the model and not
    // in the scene, would carry over into the next one.
    ToggleInventory(InventoryUIState::CLOSE_UNLOCK);
    if (engine::Object* root = context()) engine::Destroy(root);
}

engine::Object* ManagerModel::context() {
    // A root that is about to be destroyed counts as gone, so a new scene's root can take its
    // place. When the search finds nothing, the next call searches again.
    if (!context_ || context_->IsDoomed()) context_ = engine::World::Instance().FindByName("Manager_Root");
    return context_.Get();
}

bool ManagerModel::showInventoryPanel() const { return Globals::Instance().Get<bool>(Menu::INV_PANEL_VISIBLE); }
void ManagerModel::SetShowInventoryPanel(bool show) {
    // Only a bag that is both locked and open ignores the call. A locked one that is still closed
    // may open, which OPEN_LOCK needs because it sets the lock first.
    if (!lockInventoryPanel || !showInventoryPanel()) Globals::Instance().Set(Menu::INV_PANEL_VISIBLE, show);
    // Worked out from the stored state and not from the argument, as the set above may have been
    // skipped. OPEN puts an unlocked bag on top; OPEN_LOCK shows it, but not on top.
    Globals::Instance().Set(Menu::INV_PANEL_ON_TOP, !lockInventoryPanel && showInventoryPanel());
}

void ManagerModel::ToggleGameMenu(bool visible) {
    showGameMenu = visible;
    showShareMenu = visible;
    showExitButton = visible;
    showResources = visible;
    showInvButton = visible;
    // Asked first, since a set would tell the followers even if the dictionary was closed already.
    if (showDictionaryMenu) showDictionaryMenu = false;
}

void ManagerModel::CloseMenus() {
    showSettingsMenu = false;
    showProfileMenu = false;
    showLexiconMenu = false;
    Account::Instance().CloseUI();
    // Goes through the setter, so that the lock is respected.
    SetShowInventoryPanel(false);
    ToggleGameMenu(false);
}

void ManagerModel::SetSettingsMenuVisibility(bool visible) {
    showSettingsMenu = visible;
    ToggleGameMenu(false);
}
void ManagerModel::SetProfileMenuVisibility(bool visible) {
    showProfileMenu = visible;
    ToggleGameMenu(false);
}

void ManagerModel::ToggleInventory(InventoryUIState state) {
    // The lock changes before the panel does: SetShowInventoryPanel would ignore the closing if
    // the lock were lifted afterwards. With a locked open bag, CLOSE therefore does nothing and
    // CLOSE_UNLOCK closes it.
    if (state == InventoryUIState::CLOSE_UNLOCK) lockInventoryPanel = false;
    const bool show = state == InventoryUIState::OPEN || state == InventoryUIState::OPEN_LOCK;
    if (state == InventoryUIState::OPEN_LOCK) lockInventoryPanel = true;
    SetShowInventoryPanel(show);
}

void ManagerModel::SetAudioVoice(bool on) {
    Globals::Instance().Set(Prefs::voiceEnabled, on);
    LogChange("VOICE", on);
}
void ManagerModel::SetAudioSFX(bool on) {
    Globals::Instance().Set(Prefs::sfxEnabled, on);
    LogChange("SFX", on);
}

void ManagerModel::SetGender(bool isMale) {
    GameConfigModel& config = GameConfigModel::Instance();
    config.SetIsMale(isMale);
    // The letter is read back from the configuration, so this has to come after SetIsMale.
    LogChange("gender", isMale, {{"gender", config.isMale() ? "m" : "f"}});
}

void ManagerModel::SetSkillLevel(const std::string& name) {
    const auto& levels = ObjectivesModel::Instance().skillLevels;
    // Compares whole names with their capitals, and the first match wins. An unknown name returns
    // before anything is set or logged as a change.
    const auto level = std::ranges::find_if(levels, [&](const auto& one) { return one->name == name; });
    if (level == levels.end()) return Log::Warning("Skill level not found for {}", name);
    SetSkillLevel(*level);
}
void ManagerModel::SetSkillLevel(const std::shared_ptr<SkillLevelVO>& level) {
    Log::Error("Executing change skill level");
    GameConfigModel::Instance().SetSkillLevel(level);
    // A null level is passed on to the configuration as well; it is only logged without an id.
    LogChange("SKILL", 0, level ? IAnalyticsService::Parameters{{"SKILL", level->id}} : IAnalyticsService::Parameters());
}

void ManagerModel::QA_EnableQAMenu(bool on) { QAModel::Instance().SetQaUIVisible(on); }

void ManagerModel::PlayIntro() {
    Globals& globals = Globals::Instance();
    if (!globals.Get<bool>("env.playIntro")) return;
    // Settings and content write the language's name in letters of any size.
    const std::string language = engine::text::Lower(GameConfigModel::Instance().nativeLanguage());
    // The table's keys are in small letters, so "Spanish" finds "spanish" and its film. A language
    // without an entry returns below, before the screen is logged or the intro is marked as
    // watched.
    const auto film = std::ranges::find(kIntros, language, &std::pair<std::string_view, std::string_view>::first);
    if (film == kIntros.end()) return;
    Analytics().LogScreen("Intro Video");
    Util::PlayVideo(std::string(film->second));
    globals.Set(Prefs::introWatched, true);
}

void ManagerModel::QuitFocusedModule() {
    ModuleManagerService& modules = ModuleManagerService::Instance();
    // There would be nothing left to go back to.
    if (modules.Count() == 1) return Log::Warning("{} stays: it is the last module", modules.focusedName());
    modules.QuitFocusedModule();
    // Reached only when a module was really told to quit; a refused exit leaves no event.
    Analytics().LogEvent("SETTINGS", "EXIT", "", 0);
}

void ManagerModel::ExecuteExpression(const std::string& expression) {
    const ExpressionResult result = ExpressionEngine::Instance().evaluate(expression, ExpressionOptions::ANY);
    Log::Info("Expression result: {}", result.boolResult ? "True" : "False");
    // A missing string and an empty one look the same in the log. The text goes in as an argument
    // and not as the format, so braces in it do no harm.
    const std::string text = result.stringResult.value_or("");
    Log::Info("{}", text.empty() ? "No string result" : text);
}

}  // namespace game
