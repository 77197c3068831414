/*
 * Gives scripts the steps that work on the game. AddGameSteps() prepares the surroundings and ties
 * each step's name to a function, which gets the Script and its arguments as one text and splits
 * that itself. Game time passes through the script's Frames() and Wait(), or in Launch() through
 * the application's Step(). Unusable arguments and waits that run out are thrown as Script::Error.
 * The longest step, Stray(), joins StartFromMap(), RestlessPlayer and PlayHome() into one run.
 */
#include "game/devtools/game_script.h"

#include <chrono>
#include <cstdlib>
#include <ctime>
#include <thread>

#include "engine/app/script.h"
#include "engine/audio/audio_clip.h"
#include "engine/audio/microphone.h"
#include "engine/core/format.h"
#include "engine/device/input.h"
#include "engine/files/files.h"
#include "engine/render/renderer.h"
#include "engine/scene/world.h"
#include "engine/text/text.h"
#include "engine/vendor/push_messages.h"
#include "engine/widgets/label.h"
#include "game/core/console/console_register_service.h"
#include "game/core/console/shell_executer.h"
#include "game/core/env_model.h"
#include "game/core/events/engine_callbacks.h"
#include "game/core/modules/loading_service.h"
#include "game/core/store/globals.h"
#include "game/devtools/answer_step.h"
#include "game/devtools/calm_player.h"
#include "game/devtools/leaks/leak_finder.h"
#include "game/devtools/leaks/log_leak_detector.h"
#include "game/devtools/learner_commands.h"
#include "game/devtools/places/place_view.h"
#include "game/devtools/restless_player.h"

