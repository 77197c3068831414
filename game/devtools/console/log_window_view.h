#pragma once

#include "game/core/console/log_vo.h"
#include "game/devtools/console/log_text.h"
#include "game/devtools/console/log_window_helper.h"

namespace game {

/// A window with the application's log, to be read only. It stands beside its `LogWindowHelper`; the objects below it
/// are active while `LoaderModel` wants it shown.
class LogWindowView : public engine::Component {
protected:
    void Start() override;
    void LateFrame() override;

private:
    void OnLogChanged();
    void OnVisibilityChanged();
    void Rebuild();
    void Add(const LogVO& record, std::string& text) const;

    engine::Ref<LogWindowHelper> logWindowHelper_;
    RebuildPace rebuild_;
};

}  // namespace game
