#pragma once

#include "engine/widgets/widget.h"

namespace game {

/// Lays out the word cloud beside it anew when its widget gets another width.
class LayoutOnResize : public engine::Component {
public:
    /// Of all rows, in units: what lies there gets smaller until it fits. 0 for any height.
    int mostHeight = 0;

    static constexpr auto Fields() {
        return engine::ListFields(engine::Field("mostHeight", &LayoutOnResize::mostHeight));
    }

protected:
    void LateFrame() override;

private:
    int width_ = 0;
    float scale_ = 1;
};

}  // namespace game
