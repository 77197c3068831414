#pragma once

#include "game/core/store/collections.h"
#include "game/ui/i_config_data_service.h"

namespace game {

/// The settings that come with the objectives sheet. What isn't readable as a number or truth value is logged, and reads
/// as 0 or false.
class ConfigDataService : public IConfigDataService {
public:
    static ConfigDataService& Instance();

    void Add(const std::string& key, const std::string& value) override;
    std::optional<std::string> Get(const std::string& key) const override;
    float GetFloat(const std::string& key) const override;
    bool GetBool(const std::string& key) const override;
    void Clear() override { entries_.clear(); }

private:
    Dictionary<std::string, std::string> entries_;
};

}  // namespace game
