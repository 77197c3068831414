#pragma once

#include <cstdint>
#include <map>
#include <stdexcept>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "engine/vendor/vendor.h"

namespace engine {

/// A maker's analytics on the device. It collects nothing until it is told that it may. What it can't take throws.
class MobileAnalytics : public Vendor<MobileAnalytics, class MobileAnalyticsStandIn> {
public:
    using Parameters = std::vector<std::pair<std::string, std::variant<std::string, int64_t>>>;

    virtual void SetCollecting(bool on) = 0;
    virtual void SetUserId(const std::string& id) = 0;
    virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
    virtual void SetScreen(const std::string& name) = 0;
    virtual void LogEvent(const std::string& name, const Parameters& parameters) = 0;
};

class MobileAnalyticsStandIn : public MobileAnalytics {
public:
    struct Event {
        std::string name;
        Parameters parameters;
    };
    std::vector<Event> events;
    std::map<std::string, std::string> userProperties;
    std::string userId, screen;
    bool isCollecting = false;
    /// Every report throws while it is set.
    bool isBroken = false;

    void SetCollecting(bool on) override { isCollecting = on; }
    void SetUserId(const std::string& id) override { userId = id; }
    void SetUserProperty(const std::string& name, const std::string& value) override {
        // Checked first, so a report that throws leaves the earlier value in place.
        Check();
        userProperties[name] = value;
    }
    void SetScreen(const std::string& name) override {
        Check();
        screen = name;
    }
    void LogEvent(const std::string& name, const Parameters& parameters) override {
        Check();
        // With a hundred events stored, the next one pushes out the oldest.
        Note(events, {name, parameters});
    }

private:
    void Check() const {
        if (isBroken) throw std::runtime_error("the analytics take nothing");
    }
};

}  // namespace engine
