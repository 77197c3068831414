// The map as it opens, with the course already there: 300 ms at the most, pictures included.
#include <benchmark/benchmark.h>

#include "engine/app/application.h"
#include "engine/core/log.h"
#include "engine/files/files.h"
#include "engine/render/camera.h"
#include "engine/render/draw_queue.h"
#include "engine/scene/world.h"
#include "engine/widgets/touch/event_camera.h"
#include "game/learning/activities/objectives_model.h"
#include "game/map/map_panel_view.h"
#include "game/types.h"

using namespace engine;
using namespace game;

namespace {

void OpenTheMap(benchmark::State& state) {
    std::unique_ptr<Application> app;
    for (auto _ : state) {
        state.PauseTiming();
        // Each round opens the map in an application of its own, so that nothing loaded by the
        // round before makes it quicker. The old one goes before the new one is made.
        app.reset();
        app = std::make_unique<Application>();
        Log::SetOutputLevel(LogLevel::Exception);
        RegisterTypes();
        // The course is read and taken in while the clock stands. The file has to be there, as the
        // result is used unchecked.
        ObjectivesModel::Instance().SetNewJSON(*Files::Read("assets/course/config/objectives.json"));
        Camera& camera = Object::New("Camera").Add<Camera>();
        camera.object().Add<EventCamera>();
        camera.orthographic = true;
        // The camera's first frame is over before the timing begins.
        app->Step();
        state.ResumeTiming();

        // The timing starts with the request for the scene; the steps below carry it on.
        World::Instance().LoadAdditive("Map").Drop();
        // The scene, its page, and the first frame with it.
        for (int i = 0; i < 4; ++i) app->Step(1 / 60.0);
        std::vector<const FlatBatch*> batches;
        for (FlatSource* source : FlatSource::All()) source->Collect(camera, batches);
        benchmark::DoNotOptimize(batches.data());
        // Fewer steps than the map needs would give a good time for an empty screen, so a panel
        // has to be there below "Pages".
        const Object* pages = World::Instance().FindByName("Pages");
        if (!pages || !pages->GetBelow<MapPanelView>()) state.SkipWithError("there is no page");
    }
}
BENCHMARK(OpenTheMap)->Unit(benchmark::kMillisecond);

}  // namespace
