/*
 * Shows the inverse of a smoothed frame time.
 */
#include "game/devtools/console/stats_window_view.h"

#include "engine/core/clock.h"

namespace game {

void StatsWindowView::Frame() {
    constexpr float kShareOfLatest = 0.2f;
    const float frame = engine::Clock::Instance().UnscaledFrame();
    if (frame <= 0) return;
    // The first frame counts fully, later ones by a fifth: 0.020 s followed by 0.030 s gives 0.022
    // s, shown as 45.
    smoothedFrame_ += (frame - smoothedFrame_) * (smoothedFrame_ > 0 ? kShareOfLatest : 1);
    if (fps) fps->SetText(std::to_string(int(1 / smoothedFrame_)));
}

}  // namespace game
