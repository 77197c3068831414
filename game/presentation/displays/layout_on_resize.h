#pragma once

#include "engine/widgets/layout/layout.h"

namespace game {

/// Lays out what lies below its widget anew when that gets another width.
class LayoutOnResize : public engine::Component {
protected:
    void LateFrame() override {
        const auto* widget = Get<engine::Widget>();
        auto* layout = Get<engine::Layout>();
        if (!widget || !layout || std::exchange(width_, widget->Width()) == widget->Width()) return;
        layout->RepositionSoon();
    }

private:
    int width_ = 0;
};

}  // namespace game
