/*
 * Runs the start from the content download to the map. Start waits for the content and
 * LoadObjectives for the sheet; Setup then binds the save, and DelayedSetup applies the language.
 * From there Step1 to Step6 form a chain: each calls its successor directly or hands it to the
 * popup it opens as the callback, and Quit loads the next modules. The waiting is done by
 * listeners, which are taken off when their stage is over, so that a late event doesn't run a
 * stage twice.
 */
#include "game/menus/ftm_model.h"

#include <algorithm>

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/vendor/social_network.h"
#include "game/content/downloads/content_manifest.h"
#include "game/content/downloads/disk_room.h"
#include "game/content/language_service.h"
#include "game/core/console/qrt_log.h"
#include "game/core/console/shell_executer.h"
#include "game/core/events/dispatcher.h"
#include "game/core/events/event_timer_service.h"
#include "game/core/i_analytics_service.h"
#include "game/core/modules/loading_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/persistence/persist.h"
#include "game/core/persistence/persistence_shim.h"
#include "game/core/store/provided.h"
#include "game/core/store/string_table.h"
#include "game/core/store/text_ids.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/config_data_service.h"
#include "game/learning/expressions/expression_engine.h"
#include "game/learning/game_config_model.h"
#include "game/learning/neighbours/i_speech.h"
#include "game/learning/prefs.h"
#include "game/menus/lexicon/lexicon.h"
#include "game/menus/manager_model.h"
#include "game/services/account/account.h"
#include "game/services/permissions.h"
#include "game/ui/popups/popup_factory_service.h"

