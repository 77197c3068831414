/*
 * Tracks the shown page and the addresses opened so far. An empty address means closed, so
 * `Navigate` and `Receive` do nothing until `Open` has accepted one.
 */
#include "engine/device/browser.h"

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/device/device.h"
#include "engine/text/query.h"

namespace engine {

Browser& Browser::Instance() { return Single<Browser>(); }

bool Browser::Open(const std::string& address) {
    if (!text::IsWebAddress(address)) {
        Log::Warning("This is no web page to open: {}", address);
        return false;
    }
    address_ = address;
    opened_.push_back(address);
    Device& device = Device::Instance();
    // Unconnected, recording is success enough; otherwise the device's answer is returned, though
    // the page counts as open either way.
    return !device.IsSystemConnected() || device.OpenLink(address);
}

void Browser::Navigate(const std::string& address) {
    if (IsOpen() && text::IsWebAddress(address)) address_ = address;
}

void Browser::Receive(const std::string& message) {
    if (IsOpen()) onMessage(message);
}

}  // namespace engine
