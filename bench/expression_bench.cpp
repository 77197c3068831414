// Expressions that were read before, beside the same comparisons written in C++: on the store for variables, on the
// save, which has the counts, for resources.
#include <benchmark/benchmark.h>

#include "engine/app/application.h"
#include "engine/core/format.h"
#include "game/core/store/globals.h"
#include "game/learning/expressions/expression_engine.h"
#include "game/learning/expressions/global_var_service.h"
#include "game/learning/resources/resource_model.h"

using namespace engine;
using namespace game;

namespace {

/// As many resources as a course has.
constexpr int kNames = 20;

/// Goes round the texts `pattern` with each of the names in it.
template <class IsTrue>
void Compare(benchmark::State& state, const char* pattern, IsTrue isTrue) {
    std::vector<std::string> texts;
    for (int i = 0; i < kNames; ++i) texts.push_back(Format(fmt::runtime(pattern), i));
    size_t next = 0;
    for (auto _ : state) benchmark::DoNotOptimize(isTrue(texts[next++ % kNames]));
}

bool Evaluate(const std::string& text) {
    return ExpressionEngine::Instance().evaluate(text, ExpressionOptions::ANY).boolResult;
}

void CompareResource(benchmark::State& state) {
    Application app;
    for (int i = 0; i < kNames; ++i) {
        const auto resource = std::make_shared<ResourceVO>(Format("medal_{}", i));
        resource->SetCurrentCount(i);
        ResourceModel::Instance().createResource(resource);
    }
    Compare(state, "medal_{}>=5", &Evaluate);
}
BENCHMARK(CompareResource);

void CompareResource_Bare(benchmark::State& state) {
    Application app;
    PersistenceModel& save = PersistenceModel::main();
    for (int i = 0; i < kNames; ++i) save.setInt(Format("medal_{}", i), i);
    Compare(state, "medal_{}", [&](const std::string& key) { return save.getInt(key) >= 5; });
}
BENCHMARK(CompareResource_Bare);

void CompareVariable(benchmark::State& state) {
    Application app;
    for (int i = 0; i < kNames; ++i) GlobalVarService::Instance().Set(Format("score_{}", i), i);
    Compare(state, "[score_{}]>=5", &Evaluate);
}
BENCHMARK(CompareVariable);

void CompareVariable_Bare(benchmark::State& state) {
    Application app;
    Globals& globals = Globals::Instance();
    for (int i = 0; i < kNames; ++i) globals.Set(Format("runtime.adv.score_{}", i), i);
    Compare(state, "runtime.adv.score_{}", [&](const std::string& key) { return globals.Get<int>(key) >= 5; });
}
BENCHMARK(CompareVariable_Bare);

}  // namespace