namespace game {

using engine::Bind;
using engine::Log;

namespace {
constexpr std::string_view kProgress = "content.progress";
/// Of the loading screen's 140; the modules free the others.
constexpr int kContentTokens = 130;
constexpr std::string_view kSeen = "persist.ftm.seen";
}  // namespace

FTMModel& FTMModel::Instance() { return engine::Single<FTMModel>(); }

void FTMModel::Start(engine::Object& root) {
    ModuleManagerService::Instance().Add("FirstTimeMenu", root, {}, {}, {});
    Log::Info("Starting FirstTimeMenu");
    PopupFactoryService::Instance().RegisterResource("ConfirmWindow");
    Provided<ISpeech>::Instance().Pick();
    LoadingService::Instance().SetHint(StringTable::TextOf(TextIds::welcomeTitle));
    ContentManifest& content = ContentManifest::Instance();
    // With the content there, or no package required, the listeners below are never added and the
    // sheet comes next at once.
    if (content.Ready() || content.RequiredPackage().empty()) return LoadObjectives();
    // A second run counts from nothing again; with the old total ShowProgress would free no token
    // until the progress had passed it.
    tokens_ = 0;
    Globals::Instance().AddListener(kProgress, Bind<&FTMModel::ShowProgress>(this));
    // Success, failure and cancelling share one handler, so a failed download doesn't stop the
    // start.
    for (auto* over : {&content.OnContentReady, &content.OnContentError, &content.OnContentCancelled})
        over->Add(Bind<&FTMModel::OnContentOver>(this));
    content.Load();
}

void FTMModel::ShowProgress(float progress) {
    // The fraction is cut down to whole tokens: 0.5 of 130 is 65, and if 60 are freed already, 5
    // more go. Progress that repeats or falls frees nothing.
    const int tokens = int(std::clamp(progress, 0.0f, 1.0f) * kContentTokens);
    if (tokens <= tokens_) return;
    LoadingService::Instance().FreeToken(tokens - tokens_);
    tokens_ = tokens;
}

void FTMModel::OnContentOver() {
    ContentManifest& content = ContentManifest::Instance();
    // All three go together, so that after the first of them another can't load the objectives
    // again.
    for (auto* over : {&content.OnContentReady, &content.OnContentError, &content.OnContentCancelled})
        over->Remove(Bind<&FTMModel::OnContentOver>(this));
    Globals::Instance().RemoveListener(kProgress, Bind<&FTMModel::ShowProgress>(this));
    if (!content.Ready()) Log::Warning("Starting without some of the content: {}", content.ErrorMessage());
    if (content.ErrorMessage() == kDiskIsFull)
        engine::Guarded("telling of the full disk",
                        [] { PopupFactoryService::Instance().Tell("ConfirmWindow", TextIds::diskFull); });
    LoadObjectives();
}

void FTMModel::LoadObjectives() {
    ObjectivesModel& objectives = ObjectivesModel::Instance();
    if (objectives.ready()) return Setup();
    Dispatcher::Instance().AddListener(ObjectivesModelEvents::READY, Bind<&FTMModel::StartFinish>(this));
    // The listener is on before the load begins, since the sheet may become ready within this
    // call. That is why both states are looked at afterwards: only if it is neither loading nor
    // ready has the load failed.
    if (!objectives.loading) objectives.LoadSheet();
    if (objectives.loading || objectives.ready()) return;
    // Nobody else will hide it, and it covers the message.
    while (LoadingService::Instance().visible()) LoadingService::Instance().Hide();
    QRTLog::ShowFatalMessageToUser("There is no objectives sheet to start with");
}

void FTMModel::StartFinish() {
    // The listener stays on here, so a later event that finds the sheet ready still goes on.
    if (!ObjectivesModel::Instance().ready())
        return Log::Warning("OBJECTIVES: Start Received ready event when ready is false.");
    // The event comes again with later patches of the sheet, and Setup must not run for those.
    Dispatcher::Instance().RemoveListener(ObjectivesModelEvents::READY, Bind<&FTMModel::StartFinish>(this));
    Setup();
}

void FTMModel::Setup() {
    // What is bound already stays so; a reset of the save ends all bindings.
    PersistenceShim::Instance().PersistAll(Persist());
    Account::Instance().Init();
    EventTimerService::RunOnce(Bind<&FTMModel::DelayedSetup>(this), 0);
    ReportFirstTime();
}

void FTMModel::ReportFirstTime() {
    // Bound to the save before it is read, so that the mark of an earlier run counts and the one
    // set below is kept.
    PersistenceShim::Instance().Persist(kSeen);
    if (Globals::Instance().Get<bool>(kSeen)) return;
    IAnalyticsService& analytics = Provided<IAnalyticsService>::Instance();
    analytics.LogEvent("FTM", "first_time_seen", "");
    analytics.LogScreen("FTM_first");
    Globals::Instance().Set(kSeen, true);
}

void FTMModel::DelayedSetup() {
    LanguageService& languages = LanguageService::Instance();
    languages.Init();
    // Raised before the language is applied, in case the callback comes at once. QueueMenus lowers
    // it as it reads it, so a later change of language doesn't bring the questions back.
    isWaitingForLanguage_ = true;
    if (languages.language().empty())
        QueueMenus();
    else
        languages.ApplyLanguage(languages.language(), Bind<&FTMModel::QueueMenus>(this));
    LoadingService::Instance().Hide();
}

void FTMModel::QueueMenus() {
    if (std::exchange(isWaitingForLanguage_, false)) Step1();
}

void FTMModel::Step1() {
    const bool isKnown = !GameConfigModel::Instance().nativeLanguage().empty();
    // The setting brings the language page even for a player whose language is known.
    if (isKnown && !Globals::Instance().Get<bool>("env.always_show_languages")) return Step2();
    PopupFactoryService::Instance().ShowPopup("LanguageSelectPopup", Bind<&FTMModel::Step2>(this));
}

void FTMModel::Step2() {
    Globals& globals = Globals::Instance();
    if (!globals.Get<bool>("env.requireLogin") || !globals.Get<std::string>(Persist::ACCOUNT_TOKEN).empty())
        return Step3();
    // Stays on until Step3 takes it off, so a rejected sign-in can be followed by another try.
    globals.AddListener(Persist::ACCOUNT_TOKEN, Bind<&FTMModel::OnToken>(this), false);
    ShellExecuter::Instance().Execute("show_sign_in_select");
}

void FTMModel::OnToken(const std::string& token) {
    // A sign-in that was rejected leaves an empty one.
    if (!token.empty()) Step3();
}

void FTMModel::Step3() {
    // Without this, a later change of the token would start the remaining questions again. Step2
    // may also come here without having added it.
    Globals::Instance().RemoveListener(Persist::ACCOUNT_TOKEN, Bind<&FTMModel::OnToken>(this));
    // The setting holds the name of the popup itself; an empty one means that there is no welcome
    // page.
    const auto welcome = Globals::Instance().Get<std::string>("sheet.config.ftm_welcome_screen.value");
    if (welcome.empty() || engine::SocialNetwork::Instance().IsLoggedIn()) return Step4();
    PopupFactoryService::Instance().ShowPopup(welcome, Bind<&FTMModel::Step4>(this));
}

void FTMModel::Step4() {
    if (GameConfigModel::Instance().hasValues()) return Step5();
    PopupFactoryService::Instance().ShowPopup("GenderSelectPopup", Bind<&FTMModel::Step5>(this));
}

void FTMModel::Step5() {
    if (!Permissions::ShouldRequestPermissions(Permissions::PermissionTypes::ANONYMIZED_DATA, false)) return Step6();
    PopupFactoryService::Instance().ShowPopup("Permissions_AnonymizedData", Bind<&FTMModel::Step6>(this));
}

void FTMModel::Step6() {
    Lexicon::Instance().Setup();
    Quit();
}

void FTMModel::Quit() {
    Log::Info("Quitting FirstTimeMenu");
    // The action is optional, and is evaluated before the menus and the map are loaded.
    if (const auto action = ConfigDataService::Instance().Get("newGameInitAction"))
        ExpressionEngine::Instance().tryEvaluate(*action, ExpressionOptions::ANY);
    Provided<IAnalyticsService>::Instance().UpdateUser("gender", GameConfigModel::Instance().isMale() ? "m" : "f");
    LoadingService::Instance().AllocateTokens(5);
    ModuleManagerService& modules = ModuleManagerService::Instance();
    modules.LoadModule("Manager");
    modules.LoadModule("Map");
    // Undoes what Start added under the same name.
    modules.Remove("FirstTimeMenu");
    // The map comes up behind it.
    if (!Globals::Instance().Get<bool>(Prefs::introWatched)) ManagerModel::Instance().PlayIntro();
}

}  // namespace game
