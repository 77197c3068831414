// The engine's hot paths, each beside the bare thing that it is measured against. `tools/bench` prints the ratios.
#include <benchmark/benchmark.h>

#include "engine/app/application.h"
#include "engine/core/callback.h"
#include "engine/core/fields.h"
#include "engine/scene/world.h"

using namespace engine;

namespace {

// Its work is a single addition, so that the time of a frame is nearly all the engine's way to the
// call.
class Counter : public Component {
public:
    int count = 0;

protected:
    void Frame() override { ++count; }
};

// Calls go through a virtual method, as they do for components, so that the comparison leaves only
// the engine's own bookkeeping.
struct Bare {
    virtual ~Bare() = default;
    virtual void Frame() = 0;
};
struct BareCounter : Bare {
    int count = 0;
    void Frame() override { ++count; }
};

void FrameOf10000Components(benchmark::State& state) {
    Application app;
    for (int i = 0; i < 10000; ++i) Object::New("object").Add<Counter>();
    // One step ahead of the loop keeps the components' first frame out of the measurement.
    app.Step(0.001);
    for (auto _ : state) app.Step(0.001);
}
BENCHMARK(FrameOf10000Components);

void FrameOf10000Components_Bare(benchmark::State& state) {
    std::vector<std::unique_ptr<Bare>> all;
    // As far apart in memory as components are.
    std::vector<std::unique_ptr<char[]>> between;
    for (int i = 0; i < 10000; ++i) {
        all.push_back(std::make_unique<BareCounter>());
        // A block of the size of an object and its component is taken after each counter, so that
        // the counters don't lie side by side in the cache. The vector holds the blocks until the
        // end; freed at once, their room would be used again by the next counters.
        between.push_back(std::make_unique<char[]>(sizeof(Object) + sizeof(Counter)));
    }
    for (auto _ : state)
        for (const auto& one : all) one->Frame();
}
BENCHMARK(FrameOf10000Components_Bare);

struct Ear {
    int heard = 0;
    void Hear(int sound) { heard += sound; }
};

void ChainOfTenCallbacks(benchmark::State& state) {
    // Declared before the chain, which keeps pointers to the ears and so must not outlive them.
    std::array<Ear, 10> ears;
    CallbackList<void(int)> chain;
    for (Ear& ear : ears) chain.Add(Bind<&Ear::Hear>(&ear));
    for (auto _ : state) {
        chain(1);
        // The sums count as used, so the compiler can't drop the calls that make them.
        benchmark::DoNotOptimize(ears);
    }
}
BENCHMARK(ChainOfTenCallbacks);

void ChainOfTenCallbacks_Bare(benchmark::State& state) {
    std::array<Ear, 10> ears;
    std::vector<std::function<void(int)>> chain;
    // The capture is a reference to the array's element, not to the loop's variable, so it stays
    // valid after the loop.
    for (Ear& ear : ears) chain.push_back([&ear](int sound) { ear.Hear(sound); });
    for (auto _ : state) {
        for (const auto& one : chain) one(1);
        benchmark::DoNotOptimize(ears);
    }
}
BENCHMARK(ChainOfTenCallbacks_Bare);

class Part : public Component {
public:
    std::string text;
    Vec3 place;
    Ref<Object> friendly;
    // The names given here are the keys that the template's text uses for a part.
    static constexpr auto Fields() {
        return ListFields(Field("text", &Part::text), Field("place", &Part::place), Field("friendly", &Part::friendly));
    }
};

void TemplateOf50Objects(benchmark::State& state) {
    Application app;
    // The text names its components by type, so "Part" has to be known before the template is
    // read.
    ComponentTypes::Register<Part>("Part");
    std::string children;
    // Doubled braces come out of Format as single ones. The ".." stands for the parent, so each
    // child's `friendly` is the root, as in the bare version.
    for (int i = 0; i < 49; ++i)
        children += Format(R"({}{{"name": "child{}", "components": [{{"type": "Part", "text": "hello", "friendly": ".."}}]}})",
                           i ? "," : "", i);
    // Read once, outside the loop: what is timed is the making of 50 objects, the root and its 49
    // children, not the parsing.
    const auto made = Template::Read(
        R"({"name": "root", "components": [{"type": "Part", "text": "hello"}], "children": [)" + children + "]}", "bench");
    for (auto _ : state) {
        Object& copy = made->Instantiate();
        // Taking the copy away isn't timed, but it has to happen in each round, or the world would
        // grow with every copy.
        state.PauseTiming();
        DestroyNow(&copy);
        World::Instance().Sweep();
        state.ResumeTiming();
    }
}
BENCHMARK(TemplateOf50Objects);

void TemplateOf50Objects_Bare(benchmark::State& state) {
    Application app;
    for (auto _ : state) {
        // The root stays inactive while it is filled, so the whole tree becomes active in one go
        // at the end rather than child by child.
        Object& root = Object::NewInactive("root");
        root.Add<Part>().text = "hello";
        for (int i = 0; i < 49; ++i) {
            Part& part = Object::New("child" + std::to_string(i), &root).Add<Part>();
            part.text = "hello";
            part.friendly = root;
        }
        root.SetActive(true);
        state.PauseTiming();
        DestroyNow(&root);
        World::Instance().Sweep();
        state.ResumeTiming();
    }
}
BENCHMARK(TemplateOf50Objects_Bare);

class Walker : public Component {
    void Start() override { Run(Walk()); }
    // Never ends by itself: it waits for a frame, wakes and waits again, so each walker still has
    // a routine when it is destroyed.
    Routine Walk() {
        while (true) co_await NextFrame();
    }
};

/// So many objects, each with a routine, go in one frame. Beside it a quarter of them goes four times: more than 1 x
/// tells of a cost that grows faster than they do.
void GoTogether(benchmark::State& state, int count, int times) {
    Application app;
    for (auto _ : state)
        for (int time = 0; time < times; ++time) {
            state.PauseTiming();
            Object& root = Object::New("root");
            std::vector<Object*> all;
            for (int i = 0; i < count; ++i) all.push_back(&Object::New("one", &root).Add<Walker>().object());
            // Lets the walkers start, so that their routines are under way before they are to go.
            app.Step();
            // Destroying is called with the clock stopped; the sweep that follows is the one thing
            // that is timed.
            for (Object* one : all) Destroy(one);
            state.ResumeTiming();
            World::Instance().Sweep();
        }
}
void TenThousandGoTogether(benchmark::State& state) { GoTogether(state, 10'000, 1); }
BENCHMARK(TenThousandGoTogether)->Unit(benchmark::kMillisecond);
// Four times 2,500 make the same 10,000 objects, so with a cost that grows evenly both benches
// take equally long.
void TenThousandGoTogether_Bare(benchmark::State& state) { GoTogether(state, 2'500, 4); }
BENCHMARK(TenThousandGoTogether_Bare)->Unit(benchmark::kMillisecond);

struct Row {
    std::string id, text, audio;
    int order = 0;
    float weight = 0;
    bool active = false;
    // The names match the columns that Table() writes, so that every one of them ends up in a
    // field.
    static constexpr auto Fields() {
        return ListFields(Field("id", &Row::id), Field("text", &Row::text), Field("audio", &Row::audio),
                          Field("order", &Row::order), Field("weight", &Row::weight), Field("active", &Row::active));
    }
};

const std::string& Table() {
    static const std::string table = [] {
        std::string text = "[";
        // The size of the text ends the loop, not a number of rows, so the table is a little
        // longer than 10 MB. Row 123 gets the order 123 and the weight 23.5.
        for (int i = 0; text.size() < 10'000'000; ++i)
            text += Format(R"({}{{"id":"row_{}","text":"Can I have a cup of tea, please?","audio":"voices/row_{}","order":{},)"
                           R"("weight":{}.5,"active":true}})",
                           i ? "," : "", i, i, i, i % 100);
        return text + "]";
    }();
    return table;
}

void TableOf10MbIntoRecords(benchmark::State& state) {
    const std::string& table = Table();
    // Parsing is included here, so what exceeds the bare version is the price of turning the JSON
    // into records.
    for (auto _ : state) benchmark::DoNotOptimize(FromJson<std::vector<Row>>(Json::Parse(table)));
}
BENCHMARK(TableOf10MbIntoRecords)->Unit(benchmark::kMillisecond);

void TableOf10MbIntoRecords_Bare(benchmark::State& state) {
    const std::string& table = Table();
    for (auto _ : state) benchmark::DoNotOptimize(Json::Parse(table));
}
BENCHMARK(TableOf10MbIntoRecords_Bare)->Unit(benchmark::kMillisecond);

}  // namespace
