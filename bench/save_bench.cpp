// Writing a large save, beside writing the same bytes.
#include <benchmark/benchmark.h>

#include "engine/app/application.h"
#include "engine/core/format.h"
#include "engine/files/files.h"
#include "game/core/persistence/persistence_model.h"
#include "tests/support/temporary_folder.h"

using namespace engine;
using namespace game;

namespace {

/// An application whose save lies in a folder of its own, and holds 20,000 pairs.
struct Saved {
    Saved() {
        Files::Instance().SetPersistent(folder.Path());
        for (int i = 0; i < 20'000; ++i)
            PersistenceModel::main().setInt(Format("progress.activities.activity_{}.stars", i), i % 4 + 1);
    }

    TemporaryFolder folder;
    Application app;
};

void SaveOf20000Pairs(benchmark::State& state) {
    const Saved saved;
    for (auto _ : state) PersistenceModel::main().saveImmediate();
}
BENCHMARK(SaveOf20000Pairs)->Unit(benchmark::kMicrosecond);

void SaveOf20000Pairs_Bare(benchmark::State& state) {
    const Saved saved;
    PersistenceModel::main().saveImmediate();
    const std::string path = saved.folder / "save.dat";
    const std::string bytes = Files::Read(path).value();
    for (auto _ : state) Files::Replace(path, bytes);
}
BENCHMARK(SaveOf20000Pairs_Bare)->Unit(benchmark::kMicrosecond);

}  // namespace
