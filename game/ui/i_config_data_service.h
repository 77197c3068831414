#pragma once

#include <optional>
#include <string>

namespace game {

/// The settings that come with the content, by their id.
class IConfigDataService {
public:
    virtual ~IConfigDataService() = default;

    virtual void Add(const std::string& key, const std::string& value) = 0;
    /// None when there is no such setting, which is logged unless there are none at all.
    virtual std::optional<std::string> Get(const std::string& key) const = 0;
    virtual float GetFloat(const std::string& key) const = 0;
    virtual bool GetBool(const std::string& key) const = 0;
    virtual void Clear() = 0;
};

}  // namespace game
