#include "game/presentation/effects/fx_sparkle.h"

namespace game {

using engine::Vec3;

void FX_Sparkle::Enabled() {
    const auto* widget = button && !isSet ? button->Get<engine::Widget>() : nullptr;
    if (widget) SetTransform(*widget);
}

void FX_Sparkle::SetTransform(const engine::Widget& widget) {
    const auto [bottomLeft, topLeft, topRight, bottomRight] = widget.Corners();
    const Vec3 scale = object().Scale();
    // Shrunk to nothing it has no size to begin from; the next showing tries again.
    if (scale.x == 0 || scale.y == 0) return;
    object().SetLocalScale({Distance(topLeft, topRight) / scale.x, Distance(bottomLeft, topLeft) / scale.y, 1});
    isSet = true;
}

}  // namespace game
