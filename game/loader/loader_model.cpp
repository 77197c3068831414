/*
 * Brings the application up and then leads the player through the questions that must be answered
 * before the first modules load. `Start` runs straight through services, save and texts, and ends
 * in `InitializeSettingsAndContent`. From there control moves by callbacks: each answer calls that
 * method again, which asks the next open question or, if none is left, calls `StartFirstModule`.
 * Two flags carry state between the consent page and its callback. The rest saves on suspend and
 * quit, keeps the developer's switches, and stores campaign data from links.
 */
#include "game/loader/loader_model.h"

#include "engine/app/application.h"
#include "engine/assets/resources.h"
#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/instances.h"
#include "engine/device/device.h"
#include "engine/files/files.h"
#include "engine/scene/world.h"
#include "engine/text/number.h"
#include "engine/text/text.h"
#include "engine/vendor/deep_links.h"
#include "engine/vendor/speaker.h"
#include "game/content/downloads/content_manifest.h"
#include "game/content/language_service.h"
#include "game/core/console/console_register_service.h"
#include "game/core/console/qrt_log.h"
#include "game/core/env_model.h"
#include "game/core/events/dispatcher.h"
#include "game/core/events/engine_callbacks.h"
#include "game/core/events/system_event_service.h"
#include "game/core/modules/loading_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/persistence/persistence_model.h"
#include "game/core/persistence/persistence_shim.h"
#include "game/core/store/globals_tsv.h"
#include "game/core/store/string_table.h"
#include "game/core/store/text_ids.h"
#include "game/core/version_service.h"
#include "game/learning/activities/progress.h"
#include "game/learning/game_config_model.h"
#include "game/learning/prefs.h"
#include "game/learning/qrt_model.h"
#include "game/loader/dev_commands.h"
#include "game/services/all_analytics_services.h"
#include "game/services/direct_sales.h"
#include "game/services/messaging_service.h"
#include "game/services/notification_service.h"
#include "game/services/permissions.h"
#include "game/services/qa_model.h"
#include "game/ui/effect_sounds.h"
#include "game/ui/menus/base_menu_view.h"
#include "game/ui/popups/popup_factory_service.h"

