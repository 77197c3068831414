// Opening a large bundle, beside a small one with as many files: it should take no longer.
#include <benchmark/benchmark.h>

#include "engine/app/application.h"
#include "engine/core/format.h"
#include "engine/files/files.h"
#include "tests/support/bundle_files.h"
#include "tests/support/temporary_folder.h"

using namespace engine;

namespace {

/// Written once: the bench runs several times until it has measured for long enough.
std::string Written(const TemporaryFolder& folder, size_t fileSize) {
    const std::string path = folder / Format("{}.bundle", fileSize);
    if (Files::Exists(path)) return path;
    // Nothing that can be packed.
    std::string bytes(fileSize, '\0');
    for (uint32_t i = 0, random = 1; i < bytes.size(); ++i)
        bytes[i] = char((random = random * 1664525 + 1013904223) >> 24);
    std::vector<std::pair<std::string, std::string>> files;
    for (int i = 0; i < 500; ++i) files.emplace_back(Format("voices/line_{}.ogg", i), bytes);
    WriteBundle(path, files);
    return path;
}

void OpenBundle(benchmark::State& state, size_t fileSize) {
    static const TemporaryFolder folder;
    const Application app;
    const std::string path = Written(folder, fileSize);
    for (auto _ : state) benchmark::DoNotOptimize(Bundle::Open(path));
}

void OpeningABundleOf100MB(benchmark::State& state) { OpenBundle(state, 200'000); }
BENCHMARK(OpeningABundleOf100MB)->Unit(benchmark::kMicrosecond);

void OpeningABundleOf100MB_Bare(benchmark::State& state) { OpenBundle(state, 200); }
BENCHMARK(OpeningABundleOf100MB_Bare)->Unit(benchmark::kMicrosecond);

}  // namespace
