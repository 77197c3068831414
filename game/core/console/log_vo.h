#pragma once

#include <optional>
#include <string>

#include "engine/core/enums.h"
#include "game/core/store/collections.h"

namespace game {

/// One record of the application's log.
struct LogVO {
    enum class ErrorLevel { INFO, WARNING, ERROR };

    ErrorLevel errorLevel = ErrorLevel::INFO;
    /// The message without what changes from time to time.
    std::optional<std::string> genericMessage;
    std::string message;
    /// "timestamp" always, "stacktrace" when there is one.
    Dictionary<std::string, std::string> data;

    void Add(const std::string& key, const std::string& value) { data.insert_or_assign(key, value); }
    std::string ToJSONString() const;
};

constexpr auto EnumMembers(LogVO::ErrorLevel) {
    return std::array{engine::EnumMember{"INFO", 0}, engine::EnumMember{"WARNING", 1}, engine::EnumMember{"ERROR", 2}};
}

}  // namespace game
