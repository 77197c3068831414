/*
 * Writes the values of each run to the store by game time. The step is worked out from the time
 * passed, not counted, so a slow frame skips values and the runs stay in time.
 */
#include "game/devtools/sample_keys.h"

#include "game/content/language_service.h"
#include "game/core/store/globals.h"

namespace game {

namespace {
engine::Value ValueOf(const engine::Json& json) {
    if (json.IsText()) return json.Text();
    if (json.IsBool()) return engine::FromJson<bool>(json);
    return engine::FromJson<double>(json);
}
}  // namespace

void SampleKeys::Created() {
    // For what follows the player's language.
    LanguageService::Instance().Init();
    begin_ = engine::Clock::Instance().GameTime();
    steps_.resize(runs.size());
    for (size_t i = 0; i < runs.size(); ++i) Show(i, 0);
}

void SampleKeys::Frame() {
    const double time = engine::Clock::Instance().GameTime() - begin_;
    for (size_t i = 0; i < steps_.size(); ++i) {
        // With 0.5 seconds a value, 1.3 seconds give step 2. The lower limit keeps a length of
        // zero from dividing by zero.
        const auto step = size_t(time / std::max(runs[i].seconds, 0.01f));
        if (step != steps_[i] && runs[i].values.size() > 1) Show(i, step);
    }
}

void SampleKeys::Show(size_t run, size_t step) {
    steps_[run] = step;
    const auto& [key, values, seconds] = runs[run];
    // Steps count on without end: step 5 of three values is index 2.
    if (!values.empty()) Globals::Instance().Set(key, ValueOf(values[step % values.size()]));
}

}  // namespace game