namespace game {

namespace {

// Limits the waiting in AwaitText() and Launch(), both as seconds on the wall clock and, times 60,
// as frames.
constexpr int kSeconds = 30;

void Run(engine::Script& script, const std::string& line) {
    if (line.empty()) throw engine::Script::Error("expected a command line");
    ShellExecuter::Instance().Execute(line);
    // One frame lets the game react to the command before the next step looks at it.
    script.Frames(1);
}

/// The first word, and what stands behind the blank after it.
std::pair<std::string, std::string> Divided(const std::string& arguments) {
    // "title Good morning" gives "title" and "Good morning"; without a blank the second part is
    // empty.
    const size_t blank = arguments.find(' ');
    return {arguments.substr(0, blank), blank == std::string::npos ? "" : arguments.substr(blank + 1)};
}

template <class Read>
void AwaitText(engine::Script& script, const std::string& expected, const Read& read) {
    // Off screen, the game's time passes faster than that of the clock on the wall, or slower.
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(kSeconds);
    // Gives up only when both limits are passed, 1800 frames and 30 seconds, so neither a fast nor
    // a slow run ends too early.
    for (int i = 0; read() != expected && (i < kSeconds * 60 || std::chrono::steady_clock::now() < end); ++i)
        script.Frames(1);
    if (read() != expected) throw engine::Script::Error(engine::Format("it is still \"{}\"", read()));
}

void Await(engine::Script& script, const std::string& arguments) {
    const auto [key, expected] = Divided(arguments);
    if (key.empty()) throw engine::Script::Error("expected a key and its text");
    // With the key alone the expected text is empty, and the step waits until the value is empty
    // too.
    AwaitText(script, expected, [&] { return Globals::Instance().Get<std::string>(key); });
}

void AwaitLabel(engine::Script& script, const std::string& arguments) {
    const auto [path, expected] = Divided(arguments);
    // "Hud/Title/Text Ready" finds the object "Hud", then its child "Title/Text", and waits for
    // "Ready". The path therefore can't hold a blank, while the expected text can.
    const size_t slash = path.find('/');
    // Looks the object up anew each time, as it may appear or be replaced during the wait. A
    // missing or inactive label reads as empty, so expecting no text also succeeds without it.
    AwaitText(script, expected, [&] -> std::string {
        const engine::Object* object = engine::World::Instance().FindByName(path.substr(0, slash));
        if (object && slash != path.npos) object = object->Child(path.substr(slash + 1));
        const auto* label = object && object->IsActive() ? object->Get<engine::Label>() : nullptr;
        return label ? label->Text() : "";
    });
}

/// As the push service would deliver it.
void Push(engine::Script&, const std::string& arguments) {
    // "gift 5 coins" sends "gift" as the command and "5 coins" as its data.
    const auto [command, data] = Divided(arguments);
    engine::PushMessages::Instance().onMessage(
        {.title = "Bramblewick", .body = command, .data = {{"command", command}, {"data", data}}, .link = {}});
}

/// Speaks a recording into the microphone while the next steps go on; gives its seconds.
double Say(const std::string& path) {
    const auto file = engine::Files::Read(path);
    const auto clip = file ? engine::AudioClip::FromFile(*file) : nullptr;
    // A file that can't be read or decoded ends up here as well, since clip is null then.
    if (!clip || clip->Channels() != 1) throw engine::Script::Error("expected a recording of one channel");
    engine::Microphone::Instance().Speak(clip->Samples(), clip->Rate());
    return clip->Seconds();
}

// Reads "20 7 keys" as 20 seconds, seed 7 and keys only. In "20 keys" the seed can't be read and
// stays 1; a text that doesn't begin with a number is refused.
struct Wandering {
    double seconds = 0;
    unsigned seed = 1;
    RestlessPlayer::Hands hands = RestlessPlayer::Hands::All;
    explicit Wandering(const std::string& arguments) {
        if (arguments.ends_with(" keys")) hands = RestlessPlayer::Hands::Keys;
        if (std::sscanf(arguments.c_str(), "%lf %u", &seconds, &seed) < 1)
            throw engine::Script::Error("expected seconds");
    }
};

void PlayRestlessly(engine::Script& script, const std::string& arguments) {
    const Wandering wandering(arguments);
    RestlessPlayer(script, wandering.seed, wandering.hands).Play(wandering.seconds);
}

/// Wherever a player strays to, the way to the end stays open.
void Stray(engine::Script& script, const std::string& arguments) {
    const auto [activity, rest] = Divided(arguments);
    const Wandering wandering(rest);
    StartFromMap(script, activity);
    RestlessPlayer player(script, wandering.seed, wandering.hands);
    player.Play(wandering.seconds);
    // Only a failure on the way home gets the player's trail added, for that is where the
    // wandering explains how the game got there.
    try {
        PlayHome(script, activity);
    } catch (const engine::Script::Error& error) {
        throw engine::Script::Error(error.what() + (" After:" + player.Trail()));
    }
}

void PlugMicrophones(engine::Script&, const std::string& names) {
    // "A, B" plugs in two devices; an empty text leaves none, as empty parts are dropped.
    engine::Microphone::Instance().SetDevices(engine::text::Split(names, ", ", engine::text::Empty::Drop));
}

/// Holds the microphone's button while a recording is spoken, or so many silent seconds.
void Speak(engine::Script& script, const std::string& arguments) {
    const engine::Object* microphone = engine::World::Instance().FindByName("Microphone");
    const engine::Object* button = microphone ? microphone->Child("Button") : nullptr;
    const auto place = button ? engine::Script::Shown(*button) : std::nullopt;
    if (!place) throw engine::Script::Error("there is no microphone to hold");
    // A folder's name may hold blanks.
    const size_t end = arguments.ends_with(".png") ? arguments.rfind(' ') : arguments.npos;
    // "my voices/cat one.wav shot.png" is cut at its last blank into the sound and the picture.
    // The picture's path can't hold a blank itself, and without ".png" at the end the whole text
    // is the sound.
    const std::string sound = arguments.substr(0, end);
    const std::string picture = end == arguments.npos ? "" : arguments.substr(end + 1);
    // Digits and points alone mean silent seconds, so a recording's path needs some other
    // character.
    const bool isSilent = sound.find_first_not_of("0123456789.") == std::string::npos;
    // The button is held 0.3 seconds longer than the recording, so that its end isn't cut off: 1.7
    // seconds of sound make 2.0 of holding, with the picture taken after 1.0.
    const double seconds = isSilent ? std::atof(sound.c_str()) : Say(sound) + 0.3;
    engine::Input& input = engine::Input::Instance();
    input.FeedTouch({0, engine::Touch::Phase::Began, *place});
    script.Wait(seconds / 2);
    if (!picture.empty() && !script.GetWindow().TakePicture().SavePng(picture))
        throw engine::Script::Error(engine::Format("\"{}\" can't be written", picture));
    script.Wait(seconds / 2);
    // Same id and place as the touch that began, so that the game takes it for the release of that
    // press.
    input.FeedTouch({0, engine::Touch::Phase::Ended, *place});
    script.Frames(1);
}

/// Launches an activity and draws every frame until it can be played, as a window would.
void Launch(engine::Script& script, const std::string& activity) {
    using Clock = std::chrono::steady_clock;
    using Milliseconds = std::chrono::duration<double, std::milli>;
    ShellExecuter::Instance().Execute("map_start_adv " + activity);
    const auto isLoading = [] { return Globals::Instance().Get<bool>(LoadingService::IS_LOADING); };
    // No frame has passed since the command, so loading must have been marked within that call;
    // otherwise the activity counts as refused.
    if (!isLoading()) throw engine::Script::Error("it can't be launched");
    Milliseconds steps{}, longest{};
    int count = 0;
    float progress = 0;
    const std::clock_t work = std::clock();
    const auto begin = Clock::now();
    const auto end = begin + std::chrono::seconds(kSeconds);
    // Goes by the same double limit as AwaitText().
    for (auto last = begin; isLoading() && (count < kSeconds * 60 || Clock::now() < end); ++count) {
        const auto start = Clock::now();
        // Read before the step, so the printed share is the last one seen while loading still went
        // on.
        progress = LoadingService::Instance().Progress();
        // Passes on the real time since the previous frame began, as exchange() gives the old
        // start and stores the new one.
        script.GetApplication().Step(std::chrono::duration<double>(start - std::exchange(last, start)).count());
        // Taken before Draw(), so that the figures for the steps leave out the drawing.
        const Milliseconds step = Clock::now() - start;
        steps += step;
        longest = std::max(longest, step);
        script.GetWindow().GetRenderer().Draw();
        // Keeps to about 60 frames a second; a frame that took longer than 16.667 ms goes on
        // without a pause.
        std::this_thread::sleep_until(start + std::chrono::microseconds(16'667));
    }
    if (isLoading()) throw engine::Script::Error("it doesn't load");
    // The processor time covers the whole process, drawing and other threads included, and may
    // thus exceed the time that passed.
    std::printf("%s: %.0f ms until it can be played, %.0f ms of all processors; %d frames with %.0f ms beside their "
                "pictures, %.0f ms at most; the bar came to %.0f%%\n",
                activity.c_str(), Milliseconds(Clock::now() - begin).count(),
                double(std::clock() - work) * 1000 / CLOCKS_PER_SEC, count, steps.count(), longest.count(),
                progress * 100);
}

// Only starts the routine and returns; the flood comes while later frames run.
void FloodLog() { EngineCallbacks::Instance().StartRoutine(LogLeakDetector::DetectLeaks()); }

}  // namespace

void AddGameSteps(engine::Script& script) {
    // It would take the first taps of every new player's script.
    EnvModel::Instance();
    // Set after EnvModel::Instance(), so that nothing the model does on its first use can replace
    // the value.
    Globals::Instance().Set("env.playIntro", false);
    // Gives scripts one microphone to begin with; the step "microphones" replaces the list.
    engine::Microphone::Instance().SetDevices({"Script"});
    ConsoleRegisterService::Instance().RegisterAll(LearnerCommands());
    // These two become console commands, to be called by a command line, unlike the steps added
    // below.
    ConsoleRegisterService::Instance().RegisterAll(
        {{"find_leaks", engine::Bind<&LeakFinder::FindLeaks>()}, {"flood_log", engine::Bind<&FloodLog>()}});
    script.Add("run", &Run);
    script.Add("await", &Await);
    script.Add("reads", &AwaitLabel);
    script.Add("push", &Push);
    // Drops the length and doesn't wait, whereas Speak() uses it to time the button.
    script.Add("say", [](engine::Script&, const std::string& path) { Say(path); });
    script.Add("speak", &Speak);
    script.Add("microphones", &PlugMicrophones);
    script.Add("restless", &PlayRestlessly);
    script.Add("stray", &Stray);
    script.Add("launch", &Launch);
    script.Add("place", [](engine::Script&, const std::string& name) { PlaceView::Open(name); });
    AddAnswerStep(script);
}

}  // namespace game
