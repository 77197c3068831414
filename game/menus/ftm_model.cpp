#include "game/menus/ftm_model.h"

#include <algorithm>

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "game/content/content_manifest.h"
#include "game/content/language_service.h"
#include "game/core/dispatcher.h"
#include "game/core/event_timer_service.h"
#include "game/core/loading_service.h"
#include "game/core/module_manager_service.h"
#include "game/core/persist.h"
#include "game/core/persistence_shim.h"
#include "game/core/qrt_log.h"
#include "game/learning/config_data_service.h"
#include "game/learning/expression_engine.h"
#include "game/learning/objectives_model.h"

namespace game {

using engine::Bind;
using engine::Log;

namespace {
constexpr std::string_view kProgress = "content.progress";
/// Of the loading screen's 140; the modules free the others.
constexpr int kContentTokens = 130;
}  // namespace

FTMModel& FTMModel::Instance() { return engine::Single<FTMModel>(); }

void FTMModel::Start(engine::Object& root) {
    ModuleManagerService::Instance().Add("FirstTimeMenu", root, {}, {}, {});
    Log::Info("Starting FirstTimeMenu");
    LoadingService::Instance().SetHint(Globals::Instance().Get<std::string>("sheet.strings.welcome_title.text"));
    ContentManifest& content = ContentManifest::Instance();
    if (content.Ready() || content.RequiredPackage().empty()) return LoadObjectives();
    tokens_ = 0;
    Globals::Instance().AddListener(kProgress, Bind<&FTMModel::ShowProgress>(this));
    for (auto* over : {&content.OnContentReady, &content.OnContentError, &content.OnContentCancelled})
        over->Add(Bind<&FTMModel::OnContentOver>(this));
    content.Load();
}

void FTMModel::ShowProgress(float progress) {
    const int tokens = int(std::clamp(progress, 0.0f, 1.0f) * kContentTokens);
    if (tokens <= tokens_) return;
    LoadingService::Instance().FreeToken(tokens - tokens_);
    tokens_ = tokens;
}

void FTMModel::OnContentOver() {
    ContentManifest& content = ContentManifest::Instance();
    for (auto* over : {&content.OnContentReady, &content.OnContentError, &content.OnContentCancelled})
        over->Remove(Bind<&FTMModel::OnContentOver>(this));
    Globals::Instance().RemoveListener(kProgress, Bind<&FTMModel::ShowProgress>(this));
    if (!content.Ready()) Log::Warning("Starting without some of the content: {}", content.ErrorMessage());
    LoadObjectives();
}

void FTMModel::LoadObjectives() {
    ObjectivesModel& objectives = ObjectivesModel::Instance();
    if (objectives.ready()) return Setup();
    Dispatcher::Instance().AddListener(ObjectivesModelEvents::READY, Bind<&FTMModel::StartFinish>(this));
    if (!objectives.loading) objectives.LoadSheet();
    if (objectives.loading || objectives.ready()) return;
    // Nobody else will hide it, and it covers the message.
    while (LoadingService::Instance().visible()) LoadingService::Instance().Hide();
    QRTLog::ShowFatalMessageToUser("There is no objectives sheet to start with");
}

void FTMModel::StartFinish() {
    if (!ObjectivesModel::Instance().ready())
        return Log::Warning("OBJECTIVES: Start Received ready event when ready is false.");
    Dispatcher::Instance().RemoveListener(ObjectivesModelEvents::READY, Bind<&FTMModel::StartFinish>(this));
    Setup();
}

void FTMModel::Setup() {
    PersistenceShim::Instance().PersistAll(Persist());
    EventTimerService::RunOnce(Bind<&FTMModel::ApplyLanguage>(this), 0);
}

void FTMModel::ApplyLanguage() {
    LanguageService& languages = LanguageService::Instance();
    languages.ApplyLanguage(languages.language(), Bind<&FTMModel::Quit>(this));
    LoadingService::Instance().Hide();
}

void FTMModel::Quit() {
    Log::Info("Quitting FirstTimeMenu");
    if (const auto action = ConfigDataService::Instance().Get("newGameInitAction"))
        ExpressionEngine::Instance().tryEvaluate(*action, ExpressionOptions::ANY);
    LoadingService::Instance().AllocateTokens(5);
    ModuleManagerService& modules = ModuleManagerService::Instance();
    modules.LoadModule("Manager");
    modules.LoadModule("Map");
    modules.Remove("FirstTimeMenu");
}

}  // namespace game
