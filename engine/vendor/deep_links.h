#pragma once

#include <string>

#include "engine/core/callback.h"
#include "engine/vendor/vendor.h"

namespace engine {

/// Links from elsewhere that open the application.
class DeepLinks : public Vendor<DeepLinks, class DeepLinksStandIn> {
public:
    /// The link's full text as received.
    CallbackList<void(const std::string&)> onReceived;
};

class DeepLinksStandIn : public DeepLinks {};

}  // namespace engine
