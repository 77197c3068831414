/*
 * Stores settings as text for each activity and hands out copies of them. Reading goes through
 * Find, which logs an empty or unknown activity, so callers need only deal with the missing value.
 * IsActivityUnlocked builds on this and evaluates one setting as an expression.
 */
#include "game/learning/activities/activity_service.h"

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "game/learning/expressions/expression_engine.h"

namespace game {

using engine::Log;

ActivityService& ActivityService::Instance() { return engine::Single<ActivityService>(); }

void ActivityService::Add(const std::string& activity, const std::string& key, const std::string& value) {
    if (activity.empty()) return Log::Error("Activity cannot be null or empty, sorry.");
    // Creates the activity with its first setting.
    Settings& settings = activities_[activity];
    if (settings.Has(key)) Log::Warning("Overwriting existing activity setting: {}", key);
    settings.insert_or_assign(key, value);
}

const ActivityService::Settings* ActivityService::Find(const std::string& activity) const {
    const Settings* settings = activities_.Find(activity);
    // Add refuses an empty name, so the lookup has found nothing in this case and only the message
    // differs.
    if (activity.empty())
        Log::Error("Activity cannot be null or empty, sorry.");
    else if (!settings)
        Log::Error("Activity does not exist: {}", activity);
    return settings;
}

std::optional<std::string> ActivityService::Get(const std::string& activity, const std::string& key) const {
    const Settings* settings = Find(activity);
    if (!settings) return std::nullopt;
    if (const std::string* value = settings->Find(key)) return *value;
    Log::Error("Activity {} does not contain setting: {}", activity, key);
    return std::nullopt;
}

std::optional<ActivityService::Settings> ActivityService::GetAll(const std::string& activity) const {
    const Settings* settings = Find(activity);
    return settings ? std::optional(*settings) : std::nullopt;
}

bool ActivityService::Contains(const std::string& activity, const std::string& key) const {
    const Settings* settings = Find(activity);
    // A missing key isn't logged here, unlike in Get; an unknown activity is.
    return settings && settings->Has(key);
}

bool ActivityService::IsActivityUnlocked(const std::string& activity) const {
    // Asked first because Get would log an error, though having no requirement is normal. An
    // unknown activity counts as unlocked, too.
    if (!Contains(activity, "unlock_requirements")) return true;
    // Contains has just found the setting, so there is a value to take.
    const std::string unlock = *Get(activity, "unlock_requirements");
    if (unlock.empty()) return true;
    const auto result = ExpressionEngine::Instance().tryEvaluate(unlock, ExpressionOptions::ANY);
    return result && result->boolResult;
}

}  // namespace game
