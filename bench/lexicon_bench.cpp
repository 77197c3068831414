// A letter of the word book, out of 20,000 words, beside the same letter in a book that has no others.
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/app/application.h"
#include "engine/core/log.h"
#include "engine/render/camera.h"
#include "engine/render/draw_queue.h"
#include "engine/scene/world.h"
#include "engine/widgets/layout/scroll_view.h"
#include "engine/widgets/touch/event_camera.h"
#include "game/menus/lexicon/lexicon.h"
#include "game/menus/manager_model.h"
#include "game/types.h"

using namespace engine;
using namespace game;

namespace {

// The number of words that begin with "s", the letter that is opened, is the same in the large
// book and in the small one.
constexpr int kWords = 20'000, kWordsOfS = 2'400;

struct Book {
    Application app;

    explicit Book(int words) {
        Log::SetOutputLevel(LogLevel::Exception);
        RegisterTypes();
        Globals& globals = Globals::Instance();
        Set<std::string> ids;
        for (int i = 0; i < words; ++i) {
            // The first 2,400 ids begin with "s". The others go round the 18 letters from "a" to
            // "r" and so never reach "s": number 2,400 becomes "g02400". Five digits keep the ids
            // equally long.
            const std::string id = Format("{}{:05}", i < kWordsOfS ? 's' : char('a' + i % 18), i);
            // The id does for all three columns.
            for (const char* column : {"id", "w", "nw"}) globals.Set(Format("sheet.lexicon.{}.{}", id, column), id);
            ids.Add(id);
        }
        // The set is moved into the store, so `ids` is not to be used after this.
        globals.Set(Lexicon::KEYS, std::make_shared<Set<std::string>>(std::move(ids)));
        globals.Set(Lexicon::Sheet::FOREIGN_ALPHABET, std::string("# A B C S"));
        Lexicon::Instance().Setup();
        Camera& camera = Object::New("Camera").Add<Camera>();
        camera.object().Add<EventCamera>();
        camera.orthographic = true;
        // The scene gets half a second of frames to come in before the menu is opened, and the
        // menu then gets a second of its own.
        World::Instance().LoadAdditive("Manager").Drop();
        app.Run(0.5);
        ManagerModel::Instance().showLexiconMenu = true;
        app.Run(1);
    }

    /// Up to what the renderer is handed.
    void Frame() {
        // The batches are collected within the same frame, so that building them counts as part of
        // its cost. Nothing is drawn.
        app.Step(1 / 60.0);
        std::vector<const FlatBatch*> batches;
        for (FlatSource* source : FlatSource::All()) source->Collect(*World::Instance().FindFirst<Camera>(), batches);
        benchmark::DoNotOptimize(batches.data());
    }
    // Sets the active letter in the store, in place of a tap, and runs the frame that answers it.
    void Open(const char* letter) {
        Globals::Instance().Set(Lexicon::ACTIVE_LETTER, std::string(letter));
        Frame();
    }
    // Looked up afresh at each call. Nothing checks the result, so the menu must be open and the
    // path must match the scene.
    ScrollView& List() {
        const Object& menus = *World::Instance().FindByName("Manager_Root");
        return *menus.Child("Lexicon?menu=lexicon/Out/In/Page/Words/View")->Get<ScrollView>();
    }
};

void OpenALetter(benchmark::State& state, int words) {
    Book book(words);
    for (auto _ : state) {
        book.Open("S");
        state.PauseTiming();
        // Goes to a letter without words while the clock stands, so that opening "S" is a real
        // change in the next round too.
        book.Open("#");
        state.ResumeTiming();
    }
}
void OpenALetterOf20000Words(benchmark::State& state) { OpenALetter(state, kWords); }
BENCHMARK(OpenALetterOf20000Words)->Unit(benchmark::kMillisecond);
// This book has nothing but the 2,400 words of "S". The same list opens in both, so a difference
// in time comes from the other 17,600 words.
void OpenALetterOf20000Words_Bare(benchmark::State& state) { OpenALetter(state, kWordsOfS); }
BENCHMARK(OpenALetterOf20000Words_Bare)->Unit(benchmark::kMillisecond);

/// The slowest frame counts, from the letter's tap until its whole list has come, was scrolled to its end, and went.
void SlowestFrameOf2400Words(benchmark::State& state) {
    Book book(kWords);
    for (auto _ : state) {
        double slowest = 0;
        // Runs one step and keeps the longest time so far. `slowest` starts at 0 in every round.
        const auto time = [&](auto step) {
            const auto start = std::chrono::steady_clock::now();
            step();
            slowest = std::max(slowest, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        };
        time([&] { book.Open("S"); });
        // 400 moves of 60 come to 24,000, with a frame after each. Looking the list up is timed
        // along with the move.
        for (int i = 0; i < 400; ++i)
            time([&] {
                book.List().MoveBy({0, 60});
                book.Frame();
            });
        time([&] { book.Open("#"); });
        // Reports the slowest frame as the time of the round, not the sum of them all, which is
        // why the bench is registered with manual time.
        state.SetIterationTime(slowest);
    }
}
// The number of rounds is fixed, as the library would otherwise go on until the small reported
// times add up to its minimum.
BENCHMARK(SlowestFrameOf2400Words)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace
