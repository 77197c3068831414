/*
 * Shows a reward's amount and icon in a confirm dialog that closes after `lifetime` seconds.
 * `SetParams` only notes the icon's address and `init` downloads it, so the parameters have to
 * come first.
 */
#include "game/presentation/displays/results/result_popup_view.h"

#include "engine/core/clock.h"
#include "engine/text/number.h"
#include "game/learning/resources/resource_vo.h"

namespace game {

void ResultPopupView::SetParams(const engine::Value& parameters) {
    ConfirmView::SetParams(parameters);
    const auto result = parameters.Object<ResultPopupParameters>();
    if (!result || !result->reward) return;
    if (result->reward->vo) iconUrl_ = result->reward->vo->iconURL;
    if (count) count->SetText(engine::text::FromNumber(result->reward->amount));
}

void ResultPopupView::init() {
    ConfirmView::init();
    if (!iconUrl_.empty()) DownloadImage(iconUrl_, icon.Get());
}

void ResultPopupView::Frame() {
    if (timer_ >= lifetime) return;
    timer_ += engine::Clock::Instance().Frame();
    // The player may have closed it earlier, so it is closed only if still showing.
    if (timer_ >= lifetime && Showing()) Close();
}

}  // namespace game
