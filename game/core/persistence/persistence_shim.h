#pragma once

#include <map>
#include <memory>

#include "engine/core/fields.h"
#include "game/core/persistence/persisted_fields.h"

namespace game {

/// Binds keys of the store to the save: from then on every change of the key is saved. Load the save first, which puts
/// the saved values into the store; binding only sets the default of a key that has no saved value.
///
///     PersistenceShim::Instance().Persist("progress.popups.welcome", false);
///     PersistenceShim::Instance().PersistAll(ActivityProgress(), "progress.activities.a1.");
///
/// A holder lists its keys in `Fields()`: every text among them is one. See `persisted_fields.h` for their defaults.
class PersistenceShim {
public:
    struct PersistParams {
        std::string Key;
        /// Null for none.
        engine::Value Value;
        bool ConflictProtection = false;
    };

    /// The binding of one key.
    class Saver : public std::enable_shared_from_this<Saver> {
    public:
        explicit Saver(std::string_view key);

        void Register(const engine::Value& defaultValue, bool conflictProtection);
        void OnSave(const engine::Value& value);
        void Clear();
        void Unregister();
        /// The key has its default again, or no value.
        void BeginAnew();

    private:
        /// The account's token is kept in the system's key ring instead of the save.
        void TakeCredential();
        /// The key ring was locked.
        void OnLateCredential(const std::string& key);

        std::string key_;
        engine::Value default_;
        bool useJSON_;
        bool isCredential_;
    };

    static PersistenceShim& Instance();

    /// A key that is bound already keeps its first binding.
    void Persist(std::string_view key, const engine::Value& defaultValue = nullptr, bool conflictProtection = false);
    template <class Holder>
    void PersistAll(const Holder& holder, std::string_view prefix = {}) {
        for (const PersistParams& field : GetKeys(holder)) Persist(std::string(prefix) + field.Key, field.Value);
    }
    template <class Holder>
    static std::vector<PersistParams> GetKeys(const Holder& holder);

    /// Ends a binding and takes the key out of the save; the store keeps its value.
    void Clear(std::string_view key);
    /// Ends a binding; the save and the store keep the value.
    void StopListening(std::string_view key);
    /// These take the holder's keys without any prefix.
    template <class Holder>
    void ClearAll(const Holder& holder) {
        for (const PersistParams& field : GetKeys(holder)) Clear(field.Key);
    }
    template <class Holder>
    void StopListeningAll(const Holder& holder) {
        for (const PersistParams& field : GetKeys(holder)) StopListening(field.Key);
    }
    /// Ends every binding and begins a new save.
    void ClearAll();
    /// Every bound key has its default again, or no value, in the store and in the save; the bindings stay.
    void BeginAnew();

private:
    /// The binding of a key, which is forgotten; none when it isn't bound.
    std::shared_ptr<Saver> Take(std::string_view key);

    std::map<std::string, std::shared_ptr<Saver>, std::less<>> savers_;
};

template <class Holder>
std::vector<PersistenceShim::PersistParams> PersistenceShim::GetKeys(const Holder& holder) {
    std::vector<PersistParams> keys;
    engine::ForEachField<Holder>([&]<class Field>(const Field& field) {
        if constexpr (std::convertible_to<const typename Field::Type&, std::string_view>) {
            PersistParams& params = keys.emplace_back();
            if constexpr (requires { field.In(holder); })
                params.Key = field.In(holder);
            else
                params.Key = *field.member;
            if constexpr (std::derived_from<Field, DefaultPersistedValueAttribute>) params.Value = field.ToValue();
            params.ConflictProtection = std::derived_from<Field, ConflictProtectionAttribute>;
        }
    });
    return keys;
}

}  // namespace game
