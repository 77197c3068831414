// An adventure's sheet as it goes into records and store, beside the parsing of its text.
#include <benchmark/benchmark.h>

#include "engine/app/application.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/files/files.h"
#include "game/adventure/adv_model.h"
#include "game/adventure/adventure_types.h"
#include "game/core/core_types.h"
#include "game/learning/learning_types.h"
#include "game/services/services_types.h"

using namespace engine;
using namespace game;

namespace {

constexpr size_t kElements = 5000;

/// The sample course's breakfast, over and over again: each time with goals, elements and lines of its own.
const std::string& Sheet() {
    // Being static, the text is read and built on the first call alone; later calls, the timed
    // ones among them, just return the reference.
    static const std::string sheet = [] {
        const std::string text = *Files::Read("assets/course/config/adv_breakfast.json");
        const Json once = Json::Parse(text);
        Json all = once;
        // The three pages that are to grow start empty, while the rest of the sheet stays as it
        // was read. Rows are copied out of `once`, so what is added to `all` never gets copied
        // again.
        for (const char* page : {"Goals", "ScriptElements", "ScriptContent"}) all.At(page) = Json::Array();
        const auto add = [&](const char* page, std::string_view column, int round) {
            for (Json row : once[page].Items()) {
                // In round 2 the value "tea" becomes "tea_2". An element's "goal@Goals" gets the
                // same ending as the goal's id, so every copied element belongs to the goal copied
                // in its own round.
                row.At(column) = Format("{}_{}", row[column].Text(), round);
                all.At(page).If<Json::Array>()->push_back(std::move(row));
            }
        };
        // Only whole rounds are added, so the count may end above kElements. The file needs at
        // least one script element, or the loop wouldn't end.
        for (int round = 0; all["ScriptElements"].Size() < kElements; ++round) {
            add("Goals", "id", round);
            add("ScriptElements", "goal@Goals", round);
            add("ScriptContent", "id", round);
        }
        return all.Dump();
    }();
    return sheet;
}

void LoadAdventureSheet(benchmark::State& state) {
    // Builds the text before the timing begins.
    Sheet();
    std::unique_ptr<Application> app;
    for (auto _ : state) {
        state.PauseTiming();
        // The old application has to go first: the assignment alone would make the new one while
        // the old one still lives.
        app.reset();
        app = std::make_unique<Application>();
        Log::SetOutputLevel(LogLevel::Exception);
        RegisterCoreTypes();
        RegisterLearningTypes();
        RegisterServicesTypes();
        RegisterAdventureTypes();
        AdvModel& model = AdvModel::Instance();
        model.id = model.sheet = "adv";
        state.ResumeTiming();
        model.ParseSheet(Sheet());
        // A sheet that failed to load would otherwise pass for a very fast one. The bound is the
        // one that ended the loop in Sheet().
        if (model.scriptElements.size() < kElements) state.SkipWithError("the sheet can't be read");
    }
}
BENCHMARK(LoadAdventureSheet)->Unit(benchmark::kMillisecond);

void LoadAdventureSheet_Bare(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(Json::Parse(Sheet()));
}
BENCHMARK(LoadAdventureSheet_Bare)->Unit(benchmark::kMillisecond);

}  // namespace
