#pragma once

#include "game/core/globals.h"

namespace game {

/// The store as seen from a scope: keys that begin with "this." mean keys below the scope's own root, all others are
/// what they say.
class IGlobalStringDataProvider {
public:
    virtual ~IGlobalStringDataProvider() = default;

    /// The store's key for a key as it is written in this scope.
    virtual std::string Key(std::string_view key) const = 0;

    engine::Value Get(std::string_view key) const { return Globals::Instance().Get(Key(key)); }
    template <class T>
    Held<T> Get(std::string_view key) const {
        return Globals::Instance().Get<T>(Key(key));
    }
    void Set(std::string_view key, engine::Value value) const { Globals::Instance().Set(Key(key), std::move(value)); }
    template <std::same_as<Globals::CompositeVariable> Computed>
    void Set(std::string_view key, Computed computed, bool polling = true) const {
        Globals::Instance().Set(Key(key), std::move(computed), polling);
    }
};

}  // namespace game
