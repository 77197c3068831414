// The frame that shows a question, beside one in which nothing happens.
#include <benchmark/benchmark.h>

#include "engine/app/application.h"
#include "engine/device/input.h"
#include "engine/render/camera.h"
#include "engine/render/draw_queue.h"
#include "engine/scene/world.h"
#include "game/types.h"

using namespace engine;

namespace {

struct Page {
    Application app;

    Page() {
        game::RegisterTypes();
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
