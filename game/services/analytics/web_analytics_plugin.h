#pragma once

#include "engine/net/web.h"
#include "engine/scene/object.h"

namespace game {

/// Something to report to the web analytics: its fields in their order, the first of which says what kind it is.
using WebHit = engine::WebHeaders;

/// Sends hits as forms to the address in "env.web_analytics_url", from the moment its object is active. Set it up
/// before that. Nobody waits for an answer.
class WebAnalyticsPlugin : public engine::Component {
public:
    std::string trackingCode, productName, bundleIdentifier, bundleVersion;
    std::string userId;

    void Send(const WebHit& hit) const;

protected:
    void Start() override { Send({{"hit", "launch"}}); }
};

}  // namespace game
