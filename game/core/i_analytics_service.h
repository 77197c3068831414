#pragma once

#include <cstdint>
#include <string>

#include "game/core/collections.h"

namespace game {

/// What the game reports about its use. The fan-out to all receivers and each receiver are one of these.
class IAnalyticsService {
public:
    using Parameters = Dictionary<std::string, std::string>;

    virtual ~IAnalyticsService() = default;
    virtual void LogScreen(const std::string& title, const Parameters& parameters = {}) = 0;
    virtual void LogEvent(const std::string& category, const std::string& action, const std::string& label,
                          int64_t value = 0, const Parameters& parameters = {}) = 0;
    virtual void LogException(const std::string& description, bool isFatal, const Parameters& parameters = {}) = 0;
    virtual void LogTiming(const std::string& category, int64_t milliseconds, const std::string& name,
                           const std::string& label, const Parameters& parameters = {}) = 0;
    virtual void UpdateUser(const std::string& attribute, const std::string& value) = 0;
    /// The player's segment in each A/B test, by their ids.
    virtual void UpdateABTests(const Parameters&) {}
};

}  // namespace game
