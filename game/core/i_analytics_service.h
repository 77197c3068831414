#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "game/core/store/collections.h"

namespace game {

/// What a report says beside its texts, in the order in which it was put in.
///
/// A copy is the same map, and reporting adds to it: who keeps one for several reports sends with each of them what was
/// added for the first.
class ReportParameters {
public:
    using Map = Dictionary<std::string, std::string>;

    ReportParameters(Map map = {}) : map_(Share(std::move(map))) {}
    ReportParameters(std::initializer_list<std::pair<const std::string, std::string>> entries)
        : ReportParameters(Map(entries)) {}

    std::string& operator[](std::string_view name) const { return (*map_)[name]; }
    const std::string* Find(std::string_view name) const { return map_->Find(name); }
    bool Has(std::string_view name) const { return map_->Has(name); }
    void Remove(std::string_view name) const { map_->Remove(name); }
    size_t size() const { return map_->size(); }
    auto begin() const { return std::as_const(*map_).begin(); }
    auto end() const { return std::as_const(*map_).end(); }
    bool operator==(const ReportParameters& o) const { return *map_ == *o.map_; }

private:
    std::shared_ptr<Map> map_;
};

/// What the game reports about its use. The fan-out to all receivers and each receiver are one of these.
class IAnalyticsService {
public:
    using Parameters = ReportParameters;

    virtual ~IAnalyticsService() = default;
    virtual void StartSession(const std::string& /*providerName*/, const std::string& /*trackingCode*/) {}
    virtual void LogScreen(const std::string& title, const Parameters& parameters = {}) = 0;
    virtual void LogEvent(const std::string& category, const std::string& action, const std::string& label,
                          int64_t value = 0, const Parameters& parameters = {}) = 0;
    virtual void LogException(const std::string& description, bool isFatal, const Parameters& parameters = {}) = 0;
    /// Something done in a social network.
    virtual void LogSocial(const std::string& /*network*/, const std::string& /*action*/, const std::string& /*target*/,
                           const Parameters& = {}) {}
    virtual void LogProgression(const std::string& /*info*/, const Parameters& = {}) {}
    virtual void LogTiming(const std::string& category, int64_t milliseconds, const std::string& name,
                           const std::string& label, const Parameters& parameters = {}) = 0;

    /// What holds for all reports of this player from now on: a text, a map, or several of them.
    virtual void UpdateUser(const std::string& attribute, const std::string& value) = 0;
    virtual void UpdateUser(const std::string& /*attribute*/, const Parameters& /*value*/) {}
    virtual void UpdateUser(const std::string& /*attribute*/, const List<Parameters>& /*value*/) {}
    /// The player's id in a social network.
    virtual void AssociateID(const std::string&) {}
    /// The player's segment in each A/B test, by their ids.
    virtual void UpdateABTests(const Parameters&) {}
};

}  // namespace game
