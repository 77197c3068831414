/*
 * Builds a form from the device, the sponsor, the platform and the partner, adds the event and
 * posts it without waiting for the answer.
 */
#include "game/services/direct_sales.h"

#include "engine/device/device.h"
#include "engine/net/web.h"
#include "game/core/env.h"
#include "game/core/env_model.h"
#include "game/core/store/globals.h"

namespace game {

void DirectSales::ReportEvent(std::string_view eventType) {
    const auto text = [](std::string_view key) { return Globals::Instance().Get<std::string>(key); };
    const std::string address = text(Env::dsReportMessageURL);
    const std::string sponsor = text(DirectSalesVars::SPONSOR);
    // Comes before the type is looked at, so without a sponsor even an unknown type leaves no log
    // entry.
    if (address.empty() || sponsor.empty()) return;
    engine::WebHeaders form = {{"device", engine::Device::Instance().Identifier()},
                               {"sponsor", sponsor},
                               {"platform", EnvModel::Instance().platform()},
                               {"partner", text(Env::partnerId)}};
    if (eventType == DirectSalesEvents::INSTALLATION) {
        form.emplace_back("event", "install");
    } else if (eventType == DirectSalesEvents::LOGIN) {
        form.emplace_back("event", "login");
        form.emplace_back("user", text("persist.account.username"));
    } else {
        // Leaves before the post, so no form goes out without an event.
        return engine::Log::Error("DirectSalesReporting: No event found - {}", eventType);
    }
    engine::Web::Instance().PostForm(address, form).Drop();
}

}  // namespace game
