/*
 * Opens and closes a pronunciation lesson. The scene's root asks the module manager for admission
 * and then calls Start, which resets the shared recorder and state machines, begins loading and
 * registers console commands. Quit undoes this in a fixed order: work in progress stops first,
 * then the exit is reported, and only then are the lesson's keys deleted.
 */
#include "game/speech/lessons/pronunciation.h"

#include "game/content/bundles/audio_manager.h"
#include "game/core/console/console_register_service.h"
#include "game/core/console/console_service.h"
#include "game/core/events/dispatcher.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/persistence/persistence_shim.h"
#include "game/core/store/globals_lookup_x.h"
#include "game/menus/manager_config_model.h"
#include "game/presentation/cameras/backdrop/background_scene_model.h"
#include "game/services/dashboard.h"
#include "game/services/messaging_service.h"
#include "game/speech/lessons/asset_loader.h"
#include "game/speech/lessons/content_state_machine.h"
#include "game/speech/lessons/data.h"
#include "game/speech/lessons/pronunciation_analytics.h"
#include "game/speech/lessons/pronunciation_vars.h"
#include "game/speech/lessons/recorder.h"
#include "game/speech/lessons/state_machine.h"

namespace game::pronunciation {

using engine::Bind;
using Vars = PronunciationVars;

namespace {

constexpr const char* kExitCommand = "exit_pronunciation";
constexpr const char* kPlayed = "pronunciation_played";

class PronunciationVictory : public ShellCommand {
    void Exec(const std::vector<std::string>&) override { Pronunciation::Instance().Victory(); }
};

// Start and Quit both build their list from here, so what is unregistered matches what was
// registered.
CommandTable PronunciationCommands() { return {{"pronun_victory", MakeCommand<PronunciationVictory>}}; }

// Goes through the module manager, and so quits whichever module has the focus, unlike
// PronunciationQuitCommand, which calls Quit itself.
void Exit() { ModuleManagerService::Instance().QuitFocusedModule(); }

}  // namespace

void PronunciationQuitCommand::Exec(const std::vector<std::string>&) { Pronunciation::Instance().Quit(); }

void PronunciationRoot::Created() {
    if (ModuleManagerService::Instance().Admit(Pronunciation::kModule, object()))
        Pronunciation::Instance().Start(object());
}

void Pronunciation::Start(engine::Object& root) {
    context_ = &root;
    ModuleManagerService::Instance().Add(kModule, root, Bind<&Pronunciation::Quit>(this), {}, {});
    ManagerConfigModel::Instance().enableExitButton = true;
    // Opens the microphone, which takes a moment.
    MicrophoneData::Instance().RecordingPosition();
    // The event's id is made from the activity key, so that key must be set before Start.
    PronunciationAnalytics::Instance().LoadStart();
    AssetLoader::Instance().LoadData();
    Recorder::Instance().Reset();
    ContentStateMachine::Instance().Reset();
    StateMachine::Instance().Reset();
    // Set at the start, so a lesson that is left early counts as played too. The key lies outside
    // the trees that Quit deletes and outlives the lesson.
    PersistenceShim::Instance().Persist(kPlayed, true);
    Globals::Instance().Set(kPlayed, true);
    ConsoleRegisterService::Instance().RegisterAll(PronunciationCommands());
    ConsoleService::Instance().Register(kExitCommand, CommandFunctions::NoArgs(Bind<&Exit>()));
}

void Pronunciation::Quit() {
    // Makes a second call harmless: once the module is removed below, Quit returns here and
    // reports nothing twice.
    if (!ModuleManagerService::Instance().Contains(kModule)) return;
    // Whatever goes wrong on the way out, the player gets back to the map.
    const auto step = [](auto&& call) { engine::Guarded("leaving the lesson", call); };

    step([] { Recorder::Instance().Abort(); });
    step([] { AssetLoader::Instance().Cancel(); });
    MicrophoneData::Instance().SetListenForDeviceChanges(false);
    // What it shows would write keys that are deleted here.
    step([&] {
        if (context()) context()->SetActive(false);
    });
    // Must come before the trees are deleted: the report reads the activity, the text, the state
    // and the line statistics from them.
    step([&] { ReportExit(); });
    step([] { AudioManager::Instance().Clean(); });
    GlobalsLookupX::DeleteTree(Vars::SHEET_DATA);
    GlobalsLookupX::DeleteTree(Vars::RUNTIME);
    step([] { Globals::Instance().Set(Vars::SHEET_ID, nullptr); });
    step([] { MessagingService::Instance().SubscribeToTopic(MessagingTopics::PRONUNCIATION, false); });
    step([] { ManagerConfigModel::Instance().enableExitButton = false; });
    step([] {
        BackgroundSceneModel& background = BackgroundSceneModel::Instance();
        background.backgroundSceneLoaded = true;
        background.UnloadScene();
    });
    step([] { ModuleManagerService::Instance().Remove(kModule); });
    ConsoleRegisterService::Instance().UnRegisterAll(PronunciationCommands());
    ConsoleService::Instance().UnRegister(kExitCommand);
    Data::Clear();
}

// After a complete lesson only analytics hear of the exit. Otherwise the lines gathered so far
// also go to the dashboard, marked as not completed.
void Pronunciation::ReportExit() {
    if (StateMachine::Now() == StateMachine::State::Complete) return PronunciationAnalytics::Instance().ExitComplete();
    PronunciationAnalytics::Instance().ExitEarly();
    Dashboard::SendPronunciationStats(GatherPronunciationStats(false));
}

void Pronunciation::Victory() { Dispatcher::Instance().Dispatch("GAMEPLAY_COMPLETE"); }

// Takes the list out of the globals: the local handle keeps it for the answer while the key is
// emptied, so the same lines aren't handed over twice.
engine::Json Pronunciation::GatherPronunciationStats(bool completed) {
    Globals& globals = Globals::Instance();
    const auto lines = globals.Get<List<engine::Json>>(Vars::LINE_STATS);
    globals.Set(Vars::LINE_STATS, nullptr);
    return engine::JsonObject{{"id", globals.Get<std::string>(Vars::ACTIVITY_ID)},
                              {"completed", completed},
                              {"pronunciation_lines", *lines}};
}

}  // namespace game::pronunciation
