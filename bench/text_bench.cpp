/*
 * Times 200 labels being given new texts and laid out one after the other, a round being all 200.
 */
#include <benchmark/benchmark.h>

#include "engine/app/application.h"
#include "engine/widgets/label.h"
#include "engine/widgets/ui_root.h"

using namespace engine;

namespace {

void New20LetterTextsIn200Labels(benchmark::State& state) {
    Application app;
    Object& root = UiRoot::New("UI");
    std::vector<Label*> labels;
    for (int i = 0; i < 200; ++i) labels.push_back(&Object::New("label", &root).Add<Label>());
    int number = 0;
    for (auto _ : state)
        for (Label* label : labels) {
            // Thirteen characters and seven digits make the 20 letters. The number keeps growing,
            // so no earlier layout fits.
            label->SetText(Format("Where is it? {:07}", ++number));
            benchmark::DoNotOptimize(label->Layout().height);
        }
}
BENCHMARK(New20LetterTextsIn200Labels);

}  // namespace
