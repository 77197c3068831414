// The store beside what it can't do without: a look-up, ten calls, the parsing of a document.
#include <benchmark/benchmark.h>
#include <sigc++/sigc++.h>

#include "engine/app/application.h"
#include "engine/core/main_queue.h"
#include "engine/scene/object.h"
#include "game/core/store/globals.h"
#include "game/core/store/globals_jsonx.h"
#include "game/core/store/globals_lookup_x.h"

using namespace engine;
using namespace game;

namespace {

// Must have no factor in common with the 7919 in Keys, or some keys would come twice and others
// not at all. With 1000 the order is 0, 919, 838 and so on, through each number once.
constexpr int kKeys = 1000;

/// Keys as the game has them, in an order that no cache foresees.
const std::vector<std::string>& Keys() {
    // Made at the first call and kept, so later calls in the loops only fetch a reference.
    static const std::vector<std::string> keys = [] {
        std::vector<std::string> made;
        for (int i = 0; i < kKeys; ++i)
            made.push_back(Format("progress.activities.activity_{}.stars", i * 7919 % kKeys));
        return made;
    }();
    return keys;
}

// Adds up what it hears, so that a call has some work to do. OnValue takes the value for an int
// without a check, so its keys must be given nothing else.
class Ear : public Component {
public:
    void OnValue(const Value& value) { sum += *value.If<int>(); }
    int sum = 0;
};
// Being trackable, it cuts its connections when it is destroyed, while the signals still live.
struct BareEar : sigc::trackable {
    void OnValue(int value) { sum += value; }
    int sum = 0;
};

/// A thread makes shared counts atomic, as they are in the running game.
void BeThreaded() {
    // The job is empty: it matters only that a thread has been started.
    Workers::Run([] {});
}

// Each of the 1000 keys has ten listeners of its own, 10,000 in all, and a round sets one key.
void SetWith10Listeners(benchmark::State& state) {
    Application app;
    BeThreaded();
    Globals& globals = Globals::Instance();
    for (const std::string& key : Keys())
        for (int i = 0; i < 10; ++i)
            globals.AddListener(key, Bind<&Ear::OnValue>(&Object::New("ear").Add<Ear>()), false);
    size_t next = 0;
    for (auto _ : state) globals.Set(Keys()[next++ % kKeys], 1);
}
BENCHMARK(SetWith10Listeners);

void SetWith10Listeners_Bare(benchmark::State& state) {
    std::unordered_map<std::string, sigc::signal<void, int>> signals;
    std::vector<std::unique_ptr<BareEar>> ears;
    // The signal holds a reference to the ear itself. The vector may move its pointers as it
    // grows, but the ears stay where they are.
    for (const std::string& key : Keys())
        for (int i = 0; i < 10; ++i)
            signals[key].connect(sigc::mem_fun(*ears.emplace_back(std::make_unique<BareEar>()), &BareEar::OnValue));
    size_t next = 0;
    for (auto _ : state) signals.find(Keys()[next++ % kKeys])->second.emit(1);
}
BENCHMARK(SetWith10Listeners_Bare);

template <class T>
void TypedRead(benchmark::State& state, T value) {
    Application app;
    Globals& globals = Globals::Instance();
    for (const std::string& key : Keys()) globals.Set(key, value);
    size_t next = 0;
    // DoNotOptimize makes the compiler keep a read whose result nobody uses.
    for (auto _ : state) benchmark::DoNotOptimize(globals.Get<T>(Keys()[next++ % kKeys]));
}
// Holds ints for ReadText_Bare too, so there it shows the price of the look-up alone, without any
// text.
void TypedRead_Bare(benchmark::State& state) {
    std::unordered_map<std::string, int> values;
    for (const std::string& key : Keys()) values[key] = 1;
    size_t next = 0;
    for (auto _ : state) benchmark::DoNotOptimize(values.find(Keys()[next++ % kKeys])->second);
}
void ReadNumber(benchmark::State& state) { TypedRead(state, 1); }
void ReadNumber_Bare(benchmark::State& state) { TypedRead_Bare(state); }
// Spelled as std::string so that T is that type and not a pointer to characters.
void ReadText(benchmark::State& state) { TypedRead(state, std::string("park")); }
void ReadText_Bare(benchmark::State& state) { TypedRead_Bare(state); }
BENCHMARK(ReadNumber);
BENCHMARK(ReadNumber_Bare);
BENCHMARK(ReadText);
BENCHMARK(ReadText_Bare);

// Built once and shared by both benchmarks that need it, so that they read the same bytes.
const std::string& Sheet() {
    static const std::string sheet = [] {
        std::string text = R"({"script": [)";
        // The size is tested before each row, so the text passes ten million by less than one row,
        // plus the closing brackets. Row 250 has order 250 and weight 50.5.
        for (int i = 0; text.size() < 10'000'000; ++i)
            text += Format(
                R"({}{{"id":"row_{}","text":"Can I have a cup of tea, please?","audio":"voices/row_{}","order":{},)"
                R"("weight":{}.5,"active":true}})",
                i ? "," : "", i, i, i, i % 100);
        return text + "]}";
    }();
    return sheet;
}

void LoadSheetOf10Mb(benchmark::State& state) {
    auto app = std::make_unique<Application>();
    // The first load takes memory from the system, which can cost more than the load. The bare thing spreads that over
    // many rounds.
    GlobalsJSONX::LoadJSON("sheet", Sheet());
    for (auto _ : state) {
        // Each load must meet a fresh store. The reset comes first because a plain assignment
        // would make the new application while the old one still lived.
        state.PauseTiming();
        app.reset();
        app = std::make_unique<Application>();
        state.ResumeTiming();
        GlobalsJSONX::LoadJSON("sheet", Sheet());
    }
}
BENCHMARK(LoadSheetOf10Mb)->Unit(benchmark::kMillisecond);

void LoadSheetOf10Mb_Bare(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(Json::Parse(Sheet()));
}
BENCHMARK(LoadSheetOf10Mb_Bare)->Unit(benchmark::kMillisecond);

/// Deletes and sets again a few keys of a small store, and of one with a million.
void DeleteTreeAmong(benchmark::State& state, int keys) {
    Application app;
    Globals& globals = Globals::Instance();
    for (int i = 0; i < keys; ++i) globals.Set(Format("sheet.row_{}.text", i), i);
    // The result isn't needed. Called here, its first-time cost falls outside the rounds.
    globals.ListFrom("runtime");
    for (auto _ : state) {
        // The twenty keys set here are the ones deleted next, so each round begins with the same
        // store. Setting them is part of the time.
        for (int i = 0; i < 20; ++i) globals.Set(Format("runtime.adv.current.{}", i), i);
        GlobalsLookupX::DeleteTree("runtime.adv.current.");
    }
}
void DeleteTreeAmongAMillion(benchmark::State& state) { DeleteTreeAmong(state, 1'000'000); }
// The same code with 1000 other keys. If the cost depends only on the keys deleted, the two
// results lie close together.
void DeleteTreeAmongAMillion_Bare(benchmark::State& state) { DeleteTreeAmong(state, 1000); }
BENCHMARK(DeleteTreeAmongAMillion);
BENCHMARK(DeleteTreeAmongAMillion_Bare);

}  // namespace
