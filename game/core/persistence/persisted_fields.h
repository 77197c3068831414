#pragma once

#include <variant>

#include "engine/core/value.h"

namespace game {

/// Marks a field of a key holder with the value that its key has until it is saved.
struct DefaultPersistedValueAttribute {
    std::variant<bool, int, double, std::string_view> defaultValue;

    engine::Value ToValue() const {
        return std::visit([](auto value) { return engine::Value(value); }, defaultValue);
    }
};

/// Marks a field of a key holder. Binding the holder as a whole doesn't protect its keys all the same: only
/// `PersistenceShim::Persist` and `PersistenceModel::SaveConflictProtection` do.
struct ConflictProtectionAttribute {};

/// A field with marks, in a holder's `Fields()`:
///
///     MarkedField{engine::Field("SFX_ENABLED", &SFX_ENABLED), DefaultPersistedValueAttribute{true}}
template <class Field, class... Attributes>
struct MarkedField : Field, Attributes... {};
template <class Field, class... Attributes>
MarkedField(Field, Attributes...) -> MarkedField<Field, Attributes...>;

}  // namespace game
