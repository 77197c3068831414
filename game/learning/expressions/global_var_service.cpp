/*
 * Keeps the script variables in one table by name. The setters share one template, which is told
 * the field to write and the type to record, and adds the variable if the name is new. Readers get
 * the whole variable and choose the field by its type.
 */
#include "game/learning/expressions/global_var_service.h"

#include <array>

#include "engine/core/instances.h"
#include "engine/core/log.h"

namespace game {

using engine::Log;

GlobalVarService& GlobalVarService::Instance() { return engine::Single<GlobalVarService>(); }

template <class T, class Slot>
void GlobalVarService::Assign(std::string_view key, const T& value, Slot GlobalVar::*slot, GlobalVar::Type type) {
    // In the order of `GlobalVar::Type`, whose value is the index: `Type::Int` is 2 and gives
    // "int". A new type needs its name at the same place.
    static constexpr std::array<std::string_view, 4> kNames{"bool", "string", "int", "float"};
    if (key.empty())
        return Log::Error("GlobalVarService: Set({}): Key cannot be null or empty, sorry.", kNames[size_t(type)]);
    GlobalVar& variable = vars_.FindOrAdd(key, [&] { return std::make_unique<NamedVar>(key); });
    // The fields of earlier types aren't reset: after 3 and then "a", `intVar` is still 3, and the
    // type set below says that `stringVar` counts.
    variable.*slot = value;
    variable.theType = type;
}

void GlobalVarService::SetBool(std::string_view key, bool value) {
    Assign(key, value, &GlobalVar::boolVar, GlobalVar::Type::Bool);
}
void GlobalVarService::Set(std::string_view key, const std::string& value) {
    Assign(key, value, &GlobalVar::stringVar, GlobalVar::Type::String);
}
void GlobalVarService::Set(std::string_view key, int value) {
    Assign(key, value, &GlobalVar::intVar, GlobalVar::Type::Int);
}
void GlobalVarService::Set(std::string_view key, float value) {
    Assign(key, value, &GlobalVar::floatVar, GlobalVar::Type::Float);
}

const GlobalVar* GlobalVarService::Get(std::string_view key) const {
    const GlobalVar* variable = vars_.Find(key);
    // `Assign` refuses empty names, so the lookup above finds nothing for one; it gets its own
    // message instead of the warning.
    if (key.empty())
        Log::Error("GlobalVarService: Get: Key cannot be null or empty, sorry.");
    else if (!variable)
        Log::Warning("GlobalVarService: Get: Global var does not exist: {}", key);
    return variable;
}

void GlobalVarService::Remove(std::string_view key) {
    if (key.empty())
        Log::Error("GlobalVarService: Remove: Key cannot be null or empty, sorry.");
    else if (!vars_.Take(key))
        Log::Warning("GlobalVarService: Remove: Global var does not exist, but trying to remove: {}", key);
}

}  // namespace game
