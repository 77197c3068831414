#pragma once

#include "engine/widgets/label.h"
#include "engine/widgets/layout/scroll_view.h"
#include "engine/widgets/toggle.h"

namespace game {

/// The widgets of the log window. A toggle that is on has its level shown.
class LogWindowHelper : public engine::Component {
public:
    engine::Ref<engine::ScrollView> scrollView;
    engine::Ref<engine::ScrollBar> scrollBar;
    engine::Ref<engine::Label> label;
    engine::Ref<engine::Toggle> info, warning, error;

    static constexpr auto Fields() {
        using engine::Field;
        using H = LogWindowHelper;
        return ListFields(Field("scrollView", &H::scrollView), Field("scrollBar", &H::scrollBar),
                          Field("label", &H::label), Field("info", &H::info), Field("warning", &H::warning),
                          Field("error", &H::error));
    }
};

}  // namespace game
