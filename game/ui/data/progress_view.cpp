#include "game/ui/data/progress_view.h"

#include "engine/text/number.h"
#include "game/ui/util.h"

namespace game {

void ProgressView::Start() {
    if (!progressBar) progressBar = Get<engine::ProgressBar>();
    Util::InjectProvider(*this);
    dataProvider->AddListener(variable, engine::Bind<&ProgressView::Listener>(this));
}

void ProgressView::Listener(float value) {
    if (value >= 0 && value <= 1) {
        warning_.clear();
        if (progressBar) progressBar->SetValue(value);
        return;
    }
    // A video has no progress before it is ready, and says so in every frame.
    std::string warning = "Progress value should be between 0.0 and 1.0; received value of " + engine::text::FromNumber(value, 7);
    if (warning == warning_) return;
    warning_ = std::move(warning);
    engine::Log::Write(engine::LogLevel::Warning, warning_);
}

}  // namespace game
