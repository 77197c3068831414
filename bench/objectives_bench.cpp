// An objectives sheet as it goes into records and store, beside the parsing of its text.
#include <benchmark/benchmark.h>

#include "engine/app/application.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "game/content/content_types.h"
#include "game/core/core_types.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/learning_types.h"

using namespace engine;
using namespace game;

namespace {

constexpr int kWords = 5000;
// Must not exceed the number of words, as activities name words by their own numbers.
constexpr int kActivities = 300;

/// With the columns that the course has.
const std::string& Sheet() {
    static const std::string sheet = [] {
        // Every row is added with a comma in front, which spares the loops a case for the first
        // one.
        std::string activities, vocab, strings, objectives;
        for (int i = 0; i < kActivities; ++i) {
            // {0} is the activity's number and {1} the next one: the reward of adv_5 grants
            // open_6, which is what adv_6 asks for. Its words are word_5 and word_6, both of which
            // the vocabulary has.
            activities += Format(
                R"(,{{"id":"adv_{0}","icon":"scenes/adv_{0}","bw_icon":"scenes/grey/adv_{0}","background_color":"A4D65E",)"
                R"("icon_preview":"scenes/small/adv_{0}","bw_icon_preview":"scenes/grey/adv_{0}",)"
                R"("loading_image":"scenes/adv_{0}","loading_preview":"","loading_hint@strings":"hint_{0}",)"
                R"("name@strings":"name_{0}","description@strings":"about_{0}","module":"Adventure",)"
                R"("unlock_requirements":"open_{0}","first_time_reward":"grant_resources 1 open_{1}",)"
                R"("subsequent_reward":"","accuracy_mod":"90_70_50","speed_mod":"6_9_12","reset_on_start":false,)"
                R"("speed_mod_gate":"","accuracy_mod_gate":"","dual_mod_gate":"","is_assesment":false,)"
                R"("show_completion_popup":true,"words_learned":"word_{0}@practice_words|word_{1}@practice_words",)"
                R"("unique_word_count":12,"grammar_concept@strings":"grammar_{0}","coming_soon":false}})",
                i, i + 1);
            // Writes the four texts that an activity's "@strings" columns name, such as hint_7 and
            // grammar_7: 1,200 rows in all.
            for (const char* text : {"hint", "name", "about", "grammar"})
                strings += Format(R"(,{{"id":"{0}_{1}","text":"Can I have a cup of tea, please?"}})", text, i);
            // Every tenth activity begins an objective, which makes 30. Part_20 holds adv_20 and
            // adv_21 and borrows its name from name_20. The last is part_290, whose adv_291 is
            // still among the 300.
            if (i % 10 == 0)
                objectives += Format(R"(,{{"id":"part_{0}","map":"town_map","name@strings":"name_{0}",)"
                                     R"("@activities":"adv_{0},adv_{1}"}})", i, i + 1);
        }
        // Ids run from word_0 to word_4999; most of them are named by no activity and count as
        // vocabulary only.
        for (int i = 0; i < kWords; ++i)
            vocab += Format(R"(,{{"id":"word_{0}","native":"una taza de té","foreign":"a cup of tea",)"
                            R"("image":"things/word_{0}","audio":"voices/word_{0}","pack":"things/word_{0}"}})", i);
        // substr(1) cuts off each page's leading comma. It throws on an empty text, so every page
        // needs at least one row.
        return Format(R"({{"activities":[{}],"vocab":[{}],"strings":[{}],"objectives":[{}]}})", activities.substr(1),
                      vocab.substr(1), strings.substr(1), objectives.substr(1));
    }();
    return sheet;
}

void LoadObjectives(benchmark::State& state) {
    Log::SetOutputLevel(LogLevel::Warning);
    std::unique_ptr<Application> app;
    for (auto _ : state) {
        state.PauseTiming();
        // The sheet goes into an empty store in each round. Resetting first keeps two applications
        // from living side by side.
        app.reset();
        app = std::make_unique<Application>();
        RegisterCoreTypes();
        RegisterContentTypes();
        RegisterLearningTypes();
        // Fetched while the clock stands, so that making the model isn't counted as loading.
        ObjectivesModel& model = ObjectivesModel::Instance();
        state.ResumeTiming();
        // Only this call is timed: the way from the text into records and store, parsing included.
        model.OverrideJSON(Sheet());
    }
}
BENCHMARK(LoadObjectives)->Unit(benchmark::kMillisecond);

void LoadObjectives_Bare(benchmark::State& state) {
    // Parses the same text and throws the result away, so the difference from LoadObjectives is
    // the cost of records and store.
    for (auto _ : state) benchmark::DoNotOptimize(Json::Parse(Sheet()));
}
BENCHMARK(LoadObjectives_Bare)->Unit(benchmark::kMillisecond);

}  // namespace
