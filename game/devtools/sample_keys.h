#pragma once

#include "engine/scene/object.h"

namespace game {

/// Sets keys of the store to one value after another, for scenes that show what their views do with them.
class SampleKeys : public engine::Component {
public:
    struct Run {
        std::string key;
        /// Numbers, truth values and texts. After the last one the first follows.
        std::vector<engine::Json> values;
        /// How long each of them stays.
        float seconds = 1;

        static constexpr auto Fields() {
            return ListFields(engine::Field("key", &Run::key), engine::Field("values", &Run::values),
                              engine::Field("seconds", &Run::seconds));
        }
    };
    std::vector<Run> runs;

    static constexpr auto Fields() { return ListFields(engine::Field("runs", &SampleKeys::runs)); }

protected:
    void Created() override;
    void Frame() override;

private:
    void Show(size_t run, size_t step);

    double begin_ = 0;
    /// How many values each run has shown.
    std::vector<size_t> steps_;
};

}  // namespace game
