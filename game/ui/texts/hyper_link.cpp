/*
 * A click looks up the link at the point of the last hit, and one that hits no link opens nothing.
 */
#include "game/ui/texts/hyper_link.h"

#include "engine/device/browser.h"
#include "engine/widgets/touch/touch_events.h"

namespace game {

void HyperLink::OnClick() {
    if (!label_) return;
    const std::string url = label_->UrlAt(engine::TouchEvents::Instance().LastHit().point);
    if (!url.empty()) engine::Browser::Instance().Open(url);
}

}  // namespace game
