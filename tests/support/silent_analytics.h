/*
 * Implements the analytics interface with empty bodies, so that a test's class can derive from it
 * and write out just the calls it checks; the arguments of the others are dropped.
 */
#pragma once

#include "game/core/i_analytics_service.h"

/// Hears nothing: tests override what they want to hear.
class SilentAnalytics : public game::IAnalyticsService {
public:
    void LogScreen(const std::string&, const Parameters&) override {}
    void LogEvent(const std::string&, const std::string&, const std::string&, int64_t, const Parameters&) override {}
    void LogException(const std::string&, bool, const Parameters&) override {}
    void LogTiming(const std::string&, int64_t, const std::string&, const std::string&, const Parameters&) override {}
    void UpdateUser(const std::string&, const std::string&) override {}
};
