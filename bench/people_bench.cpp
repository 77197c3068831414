// What people cost: to make, and to have walking about.
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <ctime>

#include "engine/app/window.h"
#include "engine/assets/resources.h"
#include "engine/audio/audio_types.h"
#include "engine/models/space_types.h"
#include "engine/render/render_types.h"
#include "engine/render/renderer.h"
#include "game/characters/avatar/looks/avatar_data.h"
#include "game/characters/characters_types.h"
#include "game/devtools/sample_people.h"
#include "game/presentation/presentation_types.h"

using namespace engine;
using namespace game;

namespace {

// The avatars are loaded once, before the loop, so a round times CreateAvatar alone and not the
// loading behind it.
void ADressedPerson(benchmark::State& state) {
    Application app;
    Log::SetOutputLevel(LogLevel::Warning);
    RegisterRenderTypes();
    RegisterSpaceTypes();
    RegisterCharactersTypes();
    AvatarData::StartLoadingAvatarsAsync().Get();
    for (auto _ : state) {
        Object& person = AvatarData::CreateAvatar("maya");
        // Without the removal and the step, people would pile up from round to round and the later
        // ones would run in a fuller world. Both happen while the clock stands still.
        state.PauseTiming();
        DestroyNow(&person);
        app.Step();
        state.ResumeTiming();
    }
}
BENCHMARK(ADressedPerson)->Unit(benchmark::kMillisecond)->UseRealTime();

// Loading and EndLoadingAvatars are timed together; the end in each round is there so that the
// next one has its loading to do again.
void OpeningTheLibraryOfPeople(benchmark::State& state) {
    Application app;
    Log::SetOutputLevel(LogLevel::Warning);
    RegisterRenderTypes();
    RegisterSpaceTypes();
    RegisterCharactersTypes();
    for (auto _ : state) {
        AvatarData::StartLoadingAvatarsAsync().Get();
        AvatarData::EndLoadingAvatars();
    }
}
BENCHMARK(OpeningTheLibraryOfPeople)->Unit(benchmark::kMillisecond)->UseRealTime();

/// A whole frame at 1280 by 720, a sixtieth of a second being 16.7 ms; without people, for what they add to it, and
/// without the picture.
void ParkWithPeople(benchmark::State& state) {
    Application app;
    Log::SetOutputLevel(LogLevel::Warning);
    RegisterRenderTypes();
    RegisterSpaceTypes();
    RegisterAudioTypes();
    RegisterCharactersTypes();
    RegisterPresentationTypes();
    // Declared after the application it is given, so it is destroyed before it.
    Window window(app, {.title = "bench", .width = 1280, .height = 720, .offScreen = true});
    const auto park = Resources::Instance().LoadTemplate("levels/parts/park");
    Object& place = park->Instantiate();
    place.Child("Camera")->SetPosition({0, 3.5f, -13});
    // Made inactive, so that the list of people is full before SetActive(true) sets the cast
    // going.
    Object& cast = Object::NewInactive("People");
    // Looks and spots are paired by index: person 1 is "leo" at "kiosk_player". Both lists have
    // twelve entries, so the "people" argument must not go above 12.
    const char* const looks[] = {"maya", "leo",  "amina",  "kenji", "grace",            "tom",
                                 "sofia", "omar", "ingrid", "raj",   "caucasian_female1", "caucasian_male1"};
    const char* const spots[] = {"player_start",     "kiosk_player",      "kiosk_companion",      "bridge_host",
                                 "bridge_player",    "bridge_companion",  "playground_companion", "playground_host",
                                 "pavilion_player",  "playground_player", "companion_start",      "pavilion_companion"};
    auto& people = cast.Add<SamplePeople>().people;
    for (size_t i = 0; i < size_t(state.range(0)); ++i)
        people.push_back({looks[i], spots[i]});
    cast.SetActive(true);
    const auto frame = [&] {
        app.Step(1.0 / 60);
        // With "drawn" at 0 a frame is the step alone.
        if (!state.range(1)) return;
        window.GetRenderer().Draw();
        glFinish();
    };
    // 120 frames are two seconds of game time, which keeps the costs of starting out of the
    // rounds.
    for (int i = 0; i < 120; ++i) frame();
    // The processor time of the whole process, so cpu_ms can be more than the time on the wall.
    // Half a second over 100 rounds gives 0.5 * 1000 / 100 = 5 ms.
    const std::clock_t before = std::clock();
    for (auto _ : state) frame();
    // Of all threads: the driver draws on as many as there are.
    state.counters["cpu_ms"] = double(std::clock() - before) * 1000 / CLOCKS_PER_SEC / double(state.iterations());
    const Renderer::Counts& counts = window.GetRenderer().LastFrame();
    state.counters["calls"] = counts.drawCalls;
    state.counters["triangles"] = counts.triangles;
    state.counters["moved"] = counts.movedVertices;
}
// The second row less the first is what twelve people add; the second less the third is what
// drawing costs.
BENCHMARK(ParkWithPeople)
    ->ArgNames({"people", "drawn"})
    ->Args({0, 1})
    ->Args({12, 1})
    ->Args({12, 0})
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();

}  // namespace
