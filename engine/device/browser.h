#pragma once

#include <string>
#include <vector>

#include "engine/core/callback.h"

namespace engine {

/// The browser inside the application. Here it has no window: it records what it is asked, and hands pages to the
/// system's browser when the device is connected to the system. Such a page can't send messages back.
class Browser {
public:
    static Browser& Instance();

    /// False, and logged, for anything but an absolute http or https address.
    bool Open(const std::string& address);
    void Close() { address_.clear(); }
    bool IsOpen() const { return !address_.empty(); }
    /// Of the page that it shows; empty while it is closed.
    const std::string& Address() const { return address_; }
    void ClearCache() { ++cacheClears_; }

    /// A script of the page sent a text.
    CallbackList<void(const std::string&)> onMessage;

    // For the host and for tests.
    /// The page's part: it went to another address, or sends a message. A closed browser has no page and takes neither.
    void Navigate(const std::string& address);
    void Receive(const std::string& message);
    /// Every address that was opened, in order.
    const std::vector<std::string>& Opened() const { return opened_; }
    int CacheClears() const { return cacheClears_; }

private:
    std::string address_;
    std::vector<std::string> opened_;
    int cacheClears_ = 0;
};

}  // namespace engine
