/*
 * Posts a hit as a form, with the fields that identify app and user behind the hit's own, so its
 * kind stays first.
 */
#include "game/services/analytics/web_analytics_plugin.h"

#include "game/core/store/globals.h"

namespace game {

void WebAnalyticsPlugin::Send(const WebHit& hit) const {
    // Read anew for each hit; while it is empty, hits are dropped here.
    const auto address = Globals::Instance().Get<std::string>("env.web_analytics_url");
    if (address.empty()) return;
    engine::WebHeaders form = hit;
    form.insert(form.end(), {{"tracking_code", trackingCode},
                             {"product", productName},
                             {"bundle", bundleIdentifier},
                             {"version", bundleVersion},
                             {"user", userId}});
    engine::Web::Instance().PostForm(address, form).Drop();
}

}  // namespace game
