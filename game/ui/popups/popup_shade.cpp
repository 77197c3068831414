#include "game/ui/popups/popup_shade.h"

#include "engine/core/clock.h"
#include "engine/core/instances.h"
#include "engine/device/screen.h"
#include "game/ui/popups/popup_manager_service.h"

namespace game {

namespace {

/// Seconds, as pages take them.
constexpr float kArrive = 0.26f, kLeave = 0.16f;

/// What is left of the last dialog's shade.
struct Dark {
    float share = 0;
    uint64_t frame = 0;
};

}  // namespace

void PopupShade::Created() {
    if (const engine::Widget* widget = Get<engine::Widget>()) alpha_ = widget->Alpha();
    const Dark& dark = engine::Single<Dark>();
    // A dialog that follows another one is there in the frame after it, at the latest.
    const bool follows = engine::Clock::Instance().FrameNumber() <= dark.frame + 2;
    Show(follows ? dark.share : 0);
}

void PopupShade::Frame() {
    const BaseMenuView* menu = object().GetAbove<BaseMenuView>();
    const bool stays = !menu || menu->Showing() || PopupManagerService::Instance().IsAnotherWaiting();
    const float step = std::min(engine::Clock::Instance().Frame(), engine::Screen::Instance().longestMove);
    const float share = engine::Single<Dark>().share;
    Show(engine::Clamp01(stays ? share + step / kArrive : share - step / kLeave));
}

void PopupShade::Show(float share) {
    engine::Single<Dark>() = {share, engine::Clock::Instance().FrameNumber()};
    if (engine::Widget* widget = Get<engine::Widget>()) widget->SetAlpha(alpha_ * share);
}

}  // namespace game
