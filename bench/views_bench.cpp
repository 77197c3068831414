// Bound labels beside plain ones.
#include <benchmark/benchmark.h>

#include "engine/app/application.h"
#include "engine/widgets/label.h"
#include "engine/widgets/ui_root.h"
#include "game/content/content_types.h"
#include "game/core/store/globals.h"
#include "game/ui/texts/string_view.h"

using namespace engine;
using namespace game;

namespace {

constexpr int kLabels = 200;

/// Changes the texts of a screen, each time to others, and lays them out.
void ChangeTexts(benchmark::State& state, const std::vector<Label*>& labels, auto set) {
    // Runs on from round to round, so no text comes back: the first label gets 1, then 201, then
    // 401.
    int number = 0;
    std::string text;
    for (auto _ : state) {
        for (int i = 0; i < kLabels; ++i) {
            text = Format("Where is it? {:07}", ++number);
            set(i, text);
        }
        // Asking for the height makes each label lay out its text within the round, after all the
        // texts are set.
        for (const Label* label : labels) benchmark::DoNotOptimize(label->Layout().height);
    }
}

std::vector<Label*> MakeLabels(Object& root) {
    std::vector<Label*> labels;
    // The part after "text=" must agree with the keys that ChangeKeysOf200BoundLabels sets:
    // "title_3" goes with "sheet.strings.title_3.text".
    for (int i = 0; i < kLabels; ++i) labels.push_back(&Object::New(Format("Title?text=title_{}", i), &root).Add<Label>());
    return labels;
}

// The texts go into the store and reach the labels through their StringViews, where the bare
// version calls SetText itself.
void ChangeKeysOf200BoundLabels(benchmark::State& state) {
    Application app;
    RegisterContentTypes();
    const std::vector<Label*> labels = MakeLabels(UiRoot::New("UI"));
    std::vector<std::string> keys;
    for (int i = 0; i < kLabels; ++i) {
        labels[size_t(i)]->object().Add<game::StringView>();
        keys.push_back(Format("sheet.strings.title_{}.text", i));
    }
    // Lets the views start before the first key changes.
    app.Step();
    ChangeTexts(state, labels, [&](int i, const std::string& text) { Globals::Instance().Set(keys[size_t(i)], text); });
    // Had the binding failed, the loop would have timed labels without text, so this turns such a
    // result into an error.
    if (labels[0]->Text().empty()) state.SkipWithError("the labels don't follow");
}
BENCHMARK(ChangeKeysOf200BoundLabels);

void ChangeKeysOf200BoundLabels_Bare(benchmark::State& state) {
    Application app;
    const std::vector<Label*> labels = MakeLabels(UiRoot::New("UI"));
    app.Step();
    ChangeTexts(state, labels, [&](int i, const std::string& text) { labels[size_t(i)]->SetText(text); });
}
BENCHMARK(ChangeKeysOf200BoundLabels_Bare);

}  // namespace
