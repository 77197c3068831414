#pragma once

#include "game/core/store/globals.h"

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

    /// Listeners as the store has them: they take the value, the value converted to the kind of their argument, or
    /// nothing. They may also be removed through the store under the rewritten key.
    template <class... Argument>
    void AddListener(std::string_view key, engine::Callback<void(Argument...)> listener, bool init = true) {
        Register(key, std::make_shared<RegisteredCallback<Argument...>>(listener));
        Globals::Instance().AddListener(Key(key), std::move(listener), init);
    }
    template <class... Argument>
    void RemoveListener(std::string_view key, const engine::Callback<void(Argument...)>& listener) {
        Globals::Instance().RemoveListener(Key(key), listener);
        Unregister(key, RegisteredCallback<Argument...>(listener));
    }

protected:
    /// A listener of any kind.
    struct IRegisteredCallback {
        virtual ~IRegisteredCallback() = default;
        virtual void Transfer(std::string_view key, IGlobalStringDataProvider& to) const = 0;
        virtual void Unregister(std::string_view key, IGlobalStringDataProvider& from) const = 0;
        virtual bool Matches(const IRegisteredCallback& other) const = 0;
    };
    using Record = std::shared_ptr<const IRegisteredCallback>;

    /// For a provider that remembers its listeners.
    virtual void Register(std::string_view, Record) {}
    virtual void Unregister(std::string_view, const IRegisteredCallback&) {}

private:
    template <class... Argument>
    struct RegisteredCallback final : IRegisteredCallback {
        explicit RegisteredCallback(engine::Callback<void(Argument...)> callback) : listener(std::move(callback)) {}

        void Transfer(std::string_view key, IGlobalStringDataProvider& to) const override {
            to.AddListener(key, listener);
        }
        void Unregister(std::string_view key, IGlobalStringDataProvider& from) const override {
            from.RemoveListener(key, listener);
        }
        bool Matches(const IRegisteredCallback& other) const override {
            const auto* same = dynamic_cast<const RegisteredCallback*>(&other);
            return same && same->listener == listener;
        }

        const engine::Callback<void(Argument...)> listener;
    };
};

}  // namespace game
