#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <utility>

#include "game/core/store/key_table.h"

namespace game {

/// A variable of a script. Only the field of its type tells its value.
struct GlobalVar {
    enum class Type { Bool, String, Int, Float };

    bool boolVar = false;
    std::optional<std::string> stringVar;
    int intVar = 0;
    float floatVar = 0;
    Type theType = Type::Bool;
};

/// The variables of adventure scripts, which expressions read as "[name]". They are no keys of the store: nobody
/// listens to them, and they are never saved. Misuse is logged and changes nothing.
class GlobalVarService {
public:
    static GlobalVarService& Instance();

    /// The variable takes the type of the latest value. No pointer passes as a truth value.
    void Set(std::string_view key, std::same_as<bool> auto value) { SetBool(key, value); }
    void Set(std::string_view key, const std::string& value);
    void Set(std::string_view key, int value);
    void Set(std::string_view key, float value);
    /// None, and logged, when there is no such variable. It is there until it is removed.
    const GlobalVar* Get(std::string_view key) const;
    void Clear() { vars_ = {}; }
    void Remove(std::string_view key);

private:
    void SetBool(std::string_view key, bool value);
    template <class T, class Slot>
    void Assign(std::string_view key, const T& value, Slot GlobalVar::*slot, GlobalVar::Type type);

    struct NamedVar : GlobalVar {
        explicit NamedVar(std::string_view name) : key(name) {}
        std::string key;
    };
    KeyTable<NamedVar> vars_;
};

}  // namespace game
