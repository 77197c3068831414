/*
 * Keeps settings as text under their keys and converts them at each read. `GetFloat` and `GetBool`
 * go through `Get`, so a key that isn't there is dealt with in one place and reaches them as an
 * empty text.
 */
#include "game/learning/config_data_service.h"

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/text/number.h"
#include "game/core/store/conversion.h"

namespace game {

using engine::Log;

ConfigDataService& ConfigDataService::Instance() { return engine::Single<ConfigDataService>(); }

void ConfigDataService::Add(const std::string& key, const std::string& value) {
    if (key.empty()) return Log::Error("Key cannot be null or empty, sorry.");
    // The later value wins; the warning is the sole trace of the earlier one.
    if (entries_.Has(key)) Log::Warning("Overwriting existing entry: {}", key);
    entries_.insert_or_assign(key, value);
}

std::optional<std::string> ConfigDataService::Get(const std::string& key) const {
    // Before the first `Add`, and after `Clear`, a lookup gives none without a word in the log,
    // even for an empty key.
    if (entries_.empty()) return std::nullopt;
    if (const std::string* value = entries_.Find(key)) return *value;
    if (key.empty())
        Log::Error("Key cannot be null or empty, sorry.");
    else
        Log::Error("String does not exist: {}", key);
    return std::nullopt;
}

float ConfigDataService::GetFloat(const std::string& key) const {
    const std::string value = Get(key).value_or("");
    const std::optional<float> number = engine::text::ParseFloat(value);
    // An empty text isn't logged here: either `Get` found nothing, or the setting was stored
    // empty.
    if (!number && !value.empty()) Log::Error("Setting {} is no number: {}", key, value);
    return number.value_or(0);
}

bool ConfigDataService::GetBool(const std::string& key) const {
    const std::string value = Get(key).value_or("");
    const std::optional<bool> flag = ParseBool(value);
    if (!flag && !value.empty()) Log::Error("Setting {} is neither true nor false: {}", key, value);
    return flag.value_or(false);
}

}  // namespace game
