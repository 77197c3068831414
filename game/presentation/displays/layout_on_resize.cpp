/*
 * Shrinks the cloud's children step by step until its rows fit the room's height, and starts again
 * from full size when the width or that height changes.
 */
#include "game/presentation/displays/layout_on_resize.h"

#include "game/ui/texts/ui_word_cloud.h"

namespace game {

namespace {
constexpr float kStep = 0.05f, kSmallest = 0.6f;
}  // namespace

void LayoutOnResize::LateFrame() {
    const auto* widget = Get<engine::Widget>();
    auto* cloud = Get<UIWordCloud>();
    if (!widget || !cloud) return;
    const auto scale = [&](float to) {
        scale_ = to;
        for (engine::Object* child : object().Children()) child->SetLocalScale({to, to, 1});
        cloud->RepositionSoon();
    };
    const int width = widget->Width(), height = room ? room->Height() : 0;
    const bool isOther = std::exchange(width_, width) != width;
    // The height's exchange stands left of the ||, so it is stored even when the width has changed
    // too.
    if (std::exchange(height_, height) != height || isOther) scale(1);
    // Texts may come after the first frame.
    while (room && scale_ > kSmallest && cloud->HeightAt(1) > float(height)) scale(scale_ - kStep);
}

}  // namespace game
