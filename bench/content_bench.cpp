// Content beside what it can't do without: the parsing of its texts, the setting of as many keys.
#include <benchmark/benchmark.h>

#include "engine/app/application.h"
#include "engine/core/json.h"
#include "game/content/language_service.h"
#include "game/content/variations/patches_service.h"
#include "game/core/store/globals.h"
#include "game/learning/learning_types.h"
#include "game/services/services_types.h"

using namespace engine;
using namespace game;

namespace {

/// A sheet of 10 MB, and five patches that each change every tenth row of it and add some.
const List<PatchesService::Text>& Sheets() {
    // Built on the first call and then shared by both merge benches, so that they work on the very
    // same texts.
    static const List<PatchesService::Text> sheets = [] {
        constexpr int kRows = 80'000;
        List<PatchesService::Text> made;
        std::string base = R"({"script":[)";
        for (int i = 0; i < kRows; ++i)
            base += Format(
                R"({}{{"id":"row_{}","text":"Can I have a cup of tea, please?","audio":"voices/row_{}","order":{},)"
                R"("weight":{}.5,"active":true}})",
                i ? "," : "", i, i, i, i % 100);
        // The base comes first in the list and the patches follow it.
        made.push_back(base + "]}");
        for (int patch = 0; patch < 5; ++patch) {
            std::string text = R"({"script":[)";
            // Patch 2 has the rows 2, 12, 22 and so on, so no two patches touch the same row. Up
            // to row 79,999 they meet rows of the base, 8,000 for each patch; the numbers from
            // 80,000 to 80,999 are new and give each patch 100 rows to add.
            for (int i = patch; i < kRows + 1000; i += 10)
                text += Format(R"({}{{"id":"row_{}","text":"¿Me pone un té, por favor?"}})", i > patch ? "," : "", i);
            made.push_back(text + "]}");
        }
        return made;
    }();
    return sheets;
}

void Merge10MbWithFivePatches(benchmark::State& state) {
    Application app;
    // Fetched ahead of the loop, so that building the texts isn't timed.
    const auto& sheets = Sheets();
    for (auto _ : state) benchmark::DoNotOptimize(PatchesService::Instance().Patch(sheets));
}
BENCHMARK(Merge10MbWithFivePatches)->Unit(benchmark::kMillisecond);

void Merge10MbWithFivePatches_Bare(benchmark::State& state) {
    // One round parses all six texts, the base and its five patches, and merges nothing.
    for (auto _ : state)
        for (const PatchesService::Text& text : Sheets()) benchmark::DoNotOptimize(Json::Parse(*text));
}
BENCHMARK(Merge10MbWithFivePatches_Bare)->Unit(benchmark::kMillisecond);

constexpr int kStrings = 20'000;

void SwitchLanguageOf20000Strings(benchmark::State& state) {
    Application app;
    RegisterLearningTypes();
    RegisterServicesTypes();
    Globals& globals = Globals::Instance();
    List<std::string> ids;
    for (int i = 0; i < kStrings; ++i) {
        ids.push_back(Format("string_{}", i));
        // Gives keys such as "sheet.strings.string_7.en", two for each string and 40,000 in all.
        for (const char* code : {"en", "es"}) globals.Set(Format("sheet.strings.string_{}.{}", i, code), "Hello");
    }
    // The list of ids lies under the sheet's own key. It and the texts are in the store before the
    // service's Init.
    globals.Set("sheet.strings", Share(ids));
    LanguageService::Instance().Init();
    bool isSpanish = false;
    // The flag turns before it is read, so the first round goes to Spanish, the next to English,
    // and so on. Setting the same language again would leave nothing to switch.
    for (auto _ : state) LanguageService::Instance().SetLanguage((isSpanish = !isSpanish) ? "spanish" : "english");
}
BENCHMARK(SwitchLanguageOf20000Strings)->Unit(benchmark::kMillisecond);

/// Keys that aren't there yet.
void SwitchLanguageOf20000Strings_Bare(benchmark::State& state) {
    std::unique_ptr<Application> app;
    for (auto _ : state) {
        state.PauseTiming();
        // With a new application each round begins on a store without these keys. Otherwise the
        // second round would only overwrite what the first one set.
        app.reset();
        app = std::make_unique<Application>();
        Globals& globals = Globals::Instance();
        state.ResumeTiming();
        // One text is set for each string, as many as there are strings to switch. Putting the key
        // together is part of the measured time.
        for (int i = 0; i < kStrings; ++i) globals.Set("sheet.strings.string_" + std::to_string(i) + ".text", "Hello");
    }
}
BENCHMARK(SwitchLanguageOf20000Strings_Bare)->Unit(benchmark::kMillisecond);

}  // namespace
