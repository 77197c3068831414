#pragma once

#include <string>

#include "engine/core/callback.h"
#include "engine/core/instances.h"

namespace engine {

/// The web page that the application runs in, on hosts where it does.
class HostPage {
public:
    static HostPage& Instance() { return Single<HostPage>(); }

    /// Shows an address in a window of its own. Set by the host, which hands the address to the page as a value and
    /// never as part of a script; empty elsewhere.
    Callback<void(const std::string& address)> openWindow;
};

}  // namespace engine
