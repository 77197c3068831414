#include "game/learning/config_data_service.h"

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "game/core/conversion.h"

namespace game {

using engine::Log;

ConfigDataService& ConfigDataService::Instance() { return engine::Single<ConfigDataService>(); }

void ConfigDataService::Add(const std::string& key, const std::string& value) {
    if (key.empty()) return Log::Error("Key cannot be null or empty, sorry.");
    if (entries_.Has(key)) Log::Warning("Overwriting existing entry: {}", key);
    entries_.insert_or_assign(key, value);
}

std::optional<std::string> ConfigDataService::Get(const std::string& key) const {
    if (entries_.empty()) return std::nullopt;
    if (const std::string* value = entries_.Find(key)) return *value;
    if (key.empty())
        Log::Error("Key cannot be null or empty, sorry.");
    else
        Log::Error("String does not exist: {}", key);
    return std::nullopt;
}

float ConfigDataService::GetFloat(const std::string& key) const { return Convert<float>(Get(key).value_or("")); }
bool ConfigDataService::GetBool(const std::string& key) const { return Convert<bool>(Get(key).value_or("")); }

}  // namespace game
