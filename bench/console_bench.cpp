// The developer's console in a flood of the log, beside the flood alone.
#include <benchmark/benchmark.h>

#include "engine/app/application.h"
#include "engine/assets/resources.h"
#include "engine/widgets/label.h"
#include "engine/widgets/ui_root.h"
#include "engine/widgets/widget_types.h"
#include "game/core/console/qrt_log.h"
#include "game/devtools/devtools_types.h"
#include "game/loader/loader_model.h"
#include "game/ui/ui_types.h"

using namespace engine;
using namespace game;

namespace {

/// 10,000 a second.
constexpr int kLinesPerFrame = 167;

/// A frame with its lines, of all levels.
void Flood(benchmark::State& state, Application& app) {
    // Line i takes level i % 3, so the 167 lines of a frame are 56 infos, 56 warnings and 55
    // errors.
    constexpr LogLevel kLevels[] = {LogLevel::Info, LogLevel::Warning, LogLevel::Error};
    // Made once, outside the loop. It is also what the check in FrameOfAFloodedConsole looks for.
    const std::string words(90, 'w');
    for (auto _ : state) {
        for (int i = 0; i < kLinesPerFrame; ++i) Log::Write(kLevels[i % 3], Format("{} {}", i, words));
        // The step comes after the lines and is timed with them, so a frame's cost holds both the
        // writing and whatever the application does about it.
        app.Step();
    }
}

void FrameOfAFloodedConsole(benchmark::State& state) {
    Application app;
    RegisterWidgetTypes();
    RegisterUiTypes();
    RegisterDevtoolsTypes();
    // Called for its making alone, before the first line of the flood is written.
    QRTLog::Instance();
    LoaderModel::Instance().SetShowConsole(true);
    const Object& console = Resources::Instance().LoadTemplate("devtools/Console")->Instantiate(&UiRoot::New("UI"));
    // The console's first frames go by before the timing.
    app.Run(0.2);
    Flood(state, app);
    // A console that shows nothing would look fast, so the last text has to hold some of the
    // flood's words.
    if (!console.Child("Shown/History/View/Text")->Get<Label>()->Text().contains("www"))
        state.SkipWithError("the console doesn't follow");
}
BENCHMARK(FrameOfAFloodedConsole);

void FrameOfAFloodedConsole_Bare(benchmark::State& state) {
    Application app;
    // No widgets and no console here: what is left is the writing of the lines and an otherwise
    // empty step.
    Flood(state, app);
}
BENCHMARK(FrameOfAFloodedConsole_Bare);

}  // namespace
