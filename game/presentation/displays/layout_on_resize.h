#pragma once

#include "engine/widgets/widget.h"

namespace game {

/// Lays out the word cloud beside it anew when its widget gets another width.
class LayoutOnResize : public engine::Component {
public:
    /// What lies there gets smaller until all rows fit into its height. None for any height.
    engine::Ref<engine::Widget> room;

    static constexpr auto Fields() { return engine::ListFields(engine::Field("room", &LayoutOnResize::room)); }

protected:
    void LateFrame() override;

private:
    int width_ = 0, height_ = 0;
    float scale_ = 1;
};

}  // namespace game
