// The frame that shows a question, beside one in which nothing happens.
#include <benchmark/benchmark.h>

#include "engine/app/application.h"
#include "engine/device/input.h"
#include "engine/render/camera.h"
#include "engine/render/draw_queue.h"
#include "engine/render/render_types.h"
#include "engine/scene/world.h"
#include "engine/widgets/widget_types.h"
#include "game/adventure/adventure_types.h"
#include "game/content/content_types.h"
#include "game/core/core_types.h"
#include "game/devtools/devtools_types.h"
#include "game/learning/learning_types.h"
#include "game/map/map_types.h"
#include "game/menus/menus_types.h"
#include "game/presentation/presentation_types.h"
#include "game/services/services_types.h"
#include "game/speech/speech_types.h"
#include "game/ui/ui_types.h"

using namespace engine;

namespace {

struct Page {
    Application app;

    Page() {
        RegisterRenderTypes();
        RegisterWidgetTypes();
        game::RegisterCoreTypes();
        game::RegisterUiTypes();
        game::RegisterContentTypes();
        game::RegisterLearningTypes();
        game::RegisterMenusTypes();
        game::RegisterServicesTypes();
        game::RegisterAdventureTypes();
        game::RegisterMapTypes();
        game::RegisterPresentationTypes();
        game::RegisterSpeechTypes();
        game::RegisterDevtoolsTypes();
        World::Instance().LoadSingle("DemoConversation").Drop();
        app.Run(1);
    }

    /// Up to what the renderer is handed.
    void Frame() {
        app.Step(1 / 60.0);
        std::vector<const FlatBatch*> batches;
        for (FlatSource* source : FlatSource::All()) source->Collect(*World::Instance().FindFirst<Camera>(), batches);
        benchmark::DoNotOptimize(batches.data());
    }
};

void ShowQuestion(benchmark::State& state) {
    Page page;
    const Key key = Key(int(Key::F1) + int(state.range(0)));
    for (auto _ : state) {
        Input::Instance().FeedKey(key, true);
        page.Frame();
        state.PauseTiming();
        Input::Instance().FeedKey(key, false);
        page.Frame();
        state.ResumeTiming();
    }
}
// A choice, a sentence, the longest sorting of the course, a rating.
BENCHMARK(ShowQuestion)->Arg(0)->Arg(1)->Arg(6)->Arg(3)->Unit(benchmark::kMicrosecond);

void ShowQuestion_Bare(benchmark::State& state) {
    Page page;
    for (auto _ : state) page.Frame();
}
BENCHMARK(ShowQuestion_Bare)->Arg(0)->Arg(1)->Arg(6)->Arg(3)->Unit(benchmark::kMicrosecond);

}  // namespace
