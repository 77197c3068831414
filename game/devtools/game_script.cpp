#include "game/devtools/game_script.h"

#include <chrono>
#include <cstdlib>

#include "engine/app/script.h"
#include "engine/audio/audio_clip.h"
#include "engine/audio/microphone.h"
#include "engine/core/format.h"
#include "engine/files/files.h"
#include "engine/scene/world.h"
#include "engine/text/text.h"
#include "game/core/console_register_service.h"
#include "game/core/engine_callbacks.h"
#include "game/core/globals.h"
#include "game/core/shell_executer.h"
#include "game/devtools/answer_step.h"
#include "game/devtools/leaks/leak_finder.h"
#include "game/devtools/leaks/log_leak_detector.h"
#include "game/devtools/learner_commands.h"
#include "game/devtools/restless_player.h"

namespace game {

namespace {

constexpr int kSeconds = 30;

void Run(engine::Script& script, const std::string& line) {
    if (line.empty()) throw engine::Script::Error("expected a command line");
    ShellExecuter::Instance().Execute(line);
    script.Frames(1);
}

void Await(engine::Script& script, const std::string& arguments) {
    const size_t blank = arguments.find(' ');
    const std::string key = arguments.substr(0, blank);
    const std::string expected = blank == std::string::npos ? "" : arguments.substr(blank + 1);
    if (key.empty()) throw engine::Script::Error("expected a key and its text");
    const auto read = [&] { return Globals::Instance().Get<std::string>(key); };
    // Off screen, the game's time passes faster than that of the clock on the wall, or slower.
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(kSeconds);
    for (int i = 0; read() != expected && (i < kSeconds * 60 || std::chrono::steady_clock::now() < end); ++i)
        script.Frames(1);
    if (read() != expected) throw engine::Script::Error(engine::Format("it is still \"{}\"", read()));
}

/// Speaks a recording into the microphone while the next steps go on; gives its seconds.
double Say(const std::string& path) {
    const auto file = engine::Files::Read(path);
    const auto clip = file ? engine::AudioClip::FromFile(*file) : nullptr;
    if (!clip || clip->Channels() != 1) throw engine::Script::Error("expected a recording of one channel");
    engine::Microphone::Instance().Speak(clip->Samples(), clip->Rate());
    return clip->Seconds();
}

void PlugMicrophones(engine::Script&, const std::string& names) {
    engine::Microphone::Instance().SetDevices(engine::text::Split(names, ", ", engine::text::Empty::Drop));
}

/// Holds the microphone's button while a recording is spoken, or so many silent seconds.
void Speak(engine::Script& script, const std::string& arguments) {
    const engine::Object* microphone = engine::World::Instance().FindByName("Microphone");
    const engine::Object* button = microphone ? microphone->Child("Button") : nullptr;
    const auto place = button ? engine::Script::Shown(*button) : std::nullopt;
    if (!place) throw engine::Script::Error("there is no microphone to hold");
    const bool isSilent = arguments.find_first_not_of("0123456789.") == std::string::npos;
    script.Drag(*place, *place, isSilent ? std::atof(arguments.c_str()) : Say(arguments) + 0.3);
}

void PlayRestlessly(engine::Script& script, const std::string& arguments) {
    double seconds = 0;
    unsigned seed = 1;
    if (std::sscanf(arguments.c_str(), "%lf %u", &seconds, &seed) < 1) throw engine::Script::Error("expected seconds");
    RestlessPlayer(script, seed).Play(seconds);
}

void FloodLog() { EngineCallbacks::Instance().StartRoutine(LogLeakDetector::DetectLeaks()); }

}  // namespace

void AddGameSteps(engine::Script& script) {
    engine::Microphone::Instance().SetDevices({"Script"});
    ConsoleRegisterService::Instance().RegisterAll(LearnerCommands());
    ConsoleRegisterService::Instance().RegisterAll(
        {{"find_leaks", engine::Bind<&LeakFinder::FindLeaks>()}, {"flood_log", engine::Bind<&FloodLog>()}});
    script.Add("run", &Run);
    script.Add("await", &Await);
    script.Add("say", [](engine::Script&, const std::string& path) { Say(path); });
    script.Add("speak", &Speak);
    script.Add("microphones", &PlugMicrophones);
    script.Add("restless", &PlayRestlessly);
    AddAnswerStep(script);
}

}  // namespace game
