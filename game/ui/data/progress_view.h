#pragma once

#include "engine/widgets/progress_bar.h"
#include "game/ui/data/ui_data_provider.h"

namespace game {

/// Sets a progress bar to the value of a key, 0 to 1. Any other value leaves the bar as it is and is warned of, once for
/// as long as it stays.
class ProgressView : public engine::Component, public IDataListener {
public:
    std::string variable;
    /// None takes the one beside it.
    engine::Ref<engine::ProgressBar> progressBar;

    static constexpr auto Fields() {
        return ListFields(engine::Field("variable", &ProgressView::variable),
                          engine::Field("progressBar", &ProgressView::progressBar));
    }

protected:
    void Start() override;

private:
    void Listener(float value);

    /// The warning for the last value; empty for a good one.
    std::string warning_;
};

}  // namespace game
