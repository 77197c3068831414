// What a player waits for at a start, and costs that must not grow as the square.
#include <benchmark/benchmark.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/app/application.h"
#include "engine/files/files.h"
#include "engine/files/program_folder.h"
#include "engine/widgets/layout/grid.h"
#include "engine/widgets/ui_root.h"
#include "game/content/downloads/content_manifest.h"
#include "game/core/store/globals.h"
#include "game/learning/resources/resource_model.h"
#include "game/services/services_types.h"
#include "game/ui/popups/popup_manager_service.h"

using namespace engine;
using namespace game;

namespace {

using Time = std::chrono::steady_clock;
// Seconds on a steady clock, which doesn't jump when the system's time is set.
double Since(Time::time_point start) { return std::chrono::duration<double>(Time::now() - start).count(); }

/// The system's part of a start: loading the program and its libraries. It ends at its first look at the arguments.
void StartUntilMain(benchmark::State& state) {
    const std::string play = ProgramFolder() + "/../play/play";
    if (!Files::Exists(play)) return state.SkipWithError("build/play/play isn't there");
    for (auto _ : state) {
        // The child borrows the parent's memory and the parent waits until it calls exec or _exit.
        // So no time goes into copying this process, and the child must do nothing but those two
        // calls.
        const pid_t process = vfork();
        if (process == 0) {
            execl(play.c_str(), "play", "--nothing", static_cast<char*>(nullptr));
            // Reached only if execl fails. A plain exit would run the parent's own exit handlers
            // in the shared memory.
            _exit(1);
        }
        int status = 0;
        waitpid(process, &status, 0);
    }
}
BENCHMARK(StartUntilMain)->UseRealTime()->Unit(benchmark::kMillisecond);

/// The first start's download: how long its longest frame is.
void LongestFrameWhileTheCourseComes(benchmark::State& state) {
    // The process id keeps two runs at the same time out of each other's folder.
    const std::string folder = std::filesystem::temp_directory_path() / ("bramble-bench-" + std::to_string(getpid()));
    for (auto _ : state) {
        Application app;
        RegisterServicesTypes();
        Files::Instance().SetPersistent(folder);
        Globals::Instance().Set("env.assetHost", "downloads");
        ContentManifest& content = ContentManifest::Instance();
        content.Initialize();
        bool isOver = false;
        // Both ends stop the loop below, and they are added before Load so that an early one isn't
        // missed.
        for (auto* end : {&content.OnContentReady, &content.OnContentError})
            end->Add(Callback<void()>::Of([&] { isOver = true; }));
        content.Load();
        double longest = 0;
        while (!isOver) {
            const Time::time_point start = Time::now();
            // The 0.1 is game time; what counts is how long the call itself takes.
            app.Step(0.1);
            longest = std::max(longest, Since(start));
            // Leaves the other threads some time, and lies outside the measured part.
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        // The time of a round is its longest single step, not the whole download.
        state.SetIterationTime(longest);
        // An error ends the loop as well, so only Ready tells whether the content came.
        if (!content.Ready()) state.SkipWithError(content.ErrorMessage().c_str());
        // Without this the next round would find the files there and be no first start.
        std::filesystem::remove_all(folder);
    }
}
BENCHMARK(LongestFrameWhileTheCourseComes)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(5);

/// Four times as many take four times as long.
void LayOutTablesInOneFrame(benchmark::State& state) {
    Application app;
    Object& root = UiRoot::New("UI");
    std::vector<Grid*> grids;
    for (int64_t i = 0; i < state.range(0); ++i) grids.push_back(&Object::New("Grid", &root).Add<Grid>());
    // The first layout happens here, so the rounds time only repeated ones.
    app.Step();
    for (auto _ : state) {
        // The grids are only asked here; the step after the loop is where the frame's work is
        // done.
        for (Grid* grid : grids) grid->RepositionSoon();
        app.Step();
    }
}
BENCHMARK(LayOutTablesInOneFrame)->Arg(1000)->Arg(4000)->Unit(benchmark::kMillisecond);

/// Opening them takes a hundred times as long, so a few rounds must do.
void ClosePopupsOneAfterTheOther(benchmark::State& state) {
    // Each round opens its popups anew, but only the closing is between the two clock readings.
    for (auto _ : state) {
        Application app;
        PopupManagerService& popups = PopupManagerService::Instance();
        for (int64_t i = 0; i < state.range(0); ++i) {
            Object& popup = Object::New("Popup");
            popup.SetActive(false);
            popups.addPopup(popup.Add<BaseMenuView>());
        }
        const Time::time_point start = Time::now();
        for (int64_t i = 0; i < state.range(0); ++i) popups.closePopup();
        state.SetIterationTime(Since(start));
    }
}
// Going from 1000 to 4000 should make the time about four times as long; sixteen times would mean
// it grows as the square.
BENCHMARK(ClosePopupsOneAfterTheOther)
    ->Arg(1000)
    ->Arg(4000)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(20);

// A round looks up every resource by its id. If a look-up went through the whole list, 4000
// resources would cost sixteen times what 1000 do.
void LookAtEachResource(benchmark::State& state) {
    Application app;
    ResourceModel& model = ResourceModel::Instance();
    for (int64_t i = 0; i < state.range(0); ++i)
        model.resources.emplace_back(std::make_shared<ResourceVO>())->SetId("resource" + std::to_string(i));
    for (auto _ : state)
        for (const auto& resource : model.resources)
            benchmark::DoNotOptimize(model.getResourceByID(resource->id()));
}
BENCHMARK(LookAtEachResource)->Arg(1000)->Arg(4000)->Unit(benchmark::kMillisecond);

}  // namespace