namespace game {

using engine::Bind;
using engine::Log;

namespace {

// Both switches live in the global store under these keys, not in fields of `LoaderModel`, so
// other code can read or watch them there.
constexpr std::string_view kConsole = "debug.console.show";
constexpr std::string_view kStats = "debug.stats.show";
// Serves twice: as the popup to show and as the scene object that `OnBackToLanguage` looks for.
// The two uses must agree, or going back would find no page.
constexpr char kConsentPage[] = "Permissions_AnonymizedData";
constexpr std::string_view kBackToLanguage = "LOADER.BACK_TO_LANGUAGE";
// A prefix. `ParseInviteLink` stores "utm_source" as "env.analytics.utm_source", and
// `HandleFacebookDeepLink` reads it back under the same key.
constexpr std::string_view kCampaign = "env.analytics.";
constexpr float kLongLoad = 150.05f;
constexpr int kTokens = 140;
/// Of the adventure test, which must not write over the player's.
constexpr char kTestSave[] = "_test";

std::string Text(std::string_view key) { return Globals::Instance().Get<std::string>(key); }

void HideLoadingScreen() {
    // Both questions call this, so by the second one the screen may already be hidden.
    if (LoadingService::Instance().visible()) LoadingService::Instance().Hide();
}

}  // namespace

LoaderModel& LoaderModel::Instance() { return engine::Single<LoaderModel>(); }

// The order matters. Services come first so that later steps can log and report, and the save is
// started before anything asks for the player's settings. A step that throws keeps all later ones
// from running.
void LoaderModel::Start() {
    // Until the string table is there, which may be what fails.
    Globals::Instance().Set(StringTable::KeyOf(TextIds::fatalErrorDefaultMsg),
                            "Sorry, there's been an error.  Please close and re-open the app and try again.");
    if (engine::Object* root = context()) QRTModel::Instance().root = root->Get<engine::Component>();
    LoadingService::Instance().LongLoadThreshold = kLongLoad;
    StartServices();
    StartSave();
    // Without it a reminder wouldn't follow the player's language.
    NotificationService::Instance();
    engine::Speaker::Instance().IgnoreMuteSwitch();
    EffectSounds::Instance();
    LogFacts();
    if (EnvModel::Instance().showStats()) ShowStats();
    // Shown before the texts are loaded, hence the empty strings. It stays up until a question
    // hides it or the modules take over.
    LoadingService::Instance().SetDataAndShow("start", "", "");
    ContentManifest::Instance().Initialize();
    LanguageService::Instance().Init();
    Permissions::Init();
    LoadTexts();
    // Calls the listeners at once, so whoever wants to hear it must have been added before `Start`
    // gets here.
    OnManifestLoaded();
    InitializeSettingsAndContent();
}

void LoaderModel::StartServices() {
    QRTLog::Instance().Init();
    AllAnalyticsServices::Instance().Initialize();
    AllAnalyticsServices::Instance().LogEvent("MAP", "LOAD_START", "", EnvModel::Instance().numTimesPlayed);
    EngineCallbacks& callbacks = EngineCallbacks::Instance();
    callbacks.OnApplicationSuspend.Add(Bind<&LoaderModel::OnSuspend>(this));
    callbacks.OnApplicationResume.Add(Bind<&LoaderModel::OnResume>(this));
    callbacks.OnApplicationExit.Add(Bind<&LoaderModel::OnQuit>(this));
    SystemEventService::Instance();
    ConsoleRegisterService::Instance().RegisterAll(Loader::DevCommands());
    engine::DeepLinks::Instance().onReceived.Add(Bind<&LoaderModel::OnDynamicLink>(this));
    MessagingService::Instance().SubscribeToTopic(MessagingTopics::INSTALLED, false);
}

void LoaderModel::StartSave() {
    PersistenceModel& save = PersistenceModel::main();
    const bool isTest = EnvModel::Instance().isAdventureTest;
    if (isTest) {
        // Removes what an earlier test left, so that each test run starts from nothing. With the
        // suffix "_test" the file is "save_test.dat", which must be the one that `switchToSave`
        // selects.
        engine::Files::Remove(engine::Format("{}/save{}.dat", engine::Files::Instance().Persistent(), kTestSave));
        save.switchToSave(kTestSave);
    }
    // Both listeners are in place before `kickOff`, so that trouble during its first work reaches
    // the player too.
    Dispatcher::Instance().AddListener(PersistenceModel::NO_ROOM, Bind<&LoaderModel::TellOfFullDisk>());
    Dispatcher::Instance().AddListener(PersistenceModel::NOT_WRITTEN, Bind<&LoaderModel::TellOfUnsavedProgress>());
    save.kickOff(isTest);
    // From here on the save gets its turn in every frame, in the Finished phase.
    engine::FrameSteps::Add(engine::FramePhase::Finished, Bind<&PersistenceModel::update>(&save));
    PersistenceShim& shim = PersistenceShim::Instance();
    shim.PersistAll(Prefs());
    shim.PersistAll(Progress::QA());
    shim.PersistAll(Progress::Words());
}

void LoaderModel::LogFacts() {
    const EnvModel& env = EnvModel::Instance();
    const VersionService& version = VersionService::Instance();
    const engine::Device& device = engine::Device::Instance();
    Log::Info("Env: {}", env.host());
    Log::Info("Platform: {}", env.platform());
    Log::Info("Version: {}", version.Version);
    Log::Info("Date: {}", version.Date);
    Log::Info("Commit: {}", version.Commit);
    Log::Info("Device: {}", device.model);
    Log::Info("RAM: {}", device.memoryMegabytes);
}

void LoaderModel::LoadTexts() {
    const auto texts = engine::Resources::Instance().LoadText("mainStrings");
    // Without the table no text could be shown, so the start ends here: `OnManifestLoaded` isn't
    // called and no module loads.
    if (!texts) throw std::runtime_error("there is no string table mainStrings");
    GlobalsTSV::LoadTSV("sheet.strings", *texts);
    LanguageService::Instance().RedirectStrings();
    // Shown when something can't be loaded, these two must be at hand.
    for (const char* popup : {"ErrorConfirmWindow", "ErrorConfirmCancelWindow"})
        PopupFactoryService::Instance().RegisterResource(popup);
}

void LoaderModel::InitializeSettingsAndContent() {
    // The short circuit keeps it to one question at a time. If `GetLanguage` has asked, it returns
    // true and consent waits until the answer leads back here. Only when both return false do the
    // modules start.
    if (!GetLanguage() && !GetAnalyticsPermissions()) StartFirstModule();
}

bool LoaderModel::GetLanguage() {
    if (!GameConfigModel::Instance().nativeLanguage().empty()) return false;
    HideLoadingScreen();
    // Listening begins before the popup opens, so a choice can't be missed.
    Globals::Instance().AddListener(Prefs::nativeLanguage, Bind<&LoaderModel::OnLanguageSelected>(this), false);
    PopupFactoryService::Instance().ShowPopup("LanguageSelectPopup");
    return true;
}

void LoaderModel::OnLanguageSelected() {
    // Removed first, since a later change of language, in the settings for instance, would
    // otherwise load the first modules again.
    Globals::Instance().RemoveListener(Prefs::nativeLanguage, Bind<&LoaderModel::OnLanguageSelected>(this));
    InitializeSettingsAndContent();
}

bool LoaderModel::GetAnalyticsPermissions() {
    if (!Permissions::ShouldRequestPermissions(Permissions::PermissionTypes::ANONYMIZED_DATA, false)) return false;
    HideLoadingScreen();
    Dispatcher::Instance().AddListener(kBackToLanguage, Bind<&LoaderModel::OnBackToLanguage>(this));
    // True only while `ShowPopup` is running. If the callback finds it set, the callback came from
    // within the call, which means that no page was opened.
    isAskingForConsent_ = true;
    PopupFactoryService::Instance().ShowPopup(kConsentPage, Bind<&LoaderModel::OnAnalyticsPermissionGranted>(this));
    isAskingForConsent_ = false;
    return true;
}

void LoaderModel::ForgetLanguage() {
    // It stays chosen on the page that asks for it again.
    Globals::Instance().Set("runtime.native_language.choice", LanguageService::Instance().GetCurrentLanguageCode());
    // Empty is what `GetLanguage` takes for "not chosen yet", so the next pass asks again.
    // `OnLanguageSelected` isn't listening at this point and doesn't take this for a choice.
    Globals::Instance().Set(Prefs::nativeLanguage, "");
    Globals::Instance().Set(Prefs::nativeTextAlignment, LanguageService::Instance().GetAlignment(""));
    LanguageService::Instance().RedirectStrings();
}

void LoaderModel::OnBackToLanguage() {
    engine::Object* page = engine::World::Instance().FindByName(kConsentPage);
    BaseMenuView* menu = page ? page->Get<BaseMenuView>() : nullptr;
    // An answer that was given stands.
    if (!menu || !menu->Showing()) return;
    // Set before closing, because closing runs `OnAnalyticsPermissionGranted`, which reads it to
    // tell going back from an answer.
    isBackToLanguage_ = true;
    menu->Close();
}

void LoaderModel::OnAnalyticsPermissionGranted() {
    // `GetAnalyticsPermissions` adds this listener each time it asks, so it has to go each time or
    // it would pile up.
    Dispatcher::Instance().RemoveListener(kBackToLanguage, Bind<&LoaderModel::OnBackToLanguage>(this));
    // Read and cleared in one step, so that the next time the page closes it counts as an answer
    // again.
    if (std::exchange(isBackToLanguage_, false)) ForgetLanguage();
    if (!isAskingForConsent_) return InitializeSettingsAndContent();
    // There was no popup; asking once more would come to the same.
    Log::Error("The player can't be asked about anonymized data: there will be none in this run");
    // Doesn't start the modules twice: `GetAnalyticsPermissions` still returns true to its caller,
    // which then leaves them alone.
    StartFirstModule();
}

void LoaderModel::StartFirstModule() {
    // Comes before the first `LoadModule`, so that the loading screen has its tokens when the
    // modules begin to use them.
    LoadingService::Instance().AllocateTokens(kTokens);
    ModuleManagerService& modules = ModuleManagerService::Instance();
    const EnvModel& env = EnvModel::Instance();
    modules.LoadModule("Tutorial");
    modules.LoadModule("QA_UI");
    // The adventure test goes straight to the adventure and skips the first-time menu. "Autobot"
    // comes last in either case.
    if (env.isAdventureTest) {
        modules.LoadModule("Manager");
        modules.LoadModule("Adventure");
    } else {
        modules.LoadModule("FirstTimeMenu");
    }
    if (env.RunAutoBot) modules.LoadModule("Autobot");
}

engine::Object* LoaderModel::context() {
    // Looked up by name only while the reference is empty. A failed search isn't remembered, so
    // the result can be null now and valid on a later call.
    if (!context_) context_ = engine::World::Instance().FindByName("_Loader_Root");
    return context_.Get();
}

bool LoaderModel::showConsole() const { return Globals::Instance().Get<bool>(kConsole); }
void LoaderModel::SetShowConsole(bool show) { Globals::Instance().Set(kConsole, show); }
void LoaderModel::ToggleConsole() { SetShowConsole(QAModel::Instance().allowQATools && !showConsole()); }
bool LoaderModel::showStats() const { return Globals::Instance().Get<bool>(kStats); }
void LoaderModel::SetShowStats(bool show) { Globals::Instance().Set(kStats, show); }

void LoaderModel::SetShowLogWindow(bool show) {
    showLogWindow_ = show;
    // Sent after the field has changed, since the event carries no payload and listeners have to
    // read the new value from the model.
    Dispatcher::Instance().Dispatch(LoaderModelEvents::MODEL_LOG_WINDOW_VISIBILITY_CHANGE);
}

void LoaderModel::SetSuggestUpdateConfirmed(bool confirmed) {
    suggestUpdateConfirmed_ = confirmed;
    Dispatcher::Instance().Dispatch(LoaderModelEvents::MODEL_SUGGEST_UPDATE_CONFIRM_CHANGE);
}

// The device may end an application that is in the background without another word.
void LoaderModel::OnSuspend() { PersistenceModel::main().saveImmediate(); }

void LoaderModel::OnResume() {
    AllAnalyticsServices::Instance().LogScreen("RESUME");
    AllAnalyticsServices::Instance().LogEvent("APP", "resume", "", 0);
}

void LoaderModel::OnQuit() {
    // The save goes first, so that it doesn't depend on the analytics calls after it.
    PersistenceModel::main().saveImmediate();
    AllAnalyticsServices::Instance().LogScreen("QUIT");
    AllAnalyticsServices::Instance().LogEvent(
        "APP", "quit", engine::text::FromNumber(float(engine::Clock::Instance().SinceStart())), 0);
}

void LoaderModel::TellOfFullDisk() {
    PopupFactoryService::Instance().Tell("ConfirmWindow", TextIds::diskFullSave);
}
void LoaderModel::TellOfUnsavedProgress() {
    PopupFactoryService::Instance().Tell("ConfirmWindow", TextIds::saveFailed);
}

void LoaderModel::CloseApp() { engine::Application::Quit(); }

void LoaderModel::OnDynamicLink(const std::string& link) { Log::Info("Received dynamic link {}", link); }

void LoaderModel::HandleFacebookDeepLink() {
    for (const std::string name : {"utm_source", "utm_campaign"})
        AllAnalyticsServices::Instance().UpdateUser(name, Text(std::string(kCampaign) + name));
}

// Reads the part between "?" and "#". From "app?utm_source=mail&aff_id=7#top" it keeps "mail"
// under "env.analytics.utm_source" and "7" as the sponsor. A link without parameters changes
// nothing.
void LoaderModel::ParseInviteLink(const std::string& link) {
    const auto keep = [](const std::string& key, const std::string& value) {
        PersistenceShim::Instance().Persist(key);
        Globals::Instance().Set(key, value);
    };
    const std::string_view address = std::string_view(link).substr(0, link.find('#'));
    // Skips repeated question marks. Without any, the inner search gives npos, the outer one does
    // too, and the next line returns.
    const size_t query = address.find_first_not_of('?', address.find('?'));
    if (query == std::string_view::npos) return;
    for (const std::string& piece : engine::text::Split(address.substr(query), "&", engine::text::Empty::Drop)) {
        const auto pair = engine::text::Split(piece, "=", engine::text::Empty::Drop);
        // Empty parts are dropped in the split, so "aff_id=" yields one part and is passed over,
        // and no stored value is replaced by an empty one.
        if (pair.size() < 2) continue;
        if (pair[0].contains("utm")) keep(std::string(kCampaign) + pair[0], pair[1]);
        if (pair[0] != "aff_id") continue;
        keep(std::string(DirectSalesVars::SPONSOR), pair[1]);
        // Reported after the sponsor is stored, so that it is there when the event is handled.
        DirectSales::ReportEvent(DirectSalesEvents::INSTALLATION);
    }
}

}  // namespace game
